/*
 * Times writing, viewing, paging, sorting and searching of point datasets on disk, first with a
 * thousand points and then with a million, to show how each grows with the amount. measurePoints
 * is sent to the page as a whole, so its helpers and constants live inside it, and it returns its
 * figures by name for the test to note.
 */
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { Engine } from '../journeys/pages/data'
import { mostMemory, note, test } from './measure'

declare const engine: Engine

test('attribute tables and views of a thousand and of a million points', async ({
  launchOptions,
}, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'data.ts')
  for (const count of [1000, 1_000_000]) {
    const figures = await page.evaluate(measurePoints, count)
    for (const [name, figure] of Object.entries(figures))
      note(`${count / 1000}k points: ${name} (ms)`, figure)
  }
  const megabytes = await mostMemory(context)
  if (megabytes) note('1000k points: most memory of the page (MB)', megabytes)
  await context.close()
})

/** Runs inside the page. Each figure is the middle one of five, except what happens only once. */
async function measurePoints(count: number): Promise<Record<string, number>> {
  const { data, plainField, wgs84, webMercator } = engine
  const figures: Record<string, number> = {}
  // Leaves its time in `figures` under the name; `often` reads it there after each turn and in the
  // end puts the middle one in its place.
  const once = async (name: string, work: () => Promise<unknown>) => {
    const start = performance.now()
    await work()
    figures[name] = performance.now() - start
  }
  const often = async (name: string, work: () => Promise<unknown>) => {
    const taken: number[] = []
    for (let turn = 0; turn < 5; turn++) {
      await once(name, work)
      taken.push(figures[name]!)
    }
    figures[name] = taken.sort((a, b) => a - b)[2]!
  }

  const path = `/Quorvi/${count}.pqb`
  const ref = { path, dataset: 'Points' }
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = [plainField('NAME', 10), plainField('POP', 4)]
  await data.createDataset(path, { name: ref.dataset, type: 1, crs: wgs84, fields })
  let seed = 1
  const random = () => {
    seed = (seed * 16807) % 2147483647
    return seed / 2147483647
  }
  // `number` starts anew with each batch, so among a million points every name from P0 to P9999
  // occurs a hundred times.
  const someFeatures = (_: unknown, number: number) => ({
    geometry: { type: 'Point' as const, coordinates: [8 + random(), 50 + random()] },
    values: { NAME: `P${number}`, POP: Math.floor(random() * 1e6) },
  })
  await once('write', async () => {
    // The count has to be a multiple of the batch, because each batch is written in full. 1000
    // points are one batch, a million are a hundred.
    const size = Math.min(count, 10_000)
    for (let start = 0; start < count; start += size)
      await data.append(ref, Array.from({ length: size }, someFeatures))
  })

  // A degree each way around the middle, or the part of it that holds a thousand points.
  const around = (share: number) => {
    const [x, y, width, height] = [946_200, 6_533_800, 111_320 * share, 174_000 * share]
    const bounds = { left: x - width / 2, right: x + width / 2, bottom: y - height / 2, top: y + height / 2 }
    return { bounds, crs: webMercator, pixel: width / 800 }
  }
  // Only the first view makes the index, so it is timed once and before the others.
  await once('first view, with the making of the index', () => data.view(ref, around(1)))
  await often('view of all', () => data.view(ref, around(1)))
  // The share counts for width and height alike. For a million points it is about 0.032, and its
  // square, a thousandth of the area, holds about a thousand points.
  await often('view of a thousand', () => data.view(ref, around(Math.sqrt(1000 / count))))
  await often('view of all with a theme', () => data.view(ref, { ...around(1), fields: ['POP'] }))

  const size = 30
  // Pages count from 0: a million records fill 33,334 pages, so the last is 33,333, with ten
  // records.
  const last = Math.ceil(count / size) - 1
  await often('first page of the table', () => data.records(ref, { page: 0, size }))
  await often('last page of the table', () => data.records(ref, { page: last, size }))
  const sorted = (page: number) => data.records(ref, { page: Math.floor(page), size, filter: 'POP DESC' })
  await once('sort', () => sorted(0))
  await often('middle page of the sorted table', () => sorted(last / 2))
  // Counts on through both searches, so that no text is asked for twice and no earlier answer can
  // serve again.
  let searched = 1000
  const search = (text: string) => data.records(ref, { page: 0, size, search: text })
  await often('search for a name', () => search(`p${++searched}`))
  await often('search for a number', () => search(`${++searched}`))
  // Closed so that the last figure includes the opening.
  await data.closeDatasource(path)
  await once('open again and view all', async () => {
    await data.openDatasource(path)
    await data.view(ref, around(1))
  })
  return figures
}
