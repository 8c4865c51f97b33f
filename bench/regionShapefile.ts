/** A shapefile of many regions side by side, each with 40 corners and three attributes. */
export function regionShapefile(count: number): Record<string, Buffer> {
  const corners = 40
  // Bytes of one record without its header: 44 for type, box and the two counts, 4 for the start
  // of the only part, 16 for each position. The ring repeats its first corner, so 41 positions
  // make 704 bytes.
  const size = 44 + 4 + 16 * (corners + 1)
  const across = Math.ceil(Math.sqrt(count))
  const width = 100_000 / across
  const shp = Buffer.alloc(100 + count * (8 + size))
  const shx = Buffer.alloc(100 + count * 8)
  const reach = [500_000, 5_500_000, 600_000, 5_600_000]
  for (let i = 0; i < count; i++) {
    const place = 100 + i * (8 + size)
    const [x, y] = [
      500_000 + ((i % across) + 0.5) * width,
      5_500_000 + (Math.floor(i / across) + 0.5) * width,
    ]
    // Lengths and places count words of 16 bits, hence the halves. The index says where a record
    // starts, the shapes carry its number from 1: the first record has 50 in one and 1 in the
    // other.
    for (const [file, at, first] of [
      [shx, 100 + i * 8, place / 2],
      [shp, place, i + 1],
    ] as const) {
      file.writeInt32BE(first, at)
      file.writeInt32BE(size / 2, at + 4)
    }
    const at = place + 8
    shp.writeInt32LE(5, at)
    for (const [n, side] of [x - width / 2, y - width / 2, x + width / 2, y + width / 2].entries())
      shp.writeDoubleLE(side, at + 4 + n * 8)
    shp.writeInt32LE(1, at + 36)
    shp.writeInt32LE(corners + 1, at + 40)
    for (let n = 0; n <= corners; n++) {
      // The minus runs the ring clockwise, as the format wants outer rings. The remainder makes
      // corner 40 the same as corner 0, so the ring closes exactly.
      const angle = (-(n % corners) * 2 * Math.PI) / corners
      // Between 0.35 and 0.45 of a cell's width, so a region stays inside its cell and inside the
      // box written above.
      const radius = width * (0.35 + 0.1 * Math.abs(Math.sin(i + 7 * (n % corners))))
      shp.writeDoubleLE(x + radius * Math.cos(angle), at + 48 + n * 16)
      shp.writeDoubleLE(y + radius * Math.sin(angle), at + 56 + n * 16)
    }
  }
  for (const file of [shp, shx]) {
    file.writeInt32BE(9994, 0)
    file.writeInt32BE(file.length / 2, 24)
    file.writeInt32LE(1000, 28)
    file.writeInt32LE(5, 32)
    for (const [n, side] of reach.entries()) file.writeDoubleLE(side, 36 + n * 8)
  }
  return { shp, shx, dbf: attributeTable(count) }
}

const columns = [
  ['NAME', 'C', 20, 0],
  ['POP', 'N', 9, 0],
  ['AREA', 'N', 15, 3],
] as const

function attributeTable(count: number): Buffer {
  const row = 1 + columns.reduce((sum, [, , width]) => sum + width, 0)
  const start = 33 + columns.length * 32
  // Spaces pad the values. The one that begins a row also marks it as not deleted.
  const dbf = Buffer.alloc(start + count * row + 1, ' ')
  dbf.fill(0, 0, start)
  dbf.set([3, 126, 1, 1])
  dbf.writeUInt32LE(count, 4)
  dbf.writeUInt16LE(start, 8)
  dbf.writeUInt16LE(row, 10)
  columns.forEach(([name, type, width, decimals], index) => {
    dbf.write(name + '\0'.repeat(11 - name.length) + type, 32 + index * 32, 'latin1')
    dbf.set([width, decimals], 48 + index * 32)
  })
  dbf[start - 1] = 13
  for (let i = 0; i < count; i++) {
    const values = [
      `Parcel ${i}`.padEnd(20),
      `${(i * 7919) % 1e6}`.padStart(9),
      `${(i / 8).toFixed(3)}`.padStart(15),
    ]
    dbf.write(` ${values.join('')}`, start + i * row, 'latin1')
  }
  dbf[dbf.length - 1] = 26
  return dbf
}
