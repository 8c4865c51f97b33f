import { MathUtils, Vector3 } from 'three'
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import type { ArStage } from '../ar/ArStage'
import { dispose } from '../ar/dispose'
import { buildTable, type Table, type TablePart } from '../ar/table/buildTable'
import { headingOf } from '../ar/turns'

/** Degrees of one turn by its button. */
const step = 15
/** Metres before the device where the model comes up. */
const distance = 1.6

/** Where a model of one's own lies. */
const modelFile = '/Quorvi/Common/AI/ProjectModel/gltf/gltf/ship.glb'

/** The device's own model; without one that can be read, a part of the sample town. */
async function modelOf(files: FileService): Promise<Table> {
  if (!(await files.exists(modelFile))) return buildTable()
  try {
    const { readTable } = await import('../ar/table/readTable')
    return await readTable(await (await files.content(modelFile)).arrayBuffer())
  } catch (error) {
    console.warn(`The model can't be read: ${error}`)
    return buildTable()
  }
}

/** A model on the ground of the camera's picture. */
export function createOProjectModelView(stage: ArStage, files: FileService = deviceFiles) {
  const shown = { table: true, building: true, route: true, marker: true }
  let model: Table | undefined
  let turn = 0
  let leave: (() => void) | undefined
  /** Counts the pictures that a model was looked for: one that comes late is for none. */
  let opening = 0

  const show = () => {
    if (!model) return
    model.table.visible = shown.table
    model.table.rotation.y = MathUtils.degToRad(turn)
    for (const [name, part] of Object.entries(model.parts)) part.visible = shown[name as TablePart]
  }
  const open = () => {
    leave ??= stage.follow(async (session) => {
      dispose(model?.table)
      model = undefined
      const mine = ++opening
      if (!session) return
      const found = await modelOf(files)
      if (mine !== opening) return dispose(found.table)
      const stop = session.onFrame(() => {
        // The first pictures don't know yet how the device is held.
        if (session.camera.position.y === 0) return
        stop()
        const heading = MathUtils.degToRad(headingOf(session.camera.quaternion))
        const ahead = new Vector3(Math.sin(heading), 0, -Math.cos(heading)).multiplyScalar(distance)
        model = found
        model.table.position.copy(session.world.worldToLocal(ahead.add(session.camera.position).setY(0)))
        session.world.add(model.table)
        show()
      })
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
      opening++
      dispose(model?.table)
      model = undefined
      turn = 0
      Object.assign(shown, { table: true, building: true, route: true, marker: true })
    },
  }
}
