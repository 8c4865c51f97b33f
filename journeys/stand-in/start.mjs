/*
 * Builds the application and serves it on this machine alone, with requests under /online/
 * answered from a folder of samples.
 */
import { createServer } from 'node:http'
import { join } from 'node:path'
import { buildApplication } from '../../host/build.mjs'
import { builtFolder, home } from '../../host/home.mjs'
import { giveOut } from '../../host/server.mjs'
import { withOnlineService } from './onlineService.mjs'

// Shows the application together with sample data to fetch: `node journeys/stand-in/start.mjs`.
buildApplication()
const port = Number(process.env.PORT ?? 8081)
const samples = join(home, 'journeys/stand-in/samples')
// Each sample takes about four seconds, in ten parts of 400 ms, so its progress can be watched.
createServer(withOnlineService(samples, giveOut(builtFolder), { pace: 4000 })).listen(port, '127.0.0.1', () =>
  console.log(`Quorvi with sample data: http://localhost:${port}`),
)
