import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { networkInterfaces } from 'node:os'
import { buildApplication } from './build.mjs'
import { builtFolder } from './home.mjs'
import { installPackages } from './install.mjs'
import { giveOut } from './server.mjs'

// Only this computer reaches the application unless HOST says otherwise.
const { HOST = '127.0.0.1', PORT = '8080', CERT, KEY } = process.env

try {
  installPackages()
  buildApplication()
} catch {
  // The command that failed has said why.
  process.exit(1)
}

const answer = giveOut(builtFolder)
const server =
  CERT && KEY
    ? createSecureServer({ cert: readFileSync(CERT), key: readFileSync(KEY) }, answer)
    : createServer(answer)

server.on('error', (/** @type {NodeJS.ErrnoException} */ error) => {
  if (error.code === 'EADDRINUSE')
    console.error(
      `Port ${PORT} is taken by another program. Choose another: PORT=${Number(PORT) + 1} npm start`,
    )
  else console.error(`Can't listen on ${HOST}, port ${PORT}: ${error.message}`)
  process.exit(1)
})

server.listen(Number(PORT), HOST, () => {
  const address = server.address()
  const port = address && typeof address === 'object' ? address.port : PORT
  for (const name of reachableNames())
    console.log(`Quorvi: ${CERT && KEY ? 'https' : 'http'}://${name}:${port}`)
  if (!isLocal(HOST) && !(CERT && KEY))
    console.log(
      'Browsers give files and position to other devices only over https: set CERT and KEY to the files of a certificate.',
    )
})

function isLocal(/** @type {string} */ name) {
  return name === 'localhost' || name === '::1' || name.startsWith('127.')
}

function reachableNames() {
  if (isLocal(HOST)) return ['localhost']
  if (HOST !== '0.0.0.0' && HOST !== '::') return [HOST]
  const own = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? [])
  return [
    'localhost',
    ...own.filter(({ family, internal }) => family === 'IPv4' && !internal).map((a) => a.address),
  ]
}
