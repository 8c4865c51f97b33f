import type { DataType } from '@/bridge/EngineBridge'
import { readableName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { FileTools } from '@/utils/FileTools'
import type { MyDataList, MyDataRow, MyDataType } from '../list/MyData'
import { uploadKind } from './uploadKind'

/** Something that is to be shared. Its file is written when a target wants it; what can't be written rejects. */
export interface Parcel {
  type: MyDataType
  /** Without an ending. */
  name: string
  /** Writes the file into a folder, under a name that is free there, and answers its path. Tells what isn't in it. */
  write(folder?: string, tell?: (missing: string) => void): Promise<string>
  /** The same for the cloud, where some kinds travel in another form. */
  writeForCloud(tell?: (missing: string) => void): Promise<{ path: string; fileName: string; type: DataType }>
}

/** Nobody else writes there. Whoever has sent the file deletes the folder, else it goes at the next start. */
const ownFolder = () => `${unfinishedFolder}/share-${crypto.randomUUID()}`

export function parcelOf(list: MyDataList, rows: MyDataRow[], name: string, ending: string): Parcel {
  const fileName = readableName(name)
  async function write(
    folder: string,
    as: string,
    exportData: MyDataList['exportData'],
    tell?: (missing: string) => void,
  ): Promise<string> {
    const path = `${folder}/${await DataImportUtils.getAvailableFileName(folder, fileName, as)}`
    if (!(await exportData(rows, await FileTools.appendingHomeDirectory(path), name, tell)))
      throw new Error('the list said no')
    return path
  }
  return {
    type: list.type,
    name,
    write: (folder = ownFolder(), tell) => write(folder, ending, list.exportData, tell),
    async writeForCloud(tell) {
      const kind = uploadKind(list.type, rows[0]!.item)
      if (!kind) throw new Error('This has no place in the cloud')
      const path = await write(ownFolder(), kind.ending, list.exportForCloud ?? list.exportData, tell)
      return { path, fileName: readableName(`${name}.${kind.ending}`), type: kind.dataType }
    },
  }
}
