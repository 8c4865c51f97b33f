import type { FileService } from '@/platform/files/files'
import { cleanPath, parentFolder } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { http } from '@/platform/http'
import type { SceneDocument, SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import {
  addScenes,
  findScene,
  importScenes,
  listedScenes,
  packScenes,
  sceneNames,
  scenesOf,
  writeScene,
} from '../workspace/sceneShelf'
import { users } from '../workspace/usersFolder'
import { scenesShowing } from '../workspace/usesOfData'

interface WorkspaceReference {
  server: string
  /** The folder of the account that gets it; without one it's the account at work. */
  account?: string
}

/** Seen from here, a scene without a place of its own shows the whole earth. */
const fromFar = { x: 0, y: 20, z: 2e7, heading: 0, pitch: -90 }

/** Scenes found, opened, saved, taken in and given away. */
export function createSceneFileOperations(session: DeviceSession, scene: SceneSession, files: FileService) {
  session.events.on('scenesChanged', (next) => {
    if (scene.document) scene.change(next, { silent: true })
  })
  const show = async (document: SceneDocument, workspace = ''): Promise<true> => {
    const stage = await scene.shown()
    scene.replace(document, workspace)
    await stage.built()
    return true
  }
  const open = async (name: string): Promise<boolean> => {
    const found = await findScene(files, session.account, name)
    return found ? show(found.document, found.workspace) : false
  }

  /** Gives the open scene a place of its own, and opens it from now on where one stands. Answers how lists call it. */
  const saveAs = async (name: string): Promise<string> => {
    if (!scene.document) throw new Error('No scene is open')
    const camera = scene.stage?.stand() ?? scene.document.camera
    scene.change((document) => ({ ...document, name, camera }))
    const { document } = scene
    // Its data stay where they are in the account.
    const empty = { ...document, layers: [] }
    const [listed] = await addScenes(files, [empty], session.account, `${fileNameOf(name)}.oxwu`)
    const { workspace } = (await findScene(files, session.account, listed))!
    try {
      await writeScene(files, workspace, document)
    } catch (error) {
      await files.remove(`${scenesOf(session.account)}/${listed}.pxp`)
      await files.remove(parentFolder(workspace))
      throw error
    }
    scene.markSaved(document, workspace)
    return listed
  }

  return {
    is3DWorkspace: async ({ server }: WorkspaceReference) =>
      (await sceneNames(files, cleanPath(server))).length > 0,
    /** Where scenes are taken in. */
    async setCustomerDirectory(folder: string): Promise<boolean> {
      const account = cleanPath(folder)
      if (parentFolder(account) !== users) return false
      session.setAccount(account)
      return true
    },
    import3DWorkspace: async ({ server, account = session.account }: WorkspaceReference) =>
      (await importScenes(files, server, cleanPath(account))).length > 0,
    /** What tells importers which folders beside a workspace file belong to its scenes. */
    async getSceneXMLfromWorkspace(path: string) {
      const names = await sceneNames(files, cleanPath(path))
      const alias = (name: string) => fileNameOf(name).replace(/[&<]/g, (char) => `&#${char.charCodeAt(0)};`)
      return names.map((name) => ({
        name,
        xml: `<scene><oml:DataSourceAlias>./${alias(name)}</oml:DataSourceAlias></scene>`,
      }))
    },
    async export3DScenceName(name: string, folder: string, wanted?: string): Promise<boolean> {
      const found = await findScene(files, session.account, name)
      if (!found) return false
      const { document, workspace } = found
      // The open scene goes as it is seen.
      const isOpen = workspace === scene.workspace && document.name === scene.document?.name
      const given = isOpen ? scene.document! : document
      const target = `${cleanPath(folder)}/${fileNameOf(name)}.oxwu`
      await packScenes(files, [{ ...given, name: wanted ?? given.name }], target)
      return true
    },

    /** The saved scenes that would miss these data of the account, or only these datasets of them. */
    getScenesShowing: (paths: string[], datasets?: string[]) =>
      scenesShowing(files, session.account, paths.map(cleanPath), datasets),

    /** The open scene comes first. */
    async getMapList() {
      const { document, workspace } = scene
      if (!document) return []
      const others = workspace ? await sceneNames(files, workspace) : []
      return [...new Set([document.name, ...others])].map((name) => ({ name }))
    },
    openScence: open,
    /** A set of 3D tiles, by its address or by that of its folder. */
    async openOnlineScene(name: string, server: string): Promise<boolean> {
      if (!/^https?:\/\//i.test(server)) return false
      const url = /\.json($|\?)/i.test(server) ? server : `${server.replace(/\/+$/, '')}/tileset.json`
      const answer: unknown = await http
        .send(url, { timeLimit: 20_000 })
        .then((response) => response.json())
        .catch((error) => {
          // Somebody can help with that.
          if (error.code === 'unlisted') throw error
        })
      if (typeof answer !== 'object' || !answer || !('root' in answer)) return false
      const source = { url }
      await show({
        name,
        camera: fromFar,
        base: 1,
        layers: [{ kind: 'tiles', name, visible: true, selectable: true, source }],
        marks: [],
        routes: [],
      })
      void scene.stage?.see(name)
      return true
    },
    /** An empty one, which has no place of its own before somebody saves it. */
    beginScene: (name: string) => show({ name, camera: fromFar, base: 0, layers: [], marks: [], routes: [] }),
    /** The scene that goes with a map: the one that is open, else the first of the account. */
    async open3DNavigationMap(): Promise<boolean> {
      if (scene.document) return true
      const [first] = await listedScenes(files, session.account)
      return first ? open(first) : false
    },
    /** Whether marks or layers would be lost with the scene as it is. */
    sceneIsModified: async () => scene.modified,
    async closeWorkspace(): Promise<boolean> {
      scene.replace(null)
      return true
    },
    async save(): Promise<boolean> {
      const { document, workspace } = scene
      if (!document) throw new Error('No scene is open')
      // One from a server gets a place of its own.
      if (!workspace) await saveAs(document.name)
      else {
        await writeScene(files, workspace, document)
        scene.markSaved(document)
      }
      return true
    },
    saveAs,
  }
}
