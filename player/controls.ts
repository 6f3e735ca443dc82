/** What the page shows beside the picture. It knows neither the engine nor the song. */
import type { StyleEntry } from '../host/protocol'
import type { Settings } from './engine'

export const byId = <T extends HTMLElement>(id: string) => document.getElementById(id) as T
const form = byId<HTMLFormElement>('settings')

/**
 * Read afresh on each call. The cast checks nothing: the names of the form's fields must match the
 * keys of Settings.
 */
export const settings = () => Object.fromEntries(new FormData(form)) as unknown as Settings

/** Offers looks or styles as cards in their own colours. */
export const offer = (list: 'looks' | 'styles', entries: StyleEntry[]): void => {
  const cards = entries.map(({ id, label, description, palette: { bg, fg, accent } }) => {
    const card = document.createElement('label')
    card.innerHTML = '<input type="radio" name="style" /><span></span><small></small>'
    card.title = description
    card.style.cssText = `--ground: ${bg}; --text: ${fg}; --accent: ${accent}`
    const [radio, name, key] = card.children
    radio.setAttribute('value', id)
    name.textContent = label
    key.textContent = id.replace(/^ondel-/, '')
    return card
  })
  byId(list).replaceChildren(...cards)
}

export const choose = (style: string): void => {
  // All cards share one radio name, so checking this one clears the choice before it. A style
  // without a card leaves the choice as it was.
  const card = form.querySelector<HTMLInputElement>(`[name=style][value="${style}"]`)
  if (card) card.checked = true
}

export const openMenu = (open = form.hidden): void => {
  form.hidden = !open
  byId('menu').ariaExpanded = String(open)
}

const clock = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`

const percent = (part: number, whole: number): string => `${(100 * part) / whole}%`

/** Draws the track: a stroke for every line that is sung. */
export const showSong = (lines: { start: number; end: number }[], duration: number): void => {
  // In a song of 120 s, a line from 4.44 to 8.89 s is solid from 3.7% to about 7.2%: it loses 0.3
  // s at its end, so that lines that touch still show a gap. The faint colour's stop at 0 is moved
  // up to the stop before it, which gives hard edges.
  const strokes = lines.map(({ start, end }) => {
    const from = percent(start, duration)
    return `#0004 0 ${from}, #000 ${from} ${percent(end - 0.3, duration)}`
  })
  byId('track').style.setProperty('--sung', `linear-gradient(90deg, ${strokes}, #0004 0)`)
  byId<HTMLInputElement>('seek').max = String(duration)
  byId('length').textContent = clock(duration)
}

export const showPosition = (now: number, duration: number, playing: boolean): void => {
  byId('track').style.setProperty('--played', percent(now, duration))
  // Setting the value from code fires no input event, so this does not seek. Call showSong first:
  // a range input keeps its value within max.
  byId<HTMLInputElement>('seek').value = String(now)
  byId('time').textContent = clock(now)
  byId('play').ariaLabel = playing ? 'Pause' : 'Play'
}
