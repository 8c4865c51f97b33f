import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { lastName, parentFolder, resolvePath } from '@/platform/files/path'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { EngineType } from '../codes/EngineType'
import { usedDatasources } from '../document/layerTree'
import type { DatasourceLink, MapDocument } from '../document/types'
import { mediaFolder, partsFolder } from '../media/mediaFolder'
import { packMedia } from '../media/packMedia'
import { companionOf } from './copyDatasource'
import { accountOf, type MapSidecar, users } from './savedMap'
import { packScene, readScene } from './sceneShelf'
import { type PackedMap, symbolEndings, type Workspace, workspaceToXml } from './workspaceFile'

/** `animations` is the folder of those that are saved for the map. */
export interface MapToPack {
  document: MapDocument
  sidecar: Partial<MapSidecar>
  animations?: string
}

/**
 * Writes a workspace file with everything its maps need beside it: data, symbols, templates. The folder can be
 * zipped and opened on any device. Files in the way stay, and the export is refused, unless `replace`. `mediaOf` tells
 * the photos and films that a datasource names. Of a workspace `before`, other maps and its scenes stay as they are; from
 * another folder they come along. Answers the photos and films that are gone.
 */
export async function exportPackage(
  files: FileService,
  maps: readonly MapToPack[],
  target: string,
  replace: boolean,
  mediaOf: (datasource: string) => Promise<readonly string[]> = async () => [],
  before: Workspace & { file: string } = { maps: [], scenes: [], file: target },
): Promise<string[]> {
  const folder = parentFolder(target)
  const origin = parentFolder(before.file)
  const isAtHome = origin === folder
  const side = `${unfinishedFolder}/export-${crypto.randomUUID()}`
  const sameAs = (map: Pick<PackedMap, 'document'>) => (other: Pick<PackedMap, 'document'>) =>
    map.document.name === other.document.name
  const inUse = isAtHome
    ? before.maps.flatMap((map) => partsOf(map, !maps.some(sameAs(map))))
    : (await contentOf(files, folder)).flatMap(({ name }) => [name, name.replace(/\.[^.]*$/, '')])
  const taken = new Set([lastName(target), partsFolder, ...inUse])
  const copied = new Map<string, string>()
  const gone = new Set<string>()

  /** Copies a file once and answers its name in the package; undefined when it isn't there. */
  const pack = async (path: string, into = ''): Promise<string | undefined> => {
    const done = copied.get(path)
    if (done || !(await files.exists(path))) return done
    const name = freeName(lastName(path), taken)
    taken.add(name)
    await files.copy(path, `${side}/${into}${name}`)
    copied.set(path, into + name)
    return into + name
  }
  const packData = async (link: DatasourceLink): Promise<DatasourceLink[]> => {
    if (link.engineType !== EngineType.PQB) return [link]
    if (before.maps.length && parentFolder(link.server) === folder) return [link]
    const name = await pack(link.server)
    if (!name) return []
    const media = await mediaOf(link.server)
    for (const each of await packMedia(files, accountOf(link.server), media, side)) gone.add(each)
    const companion = companionOf(link.server)
    if (!copied.has(companion) && (await files.exists(companion))) {
      await files.copy(companion, `${side}/${companionOf(name)}`)
      copied.set(companion, companionOf(name))
    }
    return [{ ...link, server: `${folder}/${name}` }]
  }
  const packParts = async (parts: Parts): Promise<Parts> => {
    const template = parts.template && (await pack(parts.template, `${partsFolder}/`))
    const symbols = freeName('symbols', taken)
    taken.add(symbols)
    let found = false
    for (const ending of symbolEndings) {
      const library = `${parts.symbols}.${ending}`
      if (!parts.symbols || !(await files.exists(library))) continue
      await files.copy(library, `${side}/${partsFolder}/${symbols}.${ending}`)
      found = true
    }
    const animations = parts.animations && (await pack(parts.animations, `${partsFolder}/animations/`))
    return {
      ...(template && { template }),
      ...(found && { symbols: `${partsFolder}/${symbols}` }),
      ...(animations && { animations }),
    }
  }
  const withData = async (document: MapDocument): Promise<MapDocument> => {
    const datasources: DatasourceLink[] = []
    for (const link of usedDatasources(document)) datasources.push(...(await packData(link)))
    return { ...document, datasources }
  }
  const packMap = async ({ document, sidecar, animations }: MapToPack): Promise<PackedMap> => {
    const { Template, Resources } = sidecar
    const template = Template && `${users}/${Template}`
    const symbols = Resources && `${users}/${Resources}`
    return { document: await withData(document), ...(await packParts({ template, symbols, animations })) }
  }
  /** A map of the workspace before, as it is found beside the file; `isNew`: its document comes from elsewhere. */
  const keepMap = async ({ document, ...parts }: PackedMap, isNew: boolean): Promise<PackedMap> => {
    if (isAtHome) return { document, ...parts }
    const there = (path?: string) => path && resolvePath(origin, path)
    const { template, symbols, animations } = parts
    const kept = { template: there(template), symbols: there(symbols), animations: there(animations) }
    return { document: isNew ? document : await withData(document), ...(await packParts(kept)) }
  }

  try {
    const packed: PackedMap[] = []
    for (const map of maps) packed.push(await packMap(map))
    const all: PackedMap[] = []
    for (const map of before.maps) {
      const changed = packed.find(sameAs(map))
      all.push({ ...(await keepMap(map, changed !== undefined)), ...changed })
    }
    all.push(...packed.filter((map) => !before.maps.some(sameAs(map))))
    if (!isAtHome) {
      for (const name of before.scenes)
        await packScene(files, await readScene(files, before.file, name), side, folder)
      for (const { name, path } of await contentOf(files, `${origin}/${mediaFolder}`))
        await files.copy(path, `${side}/${mediaFolder}/${name}`)
    }
    const text = workspaceToXml({ maps: all, scenes: before.scenes }, folder)
    await files.write(`${side}/${lastName(target)}`, text)
    await files.move(side, folder, replace)
    return [...gone]
  } finally {
    await files.remove(side).catch(() => {})
  }
}

/** What a map has beside its data. */
type Parts = Omit<PackedMap, 'document'>

const contentOf = async (files: FileService, folder: string) =>
  (await files.exists(folder)) ? files.listDeep(folder) : []

/** The names of what a map has in its package. */
function partsOf({ document, template, symbols, animations }: PackedMap, withData: boolean): string[] {
  const data = withData ? document.datasources.map(({ server }) => server) : []
  return [...data, template, symbols, animations].flatMap((path) => (path ? [lastName(path)] : []))
}
