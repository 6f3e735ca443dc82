import { createHash } from 'node:crypto'

/** The hashes by which a policy knows the contents of a document's elements of this name. */
const sourcesOf = (html, element) =>
  [...html.matchAll(new RegExp(`<${element}\\b[^>]*>(.*?)</${element}>`, 'gs'))]
    .map(([, content]) => `'sha256-${createHash('sha256').update(content).digest('base64')}'`)
    .join(' ')

/** Closes a built document to everything but its own script and style: no network, no fonts, no frames. */
const closed = (html) => {
  const policy = [
    "default-src 'none'",
    `script-src ${sourcesOf(html, 'script')}`,
    `style-src ${sourcesOf(html, 'style')}`,
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ')
  return html.replace(
    '<meta charset="utf-8">',
    (charset) => `${charset}\n    <meta http-equiv="Content-Security-Policy" content="${policy}">`,
  )
}

/** @returns {import('vite').Plugin} */
export const ownContentOnly = () => ({
  name: 'own-content-only',
  // Comes last, when script and style stand in the document.
  enforce: 'post',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'asset' && file.fileName.endsWith('.html'))
          file.source = closed(String(file.source))
      }
    },
  },
})
