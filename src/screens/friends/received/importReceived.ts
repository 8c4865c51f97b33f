import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { CoworkSession, type FileContent, MsgConstant } from '@/conversation'
import { arrangeLayers } from '@/screens/map/toolbar/tools/addData/arrangeLayers'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { asks } from '../asks'
import { importDataset } from './importDataset'
import { importLayer } from './importLayer'
import { importMap } from './importMap'

/** Asks whether a map, layer or dataset that has come shall be imported, and does so. */
export async function importReceived({ type, message }: FileContent): Promise<void> {
  const { IMPORT_CONFIRM, OPENCOWORKFIRST } = words().Friends
  const { filePath, datasourceAlias = '' } = message
  if (type === MsgConstant.MSG_MAP) {
    if (await asks(IMPORT_CONFIRM)) await told(() => importMap(filePath))
    return
  }
  if (CoworkSession.coworkId) return Toast.show(words().Friends.ONLINECOWORK_DISABLE_OPERATION)
  // Layers and datasets belong into a map, and the conversation has one only while people work together.
  if (!GLOBAL.coworkMode || !(await OMap.isAnyMapOpened().catch(() => false))) {
    if (await asks(OPENCOWORKFIRST)) NavigationService.navigate('SelectModule')
    return
  }
  if (!(await asks(IMPORT_CONFIRM))) return
  const { userName = '' } = store.getState().user.currentUser
  await told(async () => {
    if (type === MsgConstant.MSG_DATASET) return importDataset(filePath, datasourceAlias, userName)
    const isImported = await importLayer(filePath)
    if (isImported) await arrangeLayers(false)
    return isImported
  })
}

/** Says that something was imported only when something was. */
async function told(work: () => Promise<boolean>): Promise<void> {
  const { IMPORT_DATA, IMPORT_SUCCESS, IMPORT_FAIL } = words().Friends
  GLOBAL.Loading?.setLoading(true, IMPORT_DATA)
  const isImported = await work().catch((error) => {
    console.warn(`What was received can't be imported: ${error}`)
    return false
  })
  GLOBAL.Loading?.setLoading(false)
  Toast.show(isImported ? IMPORT_SUCCESS : IMPORT_FAIL)
}
