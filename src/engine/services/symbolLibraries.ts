import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { fileNameOf } from '@/platform/files/safeName'
import { createQueue } from '@/platform/queue'
import { DataError } from '../data/DataError'
import type { Session } from '../session'
import {
  endings,
  freeId,
  type GroupRecord,
  groupAt,
  groupRecord,
  kindAsked,
  merged,
  readLibrary,
  rootNames,
  withSymbol,
} from '../symbols/symbolLibrary'
import { drawWith, symbolsIn } from '../symbols/symbolSet'
import type { AnySymbol, SymbolKind, SymbolLibrary } from '../symbols/types'

const kinds = Object.keys(endings) as SymbolKind[]

/** A symbol as pickers show it and report it back. */
export type SymbolRecord = AnySymbol & { type: SymbolKind }

let packaged: Promise<SymbolLibrary[]> | undefined

/** The libraries that come with the application. */
export function packagedLibraries(): Promise<SymbolLibrary[]> {
  packaged ??= Promise.all(
    kinds.map(async (kind) => {
      const address = `${import.meta.env.BASE_URL}defaults/DefaultData/Workspace/Workspace.${endings[kind]}`
      const answer = await fetch(address)
      if (!answer.ok) throw new Error(`${address} can't be read: ${answer.status}`)
      return readLibrary(await answer.text())
    }),
  )
  packaged.catch(() => {
    packaged = undefined
  })
  return packaged
}

function recordsOf(library: SymbolLibrary, path: string): SymbolRecord[] {
  const group = groupAt(library, path)
  return group ? symbolsIn(group).map((symbol) => ({ ...symbol, type: library.kind })) : []
}

/** The symbols of a library file, or of one of its groups. */
export async function symbolsOfFile(path: string, group = '', files: FileService = deviceFiles) {
  return recordsOf(readLibrary(await files.readText(path)), group)
}

/**
 * Symbol libraries. A map keeps its own beside it, "Data/Symbol/<map>.sym" and so on; what it has no library for
 * comes from those that the application brings.
 */
export function createSymbolOperations(session: Session, files: FileService = deviceFiles) {
  const fileOf = (map: string, kind: SymbolKind) =>
    `${session.account}/Data/Symbol/${fileNameOf(map)}.${endings[kind]}`
  const own = async (map: string, kind: SymbolKind): Promise<SymbolLibrary | null> => {
    if (!map) return null
    const path = fileOf(map, kind)
    return (await files.exists(path)) ? readLibrary(await files.readText(path)) : null
  }
  const libraries = async (map = session.document?.name ?? ''): Promise<SymbolLibrary[]> => {
    const common = await packagedLibraries()
    return Promise.all(common.map(async (library) => (await own(map, library.kind)) ?? library))
  }
  const keep = async (map: string, library: SymbolLibrary) => {
    await files.write(fileOf(map, library.kind), JSON.stringify(library))
    if (map === session.document?.name) await draw()
  }
  /** The packaged symbols stay known: a layer may use one that the map's own library lost. */
  const draw = async () => drawWith([...(await packagedLibraries()), ...(await libraries())])
  let drawn: Promise<void> = Promise.resolve()
  const drawSafely = () => {
    drawn = draw().catch((error: Error) => console.error(`The map's symbols can't be read: ${error.message}`))
  }

  /** One change after another: each begins with what the one before has left. */
  const inTurn = createQueue()

  session.events.on('mapReplaced', drawSafely)
  drawSafely()

  return {
    async getSymbolGroups(type: string, path: string): Promise<GroupRecord[]> {
      const kind = kindAsked(type)
      const wanted = (await libraries()).filter((library) => !kind || library.kind === kind).map(groupRecord)
      if (!path) return wanted
      const find = (groups: GroupRecord[]): GroupRecord[] =>
        groups.flatMap((group) => (group.path === path ? group.childGroups : find(group.childGroups)))
      return find(wanted)
    },
    /** With a path those of a group and of the groups in it. */
    async findSymbolsByGroups(type: string, path: string): Promise<SymbolRecord[]> {
      const library = (await libraries()).find(({ kind }) => kind === kindAsked(type))
      return library ? recordsOf(library, path) : []
    },
    async findAllSymbolGroupFromFile(path: string, type: string): Promise<GroupRecord[]> {
      const library = readLibrary(await files.readText(path))
      const kind = kindAsked(type)
      return !kind || kind === library.kind ? [groupRecord(library)] : []
    },
    async isInSymbolLib(type: string, id: number) {
      const library = (await libraries()).find(({ kind }) => kind === kindAsked(type))
      return library !== undefined && symbolsIn(library.root).some((symbol) => symbol.id === Number(id))
    },
    /** Without `overwrite` a symbol whose id is taken comes in under the next free one. */
    addSymbolFromFile: (map: string, path: string, id: number, overwrite: boolean) =>
      inTurn(async () => {
        const source = readLibrary(await files.readText(path))
        const symbol = symbolsIn(source.root).find((each) => each.id === Number(id))
        if (!symbol) return false
        const library = (await libraries(map)).find(({ kind }) => kind === source.kind)!
        const free = overwrite ? symbol.id : freeId(library, symbol.id)
        await keep(map, withSymbol(library, { ...symbol, id: free }))
        return true
      }),
    /** Adds all symbols of a file to the map's own. Of two with one id the file's wins, or without `overwrite` the map's. */
    importSymbolLibrary: (map: string, path: string, overwrite: boolean) =>
      inTurn(async () => {
        const added = readLibrary(await files.readText(path))
        const present = await own(map, added.kind)
        const next = !present ? added : overwrite ? merged(added, present) : merged(present, added)
        await keep(map, { ...next, root: { ...next.root, name: rootNames[added.kind] } })
        return true
      }),
    /** Settles when the open map is drawn with its own symbols. */
    symbolsDrawn: () => drawn,
    /** Gives the open map a library of its own, made out of the one that it draws with. */
    changeSymbolLibrary: (kind: SymbolKind, change: (library: SymbolLibrary) => SymbolLibrary) =>
      inTurn(async () => {
        const map = session.document?.name
        if (!map) throw new DataError('BadName', 'A map has symbols of its own once it has a name')
        const library = (await libraries(map)).find((each) => each.kind === kind)!
        await keep(map, change(library))
      }),
    /** Draws with the open map's own library as its file is now. False: it has none. */
    readSymbolLibrary: (kind: SymbolKind) =>
      inTurn(async () => {
        if (!(await own(session.document?.name ?? '', kind))) return false
        await draw()
        return true
      }),
  }
}
