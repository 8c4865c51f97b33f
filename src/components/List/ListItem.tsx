import { Image, type ImageSourcePropType, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'

export interface ListItemProps {
  icon?: ImageSourcePropType
  title?: string
  value?: string | number
  /** "arrow" shows that a tap leads on, where one does. */
  type?: 'normal' | 'arrow'
  onPress?: () => void
}

/** A row that names a value. */
export function ListItem({ icon, title, value, type = 'normal', onPress }: ListItemProps) {
  const fontSize = size.fontSize.fontSizeLg
  return (
    <Pressable
      role={onPress ? 'button' : undefined}
      disabled={!onPress}
      onPress={() => onPress?.()}
      style={({ pressed }) => [
        styles.row,
        { minHeight: Math.max(46, scaleSize(80)) },
        pressed && styles.held,
      ]}
    >
      {icon && <Image source={icon} style={styles.icon} />}
      <Text style={[styles.title, { fontSize }]}>{title}</Text>
      <Text style={[styles.value, { fontSize }]}>{value}</Text>
      {type === 'arrow' && (
        <View style={styles.arrow}>
          {onPress && <Image source={getThemeAssets().publicAssets.icon_arrow_right} style={styles.arrow} />}
        </View>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {
    width: '100%',
    paddingVertical: 6,
    paddingHorizontal: 16,
    gap: 12,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  value: { flex: 1, color: look.quiet, textAlign: 'left' },
  arrow: { width: 24, height: 24 },
})
