import { inOrder, type Pack } from '../pack'

export const editorialLayouts: Pack = {
  name: 'layoutsA',
  layout: inOrder(`
    (lowerThird corners staircase zigzag arcTop spiral gridCells dropCap justified frameBox bubble
    subtitleBar ticker splitScreen mirror sideways edgeFrame perspective hanko genkou panels filmstrip
    quote ruler searchBar chat notification ticket)
  `),
}
