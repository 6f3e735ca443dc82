import { build } from 'vite'

const PAGE = 'dist/engine.html?raw'

/**
 * Gives tests the embedded document as it is built from the sources of this moment, whatever lies in `dist`.
 * @returns {import('vite').Plugin}
 */
export const builtPage = () => ({
  name: 'built-page',
  enforce: 'pre',
  resolveId: (id) => (id.endsWith(PAGE) ? `\0${PAGE}` : null),
  async load(id) {
    if (id !== `\0${PAGE}`) return null
    const { output } = await build({
      configFile: 'vite.config.ts',
      logLevel: 'warn',
      build: { write: false },
    })
    const page = output.find(({ fileName }) => fileName === 'engine.html')
    return `export default ${JSON.stringify(page.source)}`
  },
})
