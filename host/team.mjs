/*
 * Runs a team's server, or one administrative command on its data. A command is looked up, the
 * folder is checked, the process takes on the identity of the folder's owner, and it exits once
 * the work is done. Without a command the broker is installed and start.mjs takes over in this
 * same process, finding the folder in DATA.
 */
import { existsSync, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { newTeamCode } from '../service/codes.mjs'
import { forgottenPassword } from '../service/forgottenPassword.mjs'
import { installBroker } from '../service/installBroker.mjs'
import { closeAccount, listPeople } from '../service/people.mjs'

// Starts Quorvi with accounts, shared data and chat for a team. With a command it only does what that says, also beside a
// team's server that runs.
const { DATA = join(homedir(), 'quorvi-team') } = process.env
const [command, ...words] = process.argv.slice(2)
/**
 * A name may contain spaces without quotes: "remove Ann Lee" gives "Ann Lee".
 */
const name = words.join(' ')

/** @type {Record<string, () => Promise<void>>} */
const commands = {
  async people() {
    const people = await listPeople(DATA)
    if (people.length > 0) console.table(people)
    else console.log(`Nobody has registered yet in ${DATA}.`)
  },
  async remove() {
    // False means that the closing is only noted, and happens at the next start.
    const isClosed = await closeAccount(DATA, name)
    console.log(
      isClosed
        ? `The account of ${name} is closed. Files that it had lie in ${join(DATA, 'closed')} until you delete them.`
        : `The server doesn't run. It closes the account of ${name} as soon as it starts.`,
    )
  },
  async code() {
    console.log(`Colleagues register with the code ${newTeamCode(DATA)} from now on.`)
  },
  async password() {
    const code = await forgottenPassword(DATA, name)
    console.log(`${name} sets a new password with the code ${code}, for one hour: Login, “Forgot password?”`)
  },
}

try {
  if (command) {
    // Looks at own properties only, so that a word like "toString" is no command.
    const run = Object.hasOwn(commands, command) ? commands[command] : undefined
    if (!run)
      throw new Error(
        `There is no “${command}”, but people, remove NAME, code and password NAME: npm run team -- people`,
      )
    // The file "key" marks a team's folder. Checked first, because actAsOwner reads the folder and
    // would fail less clearly if it didn't exist.
    if (!existsSync(join(DATA, 'key')))
      throw new Error(
        `No team has its data in ${DATA}. Name the right folder: DATA=… npm run team -- ${command}`,
      )
    actAsOwner()
    await run()
    // Also keeps a command from going on to start a server below.
    process.exit()
  }
  installBroker()
} catch (error) {
  console.error(/** @type {Error} */ (error).message)
  process.exit(1)
}
// start.mjs reads DATA while it loads, so the default has to be set before, and the import must
// stay dynamic.
process.env.DATA = DATA
await import('./start.mjs')

/** What root writes into the folder, the server couldn't read. */
function actAsOwner() {
  const { uid, gid } = statSync(DATA)
  if (process.getuid?.() !== 0) return
  // The group goes first: once the user is no longer root, the process may not change its group.
  // Windows has none of these functions, hence the question marks.
  process.setgid?.(gid)
  process.setuid?.(uid)
}
