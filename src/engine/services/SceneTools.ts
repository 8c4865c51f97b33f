import { inTurn } from '@/platform/inTurn'
import { createListeners } from '@/platform/listeners'
import type { Hands } from '../scene/createHands'
import type { Drawing, DrawingGroup } from '../scene/Drawing'
import type { SceneSession, SceneStage } from '../scene/types'
import { watchFingers } from '../view/fingers'
import type { ScreenPoint } from '../view/types'

/** Who has the fingers: touched objects, measuring or marks. */
export type TouchMode = 'startTouchAttribute' | 'startMeasure' | 'startLabelOperate'

type Tap = (hands: Hands, point: ScreenPoint) => unknown

const idle = () => {}

/** What the tools of a scene share: the fingers, and what they draw. Both outlast a stage that is replaced. */
export class SceneTools {
  mode: TouchMode = 'startTouchAttribute'
  readonly onTap: Partial<Record<TouchMode, Tap>> = {}
  onLongPress: Tap = idle
  readonly #scene: SceneSession
  readonly #drawn = new Map<DrawingGroup, readonly Drawing[]>()
  readonly #endings = createListeners()
  #hands: Promise<Hands> | null = null

  constructor(scene: SceneSession) {
    this.#scene = scene
    let { opening } = scene
    scene.onDocument(() => {
      if (scene.opening === opening) return
      opening = scene.opening
      this.#endings.tell()
    })
    let stop = idle
    scene.onStage((stage) => {
      stop()
      stop = stage ? this.#watch(stage) : idle
      this.#hands =
        stage &&
        import('../scene/createHands').then(({ createHands }) =>
          createHands(stage, () => scene.document?.layers ?? []),
        )
      // Who asks for the hands hears why there are none.
      this.#hands?.catch(idle)
      for (const group of this.#drawn.keys()) this.#paint(group)
    })
  }

  /** Called when the scene is closed, or another one takes its place: no tool goes on there. */
  readonly onEnd = this.#endings.add

  /** What reaches into the scene on the screen. */
  async hands(): Promise<Hands> {
    if (!this.#hands) throw new Error('No scene is on the screen')
    return this.#hands
  }

  draw(group: DrawingGroup, drawings: readonly Drawing[]): void {
    if (!drawings.length && !this.#drawn.get(group)?.length) return
    this.#drawn.set(group, drawings)
    this.#paint(group)
  }

  #paint(group: DrawingGroup): void {
    this.#hands?.then((hands) => hands.paint(group, this.#drawn.get(group) ?? [])).catch(idle)
  }

  #watch({ widget: { canvas } }: SceneStage): () => void {
    const pointOf = ({ clientX, clientY }: MouseEvent) => {
      const { left, top } = canvas.getBoundingClientRect()
      return { x: clientX - left, y: clientY - top }
    }
    // A tap that follows a button waits until the tool is ready.
    const tell = (tap: () => Tap | undefined) => (point: ScreenPoint) =>
      void inTurn
        .tap(async () => {
          if (this.#scene.document) await tap()?.(await this.hands(), point)
        })
        .catch((error: Error) => console.warn(`A touch on the scene came to nothing: ${error.message}`))
    return watchFingers(canvas, pointOf, {
      ...{ began: idle, ended: idle, doubleTap: idle, dragStart: idle, drag: idle, dragEnd: idle },
      ...{ pinch: idle, tilt: idle, tilts: () => false, pinchEnd: idle, wheel: idle },
      tap: tell(() => this.onTap[this.mode]),
      longPress: tell(() => this.onLongPress),
    })
  }
}
