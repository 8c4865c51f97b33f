import { expect, test } from 'vitest'
import { allLayers, changeLayer, findLayer, withProperties } from './layerTree'
import { type Move, moveLayer } from './moveLayer'
import { newLayer, newTileLayer } from './newLayer'
import { newMap } from './newMap'
import type { MapDocument, MapLayer } from './types'

/** Names with "@Label_" are marks, those that begin with "base" online maps. */
function mapOf(...names: string[]): MapDocument {
  const empty = newMap()
  const layers = names.map((name): MapLayer => {
    const layer = name.startsWith('base')
      ? newTileLayer(empty, 'x', 'y')
      : newLayer(empty, 'x', { name, type: 1 })
    return { ...layer, name }
  })
  return { ...empty, layers }
}
const names = (document: MapDocument) => allLayers(document.layers).map(({ path }) => path)

test.each<[string, Move, string, number?]>([
  ['B', 'up', 'm@Label_ B A C base1 base2'],
  ['A', 'up', 'm@Label_ A B C base1 base2'],
  ['A', 'down', 'm@Label_ B A C base1 base2'],
  ['C', 'down', 'm@Label_ A B C base1 base2'],
  ['C', 'top', 'C m@Label_ A B base1 base2'],
  ['A', 'bottom', 'm@Label_ B C base1 base2 A'],
  ['C', 'top', 'm@Label_ C A B base1 base2', 1],
  ['A', 'bottom', 'm@Label_ B C A base1 base2', 2],
])('moves %s %s', (name, move, expected, kept) => {
  const document = mapOf('m@Label_', 'A', 'B', 'C', 'base1', 'base2')
  expect(names(moveLayer(document, name, move, kept)).join(' ')).toBe(expected)
})

test('a layer put to the very top or bottom steps back across the border', () => {
  const top = moveLayer(moveLayer(mapOf('m@Label_', 'A', 'B'), 'B', 'top'), 'B', 'down')
  expect(names(top)).toEqual(['m@Label_', 'B', 'A'])
  let bottom = moveLayer(mapOf('A', 'B', 'base1', 'base2'), 'A', 'bottom')
  for (let step = 0; step < 2; step++) bottom = moveLayer(bottom, 'A', 'up')
  expect(names(bottom)).toEqual(['B', 'A', 'base1', 'base2'])
})

test('layers of a group move, change and are found inside it', () => {
  const outer = mapOf('A', 'B')
  const group: MapLayer = {
    kind: 'group',
    name: 'G',
    caption: 'G',
    visible: true,
    minScale: 0,
    maxScale: 0,
    opacity: 1,
    layers: mapOf('C', 'A2').layers,
  }
  const document = { ...outer, layers: [group, ...outer.layers] }
  expect(names(moveLayer(document, 'G/A2', 'up'))).toEqual(['G', 'G/A2', 'G/C', 'A', 'B'])
  expect(moveLayer(document, 'G/C', 'up')).toBe(document)
  const hidden = changeLayer(document, 'C', (layer) => withProperties(layer, { visible: false }))
  expect(findLayer(hidden, 'G/C').layer.visible).toBe(false)
  expect(changeLayer(hidden, 'C', (layer) => withProperties(layer, { visible: false }))).toBe(hidden)
  expect(() => findLayer(document, 'G/B')).toThrow('no layer "G/B"')
})

test('two layers of one dataset have names of their own that keep the ending', () => {
  const first = newLayer(newMap(), 'Field', { name: 'Roads', type: 3 })
  const second = newLayer({ ...newMap(), layers: [first] }, 'Field', { name: 'Roads', type: 3 })
  expect([first.name, second.name]).toEqual(['Roads@Field', 'Roads#1@Field'])
  expect(() => newLayer(newMap(), 'Field', { name: 'Prices', type: 0 })).toThrow('without shapes')
})
