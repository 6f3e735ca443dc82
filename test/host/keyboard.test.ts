/*
 * Checks which key presses count as a menu accelerator. Each row's short text goes through press,
 * which makes a KeyInput of it, and matchesMenu must answer with exactly the row's boolean.
 */
import { expect, test } from 'vitest'
import { matchesMenu } from '../../host/keyboard'
import type { KeyInput } from '../../host/protocol'

/** A press written as "ctrl shift KeyP P": modifiers, code, key. */
const press = (text: string): KeyInput => {
  const words = text.split(' ')
  // Words come off the back, key first and then code, so only modifiers are left for the lookups.
  // A space as key is written blank, since split would cut at a real one.
  const key = words.pop()!
  return {
    key: key === 'blank' ? ' ' : key,
    code: words.pop()!,
    ctrlKey: words.includes('ctrl'),
    altKey: words.includes('alt'),
    shiftKey: words.includes('shift'),
    metaKey: words.includes('meta'),
  }
}

// commandorcontrol takes ctrl or meta, but not both at once.
test.each([
  ['commandorcontrol+k', 'ctrl KeyK k', true],
  ['commandorcontrol+k', 'meta KeyK k', true],
  ['commandorcontrol+k', 'ctrl meta KeyK k', false],
  ['commandorcontrol+k', 'KeyK k', false],
  ['ctrl+shift+p', 'ctrl shift KeyP P', true],
  ['ctrl+shift+p', 'ctrl KeyP p', false],
  ['command+1', 'meta Digit1 1', true],
  ['command+1', 'ctrl Digit1 1', false],
  ['alt+space', 'alt Space blank', true],
  ['ctrl+plus', 'ctrl NumpadAdd +', true],
  ['ctrl+numadd', 'ctrl NumpadAdd +', true],
  ['ctrl+plus', 'ctrl shift Equal +', false],
  ['ctrl++', 'ctrl NumpadAdd +', false],
  ['ctrl+`', 'ctrl Backquote `', true],
  ['ctrl+a', 'ctrl KeyA q', true], // by the key's place
  ['ctrl+q', 'ctrl KeyA q', true], // and by what it types
  ['f5', 'F5 F5', true],
  ['constructor', 'constructor x', true],
  [null, 'KeyK k', false],
])('%s and %s: %s', (accelerator, keys, matches) => {
  expect(matchesMenu(press(keys), accelerator)).toBe(matches)
})
