/*
 * Makes small scenes on a made-up piece of ground and shows them in a scene view. Data is written
 * to a datasource, which is closed again before a scene document refers to it by path; the
 * document is then put on the shelf of the account. The view is mounted separately, and its faults
 * gather in one array that lives as long as the page. Other pages import the scene object or reach
 * it as a global.
 */
import { createRoot, type Root } from 'react-dom/client'
import { Feature3Ds, Layer3DOSGBFile, Layer3Ds, OScene, OVSceneView } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { sceneSession } from '../../src/bridge/scene'
import { plainField } from '../../src/engine/data/plainField'
import { wgs84 } from '../../src/engine/geometry/crs'
import { glb } from '../../src/engine/scene/glb'
import type { SceneDocument, SceneFault } from '../../src/engine/scene/types'
import { addScenes } from '../../src/engine/workspace/sceneShelf'
import { files } from '../../src/platform/files/files'

/** South-west corner of the quarter, and the width of its ground in degrees. */
const [west, south, wide] = [10, 50, 0.01]
/**
 * At this latitude 0.01 degrees is about 1110 m from south to north but only about 715 m from west
 * to east.
 */
const bounds = { left: west, bottom: south, right: west + wide, top: south + wide }
const account = '/Quorvi/User/Customer'
/**
 * The view pushes into this array and nothing here empties it, so faults of an earlier opening
 * stay in it.
 */
const faults: SceneFault[] = []
/**
 * Set by open and used by close, which does nothing while no view has been opened.
 */
let root: Root | undefined

/** Three towers on a slope that rises to the north by 100 m. */
const towers = [
  { id: 1, name: 'Ash', height: 20, x: 0.003 },
  { id: 2, name: 'Birch', height: 40, x: 0.005 },
  { id: 3, name: 'Cedar', height: 60, x: 0.007 },
]

/**
 * Expects the datasource at the path to be open already, and leaves closing it to the caller.
 */
async function addTowers(path: string): Promise<void> {
  const { data } = await engine()
  const fields = [plainField('name', 10), plainField('height', 7)]
  await data.createDataset(
    path,
    { name: 'Towers', type: 5, crs: wgs84, fields },
    towers.map(({ x, ...values }) => {
      // Places are offsets from the corner of the quarter. Ash thus covers 10.003 to 10.0035 by
      // 50.005 to 50.0055, and the five points of the ring end where they began.
      const [left, bottom, side] = [west + x, south + 0.005, 0.0005]
      const ring = [
        [left, bottom],
        [left + side, bottom],
        [left + side, bottom + side],
        [left, bottom + side],
        [left, bottom],
      ]
      // The id is left out on purpose of the picking here: only the two declared fields go into
      // the values.
      const { name, height } = values
      return { geometry: { type: 'Polygon', coordinates: [ring] }, values: { name, height } }
    }),
  )
}

type Model = Extract<SceneDocument['layers'][number], { kind: 'model' }>

export const scene = {
  OScene,
  engine,
  sceneSession,
  files,
  faults,
  ...{ Feature3Ds, Layer3DOSGBFile, Layer3Ds },

  /** Brings the view up. Without a scene it shows the world that comes along. */
  async open() {
    await engine()
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.body.innerHTML = '<div id="frame" style="position:fixed;inset:0;display:flex"></div>'
    root = createRoot(document.getElementById('frame')!)
    // Resolves when the view hands over its scene, so callers can use the scene as soon as open
    // returns.
    await new Promise((shown) =>
      root!.render(<OVSceneView onGetScene={shown} onFault={(fault) => faults.push(fault)} />),
    )
  },
  close: () => root?.unmount(),
  add: (document: SceneDocument) => addScenes(files, [document], account, `${document.name}.oxwu`),

  /** Puts the towers among the data of the account, in no scene. */
  async bringTowers() {
    const { data } = await engine()
    const path = `${account}/Data/Datasource/Town.pqb`
    await data.createDatasource(path)
    await data.openDatasource(path)
    await addTowers(path)
    await data.closeDatasource(path)
  },

  /** A white bridge of 200 by 200 m, as a model whose middle is its place. */
  async bringBridge(place: Model['place'], selectable: boolean): Promise<Model> {
    const path = '/in/bridge.glb'
    // Four corners as x, y and z, level because every y is 0, with the origin in the middle. The
    // order of the corners turns the front of both triangles upwards.
    const corners = [-100, 0, -100, -100, 0, 100, 100, 0, 100, 100, 0, -100]
    // Four colour bytes for each of the four corners. The zeros passed beside them put every
    // corner in feature 0, the only one, which is why the last argument is 1.
    const white = new Uint8Array(16).fill(255)
    const faces = Uint32Array.of(0, 1, 2, 0, 2, 3)
    await files.write(path, glb(Float32Array.from(corners), white, new Float32Array(4), faces, 1))
    return { kind: 'model', name: 'Bridge', source: { path }, place, scale: 1, visible: true, selectable }
  },

  /** Makes a scene in the account; `change` says which layers it has in place of the quarter's own. */
  async make(
    name = 'Quarter',
    change = (layers: SceneDocument['layers']): SceneDocument['layers'] => layers,
  ) {
    // The ground and the towers go into one datasource named after the scene, so scenes of
    // different names do not share data.
    const { data } = await engine()
    const path = `/${name}.pqb`
    await data.createDatasource(path)
    await data.openDatasource(path)
    const size = 100
    await data.createRaster(path, {
      name: 'Ground',
      type: 84,
      crs: wgs84,
      bounds,
      width: size,
      height: size,
      bands: 1,
    })
    // Row 0 is the northern edge, so heights fall from 100 there to 1 in the southernmost row.
    // Cell 250 is in row 2 and gets 98; the towers stand on rows 45 to 49, at 55 to 51 m.
    const heights = Float32Array.from({ length: size * size }, (_, cell) => 100 - Math.floor(cell / size))
    const window = { column: 0, row: 0, width: size, height: size }
    await data.writeRaster({ path, dataset: 'Ground' }, window, [heights])
    await addTowers(path)
    await data.closeDatasource(path)
    const common = { visible: true, selectable: true }
    // The camera stands south of the ground in line with the middle of Birch and looks north. Over
    // the roughly 780 m to the towers a pitch of -22 comes down about 315 m, from 400 to about 85.
    // The regions layer takes the height of each tower from its field of that name.
    const document: SceneDocument = {
      name,
      camera: { x: west + 0.00525, y: south - 0.002, z: 400, heading: 0, pitch: -22 },
      base: 0,
      layers: change([
        { kind: 'terrain', name: 'Ground', visible: true, source: { data: { path, dataset: 'Ground' } } },
        {
          ...common,
          kind: 'regions',
          name: 'Towers',
          height: 'height',
          color: '#d8c8b0',
          source: { data: { path, dataset: 'Towers' } },
        },
      ]),
      marks: [],
      routes: [],
    }
    return scene.add(document)
  },
}

export type ScenePage = typeof scene
Object.assign(globalThis, { scene })
