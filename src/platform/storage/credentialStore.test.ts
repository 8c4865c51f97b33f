/*
 * Runs the credential store over records in memory, with real encryption, and looks at both its
 * answers and what it leaves in the records.
 */
import { expect, test } from 'vitest'
import { createCredentialStore } from './credentialStore'
import { memoryKeyValueStore } from './keyValueStore'

test('a password belongs to one account on one server and is never stored in the clear', async () => {
  const records = memoryKeyValueStore()
  const anna = { userType: 'Zandor_common_user', userName: 'anna', serverUrl: 'https://one.example/' }
  await createCredentialStore(records).keep(anna, 'p&ss wörd')

  // A new store has no key in memory yet and must find the kept one among the records.
  const later = createCredentialStore(records)
  expect(await later.password(anna)).toBe('p&ss wörd')
  expect(await later.password({ ...anna, serverUrl: 'https://two.example' })).toBeUndefined()
  expect(await later.password({ ...anna, userType: 'common_user' })).toBeUndefined()

  const kept = await Promise.all(
    (await records.keys()).map((key) => records.get<{ data?: ArrayBuffer }>(key)),
  )
  // The key's own record has no data and decodes to an empty text.
  const texts = kept.map((record) => new TextDecoder().decode(record?.data))
  expect(texts.join()).not.toContain('wörd')

  await later.forget(anna)
  expect(await later.password(anna)).toBeUndefined()
})
