/*
 * Searches the names of the user's local data and shows the hits, each leading to the list of its
 * kind. A search starts when the text is submitted and again when the page regains focus. It asks
 * for one listing after the other and adds hits as they come, so the first can be seen while later
 * listings are still read. A running number tells the newest search from older ones, and
 * everything after a wait depends on it.
 */
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text } from 'react-native'
import { Container, EmptyView, SearchBar, type SearchBarHandle, searchBarInHeader } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { extension } from '@/platform/files/path'
import { useStore } from '@/store'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { iconOf } from './list/iconOf'
import { MineItem } from './list/MineItem'
import { captionOf, type MyDataItem, type MyDataListPage, type MyDataType, types } from './list/MyData'

interface Kind {
  /** As the account's data are listed. */
  listings: string[]
  /**
   * Chooses the icon of a hit.
   */
  type: MyDataType
  /** The list that a hit opens. */
  page: MyDataListPage
  /**
   * A function, because the table below is made once when the module loads, while the language may
   * change later.
   */
  title: () => string
}

/**
 * The order here is the order of the search and so of the hits. The listing names are passed on as
 * they are spelled. Templates have two listings, which end up under one title.
 */
const kinds: readonly Kind[] = [
  { listings: ['DATA'], type: types.data, page: 'MyDatasource', title: () => words().Profile.DATA },
  { listings: ['MAP'], type: types.map, page: 'MyMap', title: () => words().Profile.MAP },
  { listings: ['SCENE'], type: types.scene, page: 'MyScene', title: () => words().Profile.SCENE },
  { listings: ['SYMBOL'], type: types.symbol, page: 'MySymbol', title: () => words().Profile.SYMBOL },
  { listings: ['COLOR'], type: types.color, page: 'MyColor', title: () => words().Profile.COLOR_SCHEME },
  { listings: ['LABEL'], type: types.mark, page: 'MyLabel', title: () => words().Profile.MARK },
  {
    listings: ['TEMPLAE_PLOTTING', 'TEMPLAE_COLLECTING'],
    type: types.template,
    page: 'MyTemplate',
    title: () => words().Profile.TEMPLATE,
  },
]

/**
 * A hit keeps its kind, since icon, title and target page depend on it.
 */
interface Hit {
  kind: Kind
  item: MyDataItem
}

/** Finds the account's data by a part of their names, written as it is typed. */
export function SearchMine({ searchText }: { searchText?: string }) {
  const user = useStore((state) => state.user.currentUser)
  // The text last searched for, not what stands in the bar. It marks the hits and is searched
  // again on return, and stays empty until the first search.
  const [text, setText] = useState('')
  const [hits, setHits] = useState<readonly Hit[]>([])
  const [isSearching, setSearching] = useState(false)
  /** A newer search makes the answers of an older one void. */
  const search = useRef(0)

  const bar = useRef<SearchBarHandle>(null)
  // A text handed to the page only fills the bar. The search waits until it is submitted.
  useEffect(() => bar.current?.focus(), [])
  // Whoever comes back from a list may have deleted there what was found here.
  usePageFocus(() => text && void find(text))

  async function find(wanted: string) {
    // Leaves before the number is raised, so earlier hits stay and a running search goes on.
    if (!wanted) return Toast.show(words().Prompt.ENTER_KEY_WORDS)
    // If a second search starts while the first waits, the number goes from 1 to 2. The first then
    // finds 1 against 2 and stops, leaving hits and state to the second.
    const mine = ++search.current
    setText(wanted)
    setHits([])
    setSearching(true)
    for (const kind of kinds)
      for (const listing of kind.listings) {
        // A listing that fails counts as empty, so the others are still searched.
        const found = await DataImportUtils.getLocalData(user, listing).catch(() => [])
        if (mine !== search.current) return
        // Capital and small letters count as different. Files ending in 'oci' are left out even if
        // their caption fits.
        const fitting = found.filter(
          (item) => captionOf(item).includes(wanted) && extension(item.name) !== 'oci',
        )
        // Adds to the latest hits. The `hits` of this closure are those from before the search.
        setHits((before) => [...before, ...fitting.map((item) => ({ kind, item }))])
      }
    // Reached only by the newest search, as an older one has returned by then.
    setSearching(false)
  }
  function clear() {
    // Voids a running search. Since that one returns early and never resets the state, it has to
    // be done here.
    search.current++
    setSearching(false)
    setHits([])
    setText('')
  }

  const { Profile, Prompt } = words()
  // Seen only while there are no hits. An empty text means that nothing has been searched yet,
  // which differs from a search without result.
  const state = isSearching ? Prompt.SEARCHING : text ? Profile.NO_SEARCH_RESULT : Prompt.ENTER_KEY_WORDS
  return (
    <Container
      headerProps={{
        headerCenter: (
          <SearchBar
            ref={bar}
            placeholder={Profile.SEARCH}
            defaultValue={searchText}
            onSubmitEditing={(wanted) => void find(wanted)}
            onClear={clear}
            style={searchBarInHeader}
          />
        ),
      }}
    >
      {hits.length === 0 ? (
        <EmptyView title={state} />
      ) : (
        <ScrollView keyboardShouldPersistTaps="handled">
          {hits.map(({ kind, item }, index) => (
            <MineItem
              key={`${index} ${item.name}`}
              image={iconOf(kind.type, item)}
              text={captionOf(item)}
              marked={text}
              showRight={false}
              onPress={() => NavigationService.navigate(kind.page, { title: kind.title() })}
            >
              <Text style={styles.kind}>{kind.title()}</Text>
            </MineItem>
          ))}
        </ScrollView>
      )}
    </Container>
  )
}

const styles = StyleSheet.create({
  kind: { color: look.quiet },
})
