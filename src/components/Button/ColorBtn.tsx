import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native'
import type { DeviceRecord } from '@/store/slices/device'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { constUtil } from '../constUtil'
import { isAcross, useDevice } from '../useDevice'

export interface ColorBtnProps {
  /** The colour that it offers. */
  background?: string
  /** Swatches side by side while the device stands upright. */
  numColumns?: number
  /** The present one by default. */
  device?: DeviceRecord
  onPress?: (event: GestureResponderEvent) => void
}

/** A colour to choose. */
export function ColorBtn({ background, numColumns = 8, device, onPress }: ColorBtnProps) {
  const present = useDevice()
  const { width } = device ?? present
  const columns = isAcross(device ?? present) ? 12 : numColumns
  return (
    <Pressable
      role="button"
      aria-label={background}
      onPress={onPress}
      style={({ pressed }) => [
        styles.area,
        { height: Math.max(46, scaleSize(85)) },
        pressed && { backgroundColor: constUtil.UNDERLAYCOLOR_TINT },
      ]}
    >
      {background && (
        <View
          style={[
            styles.swatch,
            { width: width / columns, height: Math.max(42, scaleSize(80)), backgroundColor: background },
          ]}
        />
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  area: { alignItems: 'center', justifyContent: 'center' },
  // White has to show on white.
  swatch: { borderWidth: StyleSheet.hairlineWidth, borderColor: color.bgG },
})
