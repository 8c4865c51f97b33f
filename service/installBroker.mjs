import { existsSync } from 'node:fs'
import { aptCommand, aptInstall } from '../host/aptInstall.mjs'

/** The program itself: the package's wrapper wants another user. */
export const brokerProgram = '/usr/lib/rabbitmq/bin/rabbitmq-server'
const packages = ['rabbitmq-server']
/** We run one of our own. These would listen on every network. */
const services = ['rabbitmq-server', 'epmd.socket']

/** Installs RabbitMQ, which carries the chat, where this may be done unasked. */
export function installBroker() {
  if (existsSync(brokerProgram)) return
  if (!aptInstall(packages, services))
    throw new Error(
      `Chat needs RabbitMQ. On Debian: ${aptCommand(packages)} && sudo systemctl disable --now ${services.join(' ')}`,
    )
}
