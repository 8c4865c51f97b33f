import { existsSync } from 'node:fs'
import { aptCommand, aptInstall } from '../host/aptInstall.mjs'

/** The program itself: the package's wrapper wants another user. */
export const brokerProgram = '/usr/lib/rabbitmq/bin/rabbitmq-server'
const packages = ['rabbitmq-server']

/** Installs RabbitMQ, which carries the chat, where this may be done unasked. */
export function installBroker() {
  if (existsSync(brokerProgram)) return
  // We run one of our own. The package's services would listen on every network.
  if (!aptInstall(packages, ['rabbitmq-server', 'epmd.socket']))
    throw new Error(`Chat needs RabbitMQ. On Debian: ${aptCommand(packages)}`)
}
