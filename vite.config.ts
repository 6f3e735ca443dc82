import { defineConfig } from 'vite'
import { viteSingleFile } from 'vite-plugin-singlefile'
import { builtPage } from './tools/built-page.mjs'
import { ownContentOnly } from './tools/content-policy.mjs'

/** Serves every page under its folder's name; builds page/engine.html into one self-contained document. */
export default defineConfig(({ command }) => ({
  root: command === 'build' ? 'page' : '.',
  appType: 'mpa',
  plugins: [viteSingleFile(), ownContentOnly(), builtPage()],
  build: {
    outDir: '../dist',
    emptyOutDir: true,
    modulePreload: false,
    rolldownOptions: { input: 'page/engine.html' },
  },
}))
