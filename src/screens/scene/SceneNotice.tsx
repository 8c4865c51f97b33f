/*
 * Lays a card over the empty scene that says why nothing is there and offers a way on. Map3D gives
 * the reason and the two callbacks, while the progress of a scene download is read from the store.
 * Without graphics the only way is back; otherwise a scene can be chosen, and with `none` a new
 * one can be begun as well.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Button } from '@/components'
import { look } from '@/components/look'
import { useDevice } from '@/components/useDevice'
import { ChunkType } from '@/constants/ChunkType'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { useStore } from '@/store'
import { size } from '@/styles'
import { coveredSides } from '../map/coveredSides'
import { float } from '../map/float'
import { toolNamed } from '../map/toolbar/toolNamed'

interface Props {
  reason: 'none' | 'failed' | 'noGraphics'
  leave(): void
  /** Offers what a new scene can begin with. */
  begin(): void
}

/** Why there is no scene on the screen, and the way on from there. */
export function SceneNotice({ reason, leave, begin }: Props) {
  const { Prompt, Application, Map_Main_Menu, Find } = words()
  /** Of a scene that is on its way to this device. */
  const progress = useStore(
    ({ down }) => down.downloads.findLast(({ params }) => params.module === ChunkType.MAP_3D)?.progress,
  )
  // Progress matters only for `none`. It is compared with undefined, so a download at 0 already
  // counts as under way and shows "0%".
  const text = {
    none: progress === undefined ? Prompt.NO_SCENE : Prompt.DOWNLOADING,
    failed: Application.SCENE_NOT_OPENED,
    noGraphics: Application.SCENE_NO_GRAPHICS,
  }[reason]
  // Another scene would help as little without graphics, so that case leads out of the page
  // instead of to the list.
  const wayOn =
    reason === 'noGraphics'
      ? { title: Find.BACK, go: leave }
      : { title: Map_Main_Menu.START_OPEN_SENCE, go: () => void chooseScene() }
  return (
    <View style={[styles.place, coveredSides(useDevice())]}>
      <View role="alert" style={[float.card, styles.card]}>
        <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{text}</Text>
        {reason === 'none' && progress !== undefined && (
          <Text
            aria-hidden
            style={[styles.progress, { fontSize: size.fontSize.fontSizeMd }]}
          >{`${progress}%`}</Text>
        )}
        <Button title={wayOn.title} onPress={wayOn.go} />
        {reason === 'none' && <Button type="GRAY" title={Application.ADD_OBJECTS} onPress={begin} />}
      </View>
    </View>
  )
}

/**
 * Borrows the action of the `start3DModule` tool, so the list is opened by the same code as from
 * there. If the tool isn't found, the press does nothing.
 */
async function chooseScene(): Promise<void> {
  const tool = await toolNamed('start3DModule')
  await tool?.action(ConstToolType.MAP3D_WORKSPACE_LIST)
}

/**
 * With `box-none` the placing view takes no touches itself: the card's buttons work, and touches
 * beside the card reach what lies beneath.
 */
const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  card: { maxWidth: 320, marginHorizontal: 12, padding: 20, gap: 16, alignItems: 'center' },
  text: { color: look.ink, textAlign: 'center' },
  progress: { color: look.quiet },
})
