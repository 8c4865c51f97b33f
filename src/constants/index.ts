export { EventConst } from '@/bridge/EventConst'
export { OpenData } from '@/utils/baseMaps'
export { layerManagerData } from '@/utils/layerManagerData'
export { AppTabs } from './AppTabs'
export { AudioKeywords } from './AudioKeywords'
export { CheckStatus } from './CheckStatus'
export { ChunkType } from './ChunkType'
export { Const } from './Const'
export { ConstAnalyst } from './ConstAnalyst'
export { ConstInfo } from './ConstInfo'
export { type BaseMap, ConstOnline } from './ConstOnline'
export { ConstPath } from './ConstPath'
export { ConstToolType } from './ConstToolType'
export {
  legendColor,
  mapBackGroundColor,
  pointColorSet,
  regionBeforeColorSet,
  regionBorderColorSet,
} from './colors'
export { ExampleMapData } from './ExampleMapData'
export { Height } from './Height'
export { layerAdd } from './layerAdd'
export { legendMenuInfo, legendMenuInfoNotVisible } from './legendMenuInfo'
export { Map3DBaseMapList } from './Map3DBaseMapList'
export { MapHeaderButton } from './MapHeaderButton'
export { MapTabs } from './MapTabs'
export { ThemeType } from './ThemeType'
export { ToolbarType } from './ToolbarType'
export { TouchType } from './TouchType'
export { UserType } from './UserType'
