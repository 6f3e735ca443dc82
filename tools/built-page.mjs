import { build } from 'vite'

const MODULE = 'dist/engine.html?raw'

/** The embedded document as it is built from the sources of this moment, whatever lies in `dist`. */
const builtNow = async () => {
  const { output } = await build({ configFile: 'vite.config.ts', logLevel: 'warn', build: { write: false } })
  return output.find(({ fileName }) => fileName === 'engine.html').source
}

/**
 * Gives that document to pages, which embed it under /engine.html, and to tests, which import it.
 * @returns {import('vite').Plugin}
 */
export const builtPage = () => ({
  name: 'built-page',
  apply: 'serve',
  enforce: 'pre',
  resolveId: (id) => (id.endsWith(MODULE) ? `\0${MODULE}` : null),
  load: async (id) => (id === `\0${MODULE}` ? `export default ${JSON.stringify(await builtNow())}` : null),
  configureServer({ middlewares }) {
    middlewares.use('/engine.html', (_request, response, next) => {
      builtNow().then((page) => response.setHeader('Content-Type', 'text/html').end(page), next)
    })
  },
})
