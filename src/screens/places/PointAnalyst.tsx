/*
 * Lets somebody look for places by word or by kind and takes the chosen one to the map, to the 3D
 * scene or into a planned route. Searches by word list their results on this page. On the map, a
 * search by kind goes to the open map's PlacePanel instead and leaves for the map once something
 * is found. Before a search has results, the kinds of places and the history are offered.
 */
import { useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { OMap, OScene } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, SearchBar, searchBarInHeader } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { setMapSearchHistory, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { succeeds } from '@/utils/whyFailed'
import type { RouteOnMap } from '../navigation/routeOnMap'
import { CategoryTiles } from './CategoryTiles'
import { isInScene } from './isInScene'
import { remember } from './PlacePanel'
import { PlaceRow } from './PlaceRow'
import { nearby, type Place, PoiSearchUtils } from './PoiSearchUtils'
import { ScenePath } from './ScenePath'
import { takeAsRouteEnd } from './takeAsRouteEnd'

interface PointAnalystProps {
  /** "pointAnalyst": a path in the 3D scene. */
  type: 'pointSearch' | 'pointAnalyst'
  /** Given by whoever plans a route and looks for one of its ends. */
  searchClickedInfo?: { isClicked: boolean; title: string }
  /** Takes the way that is planned with it. It is always the map's own, and the search for ways tells it by itself. */
  changeNavPathInfo?: RouteOnMap['changeNavPathInfo']
}

/**
 * Two separate components, so that the hooks of the place search don't run for a path in the
 * scene.
 */
export const PointAnalyst = ({ type, searchClickedInfo }: PointAnalystProps) =>
  type === 'pointAnalyst' ? <ScenePath /> : <PlaceSearch searchClickedInfo={searchClickedInfo} />

/** Finds places by kind or by word, and leads to them on the map. */
function PlaceSearch({ searchClickedInfo }: Pick<PointAnalystProps, 'searchClickedInfo'>) {
  const history = useStore(({ histories }) => histories.mapSearchHistory)
  const frame = useRef<ContainerHandle>(null)
  // Undefined means that the kinds and the history show. A search without results answers
  // undefined too, so this never holds an empty list.
  const [found, setFound] = useState<readonly Place[]>()
  const { Prompt } = words()
  const routeEnd = searchClickedInfo?.isClicked ? searchClickedInfo.title : undefined

  // Covers the page with the loading sign while the work runs. The comma in the type parameter
  // keeps TSX from reading it as a tag.
  const busily = <Answer,>(work: () => Promise<Answer>) => whileLoading(frame, work, Prompt.SEARCHING)
  // Without a radius places may be anywhere, but the middle is still needed to count distances
  // from.
  async function search(text: string, radius?: number) {
    const keyWords = text.trim()
    if (!keyWords) return
    const answer = await busily(async () => {
      const center = await (isInScene() ? OScene.getSceneCenter() : OMap.getMapcenterPosition())
      return PoiSearchUtils.getSearchResult(
        { keyWords, location: radius ? center : undefined, radius },
        center,
      )
    })
    // A search that finds nothing leaves the former list standing.
    if (answer) setFound(answer.resultList)
  }
  async function searchCategory(title: string) {
    // A scene has no panel for a list, so the places are listed on this page, at most 5000 metres
    // away at first.
    if (isInScene()) return search(title, nearby)
    // The panel is told of the wanted route end here, because the place will be picked there and
    // not on this page.
    const isFound = await busily(async () =>
      GLOBAL.PoiInfoContainer?.search(title, { radius: nearby, routeEnd }),
    )
    if (isFound) NavigationService.navigate('MapView')
  }
  async function goInScene(place: Place) {
    const going = busily(() => OScene.toLocationPoint(place))
    // Only a place that the scene could go to is remembered and closes the page.
    if (!(await succeeds(going, Prompt.NETWORK_ERROR))) return
    await remember(place)
    NavigationService.goBack('PointAnalyst')
  }
  // The order matters: a scene comes before all else, and a wanted route end comes before the
  // panel, which would merely show the place.
  async function choose(place: Place) {
    if (isInScene()) return goInScene(place)
    if (routeEnd) return takeAsRouteEnd(place, routeEnd)
    // The panel remembers the place by itself. When the map can't show it, pick answers false and
    // the page stays open for another choice.
    if (await busily(async () => GLOBAL.PoiInfoContainer?.pick(place))) NavigationService.navigate('MapView')
  }

  return (
    <Container
      ref={frame}
      isOverlayBefore={false}
      headerProps={{
        headerOnTop: true,
        headerCenter: (
          <SearchBar
            placeholder={Prompt.ENTER_KEY_WORDS}
            onSubmitEditing={(text) => void search(text)}
            onClear={() => setFound(undefined)}
            style={searchBarInHeader}
          />
        ),
      }}
    >
      <ScrollView keyboardShouldPersistTaps="handled">
        {!found && <CategoryTiles onPress={(title) => void searchCategory(title)} />}
        <View role="list">
          {(found ?? history).map((place, index) => (
            <View key={index} role="listitem">
              <PlaceRow place={place} onPress={() => void choose(place)} />
            </View>
          ))}
        </View>
        {!found && history.length > 0 && (
          <SettingRow
            title={Prompt.CLEAR_HISTORY}
            withArrow={false}
            onPress={() => void store.dispatch(setMapSearchHistory([]))}
          />
        )}
      </ScrollView>
    </Container>
  )
}
