import type { StyleProp, ViewStyle } from 'react-native'
import { getThemeAssets } from '@/assets'
import { type Tab as BarTab, TabBar } from '@/components/MainTabBar/TabBar'
import type { MapTabs } from '@/constants/MapTabs'
import { type LanguagePack, words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { useCurrentMapModule } from './mapModule'

export { barWidth } from '@/components/MainTabBar/TabBar'

interface Tab {
  label: keyof LanguagePack['Map_Label']
  icon: 'map' | 'layer' | 'attribute' | 'setting' | 'scene'
  open(type: string): void
}

const { navigate } = NavigationService

// biome-ignore format: one line for each tab
const tabs: Record<MapTabs, Tab> = {
  MapView: { label: 'MAP', icon: 'map', open: (type) => navigate('MapView', { type }) },
  LayerManager: { label: 'LAYER', icon: 'layer', open: (type) => navigate('LayerManager', { type }) },
  LayerAttribute: { label: 'ATTRIBUTE', icon: 'attribute', open: (type) => navigate('LayerAttribute', { type }) },
  MapSetting: { label: 'SETTING', icon: 'setting', open: (type) => navigate('MapSetting', { type }) },
  Scene: { label: 'SCENE', icon: 'scene', open: (type) => navigate('Map3D', { type }) },
  Layer3DManager: { label: 'LAYER', icon: 'layer', open: (type) => navigate('Layer3DManager', { type }) },
  LayerAttribute3D: { label: 'ATTRIBUTE', icon: 'attribute', open: (type) => navigate('LayerAttribute3D', { type }) },
  Map3DSetting: { label: 'SETTING', icon: 'setting', open: () => navigate('Map3DSetting') },
}

export interface MapToolbarProps {
  /** Key of the map module; goes along to the page that a tab opens. */
  type?: string
  /** Place of the tab of the page that draws the bar. */
  initIndex: number
  style?: StyleProp<ViewStyle>
  /** The map shows the camera's picture. */
  ARView?: boolean
}

/** Leads from one page of an open map to another. Each of them draws it in its own frame. */
export const MapToolbar = (props: MapToolbarProps) => <TabBar style={props.style} tabs={useMapTabs(props)} />

/** The pages of the open map module. */
export function useMapTabs({ type = 'MAP_COLLECTION', initIndex, ARView }: MapToolbarProps): BarTab[] {
  const kinds = useCurrentMapModule()?.tabModules ?? []
  const icons = getThemeAssets().tabBar
  return kinds.map((kind, index) => {
    const { label, icon, open } = tabs[kind]
    const selected = index === initIndex
    return {
      key: kind,
      title: words().Map_Label[ARView && kind === 'MapView' ? 'ARMAP' : label],
      image: icons[selected ? (`tab_${icon}_selected` as const) : (`tab_${icon}` as const)],
      selected,
      onPress: () => !selected && open(type),
    }
  })
}
