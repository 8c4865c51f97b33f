/*
 * Two fields share one list of results. What is typed in either goes to the engine's point search,
 * and the answers come back later through a listener that is set once, after the search has been
 * initialised. `search` keeps the end that the list belongs to, so that a pressed row is saved for
 * the right field. Choosing the second point also asks the engine for the line, and leaves the
 * page if there is one.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, ScrollView, StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { OScene } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, Input } from '@/components'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { PlaceRow } from './PlaceRow'
import type { Place } from './PoiSearchUtils'

type End = 'firstPoint' | 'secondPoint'

/** Finds two places of the scene by their names, and draws the path between them there. */
export function ScenePath() {
  const frame = useRef<ContainerHandle>(null)
  const [names, setNames] = useState<Record<End, string>>({ firstPoint: '', secondPoint: '' })
  /** The end that was typed last, and what was found for it. */
  const [search, setSearch] = useState<{ end: End; places: readonly Place[] }>()
  const { Prompt } = words()

  useEffect(() => {
    // An answer doesn't say which end it is for, so it goes to the end typed last. While `search`
    // is undefined, before any typing or after a choice, `last &&` drops the answer, and a late
    // one can't open the list again.
    const callback = (places: readonly Place[]) => setSearch((last) => last && { ...last, places })
    void OScene.initPointSearch().then(() => OScene.setPointSearchListener({ callback }))
  }, [])

  function type(end: End, name: string) {
    setNames((last) => ({ ...last, [end]: name }))
    // Results stay while the same field is edited, until the next answer replaces them. Emptying
    // the field or typing in the other one drops them, or a row found for one end could be saved
    // as the other.
    setSearch((last) => ({ end, places: name && last?.end === end ? last.places : [] }))
    if (name.trim()) void OScene.pointSearch(name.trim()).catch(fail)
  }
  function fail(error: unknown) {
    console.warn(`The scene finds no path: ${error}`)
    Toast.show(Prompt.NETWORK_ERROR)
  }
  // The engine gets the row's position, not the place, so the rows must keep the order of the
  // listener's answer: sorting or filtering them on the way would send another number.
  async function choose(index: number, { pointName }: Place, end: End) {
    setNames((last) => ({ ...last, [end]: pointName }))
    setSearch(undefined)
    await OScene.savePoint(index, end)
    if (end === 'firstPoint') return
    frame.current?.setLoading(true, Prompt.ANALYSING)
    try {
      if (await OScene.navigationLine()) NavigationService.goBack('PointAnalyst')
      else Toast.show(words().Application.NO_ROAD_THERE)
    } catch (error) {
      fail(error)
    } finally {
      // Runs after a line, no line and an error alike. The page may be gone by then, hence the
      // `?.`.
      frame.current?.setLoading(false)
    }
  }

  const field = (end: End, placeholder: string, icon: string) => (
    <View style={styles.row}>
      <Image source={picture(icon)} style={styles.icon} />
      <View style={styles.field}>
        <Input
          value={names[end]}
          placeholder={placeholder}
          accessibilityLabel={placeholder}
          showClear
          onChangeText={(name) => type(end, name)}
          onClear={() => type(end, '')}
        />
      </View>
    </View>
  )
  return (
    <Container
      ref={frame}
      isOverlayBefore={false}
      headerProps={{ title: words().Map_Main_Menu.TOOLS_PATH_ANALYSIS }}
    >
      {field('firstPoint', Prompt.CHOOSE_STARTING_POINT, 'map-marker-outline green')}
      {field('secondPoint', Prompt.CHOOSE_DESTINATION, 'map-marker-outline red')}
      <ScrollView keyboardShouldPersistTaps="handled">
        <View role="list">
          {search?.places.map((place, index) => (
            <View key={index} role="listitem">
              <PlaceRow place={place} onPress={() => void choose(index, place, search.end)} />
            </View>
          ))}
        </View>
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingTop: 12, paddingHorizontal: 16 },
  icon: { width: 28, height: 28 },
  field: { flex: 1 },
})
