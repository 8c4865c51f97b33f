/**
 * The library that knows the formats of other programs: GDAL, compiled for browsers. Its 41 MB are fetched when a
 * file is first opened. It works at one stroke, so it belongs into a worker of its own.
 */
import dataAddress from 'gdal3.js/dist/package/gdal3WebAssembly.data?url'
import codeAddress from 'gdal3.js/dist/package/gdal3WebAssembly.wasm?url'
import { DataError } from '../DataError'
import { escapeXml } from './escapeXml'
import type { LibraryModule } from './libraryModule'

/** An open file, as the library counts it. */
export type Source = number

type Translation = 'GDALVectorTranslate' | 'GDALTranslate' | 'GDALWarp' | 'GDALBuildVRT'
type Description = 'GDALVectorInfo' | 'GDALInfo'

const optionsOf: Record<Translation | Description, string> = {
  GDALVectorTranslate: 'GDALVectorTranslateOptions',
  GDALTranslate: 'GDALTranslateOptions',
  GDALWarp: 'GDALWarpAppOptions',
  GDALBuildVRT: 'GDALBuildVRTOptions',
  GDALVectorInfo: 'GDALVectorInfoOptions',
  GDALInfo: 'GDALInfoOptions',
}

const settings = {
  PROJ_LIB: '/usr/share/proj',
  GDAL_DATA: '/usr/share/gdal',
  // What it writes for itself alone needs no care: after a break-down it is thrown away.
  OGR_SQLITE_SYNCHRONOUS: 'OFF',
  OGR_SQLITE_JOURNAL: 'OFF',
  GDAL_TIFF_INTERNAL_MASK: 'YES',
  GDAL_CACHEMAX: '128',
}

export class Library {
  readonly #module: LibraryModule

  private constructor(module: LibraryModule) {
    this.#module = module
  }

  static load(): Promise<Library> {
    return Library.#fetch().catch((error: Error) => {
      throw navigator.onLine === false ? new DataError('NotFetched', error.message, { cause: error }) : error
    })
  }

  static async #fetch(): Promise<Library> {
    const { default: start } = await import('gdal3.js/build/package/gdal3WebAssembly.js')
    const module = await start({
      locateFile: (name: string) => (name.endsWith('.wasm') ? codeAddress : dataAddress),
      preRun: [({ ENV }: { ENV: Record<string, string> }) => Object.assign(ENV, settings)],
      print: () => {},
      printErr: () => {},
    })
    module.ccall('GDALAllRegister', null, [], [])
    return new Library(module)
  }

  get files(): LibraryModule['FS'] {
    return this.#module.FS
  }

  /** It grows, and is another one then: never keep it. */
  get memory(): Uint8Array {
    return this.#module.HEAPU8
  }

  /** Null for what the library does by itself. */
  choose(setting: string, value: string | null): void {
    this.#module.ccall('CPLSetConfigOption', null, ['string', 'string'], [setting, value])
  }

  /** The cells of a small picture, pixel by pixel. This may be asked while the library reads another file. */
  cellsOf(
    driver: string,
    picture: Uint8Array,
    { width, height }: { width: number; height: number },
  ): Uint8Array {
    const [packed, cells] = ['/piece', '/cells']
    this.files.writeFile(packed, picture)
    const source = this.open(packed, [driver])
    try {
      this.translate('GDALTranslate', [source], cells, [
        ...['-of', 'ENVI', '-co', 'INTERLEAVE=BIP', '-mask', 'none'],
        ...['-srcwin', '0', '0', String(width), String(height)],
      ])
    } finally {
      this.close(source)
    }
    return this.files.readFile(cells)
  }

  /** Only these drivers may have a try: a file is what its ending says, or it is refused. */
  open(path: string, drivers: string[], options: string[] = []): Source {
    this.#call('CPLErrorReset')
    const source = this.#lendTexts([drivers, options], ([tried, chosen]) =>
      this.#call('GDALOpenEx', path, 0, tried!, chosen!, 0),
    )
    if (!source) throw this.#failure()
    return source
  }

  /** What any text about a system means, as a well-known text and in the words of the projection library. */
  systemTexts(text: string): { wkt?: string; proj4?: string } {
    const picture = '/system.vrt'
    const content = `<VRTDataset rasterXSize="1" rasterYSize="1"><SRS>${escapeXml(text)}</SRS><VRTRasterBand/></VRTDataset>`
    this.files.writeFile(picture, new TextEncoder().encode(content))
    // It tells these only along with a picture.
    const source = this.open(picture, ['VRT'])
    try {
      const about = this.describe(source, 'GDALInfo', ['-proj4', '-wkt_format', 'WKT1']) as {
        coordinateSystem?: { wkt?: string; proj4?: string }
      }
      return about.coordinateSystem ?? {}
    } finally {
      this.close(source)
    }
  }

  close(source: Source): void {
    this.#call('GDALClose', source)
  }

  /** What the library's own tools say about a file. */
  describe(source: Source, what: Description, options: string[] = []): unknown {
    return this.#withOptions(what, ['-json', ...options], (chosen) =>
      JSON.parse(String(this.#module.ccall(what, 'string', ['number', 'number'], [source, chosen]))),
    )
  }

  /** Makes another file out of open ones. The options are those of the library's own tools. */
  translate(work: Translation, sources: Source[], target: string, options: string[]): void {
    this.#call('CPLErrorReset')
    const made = this.#withOptions(work, options, (chosen) => {
      if (work === 'GDALTranslate') return this.#call(work, target, sources[0]!, chosen, 0)
      const list = this.#module._malloc(sources.length * 4)
      sources.forEach((source, index) => {
        this.#module.setValue(list + index * 4, source, '*')
      })
      const between = work === 'GDALBuildVRT' ? [sources.length, list, 0] : [0, sources.length, list]
      const answer = this.#call(work, target, ...between, chosen, 0)
      this.#module._free(list)
      return answer
    })
    if (!made) throw this.#failure()
    this.close(made)
  }

  #call(name: string, ...values: (number | string)[]): number {
    const types = values.map((value) => typeof value)
    return this.#module.ccall(name, 'number', types, values) as number
  }

  #failure(): DataError {
    const text = String(this.#module.ccall('CPLGetLastErrorMsg', 'string', [], []))
    if (/missing codec/.test(text)) return new DataError('UnknownPacking', text)
    const isOther = text === '' || /not recognized|does not exist/i.test(text)
    return new DataError(isOther ? 'WrongKind' : 'Damaged', text || 'This file is of another kind')
  }

  #withOptions<T>(work: Translation | Description, options: string[], use: (chosen: number) => T): T {
    return this.#lendTexts([options], ([texts]) => {
      const chosen = this.#call(`${optionsOf[work]}New`, texts!, 0)
      if (!chosen) throw this.#failure()
      try {
        return use(chosen)
      } finally {
        this.#call(`${optionsOf[work]}Free`, chosen)
      }
    })
  }

  /** Lays lists of texts into the library's memory for one call. */
  #lendTexts<T>(lists: string[][], use: (places: number[]) => T): T {
    const module = this.#module
    const taken: number[] = []
    const take = (size: number) => {
      const place = module._malloc(size)
      taken.push(place)
      return place
    }
    const places = lists.map((texts) => {
      const list = take((texts.length + 1) * 4)
      texts.forEach((text, index) => {
        const room = module.lengthBytesUTF8(text) + 1
        const place = take(room)
        module.stringToUTF8(text, place, room)
        module.setValue(list + index * 4, place, '*')
      })
      module.setValue(list + texts.length * 4, 0, '*')
      return list
    })
    try {
      return use(places)
    } finally {
      for (const place of taken) module._free(place)
    }
  }
}
