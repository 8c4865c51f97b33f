import { rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { buildApplication } from '../../host/build.mjs'
import { builtFolder } from '../../host/home.mjs'
import { giveOut } from '../../host/server.mjs'
import { buildPages } from './pages.mjs'

/** Before the first journey: builds what changed and gives it out on a free port. Answers how to end it. */
export default async function giveOutToJourneys() {
  buildApplication()
  const pages = await buildPages()
  const [giveApplication, givePage] = [giveOut(builtFolder), giveOut(pages)]
  const server = createServer((request, response) =>
    (request.url?.startsWith('/script/') ? givePage : giveApplication)(request, response),
  )
  await new Promise((listening) => server.listen(0, '127.0.0.1', () => listening(undefined)))
  const address = server.address()
  if (!address || typeof address !== 'object') throw new Error('No port was free')
  process.env.QUORVI_ADDRESS = `http://localhost:${address.port}`
  return () => {
    server.closeAllConnections()
    server.close()
    rmSync(pages, { recursive: true })
  }
}
