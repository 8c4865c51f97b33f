import { useEffect, useState } from 'react'
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native'
import { OLocation } from '@/bridge/EngineBridge'
import { ChoiceList, Container } from '@/components'
import { look } from '@/components/look'
import { words } from '@/components/words'
import { setDevice, store, useStore } from '@/store'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { SaveButton } from './SaveButton'

/** The receiver of this device. External ones are stored as "external_" and their name. */
const own = 'local'
/** How long the page says that it searches. It goes on listening afterwards. */
const searching = 10_000

const canSearch = () => 'bluetooth' in navigator || 'serial' in navigator

/** Which receiver tells the position. */
export function LocationSetting() {
  const inUse = useStore(({ setting }) => setting.peripheralDevice)
  const [chosen, setChosen] = useState(inUse)
  const [found, setFound] = useState<string[]>([])
  const [isSearching, setSearching] = useState(true)

  useEffect(() => {
    if (!canSearch()) return
    OLocation.addDeviceListener((name: string) =>
      setFound((names) => (names.includes(name) ? names : [...names, name])),
    )
    const quietly = (error: unknown) => console.warn(`The search for receivers ends: ${error}`)
    OLocation.searchDevice(true).catch(quietly)
    const timer = setTimeout(() => setSearching(false), searching)
    return () => {
      clearTimeout(timer)
      OLocation.searchDevice(false).catch(quietly)
      OLocation.removeDeviceListener()
    }
  }, [])

  const { Profile, Prompt, Application } = words()
  function save() {
    void store.dispatch(setDevice(chosen))
    void OLocation.changeDevice(chosen)
    NavigationService.goBack()
  }
  const notice = !canSearch()
    ? Application.NO_RECEIVER_SEARCH
    : isSearching
      ? Prompt.SEARCHING
      : found.length === 0 && Prompt.SEARCHING_DEVICE_NOT_FOUND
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
        {notice && (
          <View role="status" style={styles.notice}>
            {notice === Prompt.SEARCHING && <ActivityIndicator size="small" color={color.switch} />}
            <Text style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>{notice}</Text>
          </View>
        )}
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  notice: { gap: 10, padding: 16, flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1, color: look.quiet },
})
