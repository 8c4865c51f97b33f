/*
 * Ends the session of the current account and puts the guest in its place. The steps depend on
 * their order: the workspace is closed while its user is still current, and the guest's is opened
 * only after the switch.
 */
import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { closeWorkspace, deleteUser, openWorkspace, setUser, store, type UserRecord } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { defaultWorkspace } from './defaultWorkspace'
import { guest } from './startUp/accounts'

/**
 * A service that can't be reached leaves a warning and doesn't stop the steps on this device.
 */
const quietly = (work: Promise<unknown>) => void work.catch((error) => console.warn(String(error)))

/** Takes the current account off this device; its maps and data stay. The guest goes on at Home. */
export async function logOut(): Promise<void> {
  // Read once at the start, since the store holds the guest later on.
  const user = store.getState().user.currentUser as UserRecord
  if (UserType.isOnlineUser(user)) quietly(OOnlineService.logout())
  else if (UserType.isZandorUser(user)) quietly(OZandorService.logout())
  await store.dispatch(closeWorkspace())
  quietly(OOnlineService.removeCookie())
  await store.dispatch(deleteUser(user))
  await store.dispatch(setUser(guest))
  NavigationService.popToTop()
  await store.dispatch(openWorkspace({ server: await defaultWorkspace(guest.userName) }))
}
