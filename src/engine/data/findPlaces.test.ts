/*
 * Checks the search for places through DataFiles, on one in-memory datasource that all the tests
 * share. The setup writes points, the same points on a local plane, and streets in pieces. The
 * tests then compare names and rounded distances from one fixed position, so both the matching and
 * the order of the results are covered.
 */
import { beforeAll, expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import { localPlane } from '../geometry/localPlane'
import type { Position } from '../geometry/types'
import { DataFiles } from './DataFiles'
import { plainField } from './plainField'
import { memoryStore } from './storage/memoryStore'
import type { PlaceQuery } from './types'

const path = '/Quorvi/Town.pqb'
const data = new DataFiles(memoryStore())
const near: Position = [10.005, 50]

/**
 * Each place is reduced to its name and its distance in whole metres. The limit of 50 exceeds what
 * the datasets hold, so it cuts nothing off unless a query sets its own.
 */
const find = async (dataset: string, query: Partial<PlaceQuery>) => {
  const found = await data.findPlaces({ path, dataset }, { near, limit: 50, ...query })
  return found.map(({ name, distance }) => `${name} ${Math.round(distance)}`)
}

beforeAll(async () => {
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = ['Name', 'CATEGORY', 'address'].map((name) => plainField(name, FieldType.TEXT))
  // At 50 degrees north, 0.01 degrees are 1112 m northward but only 717 m eastward, so East must
  // come before North although both differ from `near` by the same angle.
  const places: [name: string, category: string, address: string, x: number, y: number][] = [
    ['North', 'GAS_STATION', 'Rue de l’Été 5', 10.005, 50.01],
    ['East', 'gas station', 'Harbour Road 1', 10.015, 50],
    ['Café 100%', 'FOOD', 'Harbour Road 2', 10.005, 50.001],
    ['Gas museum', 'SCENIC', '', 10.005, 50.002],
  ]
  const features = places.map(([Name, CATEGORY, address, x, y]) => ({
    geometry: { type: 'Point' as const, coordinates: [x, y] },
    values: { Name, CATEGORY, address },
  }))
  await data.createDataset(path, { name: 'Places', type: DatasetType.POINT, crs: wgs84, fields }, features)
  // The features are the same as in Places, so only the coordinate system can be the reason why
  // "gas" finds nothing here.
  await data.createDataset(
    path,
    { name: 'Plan', type: DatasetType.POINT, crs: localPlane([0, 0]), fields },
    features,
  )
  const street = (RoadName: string, from: Position, to: Position) => ({
    geometry: { type: 'LineString' as const, coordinates: [from, to] },
    values: { RoadName },
  })
  // The middle of the second piece lies 0.001 degrees from `near`, or 72 m, that of the first
  // 0.004 degrees; the street is listed once, with the smaller distance. The unnamed piece has its
  // middle right at `near` and would come first if objects without a name were not left out.
  const roads = [
    street('Main Street', [10, 50], [10.002, 50]),
    street('Main Street', [10.002, 50], [10.006, 50]),
    street('', [10.004, 50], [10.006, 50]),
  ]
  const named = [plainField('RoadName', FieldType.TEXT)]
  await data.createDataset(path, { name: 'Roads', type: DatasetType.LINE, crs: wgs84, fields: named }, roads)
})

test('a shop inside a building is known with its floor', async () => {
  const fields = ['name', 'floor'].map((name) => plainField(name, FieldType.TEXT))
  const shop = {
    geometry: { type: 'Point' as const, coordinates: near },
    values: { name: 'Inn', floor: 'F2' },
  }
  // The floor is only reported for datasets whose name starts with "Indoor ", so this name is part
  // of what is tested.
  const spec = { name: 'Indoor rooms', type: DatasetType.POINT, crs: wgs84, fields }
  await data.createDataset(path, spec, [shop])
  const query = { text: 'inn', near, limit: 1 }
  expect(await data.findPlaces({ path, dataset: spec.name }, query)).toMatchObject([{ floor: 'F2' }])
})

// Each word must match in some field: "road east" finds East by its address and its name. "ROAD"
// is contained in the dataset's name Roads, so it sets no condition there and every named street
// remains. "Gas Station" as a category equals GAS_STATION but leaves out Gas museum, whose
// category is SCENIC.
test.each<[string, string, Partial<PlaceQuery>, string[]]>([
  ['a name in capitals that English lacks', 'Places', { text: 'CAFÉ' }, ['Café 100% 111']],
  ['an address', 'Places', { text: 'été' }, ['North 1112']],
  ['words in any order and field', 'Places', { text: 'road east' }, ['East 717']],
  ['signs that mean something to a database', 'Places', { text: "0% ' OR 1=1" }, []],
  [
    'a category, nearest first in every direction',
    'Places',
    { categories: ['Gas Station'] },
    ['East 717', 'North 1112'],
  ],
  ['only as far as wanted', 'Places', { categories: ['gas station'], radius: 1000 }, ['East 717']],
  ['as many as wanted', 'Places', { text: 'road', limit: 1 }, ['Café 100% 111']],
  ['things that only their dataset names', 'Roads', { text: 'ROAD' }, ['Main Street 72']],
  ['nothing for blanks', 'Places', { text: ' ' }, []],
  ['a street in pieces as one place', 'Roads', { text: 'main' }, ['Main Street 72']],
  ['nothing on a plan that lies nowhere on the earth', 'Plan', { text: 'gas' }, []],
])('finds %s', async (_, dataset, query, places) => {
  expect(await find(dataset, query)).toEqual(places)
})
