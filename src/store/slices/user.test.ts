/*
 * Runs the user operations on a fresh store with the credential bridge mocked, and compares after
 * each step what the state shows with what is handed over for storing.
 */
import { expect, test, vi } from 'vitest'
import { ConfigUtils } from '@/bridge/EngineBridge'
import { createAppStore } from '../createAppStore'
import { deleteUser, setUser, setUsers } from './user'

test('accounts are listed once, the newest first, and no password stays with them', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const record = vi.spyOn(ConfigUtils, 'recordUsers').mockResolvedValue(true)
  const { dispatch, getState } = createAppStore().store
  const account = (userName: string) => ({ userName, userType: 'common_user' })
  await dispatch(setUsers([{ ...account('anna'), password: 'old' }, account('ben')]))
  await dispatch(setUser({ ...account('ben'), password: 's3cret' }))

  expect(getState().user).toEqual({ currentUser: account('ben'), users: [account('ben'), account('anna')] })
  // The password that came with this call is passed on; the older account lost its own in
  // setUsers, so it goes without.
  expect(record).toHaveBeenLastCalledWith([{ ...account('ben'), password: 's3cret' }, account('anna')])

  await dispatch(deleteUser(getState().user.users[1]!))
  expect(getState().user.users).toEqual([account('ben')])
  expect(record).toHaveBeenLastCalledWith([account('ben')])
})
