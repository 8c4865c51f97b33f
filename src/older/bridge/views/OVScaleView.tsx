import type { ComponentProps } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { Session } from '@/engine/session'
import { letters } from '@/platform/letters'
import { useMapReading } from './useMapReading'

interface Properties extends ComponentProps<typeof View> {
  /** There is one map on the screen, so nobody has to name it. */
  mapControlId?: string
}

async function readScale({ view, document }: Session) {
  const { scaleBar } = await import('@/engine/view/scaleBar')
  return view && document ? scaleBar(view, document) : undefined
}

/** How long a length on the map is in the world. */
export function OVScaleView({ mapControlId: _mapControlId, style, ...more }: Properties) {
  const bar = useMapReading(readScale)
  if (!bar?.title) return null
  return (
    <View {...more} style={[styles.place, style]}>
      <Text style={styles.title}>{bar.title}</Text>
      <View style={[styles.bar, { width: bar.width }]} />
    </View>
  )
}

const styles = StyleSheet.create({
  place: { alignSelf: 'flex-start', pointerEvents: 'none' },
  title: {
    fontSize: letters(14),
    fontWeight: '700',
    color: '#181818',
    textShadow: '0 0 3px #FFFFFF, 0 0 6px #FFFFFF',
  },
  bar: { height: 7, borderWidth: 2, borderTopWidth: 0, borderColor: '#181818' },
})
