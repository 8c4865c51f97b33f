/*
 * Shows the words of the current search in a header where they can be edited and sent again, with
 * ways back and out. Blank input is ignored, and other input is trimmed before the panel searches.
 */
import { StyleSheet } from 'react-native'
import { picture } from '@/assets/picture'
import { Header, MTBtn, SearchBar, searchBarInHeader } from '@/components'
import { isDark } from '@/components/look'
import { words } from '@/language'
import type { PlacePanel } from './PlacePanel'

/** Takes the place of the map's header while found places show: what was looked for, to be changed. */
export function PoiTopSearchBar({ panel, width }: { panel: PlacePanel; width: string }) {
  // Read straight from the panel without subscribing, so the parent must redraw this bar on a
  // change. The words are also the search bar's key: new words mount a new bar, which starts with
  // them as its default value.
  const { keyWords } = panel.state
  return (
    <Header
      type="fix"
      backAction={() => void panel.back()}
      headerStyle={{ width: width as '100%' }}
      headerCenter={
        <SearchBar
          key={keyWords}
          defaultValue={keyWords}
          placeholder={words().Prompt.ENTER_KEY_WORDS}
          onSubmitEditing={(text) => void (text.trim() && panel.search(text.trim()))}
          style={searchBarInHeader}
        />
      }
      headerRight={
        <MTBtn
          aria-label={words().Application.CLOSE}
          image={picture(isDark ? 'close white' : 'close ink')}
          onPress={() => void panel.close()}
          imageStyle={styles.icon}
        />
      }
    />
  )
}

const styles = StyleSheet.create({
  icon: { width: 24, height: 24 },
})
