/*
 * Shows the panel of a planned route: its end, its length, the list of roads and the buttons that
 * begin guidance. Other code shows and folds it through the handle behind ref, while the route
 * itself comes from useNavPathInfo. On a device that lies across, the panel takes the left half of
 * the screen, so an effect moves the map and the floor list aside for as long as it is shown. A
 * route found by an online service is displayed in the same way, but its guidance buttons only
 * answer with a toast.
 */
import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, type Picture } from '@/assets'
import { Button } from '@/components/Button/Button'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { GLOBAL } from '@/utils/GLOBAL'
import { runsLeft } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { guideForReal, guideInCamera, guideSimulated } from './guidance'
import { roadRows } from './roadRows'
import { useNavPathInfo } from './routeOnMap'
import { turns } from './turns'

export interface RoutePanelHandle {
  /**
   * A snapshot of the last render. A caller that has just used setVisible still reads the former
   * value here until React has rendered again.
   */
  readonly state: { show: boolean }
  /** Nobody can be led along a route that an online service has found. */
  setVisible(show: boolean, isOnline?: boolean): void
  /** Folds the list of roads, or unfolds it. */
  changeHeight(): void
  /** Both do what the buttons of the panel do. */
  realNavigation(): void
  simulatedNavigation(): void
  /** The picture of a turn; some have none. */
  getIconByType(turn: string | number): Picture | undefined
}

/**
 * Adds the handle to the type of GLOBAL. It may be null or absent, so callers have to allow for a
 * panel that isn't mounted.
 */
declare module '@/utils/GLOBAL' {
  interface Registry {
    NAVIGATIONSTARTBUTTON?: RoutePanelHandle | null
  }
}

/**
 * Besides 'start' and 'end', the turn is an index into turns, so 3 and '3' find the same entry. An
 * index outside the table, or text that is no number, ends as undefined instead of throwing.
 */
function getIconByType(turn: string | number): Picture | undefined {
  const icons = getPublicAssets().navigation
  if (turn === 'start') return icons.icon_nav_start
  if (turn === 'end') return icons.icon_nav_end
  const icon = turns[Number(turn)]?.icon
  return icon && icons[icon]
}

const hidden = { show: false, isOnline: false }

/** How long the route is and what to do along it, and the buttons that begin the guidance. */
export function NavigationStartButton({ ref }: { ref?: Ref<RoutePanelHandle> }) {
  const [state, setState] = useState(hidden)
  const { show, isOnline } = state
  const [isFolded, setFolded] = useState(true)
  // Builds a press handler around one kind of guidance. The check for an online route lives here,
  // so that the buttons and the methods of the handle can't differ in it.
  const offline = (guide: () => Promise<void>) => () =>
    isOnline ? Toast.show(words().Prompt.NOT_SUPPORT_ONLINE_NAVIGATION) : void guide()
  // Without a dependency list the handle is rebuilt after every render, which keeps state,
  // isFolded and isOnline in it current. With an empty list changeHeight would hold on to the
  // first isFolded, true, and could only ever unfold.
  useImperativeHandle(ref, () => ({
    state,
    // Leaving out isOnline resets it: setVisible(true) after setVisible(true, true) permits
    // guidance again.
    setVisible: (show, isOnline = false) => setState({ show, isOnline }),
    changeHeight: () => setFolded(!isFolded),
    realNavigation: offline(guideForReal),
    simulatedNavigation: offline(guideSimulated),
    getIconByType,
  }))
  const device = useDevice()
  const across = isAcross(device)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the next route, and a device that is turned, begin with the map in sight
  useEffect(() => setFolded(true), [show, across])
  // Upright, the panel spans the whole width, so there is no free side to which the map could be
  // moved.
  const beside = show && across
  // The cleanup puts both back when the panel hides, the device is turned upright or the component
  // unmounts. If only the width changes, it runs too, and the map is then moved by half of the new
  // width, which matches the 50% of the panel: 400 of 800.
  useEffect(() => {
    if (!beside) return
    GLOBAL.FloorListView?.floatToRight(true)
    GLOBAL.mapController?.move({ left: device.width / 2 })
    return () => {
      GLOBAL.FloorListView?.floatToRight(false)
      GLOBAL.mapController?.move({ left: 'default' })
    }
  }, [beside, device.width])
  const { path, pathLength } = useNavPathInfo()
  // Comes after the last hook. Returning null leaves the component mounted, so the handle still
  // works while the panel is hidden, and the cleanup above still runs.
  if (!show) return null

  const { ROAD_DETAILS, DISPLAY_MAP, REAL_NAVIGATION, SIMULATED_NAVIGATION } = words().Map_Main_Menu
  return (
    <View
      style={[
        styles.panel,
        across
          ? { width: '50%', maxHeight: device.height - 120 }
          : { width: '100%', maxHeight: device.height * 0.6 },
      ]}
    >
      <View style={styles.head}>
        <View style={styles.end}>
          <Text role="heading" numberOfLines={1} {...cutAtBeginning(GLOBAL.ENDNAME)} style={styles.name} />
          <Text style={styles.distance}>{totalText(pathLength.length)}</Text>
        </View>
        <Button
          type="GRAY"
          title={words().Prompt.AR_NAVIGATION}
          onPress={offline(guideInCamera)}
          style={styles.camera}
          titleStyle={styles.title}
        />
      </View>
      {(across || !isFolded) && (
        <ScrollView role="list" aria-label={ROAD_DETAILS} style={styles.roads}>
          {roadRows(path).map(({ icon, text }, n) => (
            <View key={n} role="listitem" style={styles.road}>
              {icon && <Image source={getPublicAssets().navigation[icon]} style={styles.icon} />}
              <Text style={styles.roadText}>{text}</Text>
            </View>
          ))}
        </ScrollView>
      )}
      <View style={styles.buttons}>
        {!across && (
          <Button
            title={isFolded ? ROAD_DETAILS : DISPLAY_MAP}
            onPress={() => setFolded(!isFolded)}
            type="GRAY"
            {...button}
          />
        )}
        <Button title={REAL_NAVIGATION} onPress={offline(guideForReal)} {...button} />
        <Button type="GRAY" title={SIMULATED_NAVIGATION} onPress={offline(guideSimulated)} {...button} />
      </View>
    </View>
  )
}

/** A line is cut where its own direction ends, so this one runs against its text. */
const cutAtBeginning = (text = '') => ({
  dir: runsLeft.test(text) ? ('ltr' as const) : ('rtl' as const),
  children: `\u2068${text}\u2069`,
})

/**
 * Kilometres begin above 1000, not at it: 1000 stays in metres, while 1234 becomes 1.2 kilometres.
 * Metres are printed as they come, without rounding.
 */
function totalText(metres: number): string {
  const { DISTANCE, KILOMETERS, METERS } = words().Map_Main_Menu
  return DISTANCE + (metres > 1000 ? `${(metres / 1000).toFixed(1)}${KILOMETERS}` : `${metres}${METERS}`)
}

/**
 * The buttons of the bottom row grow from a basis of 0 and so share the width equally. Three of
 * them need 3 × 100 + 2 × 8 + 2 × 12 = 340; on a narrower panel the row wraps.
 */
const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    paddingTop: 14,
    backgroundColor: look.surface,
    boxShadow: '0 0 12px rgba(0, 0, 0, 0.35)',
  },
  head: { paddingStart: 16, paddingEnd: 12, gap: 12, flexDirection: 'row', alignItems: 'center' },
  end: { flex: 1, minWidth: 0, gap: 4 },
  name: { fontSize: letters(18), fontWeight: '600', color: look.ink, textAlign: 'left' },
  distance: { fontSize: letters(16), color: look.ink, textAlign: 'left' },
  // Not among the others: a second row of them would cover what lies on the map.
  camera: { maxWidth: '45%', paddingHorizontal: 14 },
  roads: { flex: 1, marginTop: 8 },
  road: {
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  icon: { width: 28, height: 28 },
  roadText: { flex: 1, fontSize: letters(15), color: look.ink },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 12 },
  button: { flexGrow: 1, flexBasis: 0, minWidth: 100, paddingHorizontal: 6 },
  // Three buttons lie beside each other.
  title: { fontSize: Math.min(letters(14), 17) },
})

/**
 * Has to stand below styles, which it reads while the module loads. The component above may use it
 * all the same, since it runs only later, when it renders.
 */
const button = { style: styles.button, titleStyle: styles.title }
