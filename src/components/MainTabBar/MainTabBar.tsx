import { useRoute } from '@react-navigation/native'
import {
  Image,
  type ImageSourcePropType,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native'
import { getThemeAssets } from '@/assets'
import type { LanguagePack } from '@/language'
import { useStore } from '@/store'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'
import { isAcross, useDevice } from '../useDevice'
import { words } from '../words'
import { UnreadDot } from './UnreadDot'

/** A tab that the configuration brings along. */
export interface CustomTab {
  key: string
  Screen: unknown
  getTitle(language?: string): string
  image?: ImageSourcePropType
  selectedImage?: ImageSourcePropType
}

export interface MainTabBarProps {
  /** Of the page that draws the bar. */
  navigation?: { navigate(name: string): void }
  style?: StyleProp<ViewStyle>
}

type Labels = LanguagePack['Navigator_Label']
type Icons = ReturnType<typeof getThemeAssets>['tabBar']

const ownTabs: Record<string, { label: keyof Labels; image: keyof Icons; selectedImage: keyof Icons }> = {
  Home: { label: 'HOME', image: 'tab_home', selectedImage: 'tab_home_selected' },
  Friend: { label: 'FRIENDS', image: 'tab_friend', selectedImage: 'tab_friend_selected' },
  Find: { label: 'EXPLORE', image: 'tab_discover', selectedImage: 'tab_discover_selected' },
  Mine: { label: 'PROFILE', image: 'tab_mine', selectedImage: 'tab_mine_selected' },
}

function tabOf(entry: string | CustomTab, language?: string) {
  if (typeof entry === 'object')
    return entry.key && entry.Screen ? { ...entry, title: entry.getTitle(language) } : undefined
  const own = Object.hasOwn(ownTabs, entry) && ownTabs[entry]
  const icons = getThemeAssets().tabBar
  return own
    ? {
        key: entry,
        title: words().Navigator_Label[own.label],
        image: icons[own.image],
        selectedImage: icons[own.selectedImage],
      }
    : undefined
}

/** Leads from one main tab to another. Every main tab draws it in its own frame. */
export function MainTabBar({ navigation, style }: MainTabBarProps) {
  const current = useRoute().name
  const language = useStore(({ setting }) => setting.language)
  const tabModules: readonly (string | CustomTab)[] = useStore(({ appConfig }) => appConfig.tabModules) ?? []
  const across = isAcross(useDevice())
  const tabs = ['Home', ...tabModules]
    .map((entry) => tabOf(entry, language))
    .filter((tab) => tab !== undefined)
  return (
    <View role="tablist" style={[styles.bar, across ? styles.column : styles.row, style]}>
      {tabs.map(({ key, title, image, selectedImage }) => {
        const selected = key === current
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={selected}
            aria-label={title}
            onPress={() => navigation?.navigate(key)}
            style={({ pressed }) => [styles.tab, pressed && styles.held]}
          >
            <View>
              <Image source={(selected && selectedImage) || image || []} style={styles.icon} />
              {key === 'Friend' && <UnreadDot style={styles.dot} />}
            </View>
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
  column: { width: Math.max(76, scaleSize(96)), height: '100%', borderLeftWidth: 1 },
  tab: { flex: 1, minWidth: 0, gap: 2, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 30, height: 30 },
  dot: { top: -4, right: -10 },
  title: { maxWidth: '100%', color: look.quiet },
  selected: { color: color.item_selected_bg, fontWeight: '600' },
})
