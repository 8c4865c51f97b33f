/*
 * Asks a map server of the fixtures over HTTP what its services offer, and checks the names, tile
 * addresses, bounds and levels that the readers make of the answers. It calls `askService` and not
 * `mapsOfService`, so a list kept earlier can't stand in for a fresh answer.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startMapServer } from '../../../journeys/fixtures/mapServer'
import { askService } from './mapsOfService'

let maps: Awaited<ReturnType<typeof startMapServer>>
beforeAll(async () => {
  maps = await startMapServer()
})
afterAll(() => maps.stop())

/**
 * The address is put together at each call: the tables below are built before `beforeAll` has
 * started the server. With a driver the link goes to the reader of that name, without one to
 * `readRestMaps`.
 */
const ask = (path: string, driver?: string) => {
  const server = `${maps.address}/${path}`
  return askService({ alias: 'Town', server, engineType: driver ? 23 : 225, driver })
}

// The end of an address tells which way was taken: without a driver, `tiles/` falls through to its
// TMS description and counts rows from below with {-y}, while `plain` keeps {y}.
test.each([
  ['wms', 'WMS', ['streets', 'parks & more', 'harbour'], /version=1.3.0&crs=EPSG%3A3857&.*bbox=\{bbox\}$/],
  ['wms?Request=GetCapabilities&map=a', 'WMS', ['streets', 'parks & more', 'harbour'], /wms\?map=a&service=/],
  ['wmts', 'WMTS', ['streets', 'parks', 'harbour'], /style=day&.*=web&tilematrix=\{z\}&tilerow=\{y\}/],
  ['wfs', 'WFS', ['town:wells'], /typename=town%3Awells&.*bbox=\{bbox\},EPSG:3857$/],
  ['wcs', 'WCS', ['heights'], /coverage=heights&crs=EPSG%3A3857&format=PNG/],
  ['tms', 'TMS', ['parks'], /\/town\/tms\/parks\/\{z\}\/\{x\}\/\{-y\}\.png$/],
  ['services', 'TMS', ['parks'], /\/town\/tms\/parks\/\{z\}\/\{x\}\/\{-y\}\.png$/],
  ['tms/parks', 'TMS', ['parks'], /\/town\/tms\/parks\/\{z\}\/\{x\}\/\{-y\}\.png$/],
  ['tiles', 'TMS', ['town.tif'], /\/town\/tiles\/\{z\}\/\{x\}\/\{-y\}\.png$/],
  ['tiles/tilemapresource.xml', 'TMS', ['town.tif'], /\/town\/tiles\/\{z\}\/\{x\}\/\{-y\}\.png$/],
  ['tiles/', undefined, ['town.tif'], /\/town\/tiles\/\{z\}\/\{x\}\/\{-y\}\.png$/],
  ['plain', undefined, ['plain'], /\/town\/plain\/\{z\}\/\{x\}\/\{y\}\.png$/],
  ['rest', undefined, ['harbour'], /\/town\/rest\/maps\/harbour\/\{z\}\/\{x\}\/\{y\}\.png$/],
  ['rest/maps/parks/', undefined, ['parks'], /\/town\/rest\/maps\/parks\/\{z\}\/\{x\}\/\{y\}\.png$/],
])(
  'lists what %s offers that can be drawn, and where it covers the land',
  async (path, driver, names, address) => {
    const found = await ask(path, driver)
    expect(found.map(({ name }) => name)).toEqual(names)
    const { source } = found[0]!
    expect(source).toMatchObject({ address: expect.stringMatching(address), grid: 'mercator' })
    // The values come in the order in which the readers build bounds: left, bottom, right, top.
    if (source?.bounds) expect(Object.values(source.bounds).map(Math.round)).toEqual([10, 50, 11, 51])
  },
)

test('levels that a server counts in its own way are asked for by its names', async () => {
  const found = [
    await ask('wmts', 'WMTS'),
    await ask('tms', 'TMS'),
    await ask('tiles', 'TMS'),
    await ask('degrees', 'TMS'),
  ]
  // The first map of each service, in the order asked above.
  const [tiles, tms, town, degrees] = found.map(([map]) => map!.source!.levels!)
  expect(tiles).toHaveLength(19)
  // The width of the world over one tile: 2 × 20037508.34 / 256 ≈ 156543.03 metres a pixel.
  expect(tiles![0]).toMatchObject({ name: 'web:0', pixel: expect.closeTo(156543.03, 1), side: 256 })
  expect(tms!.map(({ name, top }) => [name, top])).toEqual([
    ['0', -20037508.34],
    ['1', -20037508.34],
  ])
  // Where no tile lies that should be there, they are twice as wide as it is said.
  expect(degrees![0]).toMatchObject({ pixel: expect.closeTo(360 / 256 / 2 ** 10), left: -180, top: -90 })
  // Levels are sorted from the widest pixel down, so the first is the coarsest there is, here 10
  // and not 0.
  expect(town![0]).toMatchObject({ name: '10', left: -20037508.342789244, top: -20037508.342789244 })
})

// Without a driver the folder's list is the last thing tried, and an empty one rejects too.
test.each([
  ['nothing', 'WMS'],
  ['nothing', undefined],
  ['wms', 'WMTS'],
])('refuses %s, which is no %s', (path, driver) => expect(ask(path, driver)).rejects.toThrow())
