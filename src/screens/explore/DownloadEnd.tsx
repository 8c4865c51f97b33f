/*
 * Draws the size of a download above a button that carries its state. It holds no state itself:
 * the caller supplies the text and the busy mark, and handles the press.
 */
import type { ReactNode } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { size } from '@/styles'
import { itemSize } from './publicItem'

interface DownloadEndProps {
  /**
   * Isn't drawn here; it goes into the button's label, so that a screen reader can tell apart rows
   * whose buttons show the same state.
   */
  title: string
  /** Bytes. */
  size: number
  /** How far it is. */
  state: string
  /**
   * Sets the busy mark alone. The button still takes presses, so `onPress` must expect one during
   * a download.
   */
  isOnItsWay: boolean
  onPress: () => void
  children?: ReactNode
}

/** The end of a row that can be fetched. */
export function DownloadEnd({ title, state, isOnItsWay, onPress, children, ...item }: DownloadEndProps) {
  // The prop `size` stays inside `item`, since unpacking it would hide the imported `size` that is
  // needed here.
  const small = { fontSize: size.fontSize.fontSizeSm }
  return (
    <View style={styles.end}>
      <Text style={[styles.quiet, small]}>{itemSize(item.size)}</Text>
      <Pressable
        role="button"
        aria-label={`${state} ${title}`}
        aria-busy={isOnItsWay}
        onPress={onPress}
        style={({ pressed }) => [styles.button, pressed && styles.held]}
      >
        <Image source={getPublicAssets().common.icon_download} style={styles.icon} />
        <Text style={[styles.ink, small]}>{state}</Text>
      </Pressable>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  end: { minWidth: 92, paddingVertical: 8, paddingEnd: 8, alignItems: 'center', justifyContent: 'center' },
  button: { minWidth: 64, minHeight: 48, gap: 2, alignItems: 'center', justifyContent: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
  ink: { color: look.ink, textAlign: 'center' },
  quiet: { color: look.quiet },
})
