import { safeName } from '@/platform/files/safeName'
import type { Account } from '@/platform/storage/credentialStore'
import { browserKeyValueStore, type KeyValueStore } from '@/platform/storage/keyValueStore'
import type { DeviceSession } from '../session'
import { users as userFolder } from '../workspace/usersFolder'

/** An account that has logged in on this device, without its password. */
export interface DeviceUser extends Account {
  [more: string]: unknown
}

/**
 * What the device remembers of its accounts. The first one is current, so its folder is where the engine keeps
 * maps and data.
 */
export function createConfigUtils(
  session: Pick<DeviceSession, 'setAccount'>,
  records: KeyValueStore = browserKeyValueStore('device'),
) {
  const follow = (users: DeviceUser[]) =>
    session.setAccount(`${userFolder}/${safeName(users[0]?.userName || 'Customer')}`)
  const applets = (userName: string) => `applets:${userName}`

  return {
    async recordUsers(users: DeviceUser[] = []) {
      follow(users)
      await records.set('users', users)
      return true
    },
    async getUsers() {
      const users = (await records.get<DeviceUser[]>('users')) ?? []
      follow(users)
      return users
    },
    async recordApplets(userName: string, keys: string[] = []) {
      await records.set(applets(userName), keys)
      return true
    },
    getApplets: async (userName: string) => (await records.get<string[]>(applets(userName))) ?? null,
    async loginRecord(record: unknown) {
      await records.set('login', record)
      return true
    },
  }
}
