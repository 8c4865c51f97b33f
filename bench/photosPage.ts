import { showMap } from '../journeys/pages/parts/showMap'
import { OMediaCollector } from '../src/bridge/EngineBridge'
import { engine } from '../src/bridge/engine'
import { newLayer } from '../src/engine/document/newLayer'
import { newMap } from '../src/engine/document/newMap'
import type { MapDocument } from '../src/engine/document/types'
import { wgs84 } from '../src/engine/geometry/crs'
import { files } from '../src/platform/files/files'

const CAD = 149
const across = 0.02

/** The same dice on every run. */
let seed = 1
const random = () => {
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

const maps = new Map<string, MapDocument>()

const page = {
  open: showMap,

  /** A map with so many photos, all of them in view. */
  async make(name: string, count: number) {
    const session = await engine()
    const path = `${session.account}/Data/Datasource/${name}.pqb`
    await session.data.createDatasource(path)
    await session.openDatasource(name, path)
    const picture = await photo()
    const names = Array.from({ length: count }, (_, n) => `${name}_${n}.jpg`)
    for (const each of names) await files.write(`${session.account}/Data/Media/${each}`, picture)
    await session.data.createDataset(
      path,
      { name: 'Photos', type: CAD, crs: wgs84 },
      names.map(() => ({
        geometry: { type: 'Point', coordinates: [(random() - 0.5) * across, (random() - 0.5) * across] },
        values: {},
      })),
    )
    const ref = { path, dataset: 'Photos' }
    for (const field of ['MediaName', 'MediaFilePaths'])
      await session.data.addField(ref, {
        name: field,
        caption: field,
        type: 10,
        length: 0,
        required: false,
        defaultValue: null,
        system: false,
      })
    for (const [place, each] of names.entries())
      await session.data.setValues(ref, place + 1, {
        MediaName: each,
        MediaFilePaths: JSON.stringify([each]),
      })
    const empty = newMap(name)
    const layer = newLayer(empty, name, { name: 'Photos', type: CAD })
    const datasources = [{ alias: name, server: path, engineType: 219 }]
    const view = { ...empty.view, center: [0, 0], scale: 12_000 }
    maps.set(name, { ...empty, crs: wgs84, view, datasources, layers: [layer] })
  },

  /** Milliseconds until the map and all photos that it shows are there. */
  async show(name: string): Promise<number> {
    const session = await engine()
    await OMediaCollector.removeMedias()
    session.replace(null)
    await new Promise((rest) => setTimeout(rest, 300))
    const start = performance.now()
    session.replace(maps.get(name)!)
    await session.view!.drawn()
    while (!isPictured()) await new Promise((next) => requestAnimationFrame(next))
    return performance.now() - start
  },
  signs: () => document.querySelectorAll('button').length,
}

function isPictured(): boolean {
  const signs = [...document.querySelectorAll<HTMLElement>('button > :first-child')]
  return signs.length > 0 && signs.every(({ style }) => style.backgroundImage !== '')
}

export type PhotosPage = typeof page
;(window as unknown as { page: PhotosPage }).page = page
