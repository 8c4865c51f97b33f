import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildApplication } from '../../host/build.mjs'
import { builtFolder } from '../../host/home.mjs'
import { passOn } from '../../host/passOn.mjs'
import { withSamples } from '../../host/samples.mjs'
import { giveOut } from '../../host/server.mjs'
import { forTeam } from '../../service/forTeam.mjs'
import { startGisServer } from '../fixtures/gisServer'
import { startMapServer } from '../fixtures/mapServer'
import { startPortal } from '../fixtures/portalServer'
import { buildPages } from './pages.mjs'

/** Listens on a free port of this machine and answers which. */
async function listen(/** @type {import('node:http').Server} */ server) {
  await new Promise((listening) => server.listen(0, '127.0.0.1', () => listening(undefined)))
  const address = server.address()
  if (!address || typeof address !== 'object') throw new Error('No port was free')
  return address.port
}

/**
 * Before the first journey: builds what changed and gives it out on two free ports, the second time with the service of a
 * team. Both pass calls on to a portal that everybody has an account with, and to servers of maps and analyses. Answers how to end it.
 */
export default async function giveOutToJourneys() {
  buildApplication()
  const pages = await buildPages()
  const [giveApplication, givePage] = [giveOut(builtFolder), giveOut(pages)]
  /** @type {import('node:http').RequestListener} */
  const give = (request, response) =>
    (request.url?.startsWith('/script/') ? givePage : giveApplication)(request, response)
  const portal = await startPortal()
  process.env.QUORVI_PORTAL = portal.address
  const maps = await startMapServer()
  process.env.QUORVI_MAPS = maps.address
  const gis = await startGisServer()
  process.env.QUORVI_GIS = gis.address
  const named = [portal.server, maps.server, gis.server]
  const server = createServer(passOn(named, give))
  process.env.QUORVI_ADDRESS = `http://localhost:${await listen(server)}`

  const folder = mkdtempSync(join(tmpdir(), 'quorvi-team-'))
  const service = await forTeam(folder, withSamples(give))
  const teamServer = createServer(passOn(named, service.answer)).on('upgrade', service.upgrade)
  process.env.QUORVI_TEAM = `http://localhost:${await listen(teamServer)}`
  process.env.QUORVI_TEAM_CODE = service.code
  process.env.QUORVI_TEAM_DATA = folder

  return async () => {
    for (const each of [server, teamServer]) {
      each.closeAllConnections()
      each.close()
    }
    portal.stop()
    maps.stop()
    gis.stop()
    await service.close()
    rmSync(pages, { recursive: true })
    rmSync(folder, { recursive: true, force: true })
  }
}
