/*
 * Builds the app's main tab bar from Home and the tabs that the configuration lists. Each entry, a
 * name or an object, passes through `tabOf`, which gives it a title and pictures or drops it. The
 * current route's name then marks the selected tab, and `TabBar` does the drawing.
 */
import { useRoute } from '@react-navigation/native'
import { type ImageSourcePropType, type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import { getThemeAssets } from '@/assets'
import { type LanguagePack, words } from '@/language'
import { useStore } from '@/store'
import { TabBar } from './TabBar'
import { UnreadDot } from './UnreadDot'

/** A tab that the configuration brings along. */
export interface CustomTab {
  /**
   * Doubles as the route name: it is compared with the current route and passed to `navigate`.
   */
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

/**
 * Undefined means that the entry can't be shown: an object without key or screen, or a name that
 * isn't in `ownTabs`. The caller filters these out.
 */
function tabOf(entry: string | CustomTab, language?: string) {
  if (typeof entry === 'object')
    return entry.key && entry.Screen ? { ...entry, title: entry.getTitle(language) } : undefined
  // `hasOwn` keeps a name such as "toString" from finding what every object inherits.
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
  // Home always comes first and needs no entry in the configuration. Naming it there again would
  // give two tabs the same key.
  const tabs = ['Home', ...tabModules]
    .map((entry) => tabOf(entry, language))
    .filter((tab) => tab !== undefined)
  return (
    <TabBar
      style={style}
      tabs={tabs.map(({ key, title, image, selectedImage }) => ({
        ...{ key, title, image, selectedImage },
        selected: key === current,
        // Without `navigation` a press does nothing.
        onPress: () => navigation?.navigate(key),
        mark: key === 'Friend' && <UnreadDot style={styles.dot} />,
      }))}
    />
  )
}

/**
 * Overrides the dot's own zeros and pushes it beyond the picture's upper right corner.
 */
const styles = StyleSheet.create({ dot: { top: -4, right: -10 } })
