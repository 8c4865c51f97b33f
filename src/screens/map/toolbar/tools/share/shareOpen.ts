import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { fileNameOf } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { sayMissing } from '@/screens/mine/sharing/sayMissing'
import { exportmap3DWorkspace, exportWorkspace, shareToCloud, store } from '@/store'
import { isBaseLayer } from '@/utils/baseMaps'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { showOutcome } from '@/utils/whyFailed'

let isPacking = false

/** One share at a time for each map module. */
export const isSharing = (): boolean =>
  isPacking ||
  store.getState().online.share.some(({ module, progress }) => module === GLOBAL.Type && progress !== 1)

type Packed = (isDone: boolean, path?: string) => void

/** The file is written, sent and deleted; what can't be written isn't sent. */
async function share(name: string, pack: (done: Packed) => Promise<unknown>): Promise<void> {
  const { SHARE_PREPARE, SHARE_FAILED } = words().Prompt
  const module = GLOBAL.Type ?? ''
  let path: string | undefined
  isPacking = true
  Toast.show(SHARE_PREPARE)
  try {
    await pack((isDone, written) => {
      path = isDone ? written : undefined
    })
  } finally {
    isPacking = false
  }
  if (!path) return Toast.show(SHARE_FAILED)
  const fileName = fileNameOf(`${name}.zip`)
  await store.dispatch(shareToCloud({ module, name, path, fileName, type: 'WORKSPACE' }))
  await FileTools.deleteFile(path)
}

/** The map as it looks now, without its base maps: whoever opens it has their own. */
export function shareMap(map: string, name: string): Promise<void> {
  const folder = `${unfinishedFolder}/share-${crypto.randomUUID()}`
  return share(name, async (done) => {
    const layers = await OMap.getLayersByType(-1)
    const lowest = layers.length - (GLOBAL.BaseMapSize ?? 0)
    const left = layers.flatMap((layer, place) => (place >= lowest && isBaseLayer(layer) ? [place] : []))
    // Whoever fetches it finds the map's name in it, not that of the account's own workspace.
    const outPath = `${folder}/${fileNameOf(name)}.oxwu`
    const extra = { notExport: { [map]: left }, names: { [map]: name } }
    const tellMissing = sayMissing((missing) => showOutcome('', missing))
    const request = { maps: [map], outPath, zipPath: `${folder}/map.zip`, extra, tellMissing }
    await store.dispatch(exportWorkspace({ ...request, withPictures: true }, done))
  }).finally(() => FileTools.deleteFile(folder))
}

export const shareScene = (scene: string, name: string): Promise<void> =>
  share(name, (done) => store.dispatch(exportmap3DWorkspace({ name: scene, wanted: name }, done)))
