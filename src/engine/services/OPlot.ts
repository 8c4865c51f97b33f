import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { cleanPath, extension, lastName, parentFolder } from '@/platform/files/path'
import { Action } from '../codes/Action'
import { DataError } from '../data/DataError'
import { showLayer } from '../edit/EditLayer'
import { editorOf } from '../edit/Editor'
import { plotTool } from '../edit/plotTool'
import { olderSymbols } from '../plot/library/olderSymbols'
import { type NamesByLanguage, type PlotLibrary, readPlotLibrary } from '../plot/library/PlotLibrary'
import { addPlotLayer, mapNameOf, plotLayer, shownPlotLayer } from '../plot/plotLayer'
import { plotStyle } from '../plot/plotStyle'
import type { Session } from '../session'

/** Plot symbols: their libraries, and drawing with them. */
export function createPlotOperations(
  session: Session,
  files: Pick<FileService, 'readText' | 'list' | 'copy' | 'freeName' | 'exists'> = deviceFiles,
) {
  const editor = editorOf(session)
  const libraries = new Map<number, PlotLibrary>()
  /** Of a map that has no file yet. */
  let newMapName = ''
  session.events.on('mapReplaced', () => {
    newMapName = ''
  })
  const mapName = () => newMapName || mapNameOf(session)

  const librariesAt = async (paths: string[]): Promise<PlotLibrary[]> => {
    const wanted = paths.map(cleanPath).filter((path) => extension(path) === 'plot')
    return Promise.all(wanted.map(async (path) => readPlotLibrary(await files.readText(path))))
  }

  return {
    /** Loads library files, all or none, and answers their ids by name. */
    async initPlotSymbolLibrary(
      paths: string[],
      _isFirst = false,
      name = '',
      _isNew = false,
    ): Promise<Record<string, number>> {
      const loaded = await librariesAt(paths)
      // Another library for the same map names none.
      if (name) newMapName = name
      for (const library of loaded) libraries.set(idOf(library), library)
      return Object.fromEntries(loaded.map((library) => [library.name, idOf(library)]))
    },
    async removePlotSymbolLibraryArr(ids: number[]): Promise<boolean> {
      return ids.map((id) => libraries.delete(Number(id))).every(Boolean)
    },
    getPlotSymbolLibNameById: async (id: number) => libraries.get(Number(id))?.name ?? '',
    /** What a library, its groups and its symbols are called: by name and by code. */
    async getPlotNames(id: number): Promise<Record<string, NamesByLanguage>> {
      const { name, names = {}, groups = {}, symbols } = libraryOf(id)
      const coded = symbols.map(({ code, names = {} }) => [String(code), names])
      return { ...groups, [name]: names, ...Object.fromEntries(coded) }
    },

    /** From now on fingers draw this symbol. A drawing under way with the same one goes on. */
    async setPlotSymbol(id: number, code: number): Promise<boolean> {
      const library = libraryOf(id)
      const older = olderSymbols.find(([each]) => each === Number(code))?.[2]
      const symbol =
        library.symbols.find((each) => each.code === Number(code)) ??
        library.symbols.find((each) => each.code === older)
      if (!symbol) throw new DataError('NotFound', `${library.name} has no symbol ${code}`)
      const armed = editor.action === Action.CREATEPLOT && editor.drawing?.style?.plot
      if (armed && armed.library === library.name && armed.code === symbol.code) return true
      const layer = () => plotLayer(session, mapName())
      const tool = plotTool(editor, plotStyle(library, symbol), layer, mapName)
      editor.use(tool, Action.CREATEPLOT)
      return true
    },
    /** Has the layer seen that takes plot symbols, and answers its path; nothing where the map has none yet. */
    async showPlotLayer(): Promise<string | undefined> {
      const taking = session.document && shownPlotLayer(session.document)
      if (taking) showLayer(session, taking.path)
      return taking?.path
    },
    async addCadLayer(name: string): Promise<boolean> {
      await addPlotLayer(session, name)
      return true
    },

    /** Takes a folder of libraries and their pictures into the account. One that is damaged changes nothing. */
    async importPlotLibData(path: string, account: string = session.account): Promise<boolean> {
      const folder = cleanPath(path)
      const symbols = await files.list(`${folder}/Symbol`)
      const found = await librariesAt(symbols.map((entry) => entry.path))
      if (found.length === 0) throw new DataError('Empty', `${lastName(folder)} holds no plot library`)
      const target = `${cleanPath(account)}/Data/Plotting`
      if (parentFolder(folder) === target) return true
      await files.copy(folder, `${target}/${await files.freeName(target, lastName(folder))}`)
      return true
    },
  }

  function libraryOf(id: number): PlotLibrary {
    const library = libraries.get(Number(id))
    if (!library) throw new DataError('NotFound', 'This plot library is not loaded')
    return library
  }
}

/** The same for a library on every day and device: what users picked last is remembered by it. */
function idOf({ name }: PlotLibrary): number {
  let id = 7
  for (const letter of name) id = (id * 31 + letter.codePointAt(0)!) % 2_147_483_647
  return id
}
