import { type ReactNode, useRef, useState } from 'react'
import { Image, Keyboard, ScrollView, StyleSheet, Text } from 'react-native'
import { getLayerIconByType } from '@/assets'
import { EngineType, OMap } from '@/bridge/EngineBridge'
import { Button, Container, Input, RadioGroup, TextBtn } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { network } from '@/platform/network'
import { formStyles } from '@/screens/accounts/formStyles'
import { accountBaseMaps, setBaseMap, store } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { whyNotOnline } from '@/utils/whyNotOnline'
import { driverOf, drivers, ownBaseMap } from './ownBaseMap'

type Info = Awaited<ReturnType<typeof OMap.getDatasourceInfo>>

/** Adds a map of any map service to the base maps of the account. */
export function LoadServer() {
  const [name, setName] = useState('')
  const [server, setServer] = useState('')
  const [engineType, setEngineType] = useState<EngineType>(EngineType.Rest)
  const [driver, setDriver] = useState('WMS')
  const [listed, setListed] = useState<Info['datasetArr']>([])
  const [picked, setPicked] = useState<Info['datasetArr'][number]>()
  /** What is listed for another service any more says nothing. */
  const lastQuestion = useRef(0)
  const { Profile, Prompt, Analyst_Labels, Application } = words()

  /** A number of one service means another map in the next. */
  function forget() {
    lastQuestion.current++
    setListed([])
    setPicked(undefined)
  }
  const connection = () => ({
    ...{ server: server.trim(), engineType, alias: name.trim() },
    ...(engineType === EngineType.OGC && { driver }),
  })
  async function list() {
    Keyboard.dismiss()
    forget()
    if (!server.trim()) return Toast.show(Prompt.ENTER_SERVICE_ADDRESS)
    const question = lastQuestion.current
    GLOBAL.Loading?.setLoading(true, Prompt.LOADING)
    const info = await OMap.getDatasourceInfo(connection())
    GLOBAL.Loading?.setLoading(false)
    if (question !== lastQuestion.current) return
    if (info.isCanOpen) return setListed(info.datasetArr)
    if (!network.isReachable()) return Toast.show(Prompt.NO_NETWORK)
    if (info.code === 'nothing') return Toast.show(Application.SERVICE_UNSHOWN)
    const reason = info.code === 'unlisted' ? whyNotOnline({ name: 'HttpError', code: info.code }) : ''
    Toast.show(reason || Prompt.INCORRECT_ZANDOR_ADDRESS, { duration: Toast.DURATION.TOAST_LONG })
  }
  async function save() {
    if (!picked) return
    if (!name.trim()) return Toast.show(Prompt.ENTER_MAP_NAME)
    const added = ownBaseMap(connection(), picked)
    const baseMaps = [...accountBaseMaps(store.getState()), added]
    await store.dispatch(setBaseMap({ baseMaps }))
    NavigationService.goBack('LoadServer')
  }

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
  const saveButton = <TextBtn btnText={Profile.SAVE} btnClick={save} textStyle={!picked && styles.dim} />
  return (
    <Container headerProps={{ title: Profile.SERVICE_ADDRESS, headerRight: saveButton }}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={formStyles.page}>
        <Input placeholder={Profile.MAP_NAME} onChangeText={setName} />
        <Input
          placeholder={Profile.ENTER_SERVICE_ADDRESS}
          keyboardType="url"
          onChangeText={(text) => {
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
                forget()
                setDriver(String(value))
              }}
            />,
          )}
        <Button
          title={Prompt.CONFIRM}
          type={name.trim() && server.trim() ? 'BLUE' : 'GRAY'}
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
  dim: { color: look.quiet },
  icon: { width: 28, height: 28, alignSelf: 'center' },
})
