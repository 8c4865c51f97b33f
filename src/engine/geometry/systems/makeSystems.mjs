/**
 * Writes systems.txt out of what the format library knows, then checks each system against it. Run it again when that
 * library is updated: it takes ten minutes; with "--check" alone, which only checks, two.
 */
// @ts-nocheck: the compiled library has no types.
import { readFile, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import startSqlite from '@sqlite.org/sqlite-wasm'
import start from 'gdal3.js/build/package/gdal3WebAssembly.js'
import proj4 from 'proj4'
import { runnerImport } from 'vite'

const { resolve } = createRequire(import.meta.url)
const library = await start({
  locateFile: (name) => resolve(`gdal3.js/dist/package/${name}`),
  preRun: [({ ENV }) => Object.assign(ENV, { PROJ_LIB: '/usr/share/proj', GDAL_DATA: '/usr/share/gdal' })],
  printErr: () => {},
})
const call = (name, ...values) => {
  const types = values.map((value) => typeof value)
  return library.ccall(name, 'number', types, values)
}
call('GDALAllRegister')
const sqlite = await startSqlite()
const db = new sqlite.oo1.DB()
const bytes = library.FS.readFile('/usr/share/proj/proj.db')
const room = sqlite.wasm.allocFromTypedArray(bytes)
sqlite.capi.sqlite3_deserialize(db.pointer, 'main', room, bytes.length, bytes.length, 1)

/** The names that ".prj" files have for a thing. */
const names = (table, of) => `(SELECT group_concat(alt_name, '|') FROM alias_name WHERE source = 'ESRI'
  AND table_name = '${table}' AND auth_name = ${of}.auth_name AND code = ${of}.code)`

const systemsIn = (table, base) =>
  db.selectObjects(`SELECT s.auth_name AS authority, s.code, s.name, s.deprecated AS old, e.name AS area,
      ${names(table, 's')} AS others, coalesce(${names('geodetic_datum', 'd')}, d.name) AS datum,
      e.west_lon AS west, e.south_lat AS south, e.east_lon AS east, e.north_lat AS north
    FROM ${table} s JOIN geodetic_crs g ON ${base}
      JOIN geodetic_datum d ON d.auth_name = g.datum_auth_name AND d.code = g.datum_code
      JOIN usage u ON u.object_table_name = '${table}' AND u.object_auth_name = s.auth_name AND u.object_code = s.code
      JOIN extent e ON e.auth_name = u.extent_auth_name AND e.code = u.extent_code AND e.west_lon IS NOT NULL
    WHERE s.auth_name IN ('EPSG', 'ESRI') GROUP BY s.auth_name, s.code`)
const systems = [
  ...systemsIn('projected_crs', 'g.auth_name = s.geodetic_crs_auth_name AND g.code = s.geodetic_crs_code'),
  ...systemsIn('geodetic_crs', "g.auth_name = s.auth_name AND g.code = s.code AND s.type = 'geographic 2D'"),
]

/** Published shifts between datums as metres, seconds and millionths, in both directions. */
const published = db
  .selectObjects(`SELECT h.*, t.conv_factor AS metres, r.conv_factor AS radians, p.conv_factor AS parts
    FROM helmert_transformation_table h
      JOIN unit_of_measure t ON t.code = translation_uom_code AND t.auth_name = 'EPSG'
      LEFT JOIN unit_of_measure r ON r.code = rotation_uom_code AND r.auth_name = 'EPSG'
      LEFT JOIN unit_of_measure p ON p.code = scale_difference_uom_code AND p.auth_name = 'EPSG'
    WHERE h.auth_name = 'EPSG' AND h.deprecated = 0`)
  .flatMap((row) => {
    // Some methods turn the axes instead of the place.
    const sense = [9607, 1032, 1034, 1038, 1039, 9636].includes(Number(row.method_code)) ? -1 : 1
    const [x, y, z] = [row.rx, row.ry, row.rz].map((value) => sense * (value ?? 0) * (row.radians ?? 0))
    const scale = (row.scale_difference ?? 0) * (row.parts ?? 0)
    // Others turn around a place of their own, which comes to another move.
    const [a, b, c] = [row.px ?? 0, row.py ?? 0, row.pz ?? 0]
    const pivot = [z * b - y * c - scale * a, x * c - z * a - scale * b, y * a - x * b - scale * c]
    const moves = [row.tx, row.ty, row.tz].map((value, i) => value * row.metres + pivot[i])
    const shift = [...moves, ...[x, y, z].map((value) => (value * 648000) / Math.PI), scale * 1e6]
    return [shift, shift.map((value) => -value)]
  })
  .map((shift) => ` +towgs84=${shift.map((value, i) => Number(value.toFixed(i < 3 ? 3 : 6))).join()}`)
const shifts = [...new Set([' +towgs84=0,0,0,0,0,0,0', ...published])]

const reference = (text) => {
  const made = call('OSRNewSpatialReference', '')
  if (call('OSRSetFromUserInput', made, text)) return 0
  call('OSRSetAxisMappingStrategy', made, 0)
  return made
}
const globe = reference('EPSG:4326')

/** Places all over a system's area, the middle first, on the globe and in the system. */
function placesOf(name, { west, south, east, north }) {
  const system = reference(name)
  const way = system && call('OCTNewCoordinateTransformation', globe, system)
  if (!way) return []
  const parts = [0.5, 0.04, 0.2, 0.35, 0.65, 0.8, 0.96]
  const width = east < west ? east + 360 - west : east - west
  const column = (x) =>
    parts.map((y) => [((west + width * x + 540) % 360) - 180, south + (north - south) * y])
  const places = parts.flatMap(column)
  const start = library._malloc(places.length * 16)
  const numbers = () => new Float64Array(library.HEAPU8.buffer, start, places.length * 2)
  numbers().set([...places.map(([x]) => x), ...places.map(([, y]) => y)])
  call('OCTTransform', way, places.length, start, start + places.length * 8, 0)
  const found = places.map((globe, i) => ({ globe, plane: [numbers()[i], numbers()[i + places.length]] }))
  library._free(start)
  call('OCTDestroyCoordinateTransformation', way)
  call('OSRDestroySpatialReference', system)
  return found.filter(({ plane }) => plane.every((value) => Math.abs(value) < 1e9))
}

/** Metres between where the drawing library puts a place and where it is. */
function miss(way, { plane, globe: [x, y] }) {
  const [a, b] = way.forward([...plane], true)
  const turn = ((((a - x + 540) % 360) + 360) % 360) - 180
  return Math.hypot(turn * Math.cos((y * Math.PI) / 180), b - y) * 111200
}

/** The way from one datum to another where none is published in numbers: a move that is right in the middle. */
function moveAt(bare, { plane, globe }) {
  const { a, b } = new proj4.Proj(bare)
  const from = proj4(bare, `+proj=geocent +a=${a} +b=${b}`).forward([...plane, 0], true)
  const to = proj4('+proj=geocent +datum=WGS84').forward([...globe, 0])
  return ` +towgs84=${to.map((value, i) => (value - from[i]).toFixed(3)).join()}`
}

/** With the published shift that the library uses in the middle of the area, and in most of it. */
function withShift(bare, places) {
  const way = (shift) => proj4(`${bare}${shift} +no_defs`, '+proj=longlat +datum=WGS84 +no_defs')
  // Where it takes latitude and longitude over as they are, nobody knows a shift.
  const unmoved = way('')
  const known = places.filter((place) => !(miss(unmoved, place) < 0.01))
  if (known.length === 0 || bare.includes('+R=')) return bare
  const missed = (shift) => known.map(miss.bind(null, way(shift)))
  const hits = (shift) => missed(shift).filter((distance) => distance < 0.3).length
  const fitting = shifts.filter((shift) => miss(way(shift), known[0]) < 0.3)
  const [shift = moveAt(bare, known[0])] = fitting.sort((a, b) => hits(b) - hits(a))
  // Neighbouring countries differ by metres; a way of projecting that is taken otherwise, by far more.
  const error = missed(shift).sort((a, b) => a - b)[known.length >> 1]
  if (!(error < 100)) throw new Error(`${error.toFixed()} m off`)
  return bare + shift
}

/** The library tells the texts of a system only along with a picture, so it gets one that has nothing else. */
function textsOf(system) {
  const picture = `<VRTDataset rasterXSize="1" rasterYSize="1"><SRS>${system}</SRS><VRTRasterBand/></VRTDataset>`
  library.FS.writeFile('/system.vrt', picture)
  const source = call('GDALOpen', '/system.vrt', 0)
  const list = library._malloc(64)
  library.stringToUTF8('-json\0-proj4\0-wkt_format\0WKT1_ESRI', list + 20, 44)
  new Uint32Array(library.HEAPU8.buffer, list, 5).set([20, 26, 33, 45].map((at) => list + at).concat(0))
  const options = call('GDALInfoOptionsNew', list, 0)
  const answer = library.ccall('GDALInfo', 'string', ['number', 'number'], [source, options])
  call('GDALInfoOptionsFree', options)
  call('GDALClose', source)
  library._free(list)
  return JSON.parse(answer).coordinateSystem ?? {}
}

const figures = { WGS84: 'WGS84', NAD83: 'GRS80', NAD27: 'clrk66' }
/** One line for the list, or none. */
function lineOf(system) {
  const name = `${system.authority}:${system.code}`
  const { proj4: text = '' } = textsOf(name)
  const bare = text
    .replace(/ \+(towgs84|nadgrids)=\S+| \+no_defs| \+type=crs/g, '')
    .replace(/\+datum=(\w+)/, (_, datum) => `+ellps=${figures[datum]}`)
    // The drawing library takes these in another way, and two old grids count southwards and westwards.
    .replace('+R_A', '+R=6370997.24')
    .replace(/(\+proj=eqc.*) \+ellps=\w+/, '$1 +R=6378137')
    .replace(/(\+R=.*) \+ellps=\w+/, '$1')
    .concat(/^804[45]$/.test(system.code) ? ' +axis=swu' : '')
    .trim()
  if (!bare) return []
  try {
    const definition = withShift(bare, placesOf(name, system))
    const box = [system.west, system.south, system.east, system.north].map((value) =>
      Number(value.toFixed(1)),
    )
    const cells = [system.name, system.others ?? '', system.datum, definition]
    const use = system.old ? ['', ''] : [box.join(), system.area]
    return [[system.authority === 'EPSG' ? system.code : '', ...cells, ...use].join('\t')]
  } catch (error) {
    console.warn(name, system.name, error.message)
    return []
  }
}
const list = new URL('systems.txt', import.meta.url)
if (!process.argv.includes('--check')) {
  const lines = systems.flatMap(lineOf)
  await writeFile(list, `${lines.join('\n')}\n`)
  console.log(lines.length, 'systems')
}

const take = async (file) => (await runnerImport(new URL(file, import.meta.url).pathname)).module
const { Systems } = await take('Systems.ts')
const { onOwnDatum, transformer, wgs84 } = await take('../crs.ts')
const listed = new Systems(await readFile(list, 'utf8'))
/** `refused`: the application says that it can't use them, as it does with angles in grads. */
const counts = { right: 0, refused: 0, 'unknown to the library': 0, wrong: 0 }
/** Versions of the library define this one differently. */
const disputed = [9311]

function judge(code, by, system, place) {
  if (!system) return 'refused'
  const way = { forward: (plane) => transformer(system, wgs84)?.(plane) ?? plane }
  const error = miss(way, place)
  if (error < 10 || disputed.includes(code)) return 'right'
  // Where it knows no shift, the library takes latitude and longitude over as they are.
  if (miss(onOwnDatum(system.definition), place) < 1) return 'unknown to the library'
  console.error(`${code} by its ${by}: ${error.toFixed()} m off`)
  return 'wrong'
}

for (const { authority, code, old, ...area } of systems) {
  if (authority !== 'EPSG' || old) continue
  const [middle] = placesOf(`EPSG:${code}`, area)
  if (!middle) continue
  const { wkt } = textsOf(`EPSG:${code}`)
  const found = { code: listed.ofCode(Number(code)), ...(wkt && { text: listed.ofText(wkt, middle.plane) }) }
  for (const [by, system] of Object.entries(found)) counts[judge(Number(code), by, system, middle)]++
}
console.log(counts)
process.exitCode = counts.wrong ? 1 : 0
