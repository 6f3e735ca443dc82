import { defineConfig } from 'vite'
import { viteSingleFile } from 'vite-plugin-singlefile'

/** Serves every page under its folder's name; builds page/engine.html into one self-contained document. */
export default defineConfig(({ command }) => ({
  root: command === 'build' ? 'page' : '.',
  appType: 'mpa',
  plugins: [viteSingleFile()],
  build: {
    outDir: '../dist',
    emptyOutDir: true,
    modulePreload: false,
    rolldownOptions: { input: 'page/engine.html' },
  },
}))
