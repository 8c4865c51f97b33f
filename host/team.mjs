import { homedir } from 'node:os'
import { join } from 'node:path'
import { forgottenPassword } from '../service/forgottenPassword.mjs'
import { installBroker } from '../service/installBroker.mjs'

// Starts Quorvi with accounts, shared data and chat for a team. With `password NAME` it only makes a code for somebody who
// has forgotten theirs.
const { DATA = join(homedir(), 'quorvi-team') } = process.env
const [command, name = ''] = process.argv.slice(2)
try {
  if (command === 'password') {
    const code = await forgottenPassword(DATA, name)
    console.log(`${name} sets a new password with the code ${code}, for one hour: Login, “Forgot password?”`)
    process.exit()
  }
  if (command)
    throw new Error(`There is no “${command}”. For a forgotten password: npm run team -- password NAME`)
  installBroker()
} catch (error) {
  console.error(/** @type {Error} */ (error).message)
  process.exit(1)
}
process.env.DATA = DATA
await import('./start.mjs')
