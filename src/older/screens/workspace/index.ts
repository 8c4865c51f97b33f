/** The widgets of older map screens. */
export {
  LayerManagerItem,
  MapTools,
  PopBtn,
  PopBtnList,
  PopBtnSectionList,
  type PopBtnSectionListHandle,
  PopMeasureBar,
} from '@/components'
export { LayerManagerTab } from '@/older/components/MapTools'
export { AddLayer } from './AddLayer'
export { AnalystParams } from './AnalystParams'
export { MapListItem } from './MapChange'
export { SecureInput } from './SecureInput'
export { AlertDialog } from './tools/AlertDialog'
export { AnalystSetting as Setting, type AnalystSettingHandle } from './tools/AnalystSetting'
export { CollectionKind } from './tools/CollectionKind'
export { CollectionToolbar } from './tools/CollectionToolbar'
export type { CollectionHandle } from './tools/collectionMembers'
export { DrawerView, type DrawerViewHandle } from './tools/DrawerView'
export { LeftToolbar } from './tools/LeftToolbar'
export { NetworkAnalystToolBar, type NetworkAnalystToolBarHandle } from './tools/NetworkAnalystToolBar'
export { operations as constants } from './tools/operations'
export { type BufferSetting, type OverlaySetting, PopList } from './tools/PopList'
export type { PopListHandle } from './tools/popListMembers'
export { ToolbarButtonList } from './tools/ToolbarButtonList'
