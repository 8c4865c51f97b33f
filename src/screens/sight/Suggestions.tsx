/*
 * Draws a panel over the photo with up to three results as radio buttons, each with its title and
 * confidence. It keeps no state: the caller holds the chosen place, and a press only reports the
 * new one through onChoose. The panel then shows the change when the caller renders it again.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import type { Classification } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'

interface SuggestionsProps {
  /**
   * Expected in order already, as nothing is sorted here: of five results the first three are
   * shown and the last two can't be chosen. Title is the key of a row, so the titles shown have to
   * differ from one another.
   */
  results: Readonly<Classification['results']>
  /** Place of the one that will be stored. */
  chosen: number
  /**
   * Gets the index in results, from 0 to 2. The rows are cut from the start of the list, so the
   * third row is results[2] for the caller too, and it can use the number as it is.
   */
  onChoose: (place: number) => void
}

/** What an object may be, the likeliest first. */
export function Suggestions({ results, chosen, onChoose }: SuggestionsProps) {
  const { Map_Main_Menu, Application } = words()
  const { radio_button_on, radio_button_off } = getThemeAssets().ar
  return (
    <View
      role="radiogroup"
      aria-label={Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT}
      style={styles.panel}
    >
      <View style={styles.row}>
        <Text style={[styles.name, styles.heading]}>{Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT}</Text>
        <Text style={styles.heading}>{Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_CONFIDENCE}</Text>
      </View>
      {results.slice(0, 3).map(({ Title, Confidence }, place) => (
        <Pressable
          key={Title}
          role="radio"
          aria-label={Title}
          aria-checked={place === chosen}
          onPress={() => onChoose(place)}
          style={({ pressed }) => [styles.row, styles.choice, pressed && styles.held]}
        >
          <Image source={place === chosen ? radio_button_on : radio_button_off} style={styles.icon} />
          <Text numberOfLines={2} style={styles.name}>
            {Title}
          </Text>
          <Text style={styles.sureness}>{Confidence}</Text>
        </Pressable>
      ))}
      <Text style={styles.note}>{Application.SUGGESTIONS}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    bottom: 12,
    left: 12,
    right: 12,
    maxWidth: 480,
    marginHorizontal: 'auto',
    padding: 12,
    borderRadius: 16,
    backgroundColor: look.surface,
  },
  row: { paddingHorizontal: 8, gap: 12, flexDirection: 'row', alignItems: 'center' },
  choice: { minHeight: 48, borderRadius: 10 },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
  heading: { fontSize: letters(14), lineHeight: letters(22), color: look.quiet },
  // Beside its button, whichever way its language runs.
  name: { flex: 1, textAlign: 'left', fontSize: letters(17), color: look.ink },
  sureness: { fontSize: letters(16), fontVariant: ['tabular-nums'], color: look.quiet },
  note: {
    paddingHorizontal: 8,
    paddingTop: 6,
    fontSize: letters(14),
    lineHeight: letters(20),
    color: look.quiet,
  },
})
