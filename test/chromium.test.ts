/*
 * Checks how findChromium chooses a browser, using temporary folders of empty files as PATH.
 * Environment and folders are put back after each test.
 */
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { findChromium } from '../tools/chromium.mjs'

const dirs: string[] = []

/** A folder for PATH that holds files of these names, each with its mode. */
function folder(files: Record<string, number>) {
  const dir = mkdtempSync(join(tmpdir(), 'path-'))
  dirs.push(dir)
  for (const [name, mode] of Object.entries(files)) {
    writeFileSync(join(dir, name), '')
    chmodSync(join(dir, name), mode)
  }
  return dir
}

afterEach(() => {
  vi.unstubAllEnvs()
  // splice(0) empties the list as it hands the folders over, so none is removed twice.
  for (const dir of dirs.splice(0)) rmSync(dir, { recursive: true })
})

test('the setting wins, then the better browser, wherever on PATH it is', () => {
  // The headless shell here lacks the execute bit (0o644) and must be passed over for the one in
  // the second folder.
  const first = folder({ chromium: 0o755, 'chromium-headless-shell': 0o644 })
  const second = folder({ 'chromium-headless-shell': 0o755 })

  vi.stubEnv('CHROMIUM', '')
  vi.stubEnv('PATH', [first, second].join(delimiter))
  expect(findChromium()).toBe(join(second, 'chromium-headless-shell'))
  vi.stubEnv('PATH', first)
  expect(findChromium()).toBe(join(first, 'chromium'))
  vi.stubEnv('PATH', folder({}))
  expect(findChromium()).toBeUndefined()
  // The setting is returned as given, even though PATH offers no browser.
  vi.stubEnv('CHROMIUM', '/opt/my-chromium')
  expect(findChromium()).toBe('/opt/my-chromium')
})
