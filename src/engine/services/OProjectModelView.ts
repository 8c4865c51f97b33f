import { type Group, MathUtils, type Object3D, Vector3 } from 'three'
import type { ArStage } from '../ar/ArStage'
import { dispose } from '../ar/dispose'
import { buildTable, type TablePart } from '../ar/table/buildTable'
import { headingOf } from '../ar/turns'

/** Degrees of one turn by its button. */
const step = 15
/** Metres before the device where the model comes up. */
const distance = 1.6

/** A model of a part of the town on the ground of the camera's picture. */
export function createOProjectModelView(stage: ArStage) {
  const shown = { table: true, building: true, route: true, marker: true }
  let model: { table: Group; parts: Record<TablePart, Object3D> } | undefined
  let turn = 0
  let leave: (() => void) | undefined

  const show = () => {
    if (!model) return
    model.table.visible = shown.table
    model.table.rotation.y = MathUtils.degToRad(turn)
    for (const [name, part] of Object.entries(model.parts)) part.visible = shown[name as TablePart]
  }
  const open = () => {
    leave ??= stage.follow((session) => {
      dispose(model?.table)
      model = undefined
      if (!session) return
      const begin = () => {
        // The first pictures don't know yet how the device is held.
        if (session.camera.position.y === 0) return
        session.frames.delete(begin)
        const heading = MathUtils.degToRad(headingOf(session.camera.quaternion))
        const ahead = new Vector3(Math.sin(heading), 0, -Math.cos(heading)).multiplyScalar(distance)
        model = buildTable()
        model.table.position.copy(session.world.worldToLocal(ahead.add(session.camera.position).setY(0)))
        session.world.add(model.table)
        show()
      }
      session.frames.add(begin)
    })
  }
  const change = (work: () => void) => async () => {
    work()
    show()
  }
  const toggle = (name: keyof typeof shown) =>
    change(() => {
      shown[name] = !shown[name]
    })
  return {
    async getShowState() {
      open()
      return { architecture: shown.building, path: shown.route, marker: shown.marker }
    },
    contraRotate: change(() => {
      turn += step
    }),
    clockwiseRotation: change(() => {
      turn -= step
    }),
    showTourModel: toggle('table'),
    showInnerScenicSpot: toggle('building'),
    showTourLine: toggle('route'),
    showMarker: toggle('marker'),
    onPause: async () => stage.session?.pause(),
    async onResume() {
      open()
      stage.session?.resume()
    },
    async onDestory() {
      leave?.()
      leave = undefined
      dispose(model?.table)
      model = undefined
      turn = 0
      Object.assign(shown, { table: true, building: true, route: true, marker: true })
    },
  }
}
