import type { OnlineDataItem } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { OnlineServicesUtils } from '@/utils/OnlineServicesUtils'

/** Where an account looks for what others have published: on its portal, else on the team's service. */
export const publicServer = (user: { userType?: string }) =>
  new OnlineServicesUtils(UserType.isZandorUser(user) ? 'zandor' : 'online')

export const titleOf = ({ fileName }: Pick<OnlineDataItem, 'fileName'>): string =>
  fileName.replace(/\.[^.]*$/, '') || fileName

/** "2020/1/5 09:07", in the time of this device. */
export function changedAt(milliseconds: number): string {
  const time = new Date(milliseconds)
  const clock = [time.getHours(), time.getMinutes()].map((part) => String(part).padStart(2, '0'))
  return `${time.getFullYear()}/${time.getMonth() + 1}/${time.getDate()} ${clock.join(':')}`
}

export function itemSize(bytes: number): string {
  const megabytes = bytes / 1024 / 1024
  return megabytes > 0.1 ? `${megabytes.toFixed(2)}MB` : `${(bytes / 1024).toFixed(2)}K`
}
