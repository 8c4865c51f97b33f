import { keyOf, oneTimeCode } from './codes.mjs'
import { findPerson } from './people.mjs'

/**
 * What to tell somebody who has forgotten a password: only who can read the service's folder learns it. The service may run
 * meanwhile.
 * @param {string} folder
 * @param {string} name
 */
export async function forgottenPassword(folder, name) {
  const account = await findPerson(folder, name)
  return oneTimeCode(keyOf(folder), account)
}
