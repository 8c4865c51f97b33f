/*
 * Draws the parts of a settings page on which one of several choices is picked and then saved.
 * Neither component holds the choice itself: the page passes in what is chosen and whether saving
 * is possible, and gets presses back through callbacks.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface Choice {
  /**
   * Must be unique within a list, as it identifies the row for React and decides which one is
   * marked.
   */
  key: string
  title: string
}

export interface ChoiceListProps {
  title: string
  choices: readonly Choice[]
  /**
   * The key of the marked row. When it matches none, no row is marked.
   */
  chosen: string
  /**
   * Also called when the row that is already marked is pressed.
   */
  onChoose(key: string): void
}

/** Rows of which one is marked. */
export function ChoiceList({ title, choices, chosen, onChoose }: ChoiceListProps) {
  const { icon_radio_selected, icon_radio_unselected } = getPublicAssets().common
  return (
    <View role="radiogroup" aria-label={title}>
      {choices.map((choice) => (
        <Pressable
          key={choice.key}
          role="radio"
          aria-checked={choice.key === chosen}
          aria-label={choice.title}
          onPress={() => onChoose(choice.key)}
          style={({ pressed }) => [
            styles.row,
            { minHeight: Math.max(56, scaleSize(80)) },
            pressed && styles.held,
          ]}
        >
          <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{choice.title}</Text>
          <Image
            source={choice.key === chosen ? icon_radio_selected : icon_radio_unselected}
            style={styles.mark}
          />
        </Pressable>
      ))}
    </View>
  )
}

/** The button at the right of a header that keeps the choice. It is grey while nothing has changed. */
export function SaveButton({
  title,
  enabled,
  onPress,
}: {
  title: string
  /**
   * While false, the button takes no presses besides being grey.
   */
  enabled: boolean
  onPress(): void
}) {
  return (
    <Pressable
      role="button"
      disabled={!enabled}
      onPress={onPress}
      style={({ pressed }) => [styles.save, pressed && styles.held]}
    >
      <Text
        style={{
          fontSize: size.fontSize.fontSizeLg,
          fontWeight: '600',
          color: enabled ? look.ink : color.bgG,
        }}
      >
        {title}
      </Text>
    </Pressable>
  )
}

/**
 * The title takes the free width, so the marks line up at the right. The negative offset draws the
 * focus outline inside the row, where neighbouring rows can't cover it. "held" comes last in the
 * style lists so that its background wins during a press.
 */
const styles = StyleSheet.create({
  row: {
    gap: 12,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  mark: { width: 26, height: 26 },
  save: { minWidth: 56, minHeight: 44, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center' },
})
