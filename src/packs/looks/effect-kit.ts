/*
 * Makes the shared maker of this folder's effects, with 7331.
 */
import { effectsOf } from '../../kit'

export const effect = effectsOf(7331)
