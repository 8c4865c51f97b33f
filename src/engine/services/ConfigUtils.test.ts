/*
 * Checks that createConfigUtils points the session at the first account's folder, and that a
 * second instance over the same records finds it again.
 */
import { expect, test } from 'vitest'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { createConfigUtils } from './ConfigUtils'

test('the first account of the list is the one whose folder is used, also after a restart', async () => {
  const records = memoryKeyValueStore()
  let folder = ''
  const session = {
    setAccount(path: string) {
      folder = path
    },
  }
  const device = createConfigUtils(session, records)
  // The list is evaluated in order, so folder is read only after getUsers has set it.
  expect([await device.getUsers(), folder]).toEqual([[], '/Quorvi/User/Customer'])
  const accounts = ['anna', 'Customer'].map((userName) => ({ userName, userType: 'online' }))
  await device.recordUsers(accounts)
  await device.recordApplets('anna', ['MAP_EDIT'])
  // Emptied so that the next path can only come from the new instance.
  folder = ''
  const again = createConfigUtils(session, records)
  expect([await again.getUsers(), folder]).toEqual([accounts, '/Quorvi/User/anna'])
  expect([await again.getApplets('anna'), await again.getApplets('ben')]).toEqual([['MAP_EDIT'], null])
  // The slash becomes %2F, so the name stays a single folder.
  await again.recordUsers([{ userName: '../anna', userType: 'online' }])
  expect(folder).toBe('/Quorvi/User/..%2Fanna')
})
