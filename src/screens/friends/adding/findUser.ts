import type { Person } from '@/conversation'
import { OnlineServicesUtils } from '@/utils/OnlineServicesUtils'

const service = new OnlineServicesUtils('online')

/** The account of a phone number, an e-mail address or a nickname; nothing when nobody has it, or nobody answers. */
export async function findUser(known: string, isPhone = /^\d{11}$/.test(known)): Promise<Person | undefined> {
  const found = (await service.getUserInfo(known, !isPhone)) || undefined
  return found?.nickname ? { id: found.userId, name: found.nickname } : undefined
}
