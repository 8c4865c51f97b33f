/** What screens share. Read it with `useStore`, change it by handing an operation to `store.dispatch`. */
import { useSelector } from 'react-redux'
import { cloneObj } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { createAppStore } from './createAppStore'
import type { RootState } from './models'

export { changeAccount } from './changeAccount'
export { clearMapData, endMap, forgetMap } from './endMap'
export { fetchFromCloud, isFetching, stopFetching } from './fetchFromCloud'
export { isTransferring } from './isTransferring'
export { logOut } from './logOut'
export type { RootState } from './models'
export type { Done, Operation } from './Operation'
export type { Persistor } from './persist'
export { StoreProvider } from './StoreProvider'
export * from './settingMenus'
export { type ShareRequest, shareToCloud, stopSharing } from './shareToCloud'
export type { AnalystParams } from './slices/analyst'
export { setAnalystParams } from './slices/analyst'
export { type AppConfigState, setModules, setOldMapModule } from './slices/appConfig'
export { removeBackAction, setBackAction } from './slices/backActions'
export {
  addChat,
  type ChatRecord,
  type Conversation,
  type Conversations,
  editChat,
  receiveChat,
  type StoredMessage,
  setConsumer,
  setCoworkNewMessage,
} from './slices/chat'
export { type CollectionState, setCollectionInfo } from './slices/collection'
export { addInvite, type CoworkInvitation, deleteInvite } from './slices/cowork'
export { type DeviceRecord, setShow } from './slices/device'
export {
  type Download,
  type DownloadOptions,
  deleteDownloadFile,
  downloadFile,
  setIgnoreDownload,
} from './slices/down'
export { type ImportItem, setImportItem } from './slices/externalData'
export { type SearchEntry, setMapSearchHistory } from './slices/histories'
export {
  type AttributeRow,
  type CurrentLayer,
  clearAttributeHistory,
  getLayers,
  type HistoryAnswer,
  type HistoryRequest,
  type LayerRequest,
  refreshLayer3dList,
  type SceneLayer,
  type SceneSection,
  type SelectedObjects,
  setAnalystLayer,
  setAttributeHistory,
  setAttributes,
  setCurrentAttribute,
  setCurrentLayer,
  setCurrentLayer3d,
  setEditLayer,
  setLayerAttributes,
  setSelection,
} from './slices/layers'
export { getPqbAndDs, type NetworkDatasource } from './slices/localData'
export {
  accountBaseMaps,
  type CurrentMap,
  closeMap,
  closeWorkspace,
  type ExportRequest,
  exportmap3DWorkspace,
  exportWorkspace,
  forgetDeletedMap,
  getMaps,
  importSceneWorkspace,
  type MapRecord,
  openMap,
  openWorkspace,
  readMap,
  type SaveMapRequest,
  saveMap,
  setBaseMap,
  setCurrentMap,
  type WorkspaceConnection,
} from './slices/map'
export { type MapModule, setCurrentMapModule, setMapModule } from './slices/mapModules'
export { setNav } from './slices/nav'
export {
  getDatasetInfoFromTolvik,
  loginTolvik,
  type OnlineDownload,
  removeItemOfDownList,
  type Share,
  setSharing,
  type Upload,
  type UploadRequest,
  updateDownList,
  uploading,
} from './slices/online'
export {
  getMapSetting,
  initialLegend,
  type Legend,
  languageFor,
  type NavigationHistoryItem,
  type OverlaySetting,
  setAgreeToProtocol,
  setBufferSetting,
  setColumnNavBar,
  setDevice,
  setLanguage,
  setMap2Dto3D,
  setMapIs3D,
  setMapLegend,
  setMapNavigation,
  setMapScaleView,
  setMapSetting,
  setNavBarDisplay,
  setNavigationChangeAR,
  setNavigationHistory,
  setNavigationPoiView,
  setOpenOnlineMap,
  setOverlaySetting,
  setSettingData,
} from './slices/setting'
export { type SymbolRecord, setCurrentSymbol, setCurrentSymbols, setSymbolsMaxLength } from './slices/symbol'
export {
  type ChosenKind,
  getSymbolPlots,
  getSymbolTemplates,
  type ImportAnswer,
  importPlotLib,
  importWorkspace,
  type PickedKind,
  setCurrentPlotInfo,
  setCurrentPlotList,
  setCurrentTemplateInfo,
  setCurrentTemplateList,
  setSymbolTemplates,
  setTemplate,
  type Template,
} from './slices/template'
export { setToolbarStatus, type ToolbarStatus } from './slices/toolbarStatus'
export { deleteUser, setUser, setUsers, type UserRecord, type UserState } from './slices/user'
export { tolvikPassword } from './tolvikServer'
/**
 * For callers that need a store apart from the one below. Such a store isn't followed by the
 * subscriber underneath, so choosing a layer in it leaves `GLOBAL.currentLayer` alone, and
 * `copyFromStore` doesn't read from it either. `useStore` does, inside a `StoreProvider` that was
 * given it.
 */
export { createAppStore }

/** The store of the application. Its root shows nothing before `persistor.restored`. */
export const { store, persistor } = createAppStore()
// Modules that the store itself imports can't import it back without a circle, so they read the
// current layer from `GLOBAL`. Redux calls this synchronously after each action that reaches the
// reducer, which is why the layer is there as soon as the dispatch of `setCurrentLayer` has been
// awaited. Restoring is such an action too. Nothing unsubscribes, so the link lasts as long as the
// store.
store.subscribe(() => {
  const { currentLayer } = store.getState().layers
  // The slice must hold a record even while no layer is chosen: taking `name` from `undefined`
  // would throw here, inside somebody's dispatch. A missing or empty name is what stands for no
  // layer.
  const { name } = currentLayer
  // With `{ name: 'Hydrants@Harbour' }` in the store this is a copy of it, and after
  // `setCurrentLayer()` it is `undefined`. The copy is made anew at every action, so compare
  // layers by name and not by identity; what somebody writes into it is gone after the next
  // action. `name` is repeated because the check narrows the constant, not the field of the
  // record.
  GLOBAL.currentLayer = name ? { ...currentLayer, name } : undefined
})

/** Reads from the store and draws again when that changes. What it answers can't be changed. */
export const useStore = useSelector.withTypes<RootState>()

/** A copy of what `select` picks, for callers that change it. */
export function copyFromStore<Part>(select: (state: RootState) => Part): Part {
  // Takes the state of this moment and doesn't subscribe, so a component that calls it won't draw
  // again when the store changes. Changes to the copy reach the store only through an operation.
  // All that was picked is cloned at each call, so pick no more than is needed.
  return cloneObj(select(store.getState()))
}
export { ADD_WAITING_FILES, REMOVE_WAITING_FILE } from './slices/waitingFiles'
