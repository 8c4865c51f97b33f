// Makes the samples beside it with GDAL's own tools: a red, a blue and a hidden strip, packed in many ways.
import { execFileSync } from 'node:child_process'
import { rmSync, writeFileSync } from 'node:fs'

/**
 * Neither side is a multiple of the 16 by 16 tiles: 40 makes three columns and 24 two rows, so the
 * last tiles reach beyond the picture.
 */
const [width, height] = [40, 24]
const colours = [
  [220, 30, 40],
  [20, 60, 220],
  [0, 0, 0],
]
/**
 * Columns 0 to 15 are red, 16 to 31 blue and 32 to 39 black.
 */
const cells = Array.from({ length: width * height }, (_, i) => colours[Math.floor((i % width) / 16)]).flat()
writeFileSync('source.ppm', Buffer.concat([Buffer.from(`P6 ${width} ${height} 255\n`), Buffer.from(cells)]))

const tiles = 'TILED=YES BLOCKXSIZE=16 BLOCKYSIZE=16'
/**
 * With `-mask 1` the red band is the mask, so its 0 hides black; without data at 20, it is blue
 * that is hidden.
 */
const samples = {
  tiles: ['-mask 1', `COMPRESS=JPEG PHOTOMETRIC=YCBCR ${tiles}`],
  strips: ['', 'COMPRESS=JPEG PHOTOMETRIC=YCBCR BLOCKYSIZE=16 ENDIANNESS=BIG'],
  bands: ['', `COMPRESS=JPEG INTERLEAVE=BAND BIGTIFF=YES ${tiles}`],
  webp: ['', `COMPRESS=WEBP ${tiles}`],
  zstd: ['', 'COMPRESS=ZSTD PREDICTOR=2 BLOCKYSIZE=16'],
  lerc: ['-b 1 -ot Float32 -a_nodata 20', `COMPRESS=LERC_ZSTD ${tiles}`],
  lercInDeflate: ['-b 1 -ot Float32 -a_nodata 20', `COMPRESS=LERC_DEFLATE ${tiles}`],
  lzma: ['', 'COMPRESS=LZMA'],
}
// The corners make each cell one metre wide. Without `trim`, empty options would end in an empty
// argument.
for (const [name, [options, packing]] of Object.entries(samples))
  execFileSync('gdal_translate', [
    ...'-q --config GDAL_TIFF_INTERNAL_MASK YES -a_srs EPSG:32632'.split(' '),
    ...`-a_ullr 500000 5500024 500040 5500000 ${options}`.trim().split(' '),
    ...packing.split(' ').flatMap((each) => ['-co', each]),
    ...['source.ppm', `${name}.tif`],
  ])
rmSync('source.ppm')
