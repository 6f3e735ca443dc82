import { horror } from '../../src/packs/horror'
import { testLayouts } from '../layouts/draw-layouts'

const layouts = horror.layout!
testLayouts(layouts)
