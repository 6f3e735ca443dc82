// Installs what the next command needs; quick when nothing is missing. With --browser: Chromium and fonts
// too.
import { execSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { findChromium } from './chromium.mjs'

if (!hasPackages()) install('packages', 'npm ci --no-audit --no-fund')
if (process.argv.includes('--browser')) setUpBrowser()

/** Every package of the lockfile is there in its version. Those for other machines may be missing. */
function hasPackages() {
  if (!existsSync('node_modules/.package-lock.json')) return false
  const packagesOf = (lockfile) => JSON.parse(readFileSync(lockfile, 'utf8')).packages
  const installed = packagesOf('node_modules/.package-lock.json')
  return Object.entries(packagesOf('package-lock.json')).every(
    ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
  )
}

/** The tests draw in Chromium, in a gothic and a mincho that hold Japanese, Korean and Chinese. */
function setUpBrowser() {
  const missing = []
  if (!findChromium()) missing.push('chromium-headless-shell')
  if (process.platform === 'linux' && !hasFonts()) missing.push('fontconfig', 'fonts-noto-cjk')
  if (missing.length === 0) return

  const debs = missing.join(' ')
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    install(debs, `apt-get update -qq && apt-get install -y -qq --no-install-recommends ${debs}`)
  } else {
    console.error(
      `The tests need Chromium, on PATH or named by $CHROMIUM, and the Noto CJK fonts: install what Debian calls ${debs}.`,
    )
    process.exit(1)
  }
}

function hasFonts() {
  try {
    return /Noto Serif (CJK )?JP/.test(execSync('fc-list : family', { encoding: 'utf8', stdio: 'pipe' }))
  } catch {
    return false // no fc-list
  }
}

function install(what, command) {
  console.log(`Installing ${what} …`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const { status } = spawnSync(command, { shell: true, stdio: ['ignore', 'ignore', 'inherit'], env })
  if (status !== 0) process.exit(1)
}
