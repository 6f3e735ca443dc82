import { type KeyInput, onHostMessage, send } from './protocol'

/** What a physical key is called in an accelerator, where that is not its code in lower case. */
const aliases: Record<string, string> = {
  Space: 'space',
  Escape: 'esc',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
  NumpadEnter: 'enter',
  NumpadAdd: 'numadd',
  NumpadSubtract: 'numsub',
  NumpadMultiply: 'nummult',
  NumpadDivide: 'numdiv',
  NumpadDecimal: 'numdec',
  NumpadEqual: '=',
  Backquote: '`',
}

const physicalName = (code: string): string => {
  if (/^(Key[A-Z]|Digit[0-9])$/.test(code)) return code.slice(-1).toLowerCase()
  return Object.hasOwn(aliases, code) ? aliases[code] : code.toLowerCase()
}

const logicalName = (key: string): string =>
  key === ' ' ? 'space' : key === '+' ? 'plus' : key.toLowerCase()

/**
 * Whether a press is the accelerator: names joined by "+", the key last, as in "commandorcontrol+shift+k".
 */
export const matchesMenu = (press: KeyInput, accelerator: string | null): boolean => {
  if (!accelerator) return false
  const modifiers = accelerator.split('+')
  const key = modifiers.pop()
  const either = modifiers.includes('commandorcontrol')
  return (
    press.ctrlKey === (modifiers.includes('ctrl') || (either && !press.metaKey)) &&
    press.metaKey === (modifiers.includes('command') || (either && press.metaKey)) &&
    press.altKey === modifiers.includes('alt') &&
    press.shiftKey === modifiers.includes('shift') &&
    (key === physicalName(press.code) || key === logicalName(press.key))
  )
}

/** Focus traversal and bare modifiers: the page's own, unless the accelerator names them. */
const OWN_KEYS = ['Tab', 'Control', 'Alt', 'Shift', 'Meta', 'AltGraph']

const FIELDS =
  'input, textarea, select, button, [role="textbox"], [contenteditable]:not([contenteditable="false"])'

const isTyping = (event: KeyboardEvent): boolean =>
  event.isComposing ||
  event.keyCode === 229 ||
  ['Process', 'Dead'].includes(event.key) ||
  (event.target instanceof Element && event.target.closest(FIELDS) !== null)

/**
 * Passes key presses on to the host: the page holds the focus while it is shown, and does nothing with keys
 * itself. This goes on when the rest of the page has been disposed.
 */
export const forwardKeys = (): void => {
  let accelerator: string | null = null

  onHostMessage((message) => {
    if (message.type !== 'ondel:tessik:menu-shortcut-binding') return
    const bound = message.accelerator
    accelerator = typeof bound === 'string' && bound.length <= 128 ? bound.toLowerCase() : null
  })

  const forward = (event: KeyboardEvent) => {
    if (event.defaultPrevented || event.repeat || isTyping(event)) return
    const back = event.key === 'Escape'
    const menu = matchesMenu(event, accelerator)
    if (!back && !menu && OWN_KEYS.includes(event.key)) return

    event.preventDefault()
    event.stopPropagation()
    if (back) return send({ type: 'ondel:tessik:back' })
    const { key, code, ctrlKey, altKey, shiftKey, metaKey } = event
    send({
      type: menu ? 'ondel:tessik:menu-shortcut' : 'ondel:tessik:shortcut',
      input: { key, code, ctrlKey, altKey, shiftKey, metaKey },
    })
  }
  addEventListener('keydown', forward, true)
}
