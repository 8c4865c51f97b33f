/*
 * Logs why rows couldn't be loaded and tells the user, with separate words for data that wasn't
 * found.
 */
import { words } from '@/language'
import { Toast } from '@/utils/toast'

export function tellFault(error: unknown): void {
  const { DATA_DELETED, ROWS_NOT_LOADED } = words().Application
  console.error(`Rows of an attribute table can't be loaded: ${error}`)
  Toast.show((error as Error).name === 'NotFound' ? DATA_DELETED : ROWS_NOT_LOADED)
}
