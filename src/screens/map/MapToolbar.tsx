import { Image, Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { getThemeAssets } from '@/assets'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/components/words'
import type { MapTabs } from '@/constants/MapTabs'
import type { LanguagePack } from '@/language'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { scaleSize } from '@/utils/screen'
import { useCurrentMapModule } from './mapModule'

interface Tab {
  label: keyof LanguagePack['Map_Label']
  icon: 'map' | 'layer' | 'attribute' | 'setting' | 'scene'
  /** Where a page of a scene is. */
  page?: string
}

const tabs: Record<MapTabs, Tab> = {
  MapView: { label: 'MAP', icon: 'map' },
  LayerManager: { label: 'LAYER', icon: 'layer' },
  LayerAttribute: { label: 'ATTRIBUTE', icon: 'attribute' },
  MapSetting: { label: 'SETTING', icon: 'setting' },
  Scene: { label: 'SCENE', icon: 'scene', page: 'Map3D' },
  Layer3DManager: { label: 'LAYER', icon: 'layer' },
  LayerAttribute3D: { label: 'ATTRIBUTE', icon: 'attribute' },
  Map3DSetting: { label: 'SETTING', icon: 'setting' },
}

export interface MapToolbarProps {
  /** Key of the map module; goes along to the page that a tab opens. */
  type?: string
  /** Place of the tab of the page that draws the bar. */
  initIndex: number
  style?: StyleProp<ViewStyle>
}

/** How much of the map the bar takes when the device lies across. */
export const barWidth = () => Math.max(76, scaleSize(96))

/** Leads from one page of an open map to another. Each of them draws it in its own frame. */
export function MapToolbar({ type = 'MAP_COLLECTION', initIndex, style }: MapToolbarProps) {
  const across = isAcross(useDevice())
  const kinds = useCurrentMapModule()?.tabModules ?? []
  const icons = getThemeAssets().tabBar
  return (
    <View
      role="tablist"
      style={[styles.bar, across ? [styles.column, { width: barWidth() }] : styles.row, style]}
    >
      {kinds.map((kind, index) => {
        const { label, icon, page = kind } = tabs[kind]
        const selected = index === initIndex
        const title = words().Map_Label[label]
        const name = selected ? (`tab_${icon}_selected` as const) : (`tab_${icon}` as const)
        return (
          <Pressable
            key={kind}
            role="tab"
            aria-selected={selected}
            aria-label={title}
            onPress={() => !selected && NavigationService.navigate(page, { type })}
            style={({ pressed }) => [styles.tab, pressed && styles.held]}
          >
            <Image source={icons[name]} style={styles.icon} />
            <Text
              numberOfLines={1}
              style={[styles.title, { fontSize: size.fontSize.fontSizeXs }, selected && styles.selected]}
            >
              {title}
            </Text>
          </Pressable>
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { backgroundColor: look.surface, borderColor: look.line },
  row: { width: '100%', minHeight: 64, flexDirection: 'row', borderTopWidth: 1 },
  column: { height: '100%', borderLeftWidth: 1 },
  tab: { flex: 1, minWidth: 0, gap: 2, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 30, height: 30 },
  title: { maxWidth: '100%', color: look.quiet },
  selected: { color: color.item_selected_bg, fontWeight: '600' },
})
