import type { Cut } from '../scene/createHands'
import type { ClipBox, SceneSession } from '../scene/types'
import type { SceneTools } from './SceneTools'

/** First the corners of a rectangle on the screen, later the box that came of it. */
export interface ClipSetting extends Partial<ClipBox> {
  startX?: number
  startY?: number
  endX?: number
  endY?: number
  /** Keeps what is inside. */
  clipInner: boolean
  /** Those with `selected` are cut; an empty list means all. */
  layers?: readonly { name: string; selected?: boolean }[]
  isCliped?: boolean
}

/** Cuts the scene by a box. */
export function createSceneClippingOperations(scene: SceneSession, tools: SceneTools) {
  let cut: Cut | null = null

  const show = async () => (await tools.hands()).cut(cut)
  scene.onStage(async (stage) => {
    if (!stage || !cut) return
    await stage.built()
    if (scene.stage === stage) await show()
  })
  tools.onEnd(() => {
    if (!cut) return
    cut = null
    if (scene.stage) void show()
  })

  return {
    /** Answers the setting with its box. Rejects when the rectangle holds nothing but sky. */
    async clipByBox(setting: ClipSetting): Promise<ClipSetting & ClipBox> {
      if (!scene.document) throw new Error('No scene is open')
      const { startX = 0, startY = 0, endX = 0, endY = 0, clipInner: inner, layers = [] } = setting
      const { fromValues, toValues } = await import('../scene/boxValues')
      const hands = await tools.hands()
      const box = fromValues(setting) ?? hands.boxOf({ x: startX, y: startY }, { x: endX, y: endY })
      if (!box) throw new Error('There is only sky in the rectangle')
      const names = new Set(layers.filter(({ selected }) => selected).map(({ name }) => name))
      cut = { box, inner, isWanted: ({ name }) => layers.length === 0 || names.has(name) }
      hands.cut(cut)
      return { ...setting, ...toValues(box) }
    },
    async clipSenceClear() {
      cut = null
      if (scene.stage) await show()
      return true
    },
  }
}
