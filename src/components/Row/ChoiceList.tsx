/*
 * Draws one pressable row for each choice and marks the one whose key equals `chosen`. The mark
 * isn't kept here: a press only reports the key, and the owner has to pass it back as `chosen` for
 * the mark to move.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { size } from '@/styles'
import { look } from '../look'
import { ListRow } from './ListRow'

export interface Choice {
  /**
   * Has to be unique in the list, as it identifies the row for React and decides the mark.
   */
  key: string
  title: string
}

export interface ChoiceListProps {
  title: string
  choices: readonly Choice[]
  /**
   * A key that no choice has leaves every row unmarked.
   */
  chosen: string
  /**
   * Called for the marked row, too.
   */
  onChoose(key: string): void
}

/** Rows of which one is marked. */
export function ChoiceList({ title, choices, chosen, onChoose }: ChoiceListProps) {
  const { icon_radio_selected, icon_radio_unselected } = getPublicAssets().common
  return (
    <View role="radiogroup" aria-label={title}>
      {choices.map((choice) => (
        <ListRow
          key={choice.key}
          role="radio"
          aria-checked={choice.key === chosen}
          aria-label={choice.title}
          onPress={() => onChoose(choice.key)}
        >
          <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{choice.title}</Text>
          <Image
            source={choice.key === chosen ? icon_radio_selected : icon_radio_unselected}
            style={styles.mark}
          />
        </ListRow>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  mark: { width: 26, height: 26 },
})
