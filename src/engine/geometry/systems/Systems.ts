import proj4 from 'proj4'
import type { CoordinateSystem, Position } from '../types'

/** A system as the list has it. One that went out of use is recognised, but not offered: it has no area. */
export interface ListedSystem extends CoordinateSystem {
  /** How ".prj" files call it. */
  otherNames: string[]
  datum: string
  area: string
  /** West, south, east, north. */
  box: number[]
}

const key = (name: string) => name.toLowerCase().replace(/^(gcs|d)_|[^a-z0-9]/g, '')
const quoted = (text: string, part: string) =>
  new RegExp(`\\b(?:${part})\\s*\\[\\s*"([^"]*)"`, 'i').exec(text)?.[1] ?? ''

/** The world's coordinate systems. Each definition also says where its datum lies: that is all that drawing needs. */
export class Systems {
  static #opened?: Promise<Systems>

  /** The list is fetched when first asked for; data that were understood once don't need it. */
  static open(): Promise<Systems> {
    Systems.#opened ??= import('./systems.txt?raw').then((file) => new Systems(file.default))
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

  /**
   * The system that a well-known text means, for data that lie at `at` in it. A name alone is no proof, as people
   * change numbers and keep the name; and they rename systems. One that isn't listed keeps its text, and gets the
   * place of its datum from a listed system that is used there.
   */
  ofText(text: string, at: Position): CoordinateSystem | null {
    const name = quoted(text, 'PROJCS|PROJCRS') || quoted(text, 'GEOGCS|GEOGCRS')
    const datum = key(quoted(text, 'DATUM'))
    const numbers = numbersIn(text)
    const named = this.#byName.get(key(name))?.filter((system) => agrees(system, numbers)) ?? []
    const inUse = (system: ListedSystem) => system.area !== '' && key(system.datum) === datum
    const found = named.find(inUse) ?? named.find((system) => key(system.datum) === datum) ?? named[0]
    if (found || !name) return found ?? null
    // Axes in such texts are no promise about the data, which have x first.
    const plain = text.replace(/,\s*AXIS\s*\[[^\]]*\]/gi, '')
    const related = this.#all.filter(inUse)
    try {
      const place = onGlobe(plain, at)
      const isTwin = (one: ListedSystem) => one.code && agrees(one, numbers) && isSame(plain, one, at)
      // Twins with exchanged axes say so in a longer name.
      const [twin] = related.filter(isTwin).sort((a, b) => a.name.length - b.name.length)
      if (twin) return twin
      const near = related.find((system) => isIn(place, system)) ?? related[0]
      const shift = /\+towgs84=(\S+)/.exec(near?.definition ?? '')?.[1]
      const figure = /SPHEROID\s*\[(?:[^[\]]|\[[^\]]*\])*\]/i
      const isPlaced = !shift || /TOWGS84/i.test(text)
      return { name, definition: isPlaced ? plain : plain.replace(figure, `$&,TOWGS84[${shift}]`) }
    } catch {
      return null
    }
  }
}

/** Longitude and latitude on the system's own datum. */
const onGlobe = (definition: string, place: Position) =>
  proj4(definition.replace(/ \+towgs84=\S+/, ''), '+proj=longlat +no_defs').forward([...place], true)

/** Whether a text and a listed system come to the same where the data lie: within a centimetre. */
function isSame(text: string, { definition }: ListedSystem, at: Position): boolean {
  const [a, b] = [onGlobe(text, at), onGlobe(definition, at)]
  return Math.hypot(a[0]! - b[0]!, a[1]! - b[1]!) < 1e-7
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

/** The numbers of a well-known text that tell one system from another, in degrees and metres. */
function numbersIn(text: string): number[] {
  const units = [...text.matchAll(/UNIT\s*\[\s*"[^"]*"\s*,\s*([\d.eE+-]+)/gi)].map((unit) => Number(unit[1]))
  const unitOf = (name: string) =>
    /false/i.test(name) ? units.at(-1)! : /scale/i.test(name) ? 1 : (units[0]! * 180) / Math.PI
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
