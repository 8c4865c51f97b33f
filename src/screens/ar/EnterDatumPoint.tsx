/*
 * Asks where the device stands and then opens the AR page the user was heading for. The
 * coordinates come from typing, from automatic location or from a point on the map, and the panel
 * holds them until submit reads and checks them. Which page follows is decided by
 * GLOBAL.EnterDatumPointType, which goOnFromDatum consumes. For indoor navigation a floor is
 * chosen as well and passed along with the point.
 */
import { useEffect, useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { removeBackAction, setBackAction, store } from '@/store'
import { color } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { type CoordinateInputHandle, CoordinateInputView } from '../navigation/CoordinateInputView'
import { showRoute } from '../navigation/guidance'
import { goOnFromDatum } from './afterDatum'
import { enteredPoint } from './enteredPoint'
import { fillInPosition } from './fillInPosition'

/** Where the device stands, before something is put into the camera's picture at its true place. */
export function EnterDatumPoint({ type }: { type?: string }) {
  const isIndoor = type === 'ARNAVIGATION_INDOOR'
  const frame = useRef<ContainerHandle>(null)
  const panel = useRef<CoordinateInputHandle>(null)
  // Floors are read only for indoor navigation. Until the answer arrives, and for the other types,
  // found has no data and the list below is empty.
  const [found] = useRead(async () => (isIndoor ? OMap.getFloorData() : undefined), [isIndoor])
  const floors = found?.data ?? []
  // Holds only what the user tapped. While it is undefined, the map's current floor counts, or
  // else the first in the list, so floor data that arrives late still sets the selection. Once a
  // floor is tapped, later data no longer changes it.
  const [chosen, setChosen] = useState<string>()
  /** Whoever looks at a floor on the map mostly stands on it. */
  const floorID = chosen ?? (found?.currentFloorID || floors[0]?.id)
  const pageName = usePageName()
  const { Profile, Prompt } = words()

  useEffect(() => {
    // Registers the same back function that the header uses, so both ways of going back do the
    // same clean-up. The entry is removed under the same key on unmount or when the page name
    // changes.
    void store.dispatch(setBackAction({ key: pageName, action: back }))
    return () => void store.dispatch(removeBackAction({ key: pageName }))
  }, [pageName])

  const locate = () => fillInPosition(panel.current, frame.current)
  // Hands over what has been typed so far, or undefined if that is no valid place, together with
  // this page's type, before the map opens.
  function selectOnMap() {
    GLOBAL.datumPicking?.begin({ before: enteredPoint(panel.current), pageParams: { type } })
    NavigationService.navigate('MapView')
  }
  // Reads the panel at the moment of the press. With 0/0 or a value out of range, such as a
  // latitude of 95, the user is asked for a position and nothing else happens.
  async function submit() {
    const point = enteredPoint(panel.current)
    if (!point) return Toast.show(Profile.MAP_AR_DATUM_ENTER_CURRENT_POSITION)
    // On failure goOnFromDatum puts the purpose back before it throws, so the same button can be
    // pressed again. The floor matters only to AR navigation; the other targets ignore it.
    await goOnFromDatum(point, floorID).catch((error: unknown) => {
      tellFailure(Prompt.SAVE_FAILED, error)
    })
  }
  return (
    <Container
      ref={frame}
      style={styles.page}
      headerProps={{ title: Profile.MAP_AR_DATUM_POSITION, backAction: back }}
    >
      <ScrollView contentContainerStyle={styles.body}>
        <Text style={styles.heading}>{Profile.MAP_AR_DATUM_ENTER_CURRENT_POSITION}</Text>
        <CoordinateInputView ref={panel} isEdit />
        {isIndoor && (
          <View style={styles.floors}>
            <Text style={styles.text}>{Prompt.FLOOR}</Text>
            <ScrollView horizontal role="radiogroup" aria-label={Prompt.FLOOR}>
              {floors.map(({ id, name }) => (
                <Pressable
                  key={id}
                  role="radio"
                  aria-checked={id === floorID}
                  onPress={() => setChosen(id)}
                  style={[styles.floor, id === floorID && styles.chosen]}
                >
                  <Text style={[styles.text, id === floorID && styles.chosenText]}>{name}</Text>
                </Pressable>
              ))}
            </ScrollView>
          </View>
        )}
        <View style={styles.ways}>
          <TextBtn btnText={Profile.MAP_AR_DATUM_AUTO_LOCATION} btnClick={() => void locate()} />
          <TextBtn btnText={Profile.MAP_AR_DATUM_MAP_SELECT_POINT} btnClick={selectOnMap} />
        </View>
        <Button title={Profile.MAP_AR_DATUM_SURE} style={styles.sure} onPress={() => void submit()} />
      </ScrollView>
    </Container>
  )
}

/** The next one begins with where the device is then. */
function back(): void {
  // Only someone on the way to AR navigation gets the route shown again here; for the other
  // purposes the map is left as it is.
  if (GLOBAL.EnterDatumPointType === 'arNavigation') showRoute(true)
  // Cleared so that a position picked earlier doesn't carry over into the next visit.
  GLOBAL.SELECTPOINTLATITUDEANDLONGITUDE = undefined
  NavigationService.goBack('EnterDatumPoint')
}

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
  body: { paddingVertical: 16, gap: 16, width: '100%', maxWidth: 640, alignSelf: 'center' },
  heading: {
    paddingHorizontal: 16,
    fontSize: letters(18),
    fontWeight: '600',
    color: look.ink,
    textAlign: 'left',
  },
  floors: { flexDirection: 'row', alignItems: 'center', gap: 16, paddingHorizontal: 16 },
  floor: { minWidth: 48, minHeight: 48, borderRadius: 24, alignItems: 'center', justifyContent: 'center' },
  chosen: { backgroundColor: color.accent },
  text: { fontSize: letters(16), color: look.ink },
  chosenText: { color: color.white, fontWeight: '600' },
  ways: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8, paddingHorizontal: 8 },
  sure: { marginHorizontal: 16 },
})
