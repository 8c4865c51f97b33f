/** Saved maps of an account: "Data/Map/<name>.xml", and beside it a small record that others read, "<name>.exp". */
import type { FileService } from '@/platform/files/files'
import { lastName, parentFolder } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { createQueue } from '@/platform/queue'
import { EngineType } from '../codes/EngineType'
import { documentFromXml, documentToXml } from '../document/documentXml'
import type { MapDocument } from '../document/types'
import { users } from './usersFolder'

/** Paths start below the folder of all accounts: "anna/Data/Datasource/Field.pqb". */
export interface MapSidecar {
  Datasources: { Server: string; Alias: string }[]
  /** The map's own symbol libraries, without their endings. */
  Resources: string
  Template?: string
  /** That template came with the map and belongs to it. */
  OwnTemplate?: boolean
  filterLayers?: string[]
}

export { users }

export function mapFile(account: string, name: string): string {
  return `${account}/Data/Map/${name}.xml`
}

function sidecarFile(path: string): string {
  return path.replace(/\.[^./]*$/, '.exp')
}

/** The account that a file belongs to: "/Quorvi/User/anna". */
export function accountOf(path: string): string {
  return path.split('/').slice(0, 4).join('/')
}

export async function readSavedMap(files: FileService, path: string): Promise<MapDocument> {
  return documentFromXml(await files.readText(path), accountOf(path))
}

/** What stands beside a map; an empty record when there is nothing that can be read. */
export async function readSidecar(files: FileService, path: string): Promise<Partial<MapSidecar>> {
  const file = sidecarFile(path)
  if (!(await files.exists(file))) return {}
  try {
    const read: unknown = JSON.parse(await files.readText(file))
    return typeof read === 'object' && read !== null ? read : {}
  } catch {
    return {}
  }
}

/** Both texts of a saved map, by file name. */
export function savedMapTexts(
  document: MapDocument,
  account: string,
  addition: object = {},
): Record<string, string> {
  const path = mapFile(account, document.name)
  const sidecar: MapSidecar = {
    ...addition,
    Datasources: document.datasources
      .filter((link) => link.engineType === EngineType.PQB)
      .map(({ server, alias }) => ({ Server: belowUsers(server), Alias: alias })),
    Resources: belowUsers(`${account}/Data/Symbol/${document.name}`),
  }
  return {
    [lastName(path)]: documentToXml(document, account),
    [lastName(sidecarFile(path))]: JSON.stringify(sidecar, null, 2),
  }
}

/** Whoever changes a saved map must not write over what is saved meanwhile. */
const inTurn = createQueue()

export const writeSavedMap = (...map: Parameters<typeof write>): Promise<string> =>
  inTurn(() => write(...map))

/** The files of an account's maps, with those that are being saved. */
export const savedMaps = (files: FileService, account: string): Promise<string[]> =>
  inTurn(async () => {
    const folder = parentFolder(mapFile(account, ''))
    const all = (await files.exists(folder)) ? await files.list(folder) : []
    return all.map(({ path }) => path).filter((path) => /\.xml$/i.test(path))
  })

/**
 * The saved maps that use a file with data, by their own files. What stands beside a map tells it in no time; where that says
 * nothing, the map is asked itself. One that can't be read is left out.
 */
export async function mapsUsing(
  files: FileService,
  account: string,
  server: string,
): Promise<Map<string, MapDocument>> {
  const paths = await savedMaps(files, account)
  const maps = await Promise.all(
    paths.map(async (path): Promise<[string, MapDocument][]> => {
      const { Datasources: used } = await readSidecar(files, path)
      if (Array.isArray(used) && !used.some((each) => each?.Server === belowUsers(server))) return []
      return readSavedMap(files, path).then(
        (map) => [[path, map]],
        (error: Error) => {
          console.warn(`Nobody knows what ${path} shows: ${error.message}`)
          return []
        },
      )
    }),
  )
  return new Map(maps.flat())
}

/** Changes a map where it lies, unless it can't be read. */
export const changeSavedMap = (
  files: FileService,
  path: string,
  next: (document: MapDocument) => MapDocument,
): Promise<void> =>
  inTurn(async () => {
    const name = lastName(path).replace(/\.xml$/i, '')
    const read = await readSavedMap(files, path).catch((error: Error) =>
      console.warn(`The map ${name} stays as it was: ${error.message}`),
    )
    if (!read) return
    const document = { ...read, name: fileNameOf(name) }
    const changed = next(document)
    if (changed !== document) await write(files, accountOf(path), changed, await readSidecar(files, path))
  })

/** Writes both files, or neither: they are made aside and moved to their place together. */
async function write(
  files: FileService,
  account: string,
  document: MapDocument,
  addition?: object,
): Promise<string> {
  const path = mapFile(account, document.name)
  const side = `${unfinishedFolder}/save-${crypto.randomUUID()}`
  try {
    for (const [name, text] of Object.entries(savedMapTexts(document, account, addition)))
      await files.write(`${side}/${name}`, text)
    await files.move(side, parentFolder(path), true)
  } finally {
    await files.remove(side).catch(() => {})
  }
  return path
}

export function belowUsers(path: string): string {
  return path.startsWith(`${users}/`) ? path.slice(users.length + 1) : path
}
