/*
 * Draws one line of a list: the title, then an optional value, then whatever stands at the right
 * end. With `onPress` the line is a button that a screen reader names by its title and describes
 * by its value; without, it is a plain view.
 */
import type { ReactNode } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface SettingRowProps {
  title: string
  /** At the right end. A row that leads somewhere has an arrow there, unless it has one of these. */
  value?: string
  /**
   * Takes the arrow's place but not that of `value`: with both, both are drawn. Null counts as not
   * given.
   */
  right?: ReactNode
  onPress?: () => void
}

/** One line of a list of settings. */
export function SettingRow({ title, value, right, onPress }: SettingRowProps) {
  const { fontSizeLg, fontSizeMd } = size.fontSize
  // The larger of the two wins: a scaled 70 gives 70, a scaled 40 gives 56. As a minimum it lets a
  // title of two lines make the row higher.
  const height = { minHeight: Math.max(56, scaleSize(80)) }
  const content = (
    <>
      <Text style={[styles.title, { fontSize: fontSizeLg }]}>{title}</Text>
      {value !== undefined && <Text style={[styles.value, { fontSize: fontSizeMd }]}>{value}</Text>}
      {right ??
        (onPress && value === undefined && (
          <Image source={getPublicAssets().common.icon_move} style={styles.arrow} />
        ))}
    </>
  )
  if (!onPress) return <View style={[styles.row, height]}>{content}</View>
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-description={value}
      onPress={onPress}
      style={({ pressed }) => [styles.row, height, pressed && styles.held]}
    >
      {content}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {
    gap: 12,
    paddingVertical: 8,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  title: { flexGrow: 1, flexShrink: 1, color: look.ink },
  value: { flexShrink: 1, color: look.quiet, textAlign: 'right' },
  arrow: { width: 22, height: 22 },
})
