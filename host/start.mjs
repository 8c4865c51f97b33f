import { X509Certificate } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { createSecureContext } from 'node:tls'
import { buildApplication } from './build.mjs'
import { byName } from './byName.mjs'
import { certificateNews, endOf, tellCertificateEnd } from './certificateNews.mjs'
import { createHost } from './createHost.mjs'
import { builtFolder } from './home.mjs'
import { installPackages } from './install.mjs'
import { outliveFaults } from './outliveFaults.mjs'
import { namedServers, passOn } from './passOn.mjs'
import { reachableNames } from './reachableNames.mjs'
import { withSamples } from './samples.mjs'
import { giveOut } from './server.mjs'

// Only this computer reaches the application unless HOST says otherwise; NAMES are others that it goes by.
// SERVERS names those that pages may call through us; DATA is the folder of a team's own service, in which each account may
// keep ROOM gigabytes.
const {
  HOST = '127.0.0.1',
  PORT = '8080',
  CERT,
  KEY,
  NAMES = '',
  SERVERS = '',
  DATA,
  ROOM = '20',
} = process.env

if (!/^\d+$/.test(PORT) || Number(PORT) > 65535)
  stop(`PORT=${PORT} is no port: name a number from 1 to 65535.`)
if (!(Number(ROOM) > 0)) stop(`ROOM=${ROOM} is no number of gigabytes, such as 20.`)
let certificate = CERT || KEY ? await orStop(readCertificate) : undefined
const servers = await orStop(() => namedServers(SERVERS))

try {
  installPackages()
  buildApplication()
} catch {
  // The command that failed has said why.
  process.exit(1)
}

const application = withSamples(giveOut(builtFolder))
// Only a team's host fetches what its service needs.
const service =
  DATA &&
  (await orStop(async () =>
    (await import('../service/forTeam.mjs')).forTeam(DATA, application, Number(ROOM) * 2 ** 30),
  ))
const answer = byName(
  [HOST, ...NAMES.split(/[\s,]+/)],
  passOn(
    servers,
    tellCertificateEnd(() => certificate && endOf(certificate.cert), service ? service.answer : application),
  ),
)
const server = createHost(answer, certificate)
if (service) server.on('upgrade', service.upgrade)

// Certificates are made anew weeks before they end.
if ('setSecureContext' in server)
  setInterval(() => {
    try {
      certificate = readCertificate()
      server.setSecureContext(certificate)
    } catch (error) {
      console.warn(/** @type {Error} */ (error).message)
    }
    warnOfEnd()
  }, 24 * 3_600_000).unref()

server.on('error', (/** @type {NodeJS.ErrnoException} */ error) => {
  if (server.listening) return console.warn(`A connection can't be taken in: ${error.message}`)
  if (error.code === 'EADDRINUSE')
    stop(
      `Port ${PORT} is taken by another program. Choose another: PORT=${Number(PORT) + 1} npm ${DATA ? 'run team' : 'start'}`,
    )
  stop(`Can't listen on ${HOST}, port ${PORT}: ${error.message}`)
})

server.listen(Number(PORT), HOST, () => {
  outliveFaults()
  const address = server.address()
  const port = address && typeof address === 'object' ? address.port : PORT
  for (const name of reachableNames(HOST))
    console.log(`Quorvi: ${certificate ? 'https' : 'http'}://${name}:${port}`)
  if (service) {
    console.log(`Colleagues register with the code ${service.code}`)
    service.startChat().then(
      () => console.log('Chat is ready.'),
      (error) => console.log(`There is no chat: ${error.message}`),
    )
  }
  if (!isLocal(HOST) && !certificate)
    console.log(
      'Browsers give files and position to other devices only over https: set CERT and KEY to the files of a certificate. README.md says how to get one.',
    )
  warnOfEnd()
  if (certificate && hasSignedItself(certificate.cert))
    console.log(
      'This certificate has signed itself: without a network, Quorvi only starts on devices that trust it. README.md says how they do.',
    )
})

for (const end of ['SIGTERM', 'SIGINT'])
  process.once(end, async () => {
    // What is on its way may arrive. Whoever talks never ends by itself.
    const ended = new Promise((resolve) => server.close(resolve))
    await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, 2000))])
    server.closeAllConnections()
    if (service) await service.close()
    process.exit()
  })

/** @template Answer @param {() => Answer | Promise<Answer>} work */
async function orStop(work) {
  try {
    return await work()
  } catch (error) {
    return stop(/** @type {Error} */ (error).message)
  }
}

/** @returns {never} */
function stop(/** @type {string} */ reason) {
  console.error(reason)
  process.exit(1)
}

function readCertificate() {
  if (!CERT || !KEY)
    throw new Error('A certificate needs two files: CERT=quorvi.crt KEY=quorvi.key npm start')
  try {
    const files = { cert: readFileSync(CERT), key: readFileSync(KEY) }
    createSecureContext(files)
    return files
  } catch (error) {
    throw new Error(
      `The certificate in ${CERT} and ${KEY} can't be used: ${/** @type {Error} */ (error).message}`,
    )
  }
}

function warnOfEnd() {
  const news = certificate && certificateNews(endOf(certificate.cert))
  if (news) console.warn(news)
}

function hasSignedItself(/** @type {Buffer} */ file) {
  const certificate = new X509Certificate(file)
  return certificate.checkIssued(certificate)
}

function isLocal(/** @type {string} */ name) {
  return name === 'localhost' || name === '::1' || name.startsWith('127.')
}
