import { StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { size } from '@/styles'
import { TypedField } from './TypedField'
import type { ThemeItem } from './themeItems'

/** Whole numbers, unless both ends of a narrow range would look alike. */
function shownBounds({ start = '', end = '' }: ThemeItem): [string, string] {
  const isNarrow = Number(end) - Number(start) < 1
  const shown = (bound: string | number) =>
    Number.isNaN(Number(bound)) ? String(bound) : String(Number(Number(bound).toFixed(isNarrow ? 3 : 0)))
  return [shown(start), shown(end)]
}

/** A range whose end can be typed. The last one has none. */
export function BoundField({ item, onEnter }: { item: ThemeItem; onEnter(text: string): void }) {
  const [start, end] = shownBounds(item)
  const text = [styles.text, { fontSize: size.fontSize.fontSizeMd }]
  return (
    <View style={styles.range}>
      <Text style={text}>{`${start} ≤ X <`}</Text>
      {item.end === 'max' ? (
        <Text style={text}>{end}</Text>
      ) : (
        <TypedField aria-label={item.caption ?? ''} value={end} onEnter={onEnter} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  // Formulas read from left to right in every language.
  range: { flex: 1, gap: 8, direction: 'ltr', flexDirection: 'row', alignItems: 'center' },
  text: { color: look.ink, textAlign: 'left' },
})
