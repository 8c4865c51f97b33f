import { OMap, OScene } from '@/bridge/EngineBridge'
import { parentFolder } from '@/platform/files/path'
import { importSceneWorkspace, store } from '@/store'
import { FileTools } from '@/utils/FileTools'

export interface Imported {
  scenes: boolean
  /** The names that the maps have got in the account. */
  maps: string[]
}

/** Takes what a workspace file and its neighbours hold into the current account: road networks, scenes and maps. */
export async function importWorkspace(server: string): Promise<Imported> {
  const networks = await FileTools.getPathListByFilterDeep(parentFolder(server), 'onm')
  if (networks.length > 0) await OMap.copyNaviOnmFile(networks.map(({ path }) => path))
  const hasScenes = await OScene.is3DWorkspace({ server }).catch(() => false)
  const scenes = hasScenes === true && (await store.dispatch(importSceneWorkspace({ server }))) === true
  const maps = await OMap.importWorkspaceInfo({ server, type: 9 })
  return { scenes, maps: maps ?? [] }
}
