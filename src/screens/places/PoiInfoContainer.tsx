/*
 * Lays the places of a PlacePanel over the map and slides them in and out. The panel owns the
 * state and all actions; the component subscribes to it, draws the face it names and sends presses
 * back as method calls. A parent reaches the same panel through the ref. While hidden, the box
 * stays mounted but inert, moved out of the screen by its own transform.
 */
import { type Ref, useImperativeHandle, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { TextBtn, TouchableItem } from '@/components'
import { headerHeight } from '@/components/Container/headerHeight'
import { glide } from '@/components/glide'
import { look } from '@/components/look'
import { sheet } from '@/components/Pop/sheet'
import { useBackKey } from '@/components/useBackKey'
import { isAcross, useDevice } from '@/components/useDevice'
import { useOwnKeyboard } from '@/components/useOwnKeyboard'
import { ChunkType } from '@/constants/ChunkType'
import { words } from '@/language'
import { size, zIndexLevel } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import type { MapScreen } from '../map/MapScreen'
import { CategoryTiles } from './CategoryTiles'
import { PlacePanel, type PlacePanelState } from './PlacePanel'
import { PlaceRow } from './PlaceRow'
import { PoiTopSearchBar } from './PoiTopSearchBar'

/**
 * Adds the panel to the type of GLOBAL. It may be missing or null, so whoever uses it from
 * elsewhere must be ready for no open map.
 */
declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The places that were found on the open map. */
    PoiInfoContainer?: PlacePanel | null
  }
}

interface PoiInfoContainerProps {
  ref?: Ref<PlacePanel>
  /** The map's screen as it is now. */
  mapScreen: MapScreen
}

/** Found places over the map: below it, at its left when the device lies across. */
export function PoiInfoContainer({ ref, mapScreen }: PoiInfoContainerProps) {
  // The initializer runs for the first render only, so one panel with its list and route end lasts
  // as long as the component is mounted.
  const [panel] = useState(() => new PlacePanel())
  // React compares the state by identity. The panel must therefore replace its state object on a
  // change, since one altered in place would not be drawn.
  const state = useSyncExternalStore(panel.subscribe, () => panel.state)
  // Closing empties the panel's state at once. The last shown state is kept so that the box still
  // has its content while it slides away.
  const [last, setLast] = useState(state)
  // Setting state while rendering is fine here because the comparison stops it: the next pass
  // finds both equal.
  if (state.isShown && last !== state) setLast(state)
  useImperativeHandle(ref, () => panel, [panel])
  // Without a dependency list this runs after every render, so the panel calls the functions of
  // the current map screen and not those of an earlier one.
  useLayoutEffect(() => panel.attach(mapScreen))
  // The back key leads from a single place to its list where there is one, and otherwise closes
  // the panel and opens the search page.
  useBackKey(state.isShown, () => void panel.back())
  const box = useRef<View>(null)
  useOwnKeyboard(box, state.isShown)

  const device = useDevice()
  const across = isAcross(device)
  const width = across ? '45%' : '100%'
  // Only a device lying across uses this: with a height of 400 and a header of 50, the box starts
  // at 50 and is at most 350 high.
  const top = headerHeight(device.orientation)
  return (
    <View style={styles.screen}>
      {state.isShown && <PoiTopSearchBar panel={panel} width={width} />}
      <View
        ref={box}
        tabIndex={-1}
        inert={!state.isShown}
        style={[
          styles.box,
          { width },
          across ? { top, maxHeight: device.height - top } : [sheet, styles.atBottom],
          glide('transform'),
          {
            transform: state.isShown
              ? []
              : [across ? { translateX: -device.width } : { translateY: device.height }],
          },
        ]}
      >
        <Face panel={panel} state={state.isShown ? state : last} />
      </View>
    </View>
  )
}

/**
 * Chooses the content by face. Folding is looked at last because it concerns the list alone.
 */
function Face({ panel, state }: { panel: PlacePanel; state: PlacePanelState }) {
  const { SHOW_MORE_RESULT } = words().Prompt
  if (state.face === 'place') return <SinglePlace panel={panel} state={state} />
  if (state.face === 'categories')
    return (
      <ScrollView>
        <CategoryTiles onPress={(title) => void panel.searchAround(title)} />
      </ScrollView>
    )
  if (state.isFolded)
    return (
      <TouchableItem onPress={() => panel.fold(false)} style={styles.folded}>
        <Text style={[styles.more, { fontSize: size.fontSize.fontSizeLg }]}>{SHOW_MORE_RESULT}</Text>
      </TouchableItem>
    )
  return (
    <ScrollView role="list" aria-label={state.keyWords} keyboardShouldPersistTaps="handled">
      {state.results.map((place, index) => (
        <View key={index} role="listitem">
          <PlaceRow place={place} onPress={() => void panel.pick(place)} />
        </View>
      ))}
    </ScrollView>
  )
}

/**
 * The way to the place is offered only while the map is open for navigation, where the name may
 * also take three lines instead of one.
 */
function SinglePlace({ panel, state: { place } }: { panel: PlacePanel; state: PlacePanelState }) {
  const { SEARCH_AROUND, GO_HERE } = words().Prompt
  const isNavigation = GLOBAL.Type === ChunkType.MAP_NAVIGATION
  const { fontSizeXl, fontSizeMd } = size.fontSize
  return (
    <View style={styles.place}>
      <Text
        role="heading"
        numberOfLines={isNavigation ? 3 : 1}
        style={[styles.name, { fontSize: fontSizeXl }]}
      >
        {place?.pointName}
      </Text>
      <Text numberOfLines={1} style={[styles.address, { fontSize: fontSizeMd }]}>
        {place?.address}
      </Text>
      <View style={styles.buttons}>
        <TextBtn btnText={SEARCH_AROUND} btnClick={() => panel.searchNeighbor()} />
        {isNavigation && <TextBtn btnText={GO_HERE} btnClick={() => void panel.navitoHere()} />}
      </View>
    </View>
  )
}

/**
 * The screen layer covers the whole map, so box-none is needed to let touches beside the box and
 * the bar reach the map. Its clipping hides the box that waits outside the edge. The cast is there
 * because the style types don't know "clip".
 */
const styles = StyleSheet.create({
  screen: {
    position: 'absolute',
    inset: 0,
    // Above the headers of what else can be under way on the map.
    zIndex: zIndexLevel.FOUR + 2,
    overflow: 'clip' as 'hidden',
    pointerEvents: 'box-none',
  },
  box: {
    position: 'absolute',
    left: 0,
    overflow: 'hidden',
    backgroundColor: look.surface,
    boxShadow: '0 0 12px rgba(0, 0, 0, 0.3)',
    outlineWidth: 0,
  },
  atBottom: { bottom: 0, maxHeight: '45%' },
  folded: { minHeight: 56, alignItems: 'center', justifyContent: 'center' },
  more: { color: look.ink },
  place: { padding: 16, gap: 6 },
  name: { color: look.ink, fontWeight: '600', textAlign: 'left' },
  address: { color: look.quiet, textAlign: 'left' },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, marginTop: 10 },
})
