/*
 * Runs the place operations on a small test map: a search over two point layers, then a traffic
 * layer that is put in, asked for again and taken out.
 */
import { expect, test } from 'vitest'
import { EngineType } from '../codes/EngineType'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { newTileLayer } from '../document/newLayer'
import { DatasetType, openTestMap } from '../edit/testMap'
import { createPlaceOperations } from './places'

test('places come from all layers together, each once, and traffic lies between them and the base map', async () => {
  const well = (name: string, x: number) => ({
    geometry: { type: 'Point' as const, coordinates: [x, 0] },
    values: { name },
  })
  const fields = [plainField('name', FieldType.TEXT)]
  // Well 3 lies in both layers, at 0.03 and 0.0301: two objects of one name so close together have
  // to come back as one place.
  const { session } = await openTestMap([
    { name: 'Wells', type: DatasetType.POINT, fields, objects: [well('Well 1', 0.01), well('Well 3', 0.03)] },
    { name: 'Old', type: DatasetType.POINT, fields, objects: [well('Well 2', 0.02), well('Well 3', 0.0301)] },
  ])
  // The copied layer has the alias and dataset of the first, so the search must not count its
  // wells twice. The tile layer is the base map that traffic has to lie above.
  session.change((document) => {
    const [again] = document.layers
    const ground = newTileLayer(document, 'World', 'World')
    return { ...document, layers: [{ ...again!, name: 'Again' }, ...document.layers, ground] }
  })
  session.markSaved('/Field.xml')
  const places = createPlaceOperations(session)
  const found = await places.findPlaces({ text: 'well', near: [0, 0], limit: 10 })
  expect(found.map(({ name }) => name)).toEqual(['Well 1', 'Well 2', 'Well 3'])

  const server = 'https://service/rest/maps/tencent'
  // The second round finds a tile layer of that alias and answers true without adding another.
  for (const _twice of [1, 2])
    expect(await places.openTrafficMap({ alias: 'TrafficMap', server, engineType: EngineType.Rest })).toBe(
      true,
    )
  const names = () => session.document!.layers.map(({ name }) => name)
  expect(names().slice(-3)).toEqual(['Old@Field', 'tencent@TrafficMap', 'World'])
  expect(session.modified).toBe(false)
  expect(await places.removeTrafficMap('tencent@TrafficMap')).toBe(true)
  expect(names()).not.toContain('tencent@TrafficMap')
})
