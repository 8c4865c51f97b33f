import { contentServer } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { OnlineServicesUtils } from './OnlineServicesUtils'

interface Account {
  userType?: string
}

export type Cloud = ReturnType<typeof contentServer> & {
  /** What the addresses of its data begin with. */
  address: string
}

/** Where an account keeps what it shares: the team's service, or its portal. The guest has none. */
export function cloudOf(user: Account): Cloud | undefined {
  const kind = UserType.isOnlineUser(user) ? 'online' : UserType.isZandorUser(user) ? 'zandor' : undefined
  const address = kind && new OnlineServicesUtils(kind).serverUrl
  return address ? { ...contentServer(address), address } : undefined
}
