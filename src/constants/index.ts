export { EventConst } from '@/older/bridge/EventConst'
export { ConstAnalyst } from '@/older/constants/ConstAnalyst'
export { ConstInfo } from '@/older/constants/ConstInfo'
export { ExampleMapData } from '@/older/constants/ExampleMapData'
export { layerAdd } from '@/older/constants/layerAdd'
export { legendMenuInfo, legendMenuInfoNotVisible } from '@/older/constants/legendMenuInfo'
export { Map3DBaseMapList } from '@/older/constants/Map3DBaseMapList'
export { OpenData } from '@/utils/baseMaps'
export { layerManagerData } from '@/utils/layerManagerData'
export { AppTabs } from './AppTabs'
export { AudioKeywords } from './AudioKeywords'
export { CheckStatus } from './CheckStatus'
export { ChunkType } from './ChunkType'
export { Const } from './Const'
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
export { Height } from './Height'
export { MapHeaderButton } from './MapHeaderButton'
export { MapTabs } from './MapTabs'
export { ThemeType } from './ThemeType'
export { ToolbarType } from './ToolbarType'
export { TouchType } from './TouchType'
export { UserType } from './UserType'
