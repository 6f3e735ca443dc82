import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { builtPage } from './tools/built-page.mjs'
import { launchOptions } from './tools/chromium.mjs'

/** The longest tests take 4 to 10 s on an idle machine, and must pass on a busy one. */
const testTimeout = 60_000

/** Plain functions are tested in Node; whatever draws or measures text, in a real Chromium. */
export default defineConfig({
  test: {
    reporters: ['default', './tools/tally-reporter.ts'],
    projects: [
      {
        test: {
          name: 'node',
          testTimeout,
          include: ['test/**/*.test.ts'],
          exclude: ['test/**/*.browser.test.ts'],
        },
      },
      {
        plugins: [builtPage()],
        test: {
          name: 'browser',
          testTimeout,
          include: ['test/**/*.browser.test.ts'],
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
          browser: {
            enabled: true,
            headless: true,
            provider: playwright({ launchOptions: launchOptions('test/fonts.conf') }),
            instances: [{ browser: 'chromium' }],
            viewport: { width: 1920, height: 1080 },
            screenshotFailures: false,
          },
        },
      },
    ],
  },
})
