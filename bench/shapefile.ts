/**
 * Makes shapefiles in memory, byte by byte, and the same regions as GeoJSON. `shapefile` writes
 * shapes and index together and asks a function for each position, so regions and streets differ
 * only in that function, the type and the number of positions. The regions' corners and attributes
 * come from shared functions, which keeps both formats alike. The results are records of buffers
 * keyed by file ending.
 */
type Position = [x: number, y: number]

/** Shapes that all have the same number of positions, and three attributes. Type 3 are lines, 5 regions. */
function shapefile(
  type: 3 | 5,
  count: number,
  positions: number,
  positionOf: (shape: number, place: number) => Position,
): Record<string, Buffer> {
  // Bytes of a record without its header of 8. A street of 6 positions takes 144, a region of 41
  // takes 704. The size is the same for all shapes, so places can be reckoned without reading
  // back.
  const size = 44 + 4 + 16 * positions
  const shp = Buffer.alloc(100 + count * (8 + size))
  const shx = Buffer.alloc(100 + count * 8)
  // Starts inside out, so the first shape sets all four sides: left, bottom, right, top.
  const whole = [Infinity, Infinity, -Infinity, -Infinity]
  for (let i = 0; i < count; i++) {
    const place = 100 + i * (8 + size)
    // Index and shapes share this form: two big-endian numbers, the second the length in words of
    // 16 bits. The index begins with the record's place, also in words; the shapes with its number
    // from 1.
    for (const [file, at, first] of [
      [shx, 100 + i * 8, place / 2],
      [shp, place, i + 1],
    ] as const) {
      file.writeInt32BE(first, at)
      file.writeInt32BE(size / 2, at + 4)
    }
    const at = place + 8
    const box = [Infinity, Infinity, -Infinity, -Infinity]
    shp.writeInt32LE(type, at)
    shp.writeInt32LE(1, at + 36)
    shp.writeInt32LE(positions, at + 40)
    for (let n = 0; n < positions; n++)
      for (const [axis, value] of positionOf(i, n).entries()) {
        // x goes to byte 48 of the content and y to 56, the next position 16 further on.
        shp.writeDoubleLE(value, at + 48 + n * 16 + axis * 8)
        box[axis] = Math.min(box[axis]!, value)
        box[axis + 2] = Math.max(box[axis + 2]!, value)
      }
    // The box stands before the positions but is known only after them, so it is filled in
    // afterwards. The whole file's box grows with it.
    for (const [n, side] of box.entries()) {
      shp.writeDoubleLE(side, at + 4 + n * 8)
      whole[n] = (n < 2 ? Math.min : Math.max)(whole[n]!, side)
    }
  }
  for (const file of [shp, shx]) {
    file.writeInt32BE(9994, 0)
    file.writeInt32BE(file.length / 2, 24)
    file.writeInt32LE(1000, 28)
    file.writeInt32LE(type, 32)
    for (const [n, side] of whole.entries()) file.writeDoubleLE(side, 36 + n * 8)
  }
  return { shp, shx, dbf: attributeTable(count) }
}

const corners = 40

/** Many regions side by side. */
function cornerOf(count: number) {
  const across = Math.ceil(Math.sqrt(count))
  const width = 100_000 / across
  return (i: number, n: number): Position => {
    // Runs clockwise, as outer rings of a shapefile do. Corner 40 is reckoned as corner 0, so the
    // ring closes without a rounding gap.
    const angle = (-(n % corners) * 2 * Math.PI) / corners
    // At most 0.45 of the cell's width, so neighbours don't touch. The sine makes the outline
    // ragged but the same on each run.
    const radius = width * (0.35 + 0.1 * Math.abs(Math.sin(i + 7 * (n % corners))))
    return [
      500_000 + ((i % across) + 0.5) * width + radius * Math.cos(angle),
      5_500_000 + (Math.floor(i / across) + 0.5) * width + radius * Math.sin(angle),
    ]
  }
}

export const regionShapefile = (count: number) => shapefile(5, count, corners + 1, cornerOf(count))

/** The same regions in degrees, about where they would be. */
export function regionGeoJson(count: number): Record<string, Buffer> {
  const corner = cornerOf(count)
  const features = Array.from({ length: count }, (_, i) => {
    const ring = Array.from({ length: corners + 1 }, (_, n) => {
      const [x, y] = corner(i, n)
      // A plain scaling, not a true projection: x 571,700 becomes 10.0000000 and y 5,500,000 about
      // 49.65.
      return `[${(9 + (x - 500_000) / 71_700).toFixed(7)},${(y / 110_770).toFixed(7)}]`
    })
    const properties = JSON.stringify(valuesOf(i))
    return `{"type":"Feature","properties":${properties},"geometry":{"type":"Polygon","coordinates":[[${ring}]]}}`
  })
  return {
    geojson: Buffer.from(`{"type":"FeatureCollection","features":[\n${features.join(',\n')}\n]}\n`),
  }
}

/**
 * The winding streets of a town with square blocks of 100 m: half of them go east, half north. One has strayed to the
 * equator, as happens.
 */
export function streetShapefile(count: number): Record<string, Buffer> {
  // Two streets belong to a block, so 200 streets make 100 blocks, 10 across.
  const across = Math.floor(Math.sqrt(count / 2))
  const bends = 5
  const made = shapefile(3, count, bends + 1, (i, n) => {
    // The last street lies at y = 0, which stretches the box of the whole file from there to the
    // town.
    if (i === count - 1) return [100 * n, 0]
    // Streets 2k and 2k + 1 start at the same corner of block k; the even one goes north, the odd
    // one east.
    const block = i >> 1
    const [column, row] = [block % across, Math.floor(block / across)]
    const along = n / bends
    // Zero at both ends, so the streets still meet at the corners. Between them they stray less
    // than 6 m.
    const aside = 0.06 * Math.sin(2 * Math.PI * along)
    const [x, y] = i % 2 ? [column + along, row + aside] : [column + aside, row + along]
    return [500_000 + 100 * x, 5_500_000 + 100 * y]
  })
  return { ...made, prj: Buffer.from(utm) }
}

const utm =
  'PROJCS["WGS_1984_UTM_Zone_32N",GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137.0,298.257223563]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]],PROJECTION["Transverse_Mercator"],PARAMETER["False_Easting",500000.0],PARAMETER["False_Northing",0.0],PARAMETER["Central_Meridian",9.0],PARAMETER["Scale_Factor",0.9996],PARAMETER["Latitude_Of_Origin",0.0],UNIT["Meter",1.0]]'

const columns = [
  ['NAME', 'C', 20, 0],
  ['POP', 'N', 9, 0],
  ['AREA', 'N', 15, 3],
] as const

/**
 * Object 200 is "Parcel 200" with POP 583800 and AREA 25. The values must fit the widths in
 * `columns`.
 */
const valuesOf = (i: number) => ({ NAME: `Parcel ${i}`, POP: (i * 7919) % 1e6, AREA: i / 8 })

function attributeTable(count: number): Buffer {
  // One byte for the deletion mark and 44 for the values make 45. The header takes 129: 32, three
  // descriptions of 32 and the end mark.
  const row = 1 + columns.reduce((sum, [, , width]) => sum + width, 0)
  const start = 33 + columns.length * 32
  const dbf = Buffer.alloc(start + count * row + 1, ' ')
  dbf.fill(0, 0, start)
  dbf.set([3, 126, 1, 1])
  dbf.writeUInt32LE(count, 4)
  dbf.writeUInt16LE(start, 8)
  dbf.writeUInt16LE(row, 10)
  columns.forEach(([name, type, width, decimals], index) => {
    // The name is filled with zeros to 11 bytes, so the type falls on the twelfth; width and
    // decimals follow at byte 16 of the description.
    dbf.write(name + '\0'.repeat(11 - name.length) + type, 32 + index * 32, 'latin1')
    dbf.set([width, decimals], 48 + index * 32)
  })
  dbf[start - 1] = 13
  for (let i = 0; i < count; i++) {
    const { NAME, POP, AREA } = valuesOf(i)
    const values = [NAME.padEnd(20), `${POP}`.padStart(9), AREA.toFixed(3).padStart(15)]
    // The leading space marks the row as not deleted.
    dbf.write(` ${values.join('')}`, start + i * row, 'latin1')
  }
  dbf[dbf.length - 1] = 26
  return dbf
}
