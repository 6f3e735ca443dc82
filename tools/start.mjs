// Serves the pages, and names the one to open.
import { createServer } from 'vite'

const START = '/player/'

const server = await createServer({ logLevel: 'warn' })
await server.listen()
console.log(new URL(START, server.resolvedUrls.local[0]).href)
