/*
 * Shows geographic and projected coordinate systems as two folding radio lists under a search bar.
 * The first read and each search go through `find`, whose pair of lists fills `lists`; the place
 * of a list in that pair is also its section number in `open`. Rows are drawn in portions:
 * scrolling and changes of the content's height both call `grow`, which raises `shown` until the
 * open list is used up. The component keeps no choice of its own: a tap is told through
 * `onChoose`, and the mark follows `chosen`.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { type CoordSysItem, OProcess } from '@/bridge/EngineBridge'
import { EmptyView, SearchBar } from '@/components'
import { look } from '@/components/look'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { ListRow } from '@/components/Row/ListRow'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { tellFailure } from '@/utils/whyFailed'

interface SystemCatalogueProps {
  chosen?: CoordSysItem
  /** Takes nothing when the chosen system was tapped again. */
  onChoose: (system: CoordSysItem | undefined) => void
}

/** So many systems show at first, and join when the end of the list comes near. */
const portion = 20

/**
 * Both lists are asked for at once, and one failure fails the whole search. The order matters:
 * place 0 is read as the geographic section, place 1 as the projected one.
 */
const find = (words = '') =>
  Promise.all([OProcess.getGeoCoordSysTypes(words), OProcess.getPrjCoordSysTypes(words)])

/** All coordinate systems, in two sections of which one at most is open. */
export function SystemCatalogue({ chosen, onChoose }: SystemCatalogueProps) {
  // Until the first read ends there are no lists at all, which differs from two empty ones: only
  // the latter bring up the empty view.
  const [lists = [], , setLists] = useRead<readonly CoordSysItem[][]>(() => find(), [])
  const [open, setOpen] = useState<number>()
  const [shown, setShown] = useState(portion)
  const height = useRef(0)

  // Starts again with one portion, so a list that had grown long isn't drawn in full when another
  // section opens.
  function unfold(section: number | undefined) {
    setOpen(section)
    setShown(portion)
  }
  async function search(text: string) {
    const { Prompt } = words()
    GLOBAL.Loading?.setLoading(true, Prompt.SEARCHING)
    try {
      const found = await find(text)
      setLists(found)
      // Opens the first section with a hit: with 0 geographic and 12 projected finds it is section
      // 1. Clearing the search folds both.
      unfold(text ? (found[0].length > 0 ? 0 : 1) : undefined)
    } catch (error) {
      tellFailure(words().Profile.GET_DATA_FAILED, error)
    } finally {
      GLOBAL.Loading?.setLoading(false)
    }
  }
  // `rest` is the height of content still below the visible part. In a view 600 high, less than 60
  // left raises 20 rows to 40. The taller content then calls this again, so a portion too short to
  // fill the view is followed by the next without a scroll.
  function grow(rest: number) {
    // With both sections folded the total is 0, so nothing can grow.
    const all = open === undefined ? 0 : (lists[open]?.length ?? 0)
    if (rest < height.current / 10 && shown < all) setShown(shown + portion)
  }

  const { GEOCOORDSYS, PRJCOORDSYS } = words().Analyst_Labels
  const rowHeight = letters(56)
  return (
    <>
      <SearchBar
        placeholder={words().Prompt.ENTER_KEY_WORDS}
        onSubmitEditing={(text) => void search(text.trim())}
        onClear={() => void search('')}
        style={styles.search}
      />
      <ScrollView
        style={styles.list}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={50}
        onLayout={({ nativeEvent }) => {
          // Kept in a ref because only `grow` needs it: a new height causes no render.
          height.current = nativeEvent.layout.height
        }}
        onContentSizeChange={(_, content) => grow(content - height.current)}
        onScroll={({ nativeEvent: { contentOffset, contentSize } }) =>
          grow(contentSize.height - contentOffset.y - height.current)
        }
      >
        {lists.map((list, section) => {
          const title = section === 0 ? GEOCOORDSYS : PRJCOORDSYS
          return (
            <View key={title} role="radiogroup" aria-label={title}>
              <FoldingTitle
                title={title}
                isFolded={open !== section}
                onPress={() => unfold(open === section ? undefined : section)}
              />
              {open === section &&
                list.slice(0, shown).map((system) => {
                  // Compared by value, since a search brings new objects for the same systems.
                  const isChosen = system.value === chosen?.value
                  const ink = isChosen && styles.onChosen
                  return (
                    <ListRow
                      key={system.value}
                      role="radio"
                      aria-checked={isChosen}
                      aria-label={system.title}
                      aria-description={`${system.value} ${system.area}`}
                      onPress={() => onChoose(isChosen ? undefined : system)}
                      style={[{ minHeight: rowHeight }, isChosen && styles.chosen]}
                    >
                      <View style={styles.words}>
                        <Text
                          numberOfLines={1}
                          style={[styles.title, { fontSize: size.fontSize.fontSizeLg }, ink]}
                        >
                          {system.title}
                        </Text>
                        <Text
                          numberOfLines={1}
                          style={[styles.area, { fontSize: size.fontSize.fontSizeSm }, ink]}
                        >
                          {`${system.value} · ${system.area}`}
                        </Text>
                      </View>
                    </ListRow>
                  )
                })}
            </View>
          )
        })}
        {lists.length > 0 && lists.every((list) => list.length === 0) && <EmptyView />}
      </ScrollView>
    </>
  )
}

const styles = StyleSheet.create({
  search: { marginVertical: 10, marginHorizontal: 16 },
  list: { flex: 1 },
  words: { flex: 1, minWidth: 0, gap: 2 },
  chosen: { backgroundColor: color.accent },
  onChosen: { color: color.white },
  // Names of systems are Latin in every language.
  title: { color: look.ink, textAlign: 'left' },
  area: { color: look.quiet, textAlign: 'left' },
})
