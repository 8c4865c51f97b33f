import { words } from '@/language'
import { Toast } from '@/utils/toast'

export function tellFault(error: unknown): void {
  console.error(`Rows of an attribute table can't be loaded: ${error}`)
  Toast.show(words().Application.ROWS_NOT_LOADED)
}
