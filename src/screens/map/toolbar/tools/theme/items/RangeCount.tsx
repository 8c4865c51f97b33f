/*
 * Shows the number of ranges with a field and two step buttons, which all report the wanted count
 * as text through onEnter and leave checking to the caller.
 */
import { StyleSheet, Text } from 'react-native'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { StepButton } from '@/components/Row/StepButton'
import { words } from '@/language'
import { size } from '@/styles'
import { TypedField } from './TypedField'
import { mostRanges } from './themeItems'

/** How many ranges there are. */
export function RangeCount({ count, onEnter }: { count: number; onEnter(text: string): void }) {
  const { RANGE } = words().Map_Main_Menu
  // A step takes the same way as typing: from 5, the plus button enters "6". The minus button
  // rests at 3, the plus button at mostRanges.
  const step = (by: number) => () => onEnter(String(count + by))
  return (
    <ListRow style={styles.row}>
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>{RANGE}</Text>
      <StepButton direction={-1} isAble={count > 3} onPress={step(-1)} />
      <TypedField aria-label={RANGE} value={String(count)} onEnter={onEnter} />
      <StepButton direction={1} isAble={count < mostRanges} onPress={step(1)} />
    </ListRow>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: 64, gap: 8 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
})
