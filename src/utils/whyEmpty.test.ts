/*
 * Checks what a list says to a guest, to an account without rows and to one with rows, while the
 * guest's stored work is faked.
 */
import { expect, test, vi } from 'vitest'
import { guest } from '@/constants/guest'
import { UserType } from '@/constants/UserType'
import { DataImportUtils } from './DataImportUtils/DataImportUtils'
import { whyEmpty } from './whyEmpty'

const anna = { userName: 'anna', userType: UserType.COMMON_USER }

test.each([
  ['a guest reads how to make some', [], guest, /^No data\n\nMap View › Mark$/],
  ['whoever made some before the login reads where they are', [], anna, /Log out to open it/],
  ['a list with rows says nothing', ['a mark'], anna, undefined],
])('marks: %s', async (_, rows, user, text) => {
  // The guest's case gets this dataset too, yet must read how to begin: stored work is looked up
  // only for accounts.
  vi.spyOn(DataImportUtils, 'getLocalData').mockResolvedValue([{ name: 'My Marks' }])
  const said = await whyEmpty(rows, user, 'LABEL')
  if (text) expect(said).toMatch(text)
  else expect(said).toBeUndefined()
})
