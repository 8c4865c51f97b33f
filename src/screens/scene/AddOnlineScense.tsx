/*
 * Shows two fields, for the name and the address of a scene, and hands both to `cb` once they hold
 * something usable. The fields keep the text just as it is typed; it is looked at only in `save`,
 * which the header button and the submit key of the second field both call.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Container, Input, TextBtn } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { Toast } from '@/utils/toast'
import { type OnlineScene, sceneAddress } from './onlineScenes'

/** Asks where a scene of a server is. Whoever opened the page closes it. */
export function AddOnlineScense({ cb }: { cb(scene: OnlineScene): void }) {
  const [name, setName] = useState('')
  const [server, setServer] = useState('')
  const { Profile, Map_Setting, Prompt } = words()

  // The name is checked first, so with both fields empty only the toast about the name appears.
  // Either early return leaves the typed text in place for another try.
  function save() {
    const title = withoutBlanks(name)
    if (!title) return Toast.show(Map_Setting.SCENE_NAME)
    // What is passed on is the result of sceneAddress, not the typed text; a falsy result counts
    // as no address.
    const address = sceneAddress(server)
    if (!address) return Toast.show(Prompt.ENTER_SERVICE_ADDRESS)
    cb?.({ name: title, server: address })
  }
  return (
    <Container
      style={styles.page}
      headerProps={{
        title: Profile.SERVICE_ADDRESS,
        headerRight: <TextBtn btnText={Profile.SAVE} btnClick={save} />,
      }}
    >
      <View style={styles.body}>
        <Input
          value={name}
          placeholder={Map_Setting.SCENE_NAME}
          accessibilityLabel={Map_Setting.SCENE_NAME}
          showClear
          onChangeText={setName}
          onClear={() => setName('')}
        />
        <Input
          value={server}
          placeholder={Profile.ENTER_SERVICE_ADDRESS}
          accessibilityLabel={Profile.SERVICE_ADDRESS}
          showClear
          onChangeText={setServer}
          onClear={() => setServer('')}
          onSubmitEditing={save}
        />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
  body: { width: '100%', maxWidth: 640, alignSelf: 'center', padding: 16, gap: 16 },
})
