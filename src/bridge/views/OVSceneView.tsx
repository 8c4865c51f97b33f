/*
 * Builds a drawing stage for the scene session inside a frame and hands the page a control with
 * the stage's number. The outer view turns that number into a SceneControl, the inner one owns the
 * stage and its cleanup. When the stage reports a loss, a counter goes up, which makes the effect
 * end the old stage and build another. The page is then called again with a new control.
 */
import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { SceneFault } from '@/engine/scene/types'
import { platform } from '@/platform/platform'
import { engine } from '../engine'
import { sceneSession } from '../scene'

/** Stands for the scene on the screen. */
export class SceneControl {
  /**
   * Set before the control is handed to onGetScene.
   */
  sceneControlId?: number
}

interface Properties extends ComponentProps<typeof View> {
  /** The scene can be used from now on. */
  onGetScene?(control: SceneControl): void
  /** Told what can't be shown, while the rest goes on. */
  onFault?(fault: SceneFault): void
}

/** The open scene, filling its frame. */
export function OVSceneView({ onGetScene, style: _style, ...more }: Properties) {
  const report = (id: number) => {
    // Without a listener the stage is still built and drawn; only the control is not made.
    if (!onGetScene) return console.error('no onGetScene property!')
    console.info(`has SceneControl id:${id}`)
    const control = new SceneControl()
    control.sceneControlId = id
    onGetScene(control)
  }
  const spacer = platform.os === 'android' && <View style={styles.spacer} />
  return (
    <View style={styles.frame}>
      {spacer}
      <Stage {...more} onScene={report} />
      {spacer}
    </View>
  )
}

/**
 * Shared by all scenes of the program and never reset, so no two stages have the same number. A
 * first stage gets 1, and the one that replaces it after a loss gets 2.
 */
let lastId = 0

function Stage({
  onScene,
  onFault,
  ...more
}: Omit<Properties, 'onGetScene'> & { onScene(id: number): void }) {
  const frame = useRef<View>(null)
  const tell = useRef({ onScene, onFault })
  // Renewed at each render, so the effect calls the page's latest functions without having to
  // rebuild the stage when they change.
  tell.current = { onScene, onFault }
  /** Counts how often the device has given up drawing: then all is built anew. */
  const [losses, setLosses] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a lost stage is replaced by a new one
  useEffect(() => {
    let end: (() => void) | undefined
    let gone = false
    const start = async () => {
      const [{ data }, session, { createSceneStage }] = await Promise.all([
        engine(),
        sceneSession(),
        import('@/engine/scene/createSceneStage'),
      ])
      // Unmounted or replaced while loading: nothing has been subscribed yet, so there is nothing
      // to undo.
      if (gone) return
      const stopFaults = session.onFault((fault) => tell.current.onFault?.(fault))
      // Already set before the stage is built, so that the cleanup ends the subscription even if
      // building throws.
      end = stopFaults
      try {
        const stage = createSceneStage(frame.current as unknown as HTMLElement, session, data, () =>
          setLosses((count) => count + 1),
        )
        end = () => {
          stopFaults()
          // Another stage may have taken over the session in the meantime; that one must stay.
          if (session.stage === stage) session.setStage(null)
          stage.end()
        }
        // The session has its stage before the page hears of it, so calls made from within
        // onGetScene already find it.
        session.setStage(stage)
        tell.current.onScene(++lastId)
      } catch (error) {
        // The session is left without a stage but with the reason, and the failure is told as a
        // fault of the graphics.
        session.setStage(null, error as Error)
        session.fail({ kind: 'graphics' })
      }
    }
    start().catch((error: Error) => console.error(`The scene can't come up: ${error.message}`))
    return () => {
      gone = true
      end?.()
    }
  }, [losses])

  return <View {...more} style={styles.scene} ref={frame} />
}

const styles = StyleSheet.create({
  frame: {
    flex: 1,
    alignSelf: 'stretch',
    backgroundColor: '#ffbcbc',
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  spacer: { height: 1, width: '100%' },
  scene: { flex: 1, alignSelf: 'stretch' },
})
