/*
 * Asks a map service at a given address for its datasets, lets the user pick one and saves it
 * among the account's base maps. The way is fixed: name and address, type of service, list, pick,
 * save. A change of address or type throws away list and pick, because these belong to the service
 * that was asked. The connection is put together from the form both for asking and for saving.
 * Saving either adds an entry or removes the given one and adds the new one.
 */
import { type ReactNode, useRef, useState } from 'react'
import { Image, Keyboard, ScrollView, StyleSheet, Text } from 'react-native'
import { getLayerIconByType } from '@/assets'
import { EngineType, OMap } from '@/bridge/EngineBridge'
import { Button, Container, Input, RadioGroup, TextBtn } from '@/components'
import { look } from '@/components/look'
import type { BaseMap } from '@/constants/ConstOnline'
import { words } from '@/language'
import { network } from '@/platform/network'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { formStyles } from '@/screens/accounts/formStyles'
import { pleaseSelect } from '@/screens/projection/askToSelect'
import { accountBaseMaps, setBaseMap, store } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { whyNotOnline } from '@/utils/whyNotOnline'
import { driverOf, drivers, ownBaseMap } from './ownBaseMap'

/**
 * Taken from the bridge's own answer, so the types of list and pick follow it.
 */
type Info = Awaited<ReturnType<typeof OMap.getDatasourceInfo>>

interface LoadServerProps {
  /** The one that gives way to what is saved here. */
  item?: BaseMap
}

/** Adds a map of any map service to the base maps of the account, or puts it in the place of another. */
export function LoadServer({ item }: LoadServerProps) {
  // Changing the name keeps list and pick, since the name is read anew on saving.
  const [name, setName] = useState(item?.mapName ?? '')
  const [server, setServer] = useState(item?.DSParams.server ?? '')
  // What the other one was says nothing of the service that takes its place.
  const [engineType, setEngineType] = useState<EngineType | undefined>(item ? undefined : EngineType.Rest)
  // Matters only for OGC. Without a choice, as when replacing a map, asking stops with a request
  // to select one.
  const [driver, setDriver] = useState(item ? undefined : 'WMS')
  // Each dataset has an `index` of its own, by which it is picked and saved. It need not be its
  // place in this array.
  const [listed, setListed] = useState<Info['datasetArr']>([])
  // Saving becomes possible once this is set.
  const [picked, setPicked] = useState<Info['datasetArr'][number]>()
  /** What is listed for another service any more says nothing. */
  const lastQuestion = useRef(0)
  const { Profile, Prompt, Analyst_Labels, Application } = words()

  /** A number of one service means another map in the next. */
  function forget() {
    // Raising the number voids an answer that is still on its way, which would otherwise fill the
    // list again.
    lastQuestion.current++
    setListed([])
    setPicked(undefined)
  }
  // The alias later becomes the map's name and part of its layer's name. For anything but OGC the
  // driver is left out entirely, even if one was chosen before.
  const connection = (type: EngineType) => ({
    ...{ server: server.trim(), engineType: type, alias: withoutBlanks(name) },
    ...(type === EngineType.OGC && { driver }),
  })
  // Also runs when the address is submitted from the keyboard, where the button's readiness
  // doesn't count, so address and types are checked here.
  async function list() {
    Keyboard.dismiss()
    forget()
    if (!server.trim()) return Toast.show(Prompt.ENTER_SERVICE_ADDRESS)
    if (!engineType) return Toast.show(pleaseSelect(Profile.DATASOURCE_TYPE))
    if (engineType === EngineType.OGC && !driver) return Toast.show(pleaseSelect(Profile.SERVICE_TYPE))
    // Read after `forget` has raised it: from 0 it goes to 1 and 1 is kept. If the address is
    // edited during the wait the number becomes 2, and the answer is dropped.
    const question = lastQuestion.current
    GLOBAL.Loading?.setLoading(true, Prompt.LOADING)
    const info = await OMap.getDatasourceInfo(connection(engineType))
    // Comes before the check, so that a void answer takes the loading sign away too.
    GLOBAL.Loading?.setLoading(false)
    if (question !== lastQuestion.current) return
    if (info.isCanOpen) return setListed(info.datasetArr)
    // From here on the service couldn't be opened. The causes go from the plainest to the vaguest,
    // and a missing network comes first because it would explain the others.
    if (!network.isReachable()) return Toast.show(Prompt.NO_NETWORK)
    if (info.code === 'nothing') return Toast.show(Application.SERVICE_UNSHOWN)
    // Only this code is turned into a reason of its own. An empty reason falls back to the message
    // about the address.
    const reason = info.code === 'unlisted' ? whyNotOnline({ name: 'HttpError', code: info.code }) : ''
    Toast.show(reason || Prompt.INCORRECT_ZANDOR_ADDRESS, { duration: Toast.DURATION.TOAST_LONG })
  }
  async function save() {
    if (!picked || !engineType) return
    // The name may have been emptied since the list came, and the save button looks only at the
    // pick.
    if (!withoutBlanks(name)) return Toast.show(Prompt.ENTER_MAP_NAME)
    const added = ownBaseMap(connection(engineType), picked)
    const known = accountBaseMaps(store.getState())
    // Compared by name and address, so the given map need not be the very object in the store.
    // Without a given map the name is compared with undefined, nothing matches, and the address is
    // never looked at.
    const former = known.find(
      ({ mapName, DSParams }) => mapName === item?.mapName && DSParams.server === item.DSParams.server,
    )
    // With A, B and C known and B to be replaced, the result is A, C and the new one: it goes to
    // the end, not to B's position. If no former one was found, all stay.
    await store.dispatch(setBaseMap({ baseMaps: [...known.filter((each) => each !== former), added] }))
    // Waits for the store, so the page closes after the change has been dispatched.
    NavigationService.goBack('LoadServer')
  }

  // Sets a heading above a group of choices.
  const group = (title: string, choices: ReactNode) => (
    <>
      <Text style={[styles.label, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
      {choices}
    </>
  )
  const kinds = [
    { title: 'REST', value: EngineType.Rest },
    { title: 'OGC', value: EngineType.OGC },
  ]
  const saveButton = <TextBtn btnText={Profile.SAVE} btnClick={save} isReady={Boolean(picked)} />
  return (
    <Container headerProps={{ title: Profile.SERVICE_ADDRESS, headerRight: saveButton }}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={formStyles.page}>
        <Input placeholder={Profile.MAP_NAME} defaultValue={item?.mapName} onChangeText={setName} />
        <Input
          placeholder={Profile.ENTER_SERVICE_ADDRESS}
          keyboardType="url"
          defaultValue={item?.DSParams.server}
          onChangeText={(text) => {
            // Even a single typed letter makes it another service.
            forget()
            setServer(text)
          }}
          onSubmitEditing={list}
        />
        {group(
          Profile.DATASOURCE_TYPE,
          <RadioGroup
            aria-label={Profile.DATASOURCE_TYPE}
            data={kinds}
            defaultValue={engineType}
            getSelected={({ value }) => {
              forget()
              setEngineType(value as EngineType)
              // An address ending in '/wms' selects WMS. One ending in '/wms?x=1' fits no driver,
              // so the earlier choice stays, which may be none.
              if (value === EngineType.OGC) setDriver(driverOf(server) ?? driver)
            }}
          />,
        )}
        {engineType === EngineType.OGC &&
          group(
            Profile.SERVICE_TYPE,
            <RadioGroup
              aria-label={Profile.SERVICE_TYPE}
              column={2}
              data={drivers.map((value) => ({ title: value, value }))}
              defaultValue={driver}
              getSelected={({ value }) => {
                // The same address can offer other datasets under another driver.
                forget()
                setDriver(String(value))
              }}
            />,
          )}
        <Button
          title={Prompt.CONFIRM}
          isReady={Boolean(withoutBlanks(name) && server.trim())}
          onPress={list}
          style={formStyles.submit}
        />
        {listed.length > 0 &&
          group(
            Analyst_Labels.Dataset,
            <RadioGroup
              aria-label={Analyst_Labels.Dataset}
              column={1}
              separatorHeight={0}
              data={listed.map(({ datasetName, index }) => ({ title: datasetName, value: index }))}
              renderRadio={({ index }) => (
                <Image source={getLayerIconByType(listed[index]!.datasetType)} style={styles.icon} />
              )}
              getSelected={({ value }) => setPicked(listed.find(({ index }) => index === value))}
            />,
          )}
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  label: { marginTop: 10, color: look.quiet, textAlign: 'left' },
  icon: { width: 28, height: 28, alignSelf: 'center' },
})
