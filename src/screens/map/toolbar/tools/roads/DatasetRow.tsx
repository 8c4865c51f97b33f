/*
 * Shows one dataset as a choice in a list, with buttons to merge, rename and delete it. While it
 * is being renamed, a text field takes the place of the name; leaving the field hands the new name
 * to the caller, and the field closes only if the caller accepts it. The row itself keeps just the
 * state of renaming. Which dataset is chosen, and every change to the data, belongs to the caller.
 */
import { useRef, useState } from 'react'
import { Image, type ImageSourcePropType, Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import { getPublicAssets, getToolAssets } from '@/assets'
import { DatasetType, type RoadDataset } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { markProposal } from '@/components/Input/markText'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { color, size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { datasetTitle } from '../../../datasetTitle'
import { datasetIcon } from '../../list/datasetIcon'

interface Props {
  dataset: RoadDataset
  /**
   * Sets the accent colour behind the row, so the texts and icons have to change to their white
   * forms with it.
   */
  isChosen: boolean
  choose(): void
  merge(): void
  /** Answers whether it has the name now. */
  rename(name: string): Promise<boolean>
  remove(): void
}

/** A dataset that can take roads, and what can be done with it. */
export function DatasetRow({ dataset, isChosen, choose, merge, rename, remove }: Props) {
  const [isNaming, setNaming] = useState(false)
  const field = useRef<TextInput>(null)
  // A ref and not state: the field holds its own text, so typing needs no new rendering, and end
  // still reads the latest text.
  const typed = useRef('')
  const { datasetName, datasourceName } = dataset
  const title = datasetTitle(datasetName, datasourceName)
  const icons = getPublicAssets().navigation
  const { RENAME, DELETE } = words().Prompt
  const text = { fontSize: size.fontSize.fontSizeMd }
  // False when not chosen, which a list of styles ignores. It stands last in those lists so that
  // its white wins over the usual colour.
  const ink = isChosen && styles.onMark

  function begin() {
    // Starts from the present name, since onChangeText doesn't run until something is typed.
    // Otherwise leaving the field untouched would submit an empty text or one from an earlier try.
    typed.current = datasetName
    // Renaming also chooses the dataset, so the row that is being edited is the marked one.
    choose()
    setNaming(true)
  }
  // Runs when the field loses focus. The done key only blurs the field, so both ways of finishing
  // lead here once and the name isn't sent twice.
  async function end() {
    const name = withoutBlanks(typed.current)
    // An unchanged name closes the field without asking the caller: "Roads" left as "Roads" causes
    // no rename. If the caller refuses a new name, focus returns to the field, which still holds
    // the typed text.
    if (name === datasetName || (await rename(name))) setNaming(false)
    else field.current?.focus()
  }
  // The label joins the action with the title of the dataset, because the same three icons repeat
  // in each row and would sound alike to a screen reader.
  const button = (action: string, image: ImageSourcePropType, onPress: () => void) => (
    <MTBtn
      aria-label={`${action} ${title}`}
      image={image}
      onPress={onPress}
      style={styles.button}
      imageStyle={styles.icon}
    />
  )
  return (
    <ListRow style={[styles.row, isChosen && styles.chosen]}>
      {isNaming ? (
        <TextInput
          ref={field}
          autoFocus
          aria-label={RENAME}
          defaultValue={datasetName}
          maxLength={30}
          returnKeyType="done"
          onChangeText={(name) => {
            // Kept exactly as typed; blanks are dealt with in end, so the text doesn't change
            // under the user's fingers.
            typed.current = name
          }}
          onFocus={markProposal}
          onBlur={() => void end()}
          onSubmitEditing={() => field.current?.blur()}
          style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
        />
      ) : (
        <Pressable
          role="radio"
          aria-checked={isChosen}
          aria-label={title}
          onPress={choose}
          style={styles.name}
        >
          <Image source={datasetIcon(DatasetType.LINE)} style={styles.icon} />
          <View style={styles.texts}>
            <Text numberOfLines={1} style={[styles.text, text, ink]}>
              {isolated(title)}
            </Text>
            <Text numberOfLines={1} style={[styles.second, { fontSize: size.fontSize.fontSizeXs }, ink]}>
              {datasourceTitle(datasourceName)}
            </Text>
          </View>
        </Pressable>
      )}
      {button(
        words().Map_Main_Menu.ADD_DATASET,
        isChosen ? getToolAssets().buttons.mergeWhite : icons.btn_increment_merge_dataset,
        merge,
      )}
      {button(RENAME, isChosen ? icons.icon_increment_rename_white : icons.icon_increment_rename, begin)}
      {button(DELETE, isChosen ? icons.icon_increment_delete_white : icons.icon_increment_delete, remove)}
    </ListRow>
  )
}

/**
 * The name and the field both take the width left by the three buttons of 48, so the buttons keep
 * their place when renaming starts. A minWidth of 0 lets long titles shrink and be cut to one
 * line.
 */
const styles = StyleSheet.create({
  row: { gap: 0, paddingVertical: 0, paddingHorizontal: 8 },
  chosen: { backgroundColor: color.accent },
  name: {
    flex: 1,
    minWidth: 0,
    minHeight: 52,
    gap: 10,
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
  },
  texts: { flex: 1, minWidth: 0 },
  text: { color: look.ink, textAlign: 'left' },
  second: { color: look.quiet, textAlign: 'left' },
  onMark: { color: '#FFFFFF' },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    marginHorizontal: 8,
    paddingHorizontal: 10,
    borderRadius: 8,
    color: look.ink,
    backgroundColor: look.surface,
  },
  button: { width: 48, height: 48 },
  icon: { width: 26, height: 26 },
})
