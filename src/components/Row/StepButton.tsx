import { Image, Pressable, StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { words } from '@/language'
import { color } from '@/styles'
import { constUtil } from '../constUtil'
import type { Direction } from './stepping'

export interface StepButtonProps {
  direction: Direction
  /** Looks as if it could be pressed. It answers in both looks. */
  isAble: boolean
  disabled?: boolean
  onPress: () => void
}

export function StepButton({ direction, isAble, disabled, onPress }: StepButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={words().Application[direction < 0 ? 'LESS' : 'MORE']}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.area, pressed && styles.held]}
    >
      <View style={[styles.disc, isAble && styles.able]}>
        <Image source={picture(direction < 0 ? 'minus white' : 'plus white')} style={styles.icon} />
      </View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  area: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  disc: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.grayL,
  },
  able: { backgroundColor: constUtil.USUAL_BLUE },
  icon: { width: 24, height: 24 },
})
