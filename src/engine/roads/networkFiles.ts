import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import type { Position } from '../geometry/types'
import type { DatasetMove } from '../session/lastingRef'
import { metresPerDegree } from './metresPerDegree'
import { type AboutNetwork, aboutNetwork, headLength, headStart, packNetwork, unpackNetwork } from './Network'

const ending = /\.onm$/i

export const isNetwork = (name: string): boolean => ending.test(name)

/** Where an account keeps the road network of a name. */
export const networkPath = (account: string, name: string): string =>
  `${account}/Data/Datasource/${fileNameOf(`${name.replace(ending, '')}.onm`)}`

export interface NetworkFile {
  name: string
  path: string
  /** Milliseconds since 1970. */
  written: number
  about: AboutNetwork
}

/** The road networks of an account. Only what each says of itself is read. */
export async function networksOf(account: string, files: FileService): Promise<NetworkFile[]> {
  const folder = `${account}/Data/Datasource`
  const entries = (await files.isDirectory(folder)) ? await files.list(folder) : []
  const found = entries
    .filter(({ name, isDirectory }) => !isDirectory && isNetwork(name))
    .map(async ({ name, path, mtime: written }) => {
      const about = await readAbout(path, files).catch((error: Error) => {
        console.warn(`${name} is no road network: ${error.message}`)
      })
      return about ? [{ name: name.replace(ending, ''), path, written, about }] : []
    })
  return (await Promise.all(found)).flat()
}

/** The name by which networks know the datasource of their dataset. */
export const datasourceName = (path: string): string => lastName(path).replace(/\.pqb$/i, '')

/** A road network goes with the dataset that shows it; without a name, with any of that datasource. */
export async function removeNetworksOf(
  { path, dataset }: { path: string; dataset?: string },
  account: string,
  files: FileService,
): Promise<void> {
  if (!isOwn(path, account)) return
  for (const { path: file, about } of await networksOf(account, files))
    if (about.datasource === datasourceName(path) && (dataset ?? about.dataset) === about.dataset)
      await files.remove(file)
}

/** A road network goes on knowing the dataset that shows it. */
export async function moveNetworks(
  files: FileService,
  account: string,
  { from, to }: DatasetMove,
): Promise<void> {
  if (!isOwn(from.path, account)) return
  for (const { path, about } of await networksOf(account, files)) {
    const { datasource, dataset } = about
    if (datasource !== datasourceName(from.path) || (from.dataset ?? dataset) !== dataset) continue
    const now = { datasource: datasourceName(to.path ?? from.path), dataset: to.dataset ?? dataset }
    const network = unpackNetwork(await files.read(path))
    await files.write(path, packNetwork({ ...network, about: { ...about, ...now } }))
  }
}

/** Networks name no more of a datasource than its name: they only know those that lie beside them. */
const isOwn = (path: string, account: string) => path === `${account}/Data/Datasource/${lastName(path)}`

async function readAbout(path: string, files: FileService): Promise<AboutNetwork> {
  const content = await files.content(path)
  const part = async (end: number) => new Uint8Array(await content.slice(0, end).arrayBuffer())
  return aboutNetwork(await part(headStart + headLength(await part(headStart))))
}

/** Metres beyond its outermost roads that a network still serves: the houses along them, and their gardens. */
const margin = 300

/** Whether a longitude and latitude lies where a network can lead from or to. */
export function covers(
  { isOnEarth, bounds }: Pick<AboutNetwork, 'isOnEarth' | 'bounds'>,
  [x, y]: Position,
): boolean {
  if (!isOnEarth) return false
  const [across, up] = metresPerDegree(y).map((metres) => margin / metres)
  return (
    x >= bounds.left - across && x <= bounds.right + across && y >= bounds.bottom - up && y <= bounds.top + up
  )
}
