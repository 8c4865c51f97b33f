/**
 * Scenes of an account: "Data/Scene/<name>.pxp" points to a workspace file in a folder of its own, and beside that lies a
 * folder for each scene, with its document and its data.
 */
import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, extension, isInside, lastName, parentFolder, resolvePath } from '@/platform/files/path'
import { fileNameOf, readableName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { fileOf, mapFile, sceneFromXml, sceneToXml } from '../document/sceneXml'
import { damaged } from '../document/xml'
import type { SceneDocument, SceneLayer } from '../scene/types'
import { copyDatasource } from './copyDatasource'
import { accountOf } from './savedMap'
import { users } from './usersFolder'
import { workspaceFromXml, workspaceToXml } from './workspaceFile'

/** Written as others read it. `type` is the code of the workspace file. */
interface Pointer {
  Name: string
  Workspace: { type: string; server: string }
}

const codes: Record<string, string> = { ovwu: '9', oxwu: '8', ovw: '5', oxw: '4' }

export const scenesOf = (account: string) => `${account}/Data/Scene`

const documentFile = (workspace: string, name: string) =>
  `${parentFolder(workspace)}/${fileNameOf(name)}/scene.xml`

/** Data of a scene lie beside it, or elsewhere in the same account. */
const rootOf = (workspace: string) =>
  isInside(workspace, users) ? accountOf(workspace) : parentFolder(workspace)

export async function sceneNames(files: FileService, workspace: string): Promise<readonly string[]> {
  return workspaceFromXml(await files.readText(workspace), parentFolder(workspace)).scenes
}

export async function readScene(files: FileService, workspace: string, name: string): Promise<SceneDocument> {
  const text = await files.readText(documentFile(workspace, name))
  return sceneFromXml(text, parentFolder(workspace), rootOf(workspace))
}

export async function writeScene(
  files: FileService,
  workspace: string,
  document: SceneDocument,
): Promise<void> {
  const text = sceneToXml(document, parentFolder(workspace), rootOf(workspace))
  await files.write(documentFile(workspace, document.name), text)
}

/** The names that the account lists its scenes under. */
export async function listedScenes(files: FileService, account: string): Promise<string[]> {
  const folder = scenesOf(account)
  const found = (await files.exists(folder)) ? await files.list(folder) : []
  return found.filter(({ name }) => name.endsWith('.pxp')).map(({ name }) => name.slice(0, -'.pxp'.length))
}

/** The scene that the account lists under this name; undefined when there is none. */
export async function findScene(
  files: FileService,
  account: string,
  name: string,
): Promise<{ document: SceneDocument; workspace: string } | undefined> {
  const pointer = `${scenesOf(account)}/${fileNameOf(name)}.pxp`
  if (!(await files.exists(pointer))) return undefined
  const { Name, Workspace } = readPointer(await files.readText(pointer))
  const workspace = resolvePath(scenesOf(account), Workspace.server)
  return { document: await readScene(files, workspace, Name), workspace }
}

function readPointer(text: string): Pointer {
  const read = JSON.parse(text) as Partial<Pointer> | null
  if (typeof read?.Name !== 'string' || typeof read.Workspace?.server !== 'string')
    throw damaged('it points to no scene')
  return read as Pointer
}

/** Writes a workspace file with these scenes and all their data beside it. Its folder opens on any device. */
export async function packScenes(
  files: FileService,
  scenes: readonly SceneDocument[],
  target: string,
): Promise<void> {
  const side = `${unfinishedFolder}/scenes-${crypto.randomUUID()}`
  const folder = parentFolder(target)
  try {
    for (const scene of scenes) await packScene(files, scene, side, folder)
    const names = scenes.map(({ name }) => name)
    await files.write(`${side}/${lastName(target)}`, workspaceToXml({ maps: [], scenes: names }, folder))
    await files.move(side, folder, true)
  } finally {
    await files.remove(side).catch(() => {})
  }
}

/** Writes a scene and all its data into `side`, as they are found once that has become `folder`. */
export async function packScene(
  files: FileService,
  scene: SceneDocument,
  side: string,
  folder: string,
): Promise<void> {
  const own = fileNameOf(scene.name)
  const packed = await packData(files, scene, `${side}/${own}`, `${folder}/${own}`)
  await files.write(`${side}/${own}/scene.xml`, sceneToXml(packed, folder))
}

/** Copies the data of a scene into `side`, and answers the scene as it finds them in `home`. */
async function packData(
  files: FileService,
  scene: SceneDocument,
  side: string,
  home: string,
): Promise<SceneDocument> {
  const taken = new Set(['scene.xml'])
  const copied = new Map<string, string>()
  const pack = async (layer: SceneLayer): Promise<SceneLayer> => {
    const file = fileOf(layer.source)
    if (!file) return layer
    const whole = hasNeighbours(layer, file) ? parentFolder(file) : file
    let name = copied.get(whole)
    if (!name) {
      name = freeName(lastName(whole), taken)
      taken.add(name)
      copied.set(whole, name)
      // What has gone is missing there too; the rest of the scene opens.
      if (!(await files.exists(whole))) console.warn(`${whole} isn't there`)
      else if ('data' in layer.source) await copyDatasource(files, whole, `${side}/${name}`)
      else await files.copy(whole, `${side}/${name}`)
    }
    return { ...layer, source: mapFile(layer.source, () => `${home}/${name}${file.slice(whole.length)}`) }
  }
  const layers: SceneLayer[] = []
  for (const layer of scene.layers) layers.push(await pack(layer))
  return { ...scene, layers }
}

/** Models in one file have all in it; others, tiles and caches name the files beside them. */
function hasNeighbours({ source }: SceneLayer, file: string): boolean {
  return 'path' in source && extension(file) !== 'glb'
}

/** Takes the scenes of a workspace file, with their data, into an account. Answers the names that it lists them under. */
export async function importScenes(files: FileService, server: string, account: string): Promise<string[]> {
  const from = cleanPath(server)
  const names = await sceneNames(files, from)
  const scenes: SceneDocument[] = []
  for (const name of names) scenes.push(await readScene(files, from, name))
  return addScenes(files, scenes, account, lastName(from))
}

/** Gives scenes a workspace of their own in an account. */
export async function addScenes(
  files: FileService,
  scenes: readonly SceneDocument[],
  account: string,
  workspace: string,
): Promise<string[]> {
  if (scenes.length === 0) return []
  const home = scenesOf(account)
  const taken = (await files.exists(home)) ? (await files.list(home)).map(({ name }) => name) : []
  const folder = freeName(workspace.replace(/\.[^.]*$/, ''), taken)
  await packScenes(files, scenes, `${home}/${folder}/${workspace}`)
  const type = codes[extension(workspace)] ?? '1'
  const listed: string[] = []
  for (const { name } of scenes) {
    const file = freeName(`${readableName(name)}.pxp`, [...taken, ...listed])
    const pointer: Pointer = { Name: name, Workspace: { type, server: `${folder}/${workspace}` } }
    await files.write(`${home}/${file}`, JSON.stringify(pointer))
    listed.push(file)
  }
  return listed.map((file) => file.replace(/\.pxp$/, ''))
}
