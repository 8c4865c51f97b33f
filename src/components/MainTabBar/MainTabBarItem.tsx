/*
 * Draws a picture with a title below it as one pressable tab; which tab is selected is up to the
 * parent.
 */
import type { ReactNode } from 'react'
import { Image, type ImageSourcePropType, Pressable, StyleSheet, Text, View } from 'react-native'
import { color, size } from '@/styles'
import { look } from '../look'

export interface MainTabBarItemProps {
  /**
   * A selected tab without a `selectedImage` keeps its usual `image`; with neither, the picture
   * gets an empty source.
   */
  item: { title: string; image?: ImageSourcePropType; selectedImage?: ImageSourcePropType }
  selected: boolean
  onPress: () => void
  /** Lies over the picture. */
  renderExtra?: () => ReactNode
  /**
   * `TabBar` works out one size for all its tabs, so that their titles match.
   */
  fontSize?: number
}

/** One tab of a bar. */
export function MainTabBarItem({ item, selected, onPress, renderExtra, ...props }: MainTabBarItemProps) {
  const { fontSize = size.fontSize.fontSizeXs } = props
  return (
    <Pressable
      role="tab"
      aria-selected={selected}
      aria-label={item.title}
      onPress={onPress}
      style={({ pressed }) => [styles.tab, pressed && styles.held]}
    >
      <View>
        <Image source={(selected && item.selectedImage) || (item.image ?? [])} style={styles.icon} />
        {renderExtra?.()}
      </View>
      <Text numberOfLines={2} style={[styles.title, { fontSize }, selected && styles.selected]}>
        {item.title}
      </Text>
    </Pressable>
  )
}

/**
 * `flex: 1` with `minWidth: 0` gives tabs in a row equal shares, however long a title is.
 */
const styles = StyleSheet.create({
  tab: { flex: 1, minWidth: 0, gap: 2, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 30, height: 30 },
  title: { maxWidth: '100%', textAlign: 'center', color: look.quiet },
  selected: { color: color.accent, fontWeight: '600' },
})
