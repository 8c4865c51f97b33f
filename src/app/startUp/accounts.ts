import { ConfigUtils } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { guest } from '@/constants/guest'
import { setMapModule, setUser, setUsers, store } from '@/store'
import { mapModuleKeys, mapModules } from '../mapModules/configurations'

/**
 * Brings back the accounts of this device; the one used last is the current one. On a new device that is the guest, and
 * also while the accounts can't be read: then nothing is written, so that they are there the next time.
 */
export async function loadAccounts(): Promise<boolean> {
  const users = await ConfigUtils.getUsers()
  if (users?.length === 0) await store.dispatch(setUser(guest))
  else await store.dispatch(setUsers(users ?? [guest]))
  await loadMapModules(users?.[0]?.userName ?? guest.userName)
  return users !== undefined
}

/** Gives Home the map modules that an account has enabled: all that come with the application, and its own. */
export async function loadMapModules(userName: string): Promise<void> {
  const stored = await ConfigUtils.getApplets(userName)
  const isNew = stored === null || (userName === guest.userName && stored?.length === 0)
  if (isNew) await ConfigUtils.recordApplets(userName, [...mapModuleKeys])
  const keys = new Set<string>([...Object.values(ChunkType), ...(stored ?? [])])
  const enabled = [...keys].flatMap((key) => mapModules.filter((module) => module.key === key))
  await store.dispatch(setMapModule(enabled))
}
