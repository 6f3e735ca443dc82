import type { DrawEnv } from '../../contract'
import { Brush, type Print } from '../brush'
import { smallSize } from './frame-measures'

/**
 * Paints for what a layout draws about its lyric: rules, marks, plates and labels, in the main pass only.
 * Labels are small print in the mono face unless `print` says otherwise.
 */
export const furniture = (env: DrawEnv, print: Print = {}): Brush =>
  new Brush(env, 1, { size: smallSize(env), track: 0.1, ...print })
