/*
 * Gathers the styles exported by four modules into one pack, listed by export name in an order
 * that cuts across the modules.
 */
import { inOrder, type Pack } from '../pack'
import * as landscapes from './landscapes'
import * as paperAndInk from './paper-and-ink'
import * as screens from './screens'
import * as sweetsAndGold from './sweets-and-gold'

export const styles: Pack = {
  name: 'styles',
  styles: inOrder(
    'sakura ocean sunset forest vapor newsprint synth80 kraft candy acid sumi gold',
    landscapes,
    paperAndInk,
    screens,
    sweetsAndGold,
  ),
}
