/*
 * Checks how `sectionsOf` divides a map's layers into marks, layers and base map, with
 * expectations written as text.
 */
import { expect, test } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { sectionsOf } from './sections'

const layer = (name: string): LayerRecord =>
  ({
    name,
    type: /tianditu/.test(name) ? DatasetType.IMAGE : DatasetType.POINT,
    themeType: 0,
  }) as LayerRecord
/**
 * Both are at the bottom in the first case, which makes them one row.
 */
const base = ['cva@tiandituCN', 'vec@tianditu']

// Sections are parted by bars, and "+" joins the layers of one base map row. Marks come out
// reversed: M2, M1 is listed as M1 M2.
test.each([
  [
    'marks, layers and a base map',
    ['M2@Label_a#', 'M1@Label_a#', 'Wells', 'Roads', ...base],
    'M1 M2 | Wells Roads | cva+vec',
  ],
  ['no base map', ['Wells', 'Roads'], '| Wells Roads | baseMap'],
  ['a base map that lies higher up', [base[0]!, 'Wells', 'Roads'], '| cva Wells Roads | baseMap'],
  ['nothing', [], '| | baseMap'],
])('a map with %s', (_, names, expected) => {
  const short = (name: string) => name.replace(/@.*/, '')
  const { marks, layers, baseMap } = sectionsOf(names.map(layer))
  const base = baseMap.map(({ name, subLayers = [] }) => [name, ...subLayers.map((each) => each.name)])
  const shown = [marks, layers].map((rows) => rows.map(({ name }) => short(name)).join(' '))
  expect([...shown, base.map((names) => names.map(short).join('+')).join(' ')].join(' | ').trim()).toBe(
    expected.replace('| |', '|  |').trim(),
  )
})
