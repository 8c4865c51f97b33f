/*
 * Renders sections that unfold to rows with check boxes or to groups of such rows, and hands a
 * choice to confirmAction. Rows draws a section and calls itself for a group inside it. Presses
 * travel up from there to SimpleSelectList, which swaps its whole tree for the copy that folded or
 * ticked returns. The choice is a state of its own beside the tree, and the button passes on that
 * one without looking at the check marks.
 */
import { useState } from 'react'
import { Image, type ImageSourcePropType, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Button, CheckBox } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { type CheckGroup, type CheckSection, folded, isGroup, ticked } from './checkSections'

interface Section extends CheckSection {
  /** Stands beside each of its rows. */
  image?: ImageSourcePropType
}

/** The rows that were ticked last, one of a section and one of a group. */
export interface NavigationChoice {
  /**
   * Name of a row that lies directly in a section.
   */
  networkModel?: string
  /**
   * For a row inside a group: the group's title is taken as the alias, the row's name as the
   * dataset.
   */
  networkDataset?: { datasourceAlias: string; datasetName: string }
}

export interface SimpleSelectListProps {
  navigationData?: readonly Section[]
  /**
   * Gets an empty object when no row was ticked before.
   */
  confirmAction(choice: NavigationChoice): void
}

/** Chooses data to be guided by, out of sections with rows to tick and groups of such rows. */
export function SimpleSelectList({ navigationData = [], confirmAction }: SimpleSelectListProps) {
  // The prop gives the first value only. A later navigationData doesn't reach the list while it
  // stays mounted, and folding or ticking doesn't change the caller's data.
  const [sections, setSections] = useState(navigationData)
  const [choice, setChoice] = useState<NavigationChoice>({})
  const { Map_Settings, Prompt } = words()

  const fold = (title: string) => setSections(folded(sections, title))
  function tick(title: string, name: string, index: number) {
    // A section wins over a group of the same title. ticked searches in the same order, so the
    // recorded name and the check mark belong to the same row.
    const isInSection = sections.some((section) => section.title === title)
    const chosen = isInSection
      ? { networkModel: name }
      : { networkDataset: { datasourceAlias: title, datasetName: name } }
    setSections(ticked(sections, title, index))
    // Each case writes its own field and spreads the old choice first, so a networkModel and a
    // networkDataset can stand side by side. Ticking 'ways' in the group 'Indoor' of a section
    // without that title leaves an earlier networkModel in place.
    setChoice({ ...choice, ...chosen })
  }
  return (
    <View style={styles.frame}>
      <Text role="heading" style={[styles.heading, { fontSize: size.fontSize.fontSizeLg }]}>
        {Prompt.SELECT_DATASOURCE_FOR_NAVIGATION}
      </Text>
      <ScrollView>
        {sections.map((section) => (
          <Rows key={section.title} part={section} image={section.image} fold={fold} tick={tick} />
        ))}
      </ScrollView>
      <Button title={Map_Settings.CONFIRM} onPress={() => confirmAction(choice)} style={styles.confirm} />
    </View>
  )
}

interface RowsProps {
  part: CheckSection | CheckGroup
  /**
   * Passed down to the groups as well, so their rows show the picture of the section around them.
   */
  image?: ImageSourcePropType
  fold(title: string): void
  /**
   * The index counts all entries in the data of the part with that title, groups included, since
   * ticked compares it with the place in that same array.
   */
  tick(title: string, name: string, index: number): void
}

/** A title with what it folds up. */
function Rows({ part: { title, visible, data }, image, fold, tick }: RowsProps) {
  const { icon_drop_down, icon_drop_up } = getThemeAssets().publicAssets
  const text = { fontSize: size.fontSize.fontSizeMd }
  return (
    <>
      <Pressable
        role="button"
        aria-label={title}
        aria-expanded={visible}
        onPress={() => fold(title)}
        style={styles.row}
      >
        <Image source={visible ? icon_drop_down : icon_drop_up} style={styles.icon} />
        <Text style={[styles.name, styles.title, text]}>{isolated(title)}</Text>
      </Pressable>
      <View style={styles.inner}>
        {visible &&
          data.map((row, index) =>
            isGroup(row) ? (
              <Rows key={`group ${row.title}`} part={row} image={image} fold={fold} tick={tick} />
            ) : (
              <View key={row.name} style={styles.row}>
                <CheckBox
                  aria-label={row.name}
                  checked={row.checked}
                  onChange={() => tick(title, row.name, index)}
                />
                {image && <Image source={image} style={styles.icon} />}
                <Text style={[styles.name, text]}>{isolated(row.name)}</Text>
              </View>
            ),
          )}
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: look.surface },
  heading: { padding: 16, color: look.ink, fontWeight: '600' },
  row: { minHeight: 48, gap: 10, paddingHorizontal: 16, flexDirection: 'row', alignItems: 'center' },
  inner: { paddingStart: 24 },
  icon: { width: 26, height: 26 },
  name: { flex: 1, color: look.ink, textAlign: 'left' },
  title: { fontWeight: '600' },
  confirm: { width: '90%', margin: 16, alignSelf: 'center' },
})
