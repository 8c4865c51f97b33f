/*
 * Turns taps and long presses on a scene into attribute records and a place to circle round. The
 * handlers sit on the shared SceneTools and stay quiet until the returned operations have set the
 * matching flags; results then go to listeners, not to whoever set the flags. When the tools end,
 * the flags, the highlight and the circle are taken back together, so a page has to ask again
 * afterwards.
 */
import { createListeners } from '@/platform/listeners'
import type { Touched } from '../scene/touchedAt'
import type { SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import type { SceneTools, TouchMode } from './SceneTools'

/** Field names and values of a touched object. */
export type TouchedRecord = Record<string, unknown>

interface Callback<Payload extends unknown[]> {
  callback(...payload: Payload): void
}

const modes: readonly string[] = ['startTouchAttribute', 'startMeasure', 'startLabelOperate']
const actions = ['PAN3D', 'PANSELECT3D', 'PAN3D_FIX']

/** What a touch on the scene means: it tells an object's attributes, measures, or places marks. */
export function createSceneTouchOperations({ data }: DeviceSession, scene: SceneSession, tools: SceneTools) {
  const attributeListeners = createListeners<TouchedRecord>()
  const circleListeners = createListeners()
  // Both gestures need `touch`, and each needs its own flag besides: a tap tells nothing until
  // setListener and getAttribute have both been called.
  let isAsked = { touch: false, attributes: false, circle: false }
  let action = actions[0]
  // Puts out the light of the object touched last. It does nothing while no object is lit, so
  // clearSelection can be called at any time.
  let unlight = () => {}

  const clearSelection = async () => {
    unlight()
    unlight = () => {}
    return true
  }
  const recordOf = async ({ thing: { layer, houses }, id, values }: Touched): Promise<TouchedRecord> => {
    if (houses && id !== undefined) {
      // Asks for the one row with this id and pairs each field with the cell in its column. If no
      // row comes back, every field is still there with null.
      const { fields, rows } = await data.records(houses.data, { page: 0, size: 1, ids: [id] })
      return Object.fromEntries(fields.map(({ name }, column) => [name, rows[0]?.[column] ?? null]))
    }
    // Most models have no table: then the layer says what it is.
    return Object.keys(values).length ? values : { name: layer.name }
  }

  tools.onTap.startTouchAttribute = async (hands, point) => {
    // "PAN3D_FIX": the fingers only move the camera.
    if (!isAsked.touch || !isAsked.attributes || action === 'PAN3D_FIX') return
    const touched = hands.touch(point)
    // A tap that hits nothing leaves the former object lit.
    if (!touched) return
    // The values are read before the light changes, so a failed read leaves the former selection
    // as it was and tells nobody.
    const values = await recordOf(touched)
    await clearSelection()
    unlight = touched.light()
    attributeListeners.tell(values)
  }
  tools.onLongPress = async (hands, point) => {
    // A long press while measuring or placing marks must not set a circle.
    if (!isAsked.touch || !isAsked.circle || tools.mode !== 'startTouchAttribute') return
    const place = hands.placeAt(point)
    if (!place || !scene.stage) return
    // The height is that of the ground, not the one that placeAt gave, so the dot and the centre
    // of the flight lie on the ground.
    scene.stage.circle = [place[0], place[1], hands.groundAt(place)]
    tools.draw('circle', [{ kind: 'dot', positions: [scene.stage.circle], color: '#E5533D' }])
    circleListeners.tell()
  }
  // Besides dropping what was asked for, this goes back to the touch mode, without which a long
  // press would be ignored.
  tools.onEnd(() => {
    void clearSelection()
    isAsked = { touch: false, attributes: false, circle: false }
    tools.mode = 'startTouchAttribute'
    tools.draw('circle', [])
  })

  return {
    async setListener() {
      isAsked.touch = true
      return true
    },
    async getAttribute() {
      isAsked.attributes = true
      return true
    },
    async setCircleFly() {
      isAsked.circle = true
      return true
    },
    async setAction(next: string) {
      // An unknown action is refused and the present one stays.
      if (!actions.includes(next)) return false
      action = next
      return true
    },
    async checkoutListener(mode: string) {
      // This check is what makes the cast below hold.
      if (!modes.includes(mode)) return false
      tools.mode = mode as TouchMode
      return true
    },
    addAttributeListener: async ({ callback }: Callback<[values: TouchedRecord]>) => ({
      remove: attributeListeners.add(callback),
    }),
    /** A long press on the ground asks for a flight round that place. */
    addCircleFlyListen: async ({ callback }: Callback<[]>) => ({ remove: circleListeners.add(callback) }),
    async clearCirclePoint() {
      // The stage may be gone already; the drawn dot is cleared in either case.
      if (scene.stage) scene.stage.circle = null
      tools.draw('circle', [])
      return true
    },
    clearSelection,
    /** What tools have drawn, but no marks. */
    async clear() {
      tools.draw('measured', [])
      tools.draw('way', [])
      return true
    },
  }
}
