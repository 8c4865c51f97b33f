/*
 * Draws a ring and a wedge as an inline SVG image, with a tick laid over it at exactly 1. The
 * picture is built anew from `progress` on each render, and the component keeps no state.
 */
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { getPublicAssets } from '@/assets'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface PieProgressProps {
  /** From 0 to 1. */
  progress: number
  size?: number
  style?: StyleProp<ViewStyle>
}

/** A pie of which as much is filled as is done. */
function pie(progress: number): string {
  // The inner circle is stroked as wide as twice its radius, so its dash fills a wedge to the
  // centre. `pathLength` 100 lets the dash be given in percent: 0.25 becomes "25 100", a quarter
  // clockwise from the top.
  const done = Math.max(0, Math.min(1, progress)) * 100
  const ink = color.accent
  return `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40" fill="none" stroke="${ink}">
      <circle cx="20" cy="20" r="18.5" stroke-width="3"/>
      <circle cx="20" cy="20" r="8" stroke-width="16" pathLength="100" stroke-dasharray="${done} 100" transform="rotate(-90 20 20)"/>
    </svg>`,
  )}`
}

export function PieProgress({ progress, size = Math.max(24, scaleSize(18)), style }: PieProgressProps) {
  const edge = { width: size, height: size }
  return (
    <View
      role="progressbar"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(progress * 100)}
      style={[{ width: size + 1, height: size + 1 }, style]}
    >
      <Image source={{ uri: pie(progress) }} style={edge} />
      {progress === 1 && (
        <Image source={getPublicAssets().common.icon_complete} style={[styles.over, edge]} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  over: { position: 'absolute', borderRadius: 100, backgroundColor: color.white },
})
