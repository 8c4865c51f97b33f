import { Box3, Group, LoadingManager, type Object3D, Vector3 } from 'three'
import { GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js'
import { light, size, type Table, type TablePart } from './buildTable'

/** How makers of models call the parts that are shown one by one. */
const names: Record<TablePart, RegExp> = {
  building: /build|architect/i,
  route: /route|path|tour/i,
  marker: /marker|maker/i,
}

/** A model out of a binary glTF file, as wide as the built one and standing on its lowest point. */
export async function readTable(content: ArrayBuffer): Promise<Table> {
  const own = new LoadingManager()
  // A model has its pictures with it: no file may ask other places for some.
  own.setURLModifier((address) => (/^(blob|data):/.test(address) ? address : 'data:,'))
  const { scene } = await new GLTFLoader(own).parseAsync(content, '')
  const reach = new Box3().setFromObject(scene)
  if (reach.isEmpty()) throw new Error('The model has no shapes')
  const [middle, extent] = [reach.getCenter(new Vector3()), reach.getSize(new Vector3())]
  scene.position.sub(new Vector3(middle.x, reach.min.y, middle.z))
  scene.updateMatrixWorld(true)

  const parts = { building: new Group(), route: new Group(), marker: new Group() }
  for (const [part, found] of partsOf(scene)) parts[part].attach(found)
  const table = new Group()
  table.add(scene, ...Object.values(parts), ...light())
  table.scale.setScalar(size / Math.max(extent.x, extent.z, Number.EPSILON))
  return { table, parts }
}

/** The uppermost things with the name of a part: what lies in them goes along. */
function partsOf(thing: Object3D): [TablePart, Object3D][] {
  return thing.children.flatMap((child) => {
    const part = (Object.keys(names) as TablePart[]).find((each) => names[each].test(child.name))
    return part ? [[part, child] as [TablePart, Object3D]] : partsOf(child)
  })
}
