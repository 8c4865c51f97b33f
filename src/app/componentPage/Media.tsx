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
import { Toast } from '@/utils/toast'
import { Sample } from './Sample'

const pictures = ['map-outline white-on-green', 'camera-outline white-on-blue', 'flag-outline white-on-red']

export function Media() {
  const viewer = useRef<MediaViewerHandle>(null)
  const pager = useRef<MediaPagerHandle>(null)
  async function view() {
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
    <Sample name="MediaViewer, ImagePicker, MediaPager">
      <View style={styles.row}>
        <Button title="MediaViewer" onPress={view} />
        <Button title="ImagePicker" onPress={choose} />
        <Button title="MediaPager" onPress={() => pager.current?.setVisible(true, 1)} />
      </View>
      <MediaViewer ref={viewer} isModal withBackBtn />
      <MediaPager ref={pager} isModal withBackBtn data={pictures.map((name) => picture(name))} />
    </Sample>
  )
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 } })
