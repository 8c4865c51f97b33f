import { ConstPath } from '@/constants/ConstPath'
import { safeName } from '@/platform/files/safeName'

/** Where an account keeps its files, with a closing "/". Without a name it is the guest's. */
export function accountFolder(userName?: string): string {
  return `${ConstPath.UserPath}${safeName(userName || 'Customer')}/`
}
