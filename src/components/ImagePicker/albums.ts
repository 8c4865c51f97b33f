import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { getMediaTypeByPath } from '../checkType'

export type AssetType = 'Photos' | 'Videos' | 'All'

export interface AlbumItem {
  filename: string
  /** The path of the file, by which callers copy, send and show it. */
  uri: string
  /** Such as "video/mp4". */
  type?: string
  /** Seconds; only videos have it. */
  playableDuration?: number
}

export interface Album {
  name: string
  value: readonly AlbumItem[]
}

const photos = 'png, jpg, jpeg'
const endings = { Photos: photos, Videos: 'mp4, mov, webm', All: `${photos}, mp4, mov, webm` }

/** Where the current account keeps what it has photographed and filmed, and what it has added from the device. */
export const mediaFolder = () =>
  accountFolder(store.getState().user.currentUser.userName) + ConstPath.RelativeFilePath.Media

async function itemsIn(folder: string, wanted: string): Promise<AlbumItem[]> {
  const files = await FileTools.getPathListByFilterDeep(folder, wanted)
  return files.map(({ name, path }) => ({
    filename: name,
    uri: path,
    type: getMediaTypeByPath(path) === 'video' ? 'video' : 'image',
  }))
}

/** The albums of the application: its own pictures, and the account's photos and videos. */
export async function listAlbums(assetType: AssetType): Promise<Album[]> {
  const own = { name: 'Quorvi', value: await itemsIn(ConstPath.Images, photos) }
  const taken = {
    name: words().Application.CAMERA_ROLL,
    value: await itemsIn(mediaFolder(), endings[assetType]),
  }
  return assetType === 'Videos' ? [taken] : [own, taken]
}
