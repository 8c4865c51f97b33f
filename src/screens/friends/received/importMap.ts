import { OMap } from '@/bridge/EngineBridge'
import { me } from '@/conversation/currentUser'
import { getLayers, store } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { unpacked } from './unpacked'

/** Takes what an archive has of some kinds into the account. True when there was any. */
const importKinds =
  (...fileTypes: string[]) =>
  (archive: string) =>
    unpacked(archive, async (folder) => {
      let isImported = false
      for (const item of await DataImportUtils.getExternalData(folder))
        if (fileTypes.includes(item.fileType) && (await DataImportUtils.importExternalData(me(), item)))
          isImported = true
      return isImported
    })

export const importMap = importKinds('workspace')

const importModelOrMarks = importKinds('aimodel', 'datasource')

/** Models, and marks in a datasource of their own. A map that is open beside the conversation shows these at once. */
export async function importOwn(archive: string): Promise<boolean> {
  const isImported = await importModelOrMarks(archive)
  if (isImported && (await OMap.openTaggingDataset(me().userName))) await store.dispatch(getLayers())
  return isImported
}
