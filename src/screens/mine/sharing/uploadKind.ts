/*
 * Decides in which form something goes to the cloud: the ending of its file and the data type it
 * is filed under. The type of the list settles that, except for symbols, where the ending of the
 * item's name does.
 */
import type { DataType } from '@/bridge/EngineBridge'
import { extension } from '@/platform/files/path'
import { type MyDataItem, type MyDataType, types } from '../list/MyData'

export interface UploadKind {
  /** Of the file that is sent. */
  ending: string
  dataType: DataType
}

const kinds: Partial<Record<MyDataType, UploadKind>> = {
  [types.map]: { ending: 'zip', dataType: 'WORKSPACE' },
  [types.scene]: { ending: 'zip', dataType: 'WORKSPACE' },
  [types.data]: { ending: 'zip', dataType: 'PQB' },
  [types.mark]: { ending: 'zip', dataType: 'PQB' },
  [types.template]: { ending: 'zip', dataType: 'PQB' },
  [types.color]: { ending: 'ocs', dataType: 'COLORSCHEME' },
}
const symbolKinds: Record<string, DataType> = { sym: 'MARKERSYMBOL', lsl: 'LINESYMBOL', bru: 'FILLSYMBOL' }

/** What something is in the cloud; nothing for what has no place there. */
export function uploadKind(type: MyDataType, { name = '' }: MyDataItem): UploadKind | undefined {
  if (type !== types.symbol) return kinds[type]
  const ending = extension(name)
  // Object.hasOwn keeps an ending like "constructor" from matching what each object inherits.
  // "City.txt" gives undefined, which parcelOf turns into an error.
  return Object.hasOwn(symbolKinds, ending) ? { ending, dataType: symbolKinds[ending]! } : undefined
}
