import { solidLayouts } from '../../src/packs/solid-layouts'
import { testLayouts } from '../layouts/draw-layouts'

const layouts = solidLayouts.layout!
testLayouts(layouts)
