import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'

/** The program itself: the package's wrapper wants another user. */
export const brokerProgram = '/usr/lib/rabbitmq/bin/rabbitmq-server'

/** Installs RabbitMQ, which carries the chat, where this may be done unasked. */
export function installBroker() {
  if (existsSync(brokerProgram)) return
  const command = 'apt-get install -y --no-install-recommends rabbitmq-server'
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get'))
    throw new Error(`Chat needs RabbitMQ. On Debian: sudo ${command}`)
  console.log('Installing RabbitMQ.')
  // We run one of our own. The package's service would listen on every network.
  if (existsSync('/run/systemd/system')) execSync('systemctl mask rabbitmq-server epmd.socket')
  execSync(`apt-get update -q && ${command}`, {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
}
