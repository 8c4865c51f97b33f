/*
 * Draws the round minus or plus button beside a number. With isAble false it only looks pale and
 * is announced as disabled, yet a tap still calls onPress, so the caller decides what happens at a
 * limit. Only disabled stops the tap itself.
 */
import { Image, Pressable, StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { words } from '@/language'
import { color } from '@/styles'
import { look } from '../look'
import type { Direction } from './stepping'

export interface StepButtonProps {
  direction: Direction
  /** Pale when not. It answers in both looks. */
  isAble: boolean
  disabled?: boolean
  onPress: () => void
}

export function StepButton({ direction, isAble, disabled, onPress }: StepButtonProps) {
  // Names the picture together with the colour: direction -1 while able gives "minus white".
  const sign = direction < 0 ? 'minus' : 'plus'
  return (
    <Pressable
      role="button"
      aria-label={words().Application[direction < 0 ? 'LESS' : 'MORE']}
      aria-disabled={!isAble || undefined}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.area, pressed && styles.held]}
    >
      <View style={[styles.disc, isAble && styles.able]}>
        <Image source={picture(`${sign} ${isAble ? 'white' : 'grey'}`)} style={styles.icon} />
      </View>
    </Pressable>
  )
}

/**
 * The area is 48 wide around a disc of 36, so 6 units on each side of the disc take the tap, too.
 */
const styles = StyleSheet.create({
  area: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  disc: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.held,
  },
  able: { backgroundColor: color.accent },
  icon: { width: 24, height: 24 },
})
