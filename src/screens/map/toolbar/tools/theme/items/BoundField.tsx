import { StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { size } from '@/styles'
import { TypedField } from './TypedField'
import type { ThemeItem } from './themeItems'

interface Props {
  item: ThemeItem
  /** The same for all ranges, so that one begins where the other ends. */
  decimals: number
  onEnter(text: string): void
}

/** A range whose end can be typed. The last one has none. */
export function BoundField({ item, decimals, onEnter }: Props) {
  const shown = (bound: string | number = '') =>
    Number.isNaN(Number(bound)) ? String(bound) : String(Number(Number(bound).toFixed(decimals)))
  const [start, end] = [shown(item.start), shown(item.end)]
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
