/*
 * Lets the user choose between the device's own receiver and external ones that a search finds.
 * The page listens for names as long as it is open, and each new name becomes a row. A timer only
 * limits how long the page says that it searches. The choice is local until it is saved, and then
 * goes both to the store and to the engine.
 */
import { useEffect, useState } from 'react'
import { ActivityIndicator, Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OLocation } from '@/bridge/EngineBridge'
import { ChoiceList, Container } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { platform } from '@/platform/platform'
import { setDevice, store, useStore } from '@/store'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { SaveButton } from './SaveButton'

/** The receiver of this device. External ones are stored as "external_" and their name. */
const own = 'local'
/** How long the page says that it searches. It goes on listening afterwards. */
const searching = 10_000

/**
 * Tells whether the browser offers Web Bluetooth or Web Serial. Without either, no search is
 * started and a notice says so.
 */
const canSearch = () => 'bluetooth' in navigator || 'serial' in navigator

/**
 * Starts or stops the search. Callers don't wait for it, so a rejection is caught here and would
 * otherwise go unhandled.
 */
const search = (isWanted: boolean) =>
  void OLocation.searchDevice(isWanted).catch((error: unknown) =>
    console.warn(`The search for receivers ends: ${error}`),
  )

/** Which receiver tells the position. */
export function LocationSetting() {
  const inUse = useStore(({ setting }) => setting.peripheralDevice)
  const [chosen, setChosen] = useState(inUse)
  const [found, setFound] = useState<string[]>([])
  // The function itself is passed, so React calls it for the first render only.
  const [isSearching, setSearching] = useState(canSearch)

  // Declared before the effect that searches, because effects run in order and the listener has to
  // be there before the first name comes. The search is stopped only here, when the page closes.
  useEffect(() => {
    // A receiver may be reported repeatedly. Returning the same array for a known name keeps the
    // rows unique and changes no state.
    OLocation.addDeviceListener((name: string) =>
      setFound((names) => (names.includes(name) ? names : [...names, name])),
    )
    return () => {
      search(false)
      OLocation.removeDeviceListener()
    }
  }, [])
  // Runs again when the user asks for another search, as that sets the state back to true. When
  // the time is up only the state changes: the search isn't stopped, so a late receiver still gets
  // its row.
  useEffect(() => {
    if (!isSearching) return
    search(true)
    const timer = setTimeout(() => setSearching(false), searching)
    // Keeps the timer from firing after the page has closed.
    return () => clearTimeout(timer)
  }, [isSearching])

  const { Profile, Prompt, Application } = words()
  function save() {
    void store.dispatch(setDevice(chosen))
    void OLocation.changeDevice(chosen)
    NavigationService.goBack('LocationSetting')
  }
  const text = [styles.text, { fontSize: size.fontSize.fontSizeMd }]
  // At most one notice shows: that searching isn't possible, that it is going on, or that it found
  // nothing, which can be pressed to try again. Once a receiver is listed and the time is up,
  // there is none. A receiver called "GNSS-1" is chosen by the key "external_GNSS-1", so its name
  // can't be mistaken for "local".
  return (
    <Container
      headerProps={{
        title: Profile.SETTING_LOCATION_DEVICE,
        headerRight: <SaveButton title={Profile.SAVE} enabled={chosen !== inUse} onPress={save} />,
      }}
    >
      <ScrollView>
        <ChoiceList
          title={Profile.SETTING_LOCATION_DEVICE}
          choices={[
            { key: own, title: Profile.SETTING_LOCATION_LOCAL },
            ...found.map((name) => ({ key: `external_${name}`, title: name })),
          ]}
          chosen={chosen}
          onChoose={setChosen}
        />
        <View role="status">
          {!canSearch() && (
            <View style={styles.notice}>
              <Text style={text}>
                {platform.os === 'ios' ? Application.RECEIVER_ON_APPLE : Application.NO_RECEIVER_SEARCH}
              </Text>
            </View>
          )}
          {isSearching && (
            <View style={styles.notice}>
              <ActivityIndicator aria-hidden size="small" color={color.switch} />
              <Text style={text}>{Prompt.SEARCHING}</Text>
            </View>
          )}
          {canSearch() && !isSearching && found.length === 0 && (
            <Pressable role="button" onPress={() => setSearching(true)} style={styles.notice}>
              <Image source={getPublicAssets().common.icon_search} style={styles.icon} />
              <Text style={text}>{Prompt.SEARCHING_DEVICE_NOT_FOUND}</Text>
              <Text style={[text, styles.again]}>{Application.SEARCH_AGAIN}</Text>
            </Pressable>
          )}
        </View>
      </ScrollView>
    </Container>
  )
}

/**
 * The automatic margin pushes the words for searching again to the far end of the notice.
 */
const styles = StyleSheet.create({
  notice: { minHeight: 56, gap: 10, padding: 16, flexDirection: 'row', alignItems: 'center' },
  icon: { width: 20, height: 20 },
  text: { flexShrink: 1, color: look.quiet, textAlign: 'left' },
  again: { marginLeft: 'auto', color: color.accent, fontWeight: '600' },
})
