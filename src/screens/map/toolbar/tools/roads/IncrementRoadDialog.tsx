/*
 * Puts two questions in one dialog: first where the roads are, then, inside a building, how they
 * are collected. Other code opens it through the handle, which is also declared as an entry of the
 * `GLOBAL` registry. `isIndoors` decides which pair of choices is drawn, and each choice runs an
 * async function. Outdoors leads to `roadAction.begin`. Indoors first needs a current floor and
 * then stays in the dialog for the second pair, whose choices lead to `startIndoorRoads`.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { type ImageSourcePropType, Pressable, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { useVisible } from '@/components/useVisible'
import { words } from '@/language'
import { zIndexLevel } from '@/styles'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

export interface IncrementRoadDialogHandle {
  /** Without a value it changes. `isIndoors`: it is known where the roads are. */
  setVisible(visible?: boolean, isIndoors?: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    IncrementRoadDialog?: IncrementRoadDialogHandle | null
  }
}

/** Asks where the roads are that are to be collected, and inside a building also how. A tap beside the choices is none. */
export function IncrementRoadDialog({ ref }: { ref?: Ref<IncrementRoadDialogHandle> }) {
  const { visible, setVisible } = useVisible()
  const [isIndoors, setIndoors] = useState(false)
  // A left-out `isIndoors` counts as false, so the callback also takes back a true that an earlier
  // opening left behind. The handle is made anew only when `setVisible` changes.
  useImperativeHandle(
    ref,
    () => ({ setVisible: (next, isIndoors = false) => setVisible(next, () => setIndoors(isIndoors)) }),
    [setVisible],
  )
  useBackKey(visible, () => setVisible(false))
  // This return has to stay below the hooks: React needs the same hooks in the same order on each
  // render, whether the dialog is seen or not.
  if (!visible) return null

  async function goIndoors() {
    // With a floor the dialog stays open and only its content changes to the second pair. Without
    // one it closes first and then tells the reason.
    if (await OMap.getCurrentFloorID()) return setIndoors(true)
    setVisible(false)
    Toast.show(words().Application.NO_BUILDING)
  }
  async function collectOutdoors() {
    setVisible(false)
    ToolbarDispatcher.getParams().showFullMap?.(true)
    // The module is loaded only once this choice is made. By then the dialog is closed and the
    // full map asked for, so neither waits for the loading.
    const { roadAction } = await import('./roadAction')
    await roadAction.begin()
  }
  // Tracking passes false and painting by hand passes true; the two differ in nothing else here.
  async function drawIndoors(isByHand: boolean) {
    setVisible(false)
    const { startIndoorRoads } = await import('../tools/indoorRoads')
    await startIndoorRoads(isByHand)
  }
  const { CANCEL } = words().Prompt
  const { COLLECTION, INCREMENT_ROAD, ...texts } = words().Map_Main_Menu
  const icons = getPublicAssets().navigation
  const choice = (title: string, image: ImageSourcePropType, choose: () => Promise<void>) => (
    <MTBtn
      title={title}
      image={image}
      onPress={() => void choose()}
      style={styles.choice}
      imageStyle={styles.picture}
    />
  )
  return (
    <View style={styles.screen}>
      <Pressable role="button" aria-label={CANCEL} onPress={() => setVisible(false)} style={styles.dim} />
      <View role="dialog" aria-modal aria-label={isIndoors ? INCREMENT_ROAD : COLLECTION} style={styles.box}>
        {isIndoors ? (
          <>
            {choice(texts.TRACK, icons.increment_gps_track, () => drawIndoors(false))}
            {choice(texts.HAND_PAINTED, icons.increment_freeline, () => drawIndoors(true))}
          </>
        ) : (
          <>
            {choice(texts.MAP_INDOOR_NETWORK, icons.increment_indoor, goIndoors)}
            {choice(texts.MAP_OUTDOOR_NETWORK, icons.increment_outdoor, collectOutdoors)}
          </>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {
    position: 'absolute',
    inset: 0,
    zIndex: zIndexLevel.FOUR,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dim: { position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  box: {
    flexDirection: 'row',
    gap: 12,
    padding: 16,
    borderRadius: 14,
    backgroundColor: look.surface,
    boxShadow: '0 8px 32px rgba(0, 0, 0, 0.24)',
  },
  choice: { width: 128, minHeight: 128 },
  picture: { width: 72, height: 72 },
})
