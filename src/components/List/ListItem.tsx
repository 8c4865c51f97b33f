/*
 * Lays out an optional icon, a title, a value and an optional arrow in one row, which gets a press
 * handler only if the caller gave one.
 */
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { size } from '@/styles'
import { look } from '../look'
import { ListRow } from '../Row/ListRow'

export interface ListItemProps {
  icon?: ImageSourcePropType
  title?: string
  value?: string | number
  /** "arrow" shows that a tap leads on, where one does. */
  type?: 'normal' | 'arrow'
  /**
   * Called without arguments; the press event isn't passed on.
   */
  onPress?: () => void
}

/** A row that names a value. */
export function ListItem({ icon, title, value, type = 'normal', onPress }: ListItemProps) {
  const fontSize = size.fontSize.fontSizeLg
  return (
    <ListRow onPress={onPress && (() => onPress())}>
      {icon && <Image source={icon} style={styles.icon} />}
      <Text style={[styles.title, { fontSize }]}>{title}</Text>
      <Text style={[styles.value, { fontSize }]}>{value}</Text>
      {type === 'arrow' && (
        <View style={styles.arrow}>
          {onPress && <Image source={getThemeAssets().publicAssets.icon_arrow_right} style={styles.arrow} />}
        </View>
      )}
    </ListRow>
  )
}

/**
 * Title and value share the free width equally. `arrow` sizes both the picture and the box around
 * it, so an "arrow" row without `onPress` keeps the space empty and its value lines up with the
 * others.
 */
const styles = StyleSheet.create({
  icon: { width: 24, height: 24 },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  value: { flex: 1, color: look.quiet, textAlign: 'left' },
  arrow: { width: 24, height: 24 },
})
