import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, extension, isInside, lastName, parentFolder } from '@/platform/files/path'
import { DatasetType } from '../codes/DatasetType'
import type { SceneLayer, SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import { type HouseHeight, houseHeights } from './houseHeights'
import { datasourcesOf, ownDatasets } from './ownDatasets'
import { removeSceneLayer } from './removeSceneLayer'

/** Something of the account that can stand in a scene. */
export interface SceneObjects {
  name: string
  /** Of a datasource and its dataset, of a model, or of the file that describes a set of tiles. */
  path: string
  kind: 'regions' | 'model' | 'tiles'
  /** Of houses, the likeliest first. None: the dataset has no areas. */
  heights: HouseHeight[]
}

const shapes: readonly number[] = [DatasetType.POINT, DatasetType.LINE, DatasetType.REGION]
const houseColor = '#d8c8b0'
/** Ms that a model may take before nobody waits for it any longer. */
const timeLimit = 30_000

/** Folders of the account's data that hold a model or a set of tiles, by their ending. */
const folders = { glb: 'model', '3dtiles': 'tiles' } as const
const holds = { model: (name: string) => extension(name) === 'glb', tiles: isTileset }

function isTileset(name: string): boolean {
  return name.toLowerCase() === 'tileset.json'
}

/** What stands on the ground of a scene, out of the account's own data and the device's files. */
export function createSceneObjectOperations(
  device: Pick<DeviceSession, 'data' | 'account'>,
  scene: SceneSession,
  files: FileService,
) {
  async function stored(): Promise<SceneObjects[]> {
    const home = datasourcesOf(device.account)
    const found: SceneObjects[] = []
    for (const { name, path, isDirectory } of (await files.exists(home)) ? await files.list(home) : []) {
      const kind = folders[extension(name) as keyof typeof folders]
      if (!isDirectory || !kind) continue
      const file = (await files.list(path)).find((entry) => holds[kind](entry.name))
      if (file) found.push({ name: name.replace(/\.[^.]*$/, ''), path: file.path, kind, heights: [] })
    }
    return found
  }

  /** False when it can't be drawn: listeners to faults have heard why, and the scene is as before. */
  async function put(layer: SceneLayer): Promise<string | false> {
    const { stage } = scene
    if (!stage || !scene.document) return false
    const names = scene.document.layers.map(({ name }) => name)
    const name = freeName(layer.name, names)
    let isFaulty = false
    const stop = scene.onFault((fault) => {
      isFaulty ||= fault.layer === name
    })
    try {
      scene.change((document) => ({ ...document, layers: [...document.layers, { ...layer, name }] }))
      await stage.built()
      const end = Date.now() + timeLimit
      const isComing = () => {
        const body = stage.things.get(name)?.body
        return body && 'ready' in body && !body.ready
      }
      while (!isFaulty && isComing() && Date.now() < end) {
        stage.draw()
        await new Promise((resolve) => setTimeout(resolve, 50))
      }
    } finally {
      stop()
    }
    if (!isFaulty) return name
    await removeObjects(name)
    return false
  }

  const removeObjects = async (name: string) =>
    removeSceneLayer(scene, (layer) => layer.name === name && 'selectable' in layer)

  return {
    async getSceneObjects(): Promise<SceneObjects[]> {
      const datasets = await ownDatasets(device, files, async ({ path, datasets }) => {
        const found: SceneObjects[] = []
        for (const { name, type, count } of datasets.filter((dataset) => shapes.includes(dataset.type))) {
          const hasAreas = type === DatasetType.REGION && count > 0
          const heights = hasAreas ? houseHeights(await device.data.fields({ path, dataset: name })) : []
          found.push({ name, path: `${path}/${name}`, kind: 'regions', heights })
        }
        return found
      })
      const isOfUse = ({ heights }: SceneObjects) => heights.length > 0
      return [...datasets.filter(isOfUse), ...(await stored()), ...datasets.filter((each) => !isOfUse(each))]
    },
    /** Keeps a model, or an unpacked set of tiles, among the account's data. Nothing: there is none in the folder. */
    async keepSceneObjects(folder: string, title: string): Promise<SceneObjects | undefined> {
      const all = await files.listDeep(cleanPath(folder))
      const depth = ({ path }: { path: string }) => path.split('/').length
      const [file] = all
        .filter(({ name, isDirectory }) => !isDirectory && (holds.tiles(name) || holds.model(name)))
        .sort((a, b) => Number(holds.tiles(b.name)) - Number(holds.tiles(a.name)) || depth(a) - depth(b))
      if (!file) return undefined
      const kind = holds.tiles(file.name) ? 'tiles' : 'model'
      const home = datasourcesOf(device.account)
      const own = `${title}.${kind === 'tiles' ? '3dtiles' : 'glb'}`
      const target = `${home}/${await files.freeName(home, own)}`
      if (kind === 'tiles') await files.move(parentFolder(file.path), target)
      else await files.move(file.path, `${target}/${file.name}`)
      return { name: title, path: `${target}/${file.name}`, kind, heights: [] }
    },
    /** Models stand where the middle of the picture is. */
    async addSceneObjects(
      { name, path, kind }: Pick<SceneObjects, 'name' | 'path' | 'kind'>,
      height: HouseHeight = { height: 10 },
    ): Promise<string | false> {
      const file = cleanPath(path)
      if (!isInside(file, device.account)) throw new Error(`${file} isn't among the account's data`)
      const common = { name, visible: true, selectable: true }
      if (kind === 'tiles') return put({ ...common, kind, source: { path: file } })
      if (kind === 'regions') {
        const source = { data: { path: parentFolder(file), dataset: lastName(file) } }
        return put({ ...common, kind, source, ...height, color: houseColor })
      }
      const [x, y, z] = scene.stage?.middle() ?? [0, 0, 0]
      const place = { x, y, z, heading: 0, pitch: 0 }
      return put({ ...common, kind, source: { path: file }, place, scale: 1 })
    },
    removeSceneObjects: removeObjects,
  }
}
