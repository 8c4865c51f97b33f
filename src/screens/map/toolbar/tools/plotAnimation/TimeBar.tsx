/*
 * Draws a span of time as a coloured part of a full-width track, with `share` turning seconds into
 * percentages for it and for others.
 */
import { StyleSheet, View } from 'react-native'
import { constUtil } from '@/components/constUtil'
import { look } from '@/components/look'

export interface TimeBarProps {
  start: number
  duration: number
  /** Of the whole play. */
  length: number
  height?: number
}

/** When something happens within the whole play. */
export const TimeBar = ({ start, duration, length, height = 4 }: TimeBarProps) => (
  <View style={[styles.whole, { height }]}>
    <View style={[styles.part, { start: share(start, length), width: share(duration, length) }]} />
  </View>
)

/**
 * 3 of 12 seconds give 25%, and anything past the end stays at 100%. A length of 0 gives 0%
 * instead of a division by zero.
 */
export const share = (seconds: number, length: number): `${number}%` =>
  `${length > 0 ? Math.min(100, (100 * seconds) / length) : 0}%`

const styles = StyleSheet.create({
  whole: { width: '100%', borderRadius: 2, backgroundColor: look.line, overflow: 'hidden' },
  part: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    minWidth: 3,
    borderRadius: 2,
    backgroundColor: constUtil.USUAL_BLUE,
  },
})
