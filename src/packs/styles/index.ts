import { inOrder, type Pack } from '../pack'

export const styles: Pack = {
  name: 'styles',
  styles: inOrder(`
    (sakura ocean sunset forest vapor newsprint synth80 kraft candy acid sumi gold)
  `),
}
