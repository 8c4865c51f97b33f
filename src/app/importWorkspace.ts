import { OMap, OScene } from '@/bridge/EngineBridge'
import { parentFolder } from '@/platform/files/path'
import { importSceneWorkspace, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'

export interface Imported {
  scenes: boolean
  /** The names that the maps have got in the account. */
  maps: string[]
}

/** Takes what a workspace file and its neighbours hold into an account: road networks, scenes and maps. */
export async function importWorkspace(server: string, userName?: string): Promise<Imported> {
  const account = accountFolder(userName)
  const networks = await FileTools.getPathListByFilterDeep(parentFolder(server), 'onm')
  if (networks.length > 0)
    await OMap.copyNaviOnmFile(
      networks.map(({ path }) => path),
      account,
    )
  const hasScenes = await OScene.is3DWorkspace({ server }).catch(() => false)
  const scenes =
    hasScenes === true && (await store.dispatch(importSceneWorkspace({ server, userName }))) === true
  const maps = await OMap.importWorkspaceInfo({ server, type: 9, account })
  return { scenes, maps: maps ?? [] }
}
