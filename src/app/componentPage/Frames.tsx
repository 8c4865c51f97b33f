/*
 * Draws the page frame in small boxes: a Container with header and bottom bar, headers alone, and
 * the loading and empty views. Buttons inside the first Container drive it through its ref, while
 * the dimmed one is put into loading by an effect after mounting. Both kinds of call go to the
 * component's handle, not through props.
 */
import { useEffect, useRef } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import {
  Button,
  Container,
  type ContainerHandle,
  EmptyView,
  Header,
  ImageButton,
  Loading,
} from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

export function Frames() {
  const { Prompt, Profile, Map_Settings } = words()
  const page = useRef<ContainerHandle>(null)
  const dimmed = useRef<ContainerHandle>(null)
  // Waits for mounting because the ref is null before, and runs again when `Prompt` is another
  // object, so that the message follows the language. In `#00000066` the last pair is the opacity:
  // 0x66 is 102 of 255, so black at 40%.
  useEffect(
    () => dimmed.current?.setLoading(true, Prompt.DOWNLOADING_PLEASE_WAIT, { bgColor: '#00000066' }),
    [Prompt],
  )
  // Serves the back arrows and the setting button alike, so the toast only tells that one of them
  // was pressed.
  const back = () => Toast.show('backAction')
  // One element used in two headers; React mounts a separate button for each place.
  const edit = (
    <ImageButton icon={getThemeAssets().attribute.icon_setting} aria-label="setting" onPress={back} />
  )
  // The loading started by the button is given 2000 as timeout together with the message for that
  // case, while the dimmed one gets no timeout. The two hiding buttons only pass false, so
  // mounting the section anew is how to get the bars back.
  return (
    <>
      <Sample name="Container with header and bottom bar">
        <View style={styles.page}>
          <Container
            ref={page}
            headerProps={{
              title: Profile.SETTINGS,
              subTitle: Profile.MAP,
              backAction: back,
              headerRight: edit,
            }}
            bottomBar={<Text style={styles.bar}>{Profile.MAP}</Text>}
          >
            <View style={styles.body}>
              <Button
                title="setLoading"
                onPress={() =>
                  page.current?.setLoading(true, '', { timeout: 2000, timeoutMsg: Prompt.REQUEST_TIMEOUT })
                }
              />
              <Button title="setHeaderVisible" onPress={() => page.current?.setHeaderVisible(false)} />
              <Button title="setBottomVisible" onPress={() => page.current?.setBottomVisible(false)} />
            </View>
          </Container>
        </View>
      </Sample>
      <Sample name="Header: long title, count, on a map">
        <Header
          title={Map_Settings.COORDINATE_SYSTEM + Map_Settings.TRANSFER_METHOD}
          backAction={back}
          count={3}
          headerRight={edit}
        />
        <View style={styles.map}>
          <Header type="float" darkBackBtn backAction={back} />
        </View>
      </Sample>
      <Sample name="Container.setLoading, Loading, EmptyView">
        <View style={styles.row}>
          <View style={styles.small}>
            <Container ref={dimmed} withoutHeader>
              <EmptyView title={Prompt.NO_SEARCH_RESULTS} />
            </Container>
          </View>
          <View style={styles.small}>
            <Loading info="" />
          </View>
          <View style={styles.small}>
            <EmptyView />
          </View>
        </View>
      </Sample>
    </>
  )
}

/**
 * The boxes have fixed heights because the content of a scrolling page has no height for a child
 * to fill.
 */
const styles = StyleSheet.create({
  page: { width: '100%', height: 340, borderWidth: 1, borderColor: '#DBDFE5' },
  body: { padding: 16, gap: 12, alignItems: 'flex-start' },
  bar: { padding: 16, textAlign: 'center', backgroundColor: '#F3F4F8' },
  map: { width: '100%', height: 120, backgroundColor: '#9CB8A0' },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  small: { width: 200, height: 160, borderWidth: 1, borderColor: '#DBDFE5' },
})
