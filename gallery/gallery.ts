/**
 * Every recipe by key, drawn by the engine's own renderer. The controls are the page's whole state: they
 * stand in the address, so that a picture can be passed on as a link, and tools can open it.
 */
import { house } from '../host/house'
import * as T from '../src'
import { registerPack } from '../src/packs/pack'

registerPack(house)

/** A stretch of a plan on a canvas of its own. */
interface Tile {
  plan: T.Plan
  from: number
  to: number
  ctx: T.Ctx
  time: HTMLElement
  visible: boolean
}

const form = document.querySelector<HTMLFormElement>('#controls')!
const main = document.querySelector<HTMLElement>('#tiles')!
/**
 * The cast hides the null that an unknown name gives; recall checks for it, since the address may
 * hold any name.
 */
const field = (name: string) => form.elements.namedItem(name) as HTMLInputElement
const setting = (name: string) => field(name).value
const renderer = new T.Renderer()
let tiles: Tile[] = []

const offer = (name: string, options: string[]) =>
  field(name).append(...options.map((option) => new Option(option, option)))

const packOf = (group: T.Group, key: string) => T.entryOf(group, key)?.pack ?? 'core'

const projectNow = (): T.Project => ({
  ...T.defaultProject(),
  style: setting('style'),
  aspect: setting('aspect'),
  lang: setting('lang') as T.Project['lang'],
  seed: Number(setting('seed')),
  extra: true,
  horror: true,
})

/** Puts a stretch of a plan on the page, `label` saying what it shows. */
const addTile = (plan: T.Plan, from: number, to: number, label: string, more: string) => {
  const canvas = document.createElement('canvas')
  canvas.width = Number(setting('width'))
  // Keeps the plan's proportions: a plan of 1920 x 1080 at width 480 gets 270 rows.
  canvas.height = Math.round((canvas.width * plan.H) / plan.W)
  const figure = document.createElement('figure')
  figure.innerHTML = '<figcaption><span></span><small></small></figcaption>'
  const [name, time] = figure.querySelectorAll<HTMLElement>('span, small')
  name.textContent = `${label}  ${more}`
  figure.prepend(canvas)
  main.append(figure)
  // Starts out visible, so that the animation draws it before the observer has first reported.
  const tile = { plan, from, to, ctx: canvas.getContext('2d')!, time, visible: true }
  watcher.observe(canvas)
  tiles.push(tile)
}

const watcher = new IntersectionObserver((entries) => {
  for (const { target, isIntersecting } of entries) {
    // A late report about a canvas from before a rebuild finds no tile and is ignored.
    const tile = tiles.find(({ ctx }) => ctx.canvas === target)
    if (tile) tile.visible = isIntersecting
  }
})

const showRecipes = (group: T.Group) => {
  // "a, b" gives two keys. An empty field splits into one empty string, which the filter drops, so
  // that no keys means no restriction.
  const wanted = setting('keys')
    .split(/[\s,]+/)
    .filter(Boolean)
  const seed = Number(setting('seed'))
  for (const key of Object.keys(T.registry(group))) {
    if (setting('pack') !== 'all' && packOf(group, key) !== setting('pack')) continue
    if (wanted.length && !wanted.includes(key)) continue
    const plan = T.previewPlan(projectNow(), group, key, { text: setting('text'), seed })
    for (const cut of plan.cuts) {
      // Added rather than set, so that cuts with different schemes still differ.
      cut.scheme += Number(setting('scheme'))
      // Other groups are shown on the chosen layout, with the parameters emptied along with the
      // old one. Layouts themselves keep what the preview planned.
      if (group !== 'layout') Object.assign(cut, { layout: setting('layout'), params: {} })
    }
    addTile(plan, 0, plan.duration, key, T.entryOf(group, key)?.name ?? '')
  }
}

/** The sample song, cut by cut. */
const showSong = () => {
  const project = projectNow()
  // A typed backslash and n becomes a line break, so one field can hold several lyric lines. Left
  // empty, the default project's lyrics stay.
  if (setting('text')) project.lyrics = setting('text').replaceAll('\\n', '\n')
  const plan = T.plan(project)
  for (const cut of plan.cuts) {
    const { start, end, layout, enter, exit, treat, bg } = cut
    addTile(plan, start, end, `${start.toFixed(1)} s`, [layout, enter, exit, treat, bg].join(' '))
  }
}

const draw = ({ plan, from, to, ctx, time }: Tile, at: number) => {
  const began = performance.now()
  // Stops just short of the end, where the next cut may begin: a stretch from 4 to 6 s at 1 draws
  // 5.998 s.
  renderer.frame(ctx, plan, from + (to - from) * Math.min(at, 0.999), {
    scale: ctx.canvas.width / plan.W,
    noGhost: !field('ghosts').checked,
  })
  ctx.getImageData(0, 0, 1, 1) // makes the browser paint now, so that the time counts it
  time.textContent = `${(performance.now() - began).toFixed(1)} ms`
}

const animate = (now: number) => {
  if (field('moving').checked) {
    // Each tile loops at its own length: 5 s on the clock puts a stretch of 2 s at 0.5, its
    // middle.
    for (const tile of tiles) if (tile.visible) draw(tile, (now / 1000 / (tile.to - tile.from)) % 1)
  }
  // Asked for even while nothing moves, so that ticking the box is enough to start the motion.
  requestAnimationFrame(animate)
}

const rebuild = () => {
  main.replaceChildren()
  // Has to come before the new tiles are added, as addTile registers each canvas with this same
  // observer.
  watcher.disconnect()
  tiles = []
  const group = setting('group')
  if (group === 'song') showSong()
  else showRecipes(group as T.Group)
}

/** Writes the controls into the address: a box that is not ticked as 0. */
const remember = () => {
  const state = [...form.elements].map((element) => {
    const { name, type, checked, value } = element as HTMLInputElement
    // A checkbox has the same value ticked or not, so its state is written as 1 or 0, which recall
    // reads back.
    return [name, type === 'checkbox' ? String(Number(checked)) : value]
  })
  // Replacing the entry keeps the browser's history from growing with every keystroke, and does
  // not reload the page.
  history.replaceState(null, '', `?${new URLSearchParams(state)}`)
}

const recall = () => {
  for (const [name, value] of new URLSearchParams(location.search)) {
    const control = field(name)
    if (control?.type === 'checkbox') control.checked = value === '1'
    else if (control) control.value = value
  }
}

// The options must be in place before recall runs: a select cannot take a value it does not offer.
offer('group', [...T.GROUP_KEYS, 'song'])
offer('pack', [
  'all',
  'core',
  ...new Set(T.GROUP_KEYS.flatMap((g) => T.order(g).map((key) => packOf(g, key)))),
])
offer('layout', T.LAYOUT_ORDER)
offer('lang', ['auto', ...T.LANGS])
offer('style', T.STYLE_ORDER)
offer('aspect', ['16:9', '9:16', '1:1', '21:9'])
recall()
rebuild()
form.addEventListener('input', ({ target }) => {
  remember()
  // These three only change how existing tiles are drawn; any other control needs new plans and
  // new canvases.
  if (!['at', 'moving', 'ghosts'].includes((target as HTMLInputElement).name)) rebuild()
  // While the tiles move, the next animation frame draws them anyway.
  if (!field('moving').checked) for (const tile of tiles) draw(tile, Number(setting('at')))
})
// Enter in a field would otherwise submit the form and load the page anew.
form.addEventListener('submit', (event) => event.preventDefault())
if (!field('moving').checked) for (const tile of tiles) draw(tile, Number(setting('at')))
requestAnimationFrame(animate)
Object.assign(window, { __ready: true })
