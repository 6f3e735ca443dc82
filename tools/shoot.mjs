// Takes pictures of a page as it stands in Chromium, and tells what it complained of:
//   node tools/shoot.mjs OUT.png '/gallery/?key=shelf' [--size 1920x1080] [--wait ms] [--eval 'js']
//   node tools/shoot.mjs --shots shots.json      a list of { out, url, size, wait, eval }, in one browser
// The page is ready when it sets window.__ready, or after `wait` ms (5000). `eval` runs then, before the
// picture; its promise is awaited and its value printed. OUT may be "-" for no picture. A shot of a list
// without a url stays on the page of the one before it.
import { readFileSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { chromium } from 'playwright'
import { createServer } from 'vite'
import { launchOptions } from './chromium.mjs'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    size: { type: 'string' },
    wait: { type: 'string' },
    eval: { type: 'string' },
    shots: { type: 'string' },
  },
})
const shots = values.shots
  ? JSON.parse(readFileSync(values.shots, 'utf8'))
  : [{ ...values, out: positionals[0], url: positionals[1] }]
if (!shots[0].out || !shots[0].url) throw new Error('Say where the picture goes, and of which page it is')

// A server of its own, on any free port, that does not reload the page when somebody saves a file.
const server = await createServer({ logLevel: 'error', server: { port: 0, hmr: false, watch: null } })
await server.listen()
const browser = await chromium.launch(launchOptions('tools/fonts/fonts.conf'))
const page = await browser.newPage()
page.on('pageerror', (error) => complain(error.stack))
page.on('console', (message) => {
  if (['error', 'warning'].includes(message.type())) complain(`${message.text()} (${message.location().url})`)
})

try {
  for (const shot of shots) await shoot(shot)
} finally {
  await browser.close()
  await server.close()
}

async function shoot({ out, url, size = '1920x1080', wait = 5000, eval: script }) {
  const [width, height] = size.split('x').map(Number)
  await page.setViewportSize({ width, height })
  if (url) await page.goto(new URL(url, server.resolvedUrls.local[0]).href)
  await page.waitForFunction('window.__ready', null, { timeout: Number(wait) }).catch(() => {
    console.log(`${page.url()} did not set window.__ready within ${wait} ms`)
  })
  const value = script && (await page.evaluate(script))
  if (value !== undefined) console.log(value)
  if (out !== '-') await page.screenshot({ path: out })
}

function complain(text) {
  console.log(text)
  process.exitCode = 1
}
