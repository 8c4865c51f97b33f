/*
 * Offers test objects and helpers for touching a scene. It builds a binary glTF model with a
 * property table, places it as a plain model and as a tile set, and gathers what the touch
 * callbacks tell. The helpers turn places into pixels, look for marks on them and count pictures
 * without marks, all through the stage of the current scene session, so a scene view must be up
 * first. Importing the scene page also puts its global object in place.
 */
import { Cartesian2, Cartesian3, Matrix4, Transforms } from '@cesium/engine'
import { OScene } from '../../src/bridge/EngineBridge'
import { sceneSession } from '../../src/bridge/scene'
import { glb } from '../../src/engine/scene/glb'
import type { SceneLayer } from '../../src/engine/scene/types'
import { files } from '../../src/platform/files/files'
import { inTurn } from '../../src/platform/inTurn'
import './scene'

/** Two plates of 20 m, 40 m from each other, whose table says how much each of them carries. */
function plates(): Uint8Array<ArrayBuffer> {
  // Plates reach from -40 to -20 and from 20 to 40 along x, which leaves the 40 m between them.
  // Each has four corners in a row, and the feature numbers and indices below rely on that.
  const corners = [-30, 30].flatMap((x) => [
    [x - 10, 0, 10],
    [x + 10, 0, 10],
    [x + 10, 0, -10],
    [x - 10, 0, -10],
  ])
  // Corners 0 to 3 belong to feature 0 and corners 4 to 7 to feature 1, which ties each plate to
  // its row in the table.
  const features = Float32Array.from(corners, (_, n) => Math.floor(n / 4))
  const colors = new Uint8Array(corners.length * 4).fill(200)
  const indices = [0, 4].flatMap((n) => [0, 1, 2, 0, 2, 3].map((corner) => n + corner))
  const plain = glb(Float32Array.from(corners.flat()), colors, features, Uint32Array.from(indices), 2)
  // In a binary glTF the length of the JSON chunk is at byte 12 and its text starts at byte 20,
  // after the header of 12 bytes and the chunk's own 8.
  const length = new DataView(plain.buffer).getUint32(12, true)
  const json = JSON.parse(new TextDecoder().decode(plain.subarray(20, 20 + length)))
  // The two loads are appended where the binary data ended: 8 bytes for two floats. Buffer length,
  // buffer view and table must all agree on this, and the table finds the view by being given the
  // last index.
  const start = json.buffers[0].byteLength
  json.buffers[0].byteLength += 8
  json.bufferViews.push({ buffer: 0, byteOffset: start, byteLength: 8 })
  const { schema, propertyTables } = json.extensions.EXT_structural_metadata
  schema.classes.object.properties = { load: { type: 'SCALAR', componentType: 'FLOAT32' } }
  propertyTables[0].properties = { load: { values: json.bufferViews.length - 1 } }
  const text = new TextEncoder().encode(JSON.stringify(json))
  // Chunks must be a multiple of four bytes long, and JSON is filled up with spaces, which is code
  // 32.
  const head = new Uint8Array(Math.ceil(text.length / 4) * 4).fill(32)
  head.set(text)
  // The 28 bytes are the file header and the two chunk headers.
  const content = new Uint8Array(28 + head.length + start + 8)
  content.set(plain.subarray(0, 20))
  content.set(head, 20)
  // This copies the header of the binary chunk along with its data, so only its length has to be
  // corrected afterwards.
  content.set(plain.subarray(20 + length), 20 + head.length)
  const view = new DataView(content.buffer)
  // All three lengths have changed: the whole file, the JSON chunk and the binary chunk. They are
  // little-endian, as the format demands.
  view.setUint32(8, content.length, true)
  view.setUint32(12, head.length, true)
  view.setUint32(20 + head.length, start + 8, true)
  // The loads fill the last 8 bytes in the order of the features: 12.5 for the first plate and 30
  // for the second.
  view.setFloat32(content.length - 8, 12.5, true)
  view.setFloat32(content.length - 4, 30, true)
  return content
}

/** The same plates as a model, and 60 m above it as a set of tiles. */
async function platesAt(x: number, y: number, z: number): Promise<SceneLayer[]> {
  await files.write('/Plates/plates.glb', plates())
  const middle = Cartesian3.fromDegrees(x, y, z + 60)
  // The sphere is given around the tile's own origin, and its radius of 60 m takes in the farthest
  // corner at about 41 m. The transform then sets the tile upright on the earth. The uri is
  // relative, so the model must lie in the same folder.
  const tileset = {
    asset: { version: '1.1' },
    geometricError: 100,
    root: {
      boundingVolume: { sphere: [0, 0, 0, 60] },
      transform: Matrix4.toArray(Transforms.eastNorthUpToFixedFrame(middle)),
      ...{ geometricError: 0, refine: 'ADD', content: { uri: 'plates.glb' } },
    },
  }
  await files.write('/Plates/tileset.json', JSON.stringify(tileset))
  const common = { visible: true, selectable: true }
  const place = { x, y, z, heading: 0, pitch: 0 }
  return [
    { ...common, kind: 'model', name: 'Lower', source: { path: '/Plates/plates.glb' }, place, scale: 1 },
    { ...common, kind: 'tiles', name: 'Upper', source: { path: '/Plates/tileset.json' } },
  ]
}

const told: unknown[] = []
/**
 * A call without a first argument, or with null, is recorded as the word circle, so it still
 * leaves an entry.
 */
const callback = (...payload: unknown[]) => void told.push(payload[0] ?? 'circle')

const fingers = {
  OScene,
  sceneSession,
  platesAt,
  callback,
  /** What was told since this was asked last, of all touches until now. */
  told: () => inTurn.press(() => told.splice(0)),

  /** Opens a scene as its screen does. */
  async open(name: string) {
    await OScene.openScence(name)
    await OScene.setListener()
    await Promise.all([OScene.getAttribute(), OScene.setCircleFly(), OScene.setAction('PAN3D')])
    await fingers.still()
  },
  still: async () => (await sceneSession()).stage!.still(),
  // The place must lie in front of the camera, since Cesium gives no canvas coordinates for one it
  // cannot project.
  async pixelOf([x, y, z]: readonly number[]) {
    const { scene } = (await sceneSession()).stage!.widget
    const at = scene.cartesianToCanvasCoordinates(Cartesian3.fromDegrees(x!, y!, z))!
    return [at.x, at.y] as const
  },
  /** Whether a mark is seen on this pixel. */
  async isMarked([x, y]: readonly number[]) {
    const { scene } = (await sceneSession()).stage!.widget
    // Cesium names a collection on what it picks from a billboard or point collection. Where
    // nothing is picked the answer is false.
    return scene.pick(new Cartesian2(x, y))?.collection !== undefined
  },
  /** How many pictures lack all marks while something is done. */
  async unmarked(act: () => Promise<unknown>) {
    const { scene } = (await sceneSession()).stage!.widget
    let count = 0
    // Runs after each rendered picture. A picture counts as lacking marks when no primitive is
    // both ready and of a length above zero; a primitive without a length never passes as marks.
    const stop = scene.postRender.addEventListener(() => {
      const drawn = Array.from({ length: scene.primitives.length }, (_, n) => scene.primitives.get(n))
      if (!drawn.some(({ ready, length }) => ready && length)) count++
    })
    await act()
    // Waits for the scene to settle before the listener goes, so that pictures drawn late by the
    // action are counted too.
    await fingers.still()
    stop()
    return count
  },
}

export type Fingers = typeof fingers
Object.assign(globalThis, { fingers })
