import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { findAccount, oneTimeCode } from './accounts.mjs'
import { readRecords } from './records.mjs'

/**
 * What to tell somebody who has forgotten a password: only who can read the service's folder learns it. The service may run
 * meanwhile.
 * @param {string} folder
 * @param {string} name
 */
export async function forgottenPassword(folder, name) {
  /** @type {{ records: Map<string, import('./accounts.mjs').Account> }} */
  const { records } = await readRecords(join(folder, 'accounts'))
  const account = findAccount([...records.values()], name)
  if (!account) throw new Error(`Nobody in ${folder} is called “${name}”.`)
  return oneTimeCode(readFileSync(join(folder, 'key'), 'utf8'), account)
}
