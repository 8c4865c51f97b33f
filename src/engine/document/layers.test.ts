/*
 * Checks how layers are ordered, found, changed, ungrouped and named, on small maps built in
 * memory. Expected orders are written as paths from top to bottom. Several cases compare with
 * toBe, because an edit that changes nothing has to return the very same document.
 */
import { expect, test } from 'vitest'
import { allLayers, changeLayer, findLayer, withProperties } from './layerTree'
import { type Move, moveLayer } from './moveLayer'
import { newLayer, newTileLayer } from './newLayer'
import { newMap } from './newMap'
import type { MapDocument, MapLayer } from './types'
import { withoutGroup } from './withoutGroup'

/** Names with "@Label_" are marks, those that begin with "base" online maps. */
function mapOf(...names: string[]): MapDocument {
  // Both constructors see the empty map, so their own names don't matter: the bare name given here
  // replaces them.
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

// Columns are the layer, the move, the expected order and the last layer passed. Without the
// fourth, "down" stops C above base1; with "base1" there, C lands at that layer's index, 4,
// between the two online maps.
test.each<[string, Move, string, string?]>([
  ['B', 'up', 'm@Label_ B A C base1 base2'],
  ['A', 'up', 'm@Label_ A B C base1 base2'],
  ['A', 'down', 'm@Label_ B A C base1 base2'],
  ['C', 'down', 'm@Label_ A B C base1 base2'],
  ['C', 'top', 'm@Label_ C A B base1 base2'],
  ['A', 'bottom', 'm@Label_ B C A base1 base2'],
  ['C', 'up', 'm@Label_ C A B base1 base2', 'A'],
  ['A', 'up', 'm@Label_ A B C base1 base2', 'm@Label_'],
  ['C', 'down', 'm@Label_ A B base1 C base2', 'base1'],
  ['base2', 'top', 'm@Label_ base2 A B C base1'],
])('moves %s %s', (name, move, expected, past) => {
  const document = mapOf('m@Label_', 'A', 'B', 'C', 'base1', 'base2')
  expect(names(moveLayer(document, name, move, past)).join(' ')).toBe(expected)
})

test('a layer that lies below the base map steps back across it', () => {
  // A starts at index 3, under both online maps. Moving down leaves it there, and two steps up
  // bring it to index 1.
  let bottom = mapOf('B', 'base1', 'base2', 'A')
  expect(names(moveLayer(bottom, 'A', 'down'))).toEqual(names(bottom))
  for (let step = 0; step < 2; step++) bottom = moveLayer(bottom, 'A', 'up')
  expect(names(bottom)).toEqual(['B', 'A', 'base1', 'base2'])
})

test('layers of a group move, change and are found inside it', () => {
  // C and A2 lie only inside G, so a bare "C" finds "G/C".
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
  // C is already first in its group: the wanted index -1 is held at 0, and the group's edge is not
  // crossed.
  expect(moveLayer(document, 'G/C', 'up')).toBe(document)
  const hidden = changeLayer(document, 'C', (layer) => withProperties(layer, { visible: false }))
  expect(findLayer(hidden, 'G/C').layer.visible).toBe(false)
  expect(changeLayer(hidden, 'C', (layer) => withProperties(layer, { visible: false }))).toBe(hidden)
  // B exists at the top, but neither a path nor a name reads "G/B".
  expect(() => findLayer(document, 'G/B')).toThrow('no layer "G/B"')

  const narrow = changeLayer(document, 'G', (layer) =>
    withProperties(layer, { visible: false, minScale: 5000 }),
  )
  // C and A2 take over the hidden state and the scale limit of their group; A and B keep theirs.
  const ungrouped = withoutGroup(narrow, 'G')
  expect(names(ungrouped)).toEqual(['C', 'A2', 'A', 'B'])
  expect(ungrouped.layers.map(({ visible, minScale }) => [visible, minScale])).toEqual([
    ...[0, 1].map(() => [false, 5000]),
    ...[0, 1].map(() => [true, 0]),
  ])
})

test('two layers of one dataset have names of their own that keep the ending', () => {
  const first = newLayer(newMap(), 'Field', { name: 'Roads', type: 3 })
  // The first layer must be in the map, or its name would still count as free.
  const second = newLayer({ ...newMap(), layers: [first] }, 'Field', { name: 'Roads', type: 3 })
  expect([first.name, second.name]).toEqual(['Roads@Field', 'Roads#1@Field'])
  expect(() => newLayer(newMap(), 'Field', { name: 'Prices', type: 0 })).toThrow('without shapes')
})
