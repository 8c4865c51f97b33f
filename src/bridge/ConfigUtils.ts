import { type Account, credentialStore } from '@/platform/storage/credentialStore'
import { forward, guardAnswer } from './operations'
import { native } from './registry'

/** An account that has logged in on this device. */
export interface UserRecord extends Account {
  password?: string
  [more: string]: unknown
}

const isSame = (one: Account, other: Account) =>
  one.userType === other.userType && one.userName === other.userName && one.serverUrl === other.serverUrl

/** What the device remembers of its accounts. Passwords are kept apart, in the credential store alone. */
export const ConfigUtils = {
  ...guardAnswer('ConfigUtils', {
    /** The newest first: it is the current user at the next start. */
    async recordUsers(users: UserRecord[] = []) {
      const before: UserRecord[] = await native('ConfigUtils').getUsers()
      for (const user of before ?? [])
        if (!users.some((other) => isSame(user, other))) await credentialStore.forget(user)
      for (const user of users) if (user.password) await credentialStore.keep(user, user.password)
      return native('ConfigUtils').recordUsers(users.map(({ password, ...record }) => record))
    },
    async getUsers(): Promise<UserRecord[]> {
      const users: UserRecord[] = await native('ConfigUtils').getUsers()
      return Promise.all(
        (users ?? []).map(async (user) => ({ ...user, password: await credentialStore.password(user) })),
      )
    },
    recordApplets: async (userName: string, applets: string[] = []) =>
      native('ConfigUtils').recordApplets(userName, applets),
    /** null when the account has no list of its own. */
    getApplets: async (userName: string): Promise<string[] | null> =>
      (await native('ConfigUtils').getApplets(userName)) || null,
  }),
  ...forward('ConfigUtils', { loginRecord: [] }),
}
