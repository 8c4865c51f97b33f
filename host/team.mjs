import { homedir } from 'node:os'
import { join } from 'node:path'
import { installBroker } from '../service/installBroker.mjs'

// Starts Quorvi with accounts, shared data and chat for a team.
try {
  installBroker()
} catch (error) {
  console.error(/** @type {Error} */ (error).message)
  process.exit(1)
}
process.env.DATA ||= join(homedir(), 'quorvi-team')
await import('./start.mjs')
