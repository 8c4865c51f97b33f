import { onOwnDatum, projectionIn, webMercator, wgs84 } from '../crs'
import type { Bounds, CoordinateSystem, Position } from '../types'

/** A system as the list has it. One that went out of use is recognised, but not offered: it has no area. */
export interface ListedSystem extends CoordinateSystem {
  /** How ".prj" files call it. */
  otherNames: string[]
  datum: string
  area: string
  /** West, south, east, north. */
  box: number[]
}

/** Degrees beyond its area in which a system still serves: many are used for a whole country. */
const far = 5

const key = (name: string) => name.toLowerCase().replace(/^(gcs|d)_|[^a-z0-9]/g, '')
const quoted = (text: string, part: string) =>
  new RegExp(`\\b(?:${part})\\s*\\[\\s*"([^"]*)"`, 'i').exec(text)?.[1] ?? ''

/** The world's coordinate systems. Each definition also says where its datum lies: that is all that drawing needs. */
export class Systems {
  static #opened?: Promise<Systems>

  /** The list is fetched when first asked for; data that were understood once don't need it. */
  static open(): Promise<Systems> {
    Systems.#opened ??= import('./systems.txt?raw').then(
      (file) => new Systems(file.default),
      (error) => {
        Systems.#opened = undefined
        throw error
      },
    )
    return Systems.#opened
  }

  readonly #all: ListedSystem[]
  /** Those that are offered, with the text that they are found by. */
  #offered?: [text: string, system: ListedSystem][]
  readonly #byName = new Map<string, ListedSystem[]>()

  constructor(text: string) {
    this.#all = text.trimEnd().split('\n').map(listed)
    for (const system of this.#all)
      for (const name of new Set([system.name, ...system.otherNames].map(key))) {
        const others = this.#byName.get(name)
        if (others) others.push(system)
        else this.#byName.set(name, [system])
      }
  }

  ofCode(code: number): ListedSystem | undefined {
    return this.#all.find((system) => system.code === code)
  }

  /** Systems for a choice: all words in name, area or code; those in use at a place first. No words: all of them. */
  search(words: string, at?: Position): ListedSystem[] {
    this.#offered ??= this.#all
      .filter(({ area, code }) => area && code)
      .map((system) => [`${system.name} ${system.area} ${system.code}`.toLowerCase(), system])
    const wanted = words.toLowerCase().split(/\s+/)
    const found = this.#offered
      .filter(([text]) => wanted.every((word) => text.includes(word)))
      .map(([, system]) => system)
    return at ? found.sort((a, b) => Number(isIn(at, b)) - Number(isIn(at, a))) : found
  }

  /** Whether some of an area of longitude and latitude lies far from where a system is used. */
  isFar({ left, right, bottom, top }: Bounds, { code }: CoordinateSystem): boolean {
    if (![left, right, bottom, top].every(Number.isFinite)) return true
    const system = code === undefined ? undefined : this.ofCode(code)
    if (!system?.box.length) return Math.max(-bottom, top) > 90 || Math.max(-left, right) > 360
    const [west, south, east, north] = system.box as [number, number, number, number]
    const wider = { ...system, box: [west - far, south - far, east + far, north + far] }
    return !isIn([left, bottom], wider) || !isIn([right, top], wider)
  }

  /**
   * The system that a text means: a code ("EPSG:25832"), a proj text or a well-known text, for data that lie at `at`
   * in it. Null when it is none that can be used. One that only the format library understands needs what that makes
   * of it (`read`).
   */
  ofText(text: string, at?: Position, read?: string): CoordinateSystem | null {
    const given = text.trim()
    if (/^urn:ogc:def:crs:OGC:1\.3:CRS84$/i.test(given)) return wgs84
    const code = /^(?:(?:EPSG|ESRI):|urn:ogc:def:crs:(?:EPSG|ESRI):[^:]*:)(\d+)$/i.exec(given)?.[1]
    if (code) return otherCodes.has(Number(code)) ? webMercator : plain(this.ofCode(Number(code)))
    if (given.startsWith('+')) return isUsable(given) ? { name: given, definition: given } : null
    const part = flatPart(given)
    // The drawing library takes every longitude for degrees.
    const isUsual = part && (/^PROJ/i.test(part) || Math.abs(angleIn(part) - 1) < 1e-6)
    const found = isUsual && (this.#known(part) ?? this.#near(part, at, read))
    return found ? { ...found, original: given } : null
  }

  /** Whether it takes the format library to understand a well-known text: the fast way would put data elsewhere. */
  isMisread(text: string): boolean {
    const part = flatPart(text.trim())
    return part !== null && !this.#known(part) && (isMisread(part) || !isUsable(part))
  }

  /** A name or code alone is no proof, as people change numbers and keep the name; and they rename systems. */
  #known(text: string): CoordinateSystem | null {
    const numbers = numbersIn(text)
    const datum = key(quoted(text, 'DATUM'))
    const isMeant = (system: ListedSystem) => agrees(system, numbers) && hasUnitOf(text, system)
    const coded = this.ofCode(codeIn(text))
    if (coded && isMeant(coded)) return plain(coded)
    const named = this.#byName.get(key(nameIn(text)))?.filter(isMeant) ?? []
    const found =
      named.find((system) => isInUse(system, datum)) ??
      named.find((system) => key(system.datum) === datum) ??
      named[0]
    return plain(found)
  }

  /** One that isn't listed keeps its text, and gets the place of its datum from a listed system that is used there. */
  #near(text: string, at: Position | undefined, read: string | undefined): CoordinateSystem | null {
    // Axes in such texts are no promise about the data, which have x first.
    const definition =
      read?.replace(unscaledKrovak, '$10.9999 ') ?? text.replace(/,\s*AXIS\s*\[[^\]]*\]/gi, '')
    if ((!read && isMisread(text)) || !isUsable(definition)) return null
    const place = at ?? middleOf(definition)
    const numbers = numbersIn(text)
    const datum = key(quoted(text, 'DATUM'))
    const related = this.#all.filter((system) => isInUse(system, datum))
    // Twins with exchanged axes say so in a longer name.
    const twinsIn = (systems: ListedSystem[]) =>
      systems
        .filter((one) => one.code && agrees(one, numbers) && isSame(definition, one, place))
        .sort((a, b) => a.name.length - b.name.length)
    const [twin] = twinsIn(related)
    if (twin) return plain(twin)
    const onGlobe = onOwnDatum(definition).forward(place, true)
    if (related.length === 0 && !/TOWGS84/i.test(definition)) {
      // Programs have names of their own for datums. One alone that is used here with the same numbers must be it.
      const alike = twinsIn(this.#all.filter((one) => one.area !== '' && isIn(onGlobe, one)))
      if (new Set(alike.map(shiftOf)).size === 1) return plain(alike[0])
    }
    const near = related.find((system) => isIn(onGlobe, system)) ?? related[0]
    return { name: nameIn(text), definition: placed(definition, near) }
  }
}

/** What one vendor's programs call the projection of web maps. */
const otherCodes = new Set([102100, 102113])

/** This way of projecting always has the same scale. MIF files don't say it, and the format library takes it for 1. */
const unscaledKrovak = /(?<=^\+proj=krovak .*)(\+k=)1 /

/** Ways of projecting that the drawing library takes otherwise than they are meant. */
const misread = [
  /"(?:Krovak|Hotine|Rectified_Skew|(?:Polar_)?Stereographic|Behrmann|New_Zealand_Map_Grid|[^"]*_South|[^"]*_Belgium")/i,
  /"Mercator.*"Standard_Parallel_1"\s*,\s*-?[\d.]*[1-9]/is,
]
const isMisread = (text: string) =>
  misread.some((way) => way.test(text.slice(Math.max(0, text.search(/PROJECTION\s*\[/i)))))

const shiftOf = ({ definition }: ListedSystem) => /\+towgs84=(\S+)/.exec(definition)?.[1]

/** A definition that also says where its datum lies, as a listed system of the same datum has it. */
function placed(definition: string, near: ListedSystem | undefined): string {
  const shift = near && shiftOf(near)
  if (!shift || /towgs84/i.test(definition)) return definition
  if (definition.startsWith('+')) return `${definition} +towgs84=${shift}`
  const figure = /SPHEROID\s*\[(?:[^[\]]|\[[^\]]*\])*\]/i
  return definition.replace(figure, `$&,TOWGS84[${shift}]`)
}

const plain = (system: ListedSystem | undefined): CoordinateSystem | null =>
  system
    ? { name: system.name, ...(system.code && { code: system.code }), definition: system.definition }
    : null

const isInUse = (system: ListedSystem, datum: string) => system.area !== '' && key(system.datum) === datum

function isUsable(definition: string): boolean {
  try {
    projectionIn(definition)
    return true
  } catch {
    return false
  }
}

/** Of a text that also tells of heights or of a way to another datum, the part that tells of the plane. */
function flatPart(text: string): string | null {
  const start = text.search(/\b(?:PROJCS|PROJCRS|PROJECTEDCRS)\s*\[/i)
  const from = start < 0 ? text.search(/\b(?:GEOGCS|GEOGCRS|GEODCRS|GEOGRAPHICCRS)\s*\[/i) : start
  if (from < 0) return null
  let depth = 0
  for (const { 0: sign, index } of text.slice(from).matchAll(/"[^"]*"|[[\]]/g)) {
    if (sign === '[') depth++
    if (sign === ']' && --depth === 0) return text.slice(from, from + index + 1)
  }
  return null
}

const nameIn = (text: string) => /^\w+\s*\[\s*"([^"]*)"/.exec(text)?.[1] ?? ''

/** A well-known text names its own code last, after those of its parts. */
const codeIn = (text: string) =>
  Number(/(?:AUTHORITY\s*\[\s*"EPSG"\s*,\s*"|\bID\s*\[\s*"EPSG"\s*,\s*"?)(\d+)"?\s*\]\s*\]$/i.exec(text)?.[1])

/** A place near which a system is used, where the data don't say one. */
function middleOf(definition: string): Position {
  const { x0 = 0, y0 = 0, to_meter: unit = 1 } = projectionIn(definition)
  return [x0 / unit, y0 / unit]
}

/** Whether a text and a listed system come to the same where the data lie: within a centimetre. */
function isSame(definition: string, listed: ListedSystem, at: Position): boolean {
  const [a, b] = [definition, listed.definition].map((one) => onOwnDatum(one).forward(at, true))
  return Math.hypot(a[0] - b[0], a[1] - b[1]) < 1e-7
}

function listed(line: string): ListedSystem {
  const [code, name, otherNames, datum, definition, box, area] = line.split('\t') as string[]
  return {
    ...(code ? { code: Number(code) } : {}),
    ...{ name: name!, otherNames: otherNames ? otherNames.split('|') : [], datum: datum!, area: area! },
    definition: `${definition} +no_defs`,
    box: box ? box.split(',').map(Number) : [],
  }
}

const isIn = ([x = 0, y = 0]: Position, { box: [west = 0, south = 0, east = 0, north = 0] }: ListedSystem) =>
  y >= south && y <= north && (west <= east ? x >= west && x <= east : x >= west || x <= east)

/** Many grids exist in metres and in feet, with the same numbers otherwise. */
function hasUnitOf(text: string, { definition }: ListedSystem): boolean {
  const unit = unitsIn(text).at(-1)
  if (!unit || !/^PROJ/i.test(text)) return true
  return Math.abs((projectionIn(definition).to_meter ?? 1) / unit - 1) < 1e-7
}

const unitsIn = (text: string) =>
  [...text.matchAll(/UNIT\s*\[\s*"[^"]*"\s*,\s*([\d.eE+-]+)/gi)].map((unit) => Number(unit[1]))

/** Degrees of one unit of angle. */
const angleIn = (text: string) =>
  (Number(/(?<!LENGTH)UNIT\s*\[\s*"[^"]*"\s*,\s*([\d.eE+-]+)/i.exec(text)?.[1]) * 180) / Math.PI

/** The numbers of a well-known text that tell one system from another, in degrees and metres. */
function numbersIn(text: string): number[] {
  const units = unitsIn(text)
  const angle = angleIn(text)
  const unitOf = (name: string) => (/false/i.test(name) ? units.at(-1)! : /scale/i.test(name) ? 1 : angle)
  // A Mercator map can have its scale as a parallel here and as a factor there.
  const telling = /"Mercator"/i.test(text)
    ? /false|merid/i
    : /false|merid|longitude|latitude|^standard|azimuth|scale_f/i
  return [...text.matchAll(/PARAMETER\s*\[\s*"([^"]*)"\s*,\s*([\d.eE+-]+)/gi)]
    .filter(([, name]) => telling.test(name!))
    .map(([, name, value]) => Number(value) * unitOf(name!))
    .filter((value) => ![0, 1, 90].some((plain) => Math.abs(Math.abs(value) - plain) < 1e-9))
}

function agrees({ definition }: ListedSystem, numbers: number[]): boolean {
  const parts = definition.matchAll(/\+(?:lat|lon|alpha|gamma|azi|k|x_|y_)\w*=([\d.eE+-]+)/g)
  const own = [...parts].map((part) => Number(part[1]))
  const zone = Number(/\+zone=(\d+)/.exec(definition)?.[1] ?? 0)
  if (zone) own.push(zone * 6 - 183, 0.9996, 500000, 1e7)
  const isClose = (a: number, b: number) => Math.abs(a - b) < 1e-6 + Math.abs(a) * 1e-8
  return numbers.every((one) => own.some((value) => isClose(value, one) || isClose(value, one + 360)))
}
