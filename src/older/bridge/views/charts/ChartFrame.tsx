import type { ComponentProps, ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { letters } from '@/platform/letters'

/** Of every drawing, in its own units: it grows and shrinks with the room it has. */
export const room = { width: 360, height: 240 }

export interface ChartKey {
  label: string
  color: string
}

interface Properties extends ComponentProps<typeof View> {
  title?: string
  textSize?: number
  textColor?: string
  /** The values in words, for those who don't see them. */
  says: readonly string[]
  /** What the colours mean. */
  keys?: readonly ChartKey[]
  children: ReactNode
}

export const ink = '#26313A'

/** A drawing under its title, read out as one picture. */
export function ChartFrame({
  title = '',
  textSize = 16,
  textColor = ink,
  says,
  keys = [],
  children,
  style,
  ...more
}: Properties) {
  const label = [title, says.join(', ')].filter(Boolean).join(': ')
  return (
    <View {...more} role="img" aria-label={label} style={[styles.frame, style]}>
      {title !== '' && <Text style={[styles.title, { fontSize: textSize, color: textColor }]}>{title}</Text>}
      <svg
        viewBox={`0 0 ${room.width} ${room.height}`}
        fontFamily="sans-serif"
        style={{ display: 'block', width: '100%', direction: 'ltr' }}
      >
        {children}
      </svg>
      <View style={styles.keys}>
        {keys.map(({ label: name, color }, place) => (
          <View key={place} style={styles.key}>
            <View style={[styles.sample, { backgroundColor: color }]} />
            <Text style={{ fontSize: letters(14), color: textColor }}>{name}</Text>
          </View>
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  frame: { width: '100%', maxWidth: 560, padding: 12, backgroundColor: '#FFFFFF' },
  title: { fontWeight: '700', textAlign: 'center', marginBottom: 4 },
  keys: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 16, rowGap: 6 },
  key: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  sample: { width: 14, height: 14, borderRadius: 3 },
})
