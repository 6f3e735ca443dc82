import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium-headless-shell', 'chromium', 'google-chrome', 'chrome']

/** The full path of the Chromium to use: $CHROMIUM, else the first of NAMES on PATH. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const dirs = (process.env.PATH ?? '').split(delimiter)
  return NAMES.flatMap((name) => dirs.map((dir) => join(dir, name))).find(isExecutable)
}

function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** How Playwright starts it. `fonts` is the fontconfig file, from the root, that says which fonts it sees. */
export function launchOptions(fonts) {
  return {
    executablePath: findChromium(),
    args: [
      '--disable-gpu',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--disable-quic',
    ],
    env: { ...process.env, FONTCONFIG_PATH: join(import.meta.dirname, '..'), FONTCONFIG_FILE: fonts },
  }
}
