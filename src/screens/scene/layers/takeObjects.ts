import { OScene, type SceneObjects } from '@/bridge/EngineBridge'
import { takeIn } from '@/platform/files/doors'
import { files } from '@/platform/files/files'
import { extension, lastName } from '@/platform/files/path'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { FileTools } from '@/utils/FileTools'

/** The file holds neither a model nor 3D tiles. */
export class NoObjects extends Error {}

/** Takes a model, or a packed set of 3D tiles, from the device into the account. */
export async function takeObjects(file: File): Promise<SceneObjects> {
  const side = `${unfinishedFolder}/objects-${crypto.randomUUID()}`
  try {
    const [path] = await takeIn([file], `${side}/file`)
    const isPacked = extension(path!) === 'zip'
    if (isPacked) await files.unzip(path!, `${side}/unpacked`)
    const title = lastName(path!).replace(/(?<=.)\.[^.]*$/, '')
    const kept = await OScene.keepSceneObjects(`${side}/${isPacked ? 'unpacked' : 'file'}`, title)
    if (!kept) throw new NoObjects(`${file.name} holds no objects`)
    return kept
  } finally {
    await FileTools.deleteFile(side)
  }
}
