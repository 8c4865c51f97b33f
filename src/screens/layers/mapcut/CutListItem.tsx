/*
 * Draws one layer of the cut list in one of two forms, chosen by `isEdit`: a check box, a caption
 * field and a target button, or an icon, the caption and a check box for each entry of
 * `cutOptions`. The row itself keeps just the caption being typed. Every change leaves through
 * `onChange` as a whole new layer, and the row shows it once the parent hands it back as `layer`.
 * The target is chosen outside, so the row merely asks for it through `onTarget`.
 */
import { useState } from 'react'
import { Image, Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { CheckBox } from '@/components'
import { markProposal } from '@/components/Input/markText'
import { iconOfLayer } from '@/components/layerIcon'
import { fieldLook, look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { size } from '@/styles'
import { type CutLayer, type CutOption, isFixed, isOn, withOption } from './cutLayers'

/** The columns of the options, from the first one on. */
export const cutOptions = [
  ['inRangeStatus', 'TOOLS_CLIP_INSIDE'],
  ['eraseStatus', 'TOOLS_ERASE'],
  ['exactCutStatus', 'TOOLS_EXACT_CLIP'],
] as const satisfies readonly (readonly [CutOption, string])[]

interface CutListItemProps {
  layer: CutLayer
  isEdit: boolean
  /**
   * Gets a changed copy of the whole layer. The row never touches `name`, so the parent can find
   * by it which layer to replace.
   */
  onChange(layer: CutLayer): void
  /** Its target is to be chosen. */
  onTarget(): void
}

/** What becomes of one layer: its options or, while the list is edited, whether it takes part and where it goes. */
export function CutListItem({ layer, isEdit, onChange, onTarget }: CutListItemProps) {
  // Undefined means that nothing is being typed and the field shows the layer's caption. A field
  // that the user has emptied is not undefined, so `??` leaves it empty instead of putting the old
  // caption back under the cursor.
  const [typed, setTyped] = useState<string>()
  const letters = { fontSize: size.fontSize.fontSizeMd }
  function keepCaption() {
    const caption = withoutBlanks(typed ?? '')
    // A caption that comes out empty is not handed on, so the layer keeps the one it had. Leaving
    // the field untouched ends here as well, because `typed` is still undefined then.
    if (caption) onChange({ ...layer, caption })
    // From here on the field follows the layer again. If the typed text stayed, it would hide a
    // caption that the parent sets later, for example when the edit is cancelled.
    setTyped(undefined)
  }
  if (isEdit)
    return (
      <ListRow role="group" aria-label={layer.caption} style={styles.row}>
        <CheckBox
          checked={layer.isSelected}
          aria-label={layer.caption}
          onChange={(isSelected) => onChange({ ...layer, isSelected })}
        />
        <TextInput
          value={typed ?? layer.caption}
          aria-label={words().Map_Label.LAYER}
          returnKeyType="done"
          onChangeText={setTyped}
          onFocus={markProposal}
          onBlur={keepCaption}
          style={[styles.caption, styles.field]}
        />
        <Pressable
          role="button"
          aria-label={words().Map_Main_Menu.TOOLS_TARGET_DATASOURCE}
          aria-description={datasourceTitle(layer.target)}
          onPress={onTarget}
          style={({ pressed }) => [styles.target, pressed && styles.held]}
        >
          <Text numberOfLines={2} style={[styles.alias, letters]}>
            {datasourceTitle(layer.target)}
          </Text>
          <Image source={getPublicAssets().common.icon_arrow_down} style={styles.arrow} />
        </Pressable>
      </ListRow>
    )
  // A box is blocked when the layer takes no part or when `toCut` has fixed the option for its
  // type. For a text layer erasing is fixed as off and the exact cut as on, so just the first box
  // can be changed.
  return (
    <ListRow role="group" aria-label={layer.caption} style={[styles.row, !layer.isSelected && styles.left]}>
      <Image source={iconOfLayer(layer)} style={styles.icon} />
      <Text numberOfLines={2} style={[styles.caption, letters]}>
        {layer.caption}
      </Text>
      {cutOptions.map(([option, title]) => (
        <View key={option} style={styles.option}>
          <CheckBox
            checked={isOn(layer[option])}
            disable={isFixed(layer[option]) || !layer.isSelected}
            aria-label={words().Map_Main_Menu[title]}
            onChange={(isChosen) => onChange(withOption(layer, option, isChosen))}
          />
        </View>
      ))}
    </ListRow>
  )
}

/** Of each option, with its heading above. */
export const optionWidth = 68

/**
 * The negative margin of `option` takes back the row's gap of 8, so each column is exactly
 * `optionWidth` wide and stays below its heading in MapCut, where there is no gap.
 */
const styles = StyleSheet.create({
  row: { gap: 8, paddingHorizontal: 12 },
  left: { opacity: 0.4 },
  icon: { width: 26, height: 26 },
  caption: { flex: 1, minWidth: 0, color: look.ink, textAlign: 'left' },
  field: { ...fieldLook, height: 44, paddingHorizontal: 8, fontSize: letters(16) },
  option: { width: optionWidth, marginLeft: -8, alignItems: 'center' },
  target: { width: '38%', minHeight: 48, gap: 4, flexDirection: 'row', alignItems: 'center' },
  held: { backgroundColor: look.held },
  alias: { flex: 1, color: look.ink, textAlign: 'center' },
  arrow: { width: 18, height: 18 },
})
