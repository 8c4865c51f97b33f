/*
 * Shows the media components behind four buttons, each of which drives its component through a ref
 * rather than through state, so a press causes no new render here. The picked file of the device
 * reaches the viewer as an object URL, the album's choice comes back through a callback into a
 * toast, and the pager gets the three sample pictures. The chat viewer has to be given its picture
 * and its message before it is shown.
 */
import { useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { engine } from '@/bridge/engine'
import {
  Button,
  ImagePicker,
  MediaPager,
  type MediaPagerHandle,
  MediaViewer,
  type MediaViewerHandle,
} from '@/components'
import { pickFiles } from '@/platform/files/doors'
import { ImageViewer, type ImageViewerHandle, MsgConstant } from '@/screens/friends'
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'
import { say } from './say'

const pictures = ['map-outline white-on-green', 'camera-outline white-on-blue', 'flag-outline white-on-red']

/** A picture of which only a small copy has come. */
const small = {
  type: MsgConstant.MSG_SINGLE,
  user: { id: 'bo', name: 'Bo' },
  message: { type: MsgConstant.MSG_PICTURE, message: { fileName: 'gate.png', fileSize: 2_400_000 } },
}

export function Media() {
  const viewer = useRef<MediaViewerHandle>(null)
  const pager = useRef<MediaPagerHandle>(null)
  const ofChat = useRef<ImageViewerHandle>(null)
  // Hands over the image address, then the message it belongs to, and makes the viewer visible
  // last, so that it has both when it appears. The cast to never silences the type check, so a
  // change in the shape that setPicMsg expects won't be reported here.
  function viewOfChat() {
    ofChat.current?.setImageUri(picture(pictures[0]!).uri)
    ofChat.current?.setPicMsg({ msgId: 0, type: MsgConstant.MSG_PICTURE, originMsg: small } as never)
    ofChat.current?.setVisible(true)
  }
  async function view() {
    // Takes the first picked file; an empty result leaves file undefined and the viewer stays
    // closed.
    const [file] = await pickFiles({ accept: 'image/*,video/*' })
    // The name behind the address tells a video from a photo.
    if (file) viewer.current?.setVisible(true, `${URL.createObjectURL(file)}#${file.name}`)
  }
  async function choose() {
    // The device's files come with the engine.
    await engine()
    ImagePicker.getAlbum({
      maxSize: 2,
      assetType: 'All',
      callback: (items) => Toast.show(JSON.stringify(items)),
    })
  }
  return (
    <Sample name="MediaViewer, ImagePicker, MediaPager, ImageViewer of the chat">
      <View style={styles.row}>
        <Button title="MediaViewer" onPress={view} />
        <Button title="ImagePicker" onPress={choose} />
        <Button title="MediaPager" onPress={() => pager.current?.setVisible(true, 1)} />
        <Button title="ImageViewer" onPress={viewOfChat} />
      </View>
      <ImageViewer ref={ofChat} receivePicture={({ originMsg }) => say(originMsg.user.name)} />
      <MediaViewer ref={viewer} isModal withBackBtn />
      <MediaPager ref={pager} isModal withBackBtn data={pictures.map((name) => picture(name))} />
    </Sample>
  )
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 } })
