/*
 * Lists picture and terrain sources, and adds them to or removes them from the open scene as
 * layers. A listing joins matching datasets, map cache folders and the servers named so far, and
 * each entry carries a path that can be handed back to the add calls. Adding turns that path into
 * a layer source and picks a free name. Named servers live in memory, one list per kind, shared by
 * the calls of one created set of operations.
 */
import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, extension, isInside, lastName, parentFolder } from '@/platform/files/path'
import { type Http, http as network } from '@/platform/http'
import { DatasetType } from '../codes/DatasetType'
import { tilesAt, withKeys, withoutKeys } from '../document/tileSources'
import type { SceneLayer, SceneSession, Source } from '../scene/types'
import type { DeviceSession } from '../session'
import { datasourcesOf, ownDatasets } from './ownDatasets'
import { removeSceneLayer } from './removeSceneLayer'

type Kind = 'image' | 'terrain'

/** Something that the globe can wear. */
interface CacheEntry {
  /** Lists show it without its ending. */
  name: string
  /** Of a datasource and its dataset, of a map cache's index, or the address of a service. */
  path: string
}

const datasets: Record<Kind, readonly number[]> = {
  image: [DatasetType.IMAGE, DatasetType.MBImage],
  terrain: [DatasetType.GRID, DatasetType.DEM],
}
/** What lies beside the tiles of a set and says what they are. */
const contents: Record<Kind, string> = { image: 'tilemapresource.xml', terrain: 'layer.json' }

const isAddress = (path: string) => /^https?:\/\//i.test(path)

/** Pictures and terrain for the globe of a scene: out of the account's data, or from servers. */
export function createSceneCacheOperations(
  device: Pick<DeviceSession, 'data' | 'account'>,
  scene: SceneSession,
  files: FileService,
  http: Http = network,
) {
  /** Servers that were named since the application started. */
  const named: Record<Kind, CacheEntry[]> = { image: [], terrain: [] }

  async function offered(kind: Kind): Promise<CacheEntry[]> {
    const found = await ownDatasets(device, files, async ({ path, datasets: all }) =>
      all
        .filter(({ type }) => datasets[kind].includes(type))
        .map(({ name }) => ({ name: `${name}@${lastName(path)}`, path: `${path}/${name}` })),
    )
    const folder = datasourcesOf(device.account)
    if (kind === 'image' && (await files.exists(folder)))
      for (const { name, path, isDirectory } of await files.list(folder)) {
        // Only folders directly in the datasource folder count as map caches.
        if (!isDirectory || extension(name) !== 'oci') continue
        // The entry points to the index file inside the folder, not to the folder; without an
        // index the folder isn't listed.
        const index = (await files.list(path)).find((entry) => extension(entry.name) === 'oci')
        if (index) found.push({ name, path: index.path })
      }
    return [...found, ...named[kind]]
  }

  /** False: nothing that can be shown answers there. */
  async function name(kind: Kind, typed: string): Promise<boolean> {
    const server = typed.trim().replace(/\/+$/, '')
    if (!isAddress(server)) return false
    // A refused connection or a timeout counts as no, so naming a server answers false instead of
    // rejecting. The request goes through `withKeys`, while the path that is kept comes from
    // `withoutKeys`.
    const answers = (path: string) =>
      http.send(withKeys(`${address}/${path}`), { timeLimit: 20_000 }).then(
        ({ ok }) => ok,
        () => false,
      )
    const address = withoutKeys(server)
    let path = ''
    // A picture address that `tilesAt` recognises is taken without a request. Otherwise the
    // description file is asked for first and, for pictures only, the topmost tile second; the
    // requests run one after the other, each with its own time limit.
    if ((kind === 'image' && tilesAt(address)) || (await answers(contents[kind]))) path = address
    else if (kind === 'image' && (await answers('0/0/0.png'))) path = `${address}/{z}/{x}/{y}.png`
    if (!path) return false
    const title = lastName(address.replace(/[?#{].*$/, '').replace(/\/+$/, ''))
    // Naming a known address again still answers true but adds no second entry.
    if (!named[kind].some((entry) => entry.path === path)) named[kind].push({ name: `${title}.url`, path })
    return true
  }

  /** Refuses whatever doesn't belong to the account. */
  function sourceOf(path: string): Source {
    if (isAddress(path)) return { url: path }
    // Cleaning comes before the account check, so the path that is checked is the same one that
    // ends up in the layer.
    const file = cleanPath(path)
    if (!isInside(file, device.account)) throw new Error(`${file} isn't among the account's data`)
    const datasource = parentFolder(file)
    // With Site.pqb/Hills the parent is a datasource, so both parts are kept; with
    // Town.oci/town.oci it isn't, and the file itself is the source.
    if (extension(datasource) !== 'pqb') return { path: file }
    return { data: { path: datasource, dataset: lastName(file) } }
  }
  async function add(kind: Kind, path: string, title: string): Promise<string | false> {
    if (!scene.document) return false
    const name = freeName(
      title,
      scene.document.layers.map((layer) => layer.name),
    )
    // `sourceOf` may throw here, before the scene is changed, so a refused path rejects the call
    // and leaves the layers as they were.
    const layer: SceneLayer = { kind, name, visible: true, source: sourceOf(path) }
    scene.change((document) => ({ ...document, layers: [...document.layers, layer] }))
    return name
  }
  const remove = async (kind: Kind, name: string) =>
    removeSceneLayer(scene, (layer) => layer.kind === kind && layer.name === name)

  return {
    getImageCacheNames: () => offered('image'),
    getTerrainCacheNames: () => offered('terrain'),
    setImageCacheName: (server: string) => name('image', server),
    setTerrainCacheName: (server: string) => name('terrain', server),
    addImageCacheLayer: (path: string, title: string) => add('image', path, title),
    addTerrainCacheLayer: (path: string, title: string) => add('terrain', path, title),
    removeImageCacheLayer: (name: string) => remove('image', name),
    removeTerrainCacheLayer: (name: string) => remove('terrain', name),
    /** Of the kinds and forms that callers name, the address alone tells what is there. */
    async addLayer3D(
      server: string,
      _type: string,
      title: string,
      _form?: string,
      _dpi?: number,
      _isWithMap?: boolean,
      token?: string,
    ): Promise<boolean> {
      // The token joins an existing query with & or starts one with ?, and is encoded so that its
      // own characters can't split the query.
      const key = token ? `${server.includes('?') ? '&' : '?'}tk=${encodeURIComponent(token)}` : ''
      const address = withoutKeys(server + key)
      // The layer is always added as a picture. The name that `add` gives, which may differ from
      // the title, is reduced to true.
      return isAddress(address) && (await add('image', address, title)) !== false
    },
  }
}
