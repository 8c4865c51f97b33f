import { spawn } from 'node:child_process'
import { randomBytes, randomInt } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { connect } from 'amqplib'
import { brokerProgram } from './installBroker.mjs'

/** @returns {Promise<boolean>} */
const isFree = (/** @type {number} */ port) =>
  new Promise((resolve) => {
    const server = createServer().once('error', () => resolve(false))
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)))
  })

/** The first of three free ports in a row, below those that outgoing calls take. */
async function freePorts() {
  for (;;) {
    const first = randomInt(10_000, 32_000)
    const are = await Promise.all([first, first + 1, first + 2].map(isFree))
    if (are.every(Boolean)) return first
  }
}

/**
 * Waits for a broker that is just starting, for a minute at the most. A line that breaks later only closes.
 * @param {string} address
 * @param {import('amqplib').SocketOptions} [options]
 */
export async function reachBroker(address, options) {
  const end = Date.now() + 60_000
  for (;;) {
    try {
      return (await connect(address, options)).on('error', () => {})
    } catch (error) {
      if (Date.now() > end) throw error
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
  }
}

/**
 * Runs RabbitMQ as an ordinary process with all its data in one folder, reachable from this computer alone. Its only
 * login is made here and never leaves the folder. It starts again when it breaks off, and ends with us however we end.
 * @param {string} folder
 */
export async function startBroker(folder) {
  if (!existsSync(brokerProgram)) throw new Error('Chat needs RabbitMQ: apt-get install rabbitmq-server')
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const keyFile = join(folder, 'key')
  // RabbitMQ takes the login from its settings only once, when it makes its data.
  if (!existsSync(keyFile)) await writeFile(keyFile, randomBytes(24).toString('hex'), { mode: 0o600 })
  const key = await readFile(keyFile, 'utf8')
  const port = await freePorts()
  const settings = [
    `listeners.tcp.1 = 127.0.0.1:${port}`,
    ...['default_user = quorvi', `default_pass = ${key}`],
    // Else it writes down each page that comes and goes, for years.
    ...['log.file.level = warning', 'log.file.rotation.size = 10000000', 'log.file.rotation.count = 2'],
  ]
  await writeFile(join(folder, 'rabbitmq.conf'), `${settings.join('\n')}\n`, { mode: 0o600 })
  await writeFile(join(folder, 'plugins'), '[].')
  const env = {
    ...process.env,
    HOME: folder,
    // Of a start that fails it would lie in the folder that we were started from.
    ERL_CRASH_DUMP: join(folder, 'erl_crash.dump'),
    ERL_EPMD_ADDRESS: '127.0.0.1',
    ERL_EPMD_PORT: String(port + 1),
    RABBITMQ_NODENAME: 'quorvi@localhost',
    RABBITMQ_MNESIA_BASE: join(folder, 'data'),
    RABBITMQ_LOG_BASE: join(folder, 'log'),
    RABBITMQ_CONFIG_FILE: join(folder, 'rabbitmq.conf'),
    RABBITMQ_ENABLED_PLUGINS_FILE: join(folder, 'plugins'),
    RABBITMQ_DIST_PORT: String(port + 2),
    RABBITMQ_SERVER_ADDITIONAL_ERL_ARGS: '-kernel inet_dist_use_interface {127,0,0,1}',
    // The script then becomes the broker, in place of standing between it and our signals.
    RUNNING_UNDER_SYSTEMD: 'true',
  }

  let isWanted = true
  /** @returns {() => Promise<unknown>} ends it */
  function keep(/** @type {string} */ command) {
    /** @type {import('node:child_process').ChildProcess} */
    let child
    const startAgain = () => void setTimeout(() => isWanted && start(), 1000)
    const start = () => {
      child = spawn('setpriv', ['--pdeathsig', 'TERM', command], { env, stdio: 'ignore' })
      // A computer that had no room for one more process may have it later.
      const isRunning = child.pid !== undefined
      child.on('error', () => isRunning || startAgain()).once('exit', startAgain)
    }
    start()
    return () =>
      new Promise((resolve) => {
        // It may be between its end and its next start.
        if (!child.pid || child.exitCode !== null || child.signalCode) return resolve(undefined)
        child.once('exit', resolve).kill()
        setTimeout(() => child.kill('SIGKILL'), 20_000).unref()
      })
  }
  // RabbitMQ would start this by itself, and leave it behind.
  const endNames = keep('epmd')
  const endBroker = keep(brokerProgram)
  const stop = async () => {
    isWanted = false
    await endBroker()
    await endNames()
  }

  const address = `amqp://quorvi:${key}@127.0.0.1:${port}?heartbeat=30`
  try {
    await (await reachBroker(address)).close()
    return { address, stop }
  } catch {
    await stop()
    throw new Error(`RabbitMQ doesn't start, see ${folder}/log`)
  }
}
