/*
 * Draws one picture in the browser page, writes it under many names, and appends a record for each
 * name to the guest's label dataset. The object hangs on `window`, so that a script driving the
 * browser can call it. The first call needs `from` = 0, since only then are the two fields added
 * that the records fill.
 */
import { engine } from '../src/bridge/engine'
import { files } from '../src/platform/files/files'

/** The same dice on every run. */
let seed = 1
const random = () => {
  // Stays below 2^53, so the remainder is exact. From seed 1 the first value is 16807 /
  // 2147483647, about 0.0000078.
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}

async function photo(): Promise<Blob> {
  const canvas = new OffscreenCanvas(1600, 1200)
  const pen = canvas.getContext('2d')!
  for (let spot = 0; spot < 400; spot++) {
    pen.fillStyle = `hsl(${random() * 360} 60% 50%)`
    pen.fillRect(random() * 1600, random() * 1200, 200, 150)
  }
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.5 })
}

const field = (name: string) => ({
  name,
  caption: name,
  type: 10 as const,
  length: 0,
  required: false,
  defaultValue: null,
  system: false,
})

const page = {
  /** The guest's marks get so many photos, around the middle of the map. */
  async take(from: number, to: number) {
    const { account, data } = await engine()
    const path = `${account}/Data/Label/Label_Customer#.pqb`
    const ref = { path, dataset: 'Default_Tagging' }
    await data.openDatasource(path)
    if (from === 0) for (const name of ['MediaName', 'MediaFilePaths']) await data.addField(ref, field(name))
    const picture = await photo()
    // `to` itself is left out: take(200, 400) makes photo_200.jpg to photo_399.jpg, so adjoining
    // ranges don't overwrite each other.
    const names = Array.from({ length: to - from }, (_, n) => `photo_${from + n}.jpg`)
    for (const name of names) await files.write(`${account}/Data/Media/${name}`, picture)
    await data.append(
      ref,
      names.map((name) => ({
        geometry: { type: 'Point', coordinates: [116.3 + random() * 0.1, 39.84 + random() * 0.06] },
        values: { MediaName: name, MediaFilePaths: JSON.stringify([name]) },
      })),
    )
    await data.closeDatasource(path)
  },
}

export type PhotosPage = typeof page
;(window as unknown as { page: PhotosPage }).page = page
