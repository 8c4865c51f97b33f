/*
 * Runs the condition against a real store in memory instead of comparing its text, so that
 * quoting, bounds and empty cells are tested by what the query returns. Four points are appended,
 * and the ids that come back tell which of them passed the filter.
 */
import { expect, test } from 'vitest'
import { FieldType } from '../codes/FieldType'
import { DataFiles } from '../data/DataFiles'
import { plainField } from '../data/plainField'
import { memoryStore } from '../data/storage/memoryStore'
import { wgs84 } from '../geometry/crs'
import { shownCondition } from './shownCondition'
import type { RangeTheme, UniqueTheme } from './types'

const scheme = { kind: 'distinct', colors: ['#112233'] } as const
const item = (visible: boolean) => ({ visible, color: '#112233' })
/**
 * Both kinds of quotes occur in values, and the field's name has double ones, since each has to be
 * doubled in its own place in the condition.
 */
const values = ["O'Hara", 'Clay', '"Peat"']

const unique = (...hidden: string[]): UniqueTheme => {
  const items = values.map((value) => ({ value, ...item(!hidden.includes(value)) }))
  return { kind: 'unique', field: 'Kind "of" soil', classes: { scheme, items } }
}
/**
 * Two breaks make three ranges, so it takes three flags: below -5, from -5 to 1e-7, and from 1e-7
 * on.
 */
const range = (...shown: boolean[]): RangeTheme => ({
  kind: 'range',
  field: 'DEPTH',
  classes: { scheme, mode: 0, breaks: [-5, 1e-7], items: shown.map(item) },
})

test.each([
  ['no class hidden', unique(), [1, 2, 3, 4]],
  ['two values hidden', unique("O'Hara", '"Peat"'), [2, 4]],
  ['the first and the last range hidden', range(false, true, false), [2, 4]],
  ['the middle range hidden', range(true, false, true), [1, 3, 4]],
])('with %s, the others and what has no class are asked for', async (_, theme, ids) => {
  const data = new DataFiles(memoryStore())
  await data.createDatasource('/a.pqb')
  await data.openDatasource('/a.pqb')
  const fields = [plainField('Kind "of" soil', FieldType.TEXT), plainField('DEPTH', FieldType.DOUBLE)]
  await data.createDataset('/a.pqb', { name: 'Soil', type: 1, crs: wgs84, fields })
  // Depths -5 and 1e-7 lie exactly on the breaks and belong to the range that begins there. With
  // the first and last range hidden, -7 and 1e-7 drop out, which leaves ids 2 and 4; the fourth
  // has no value and stays.
  const features = [...values, null].map((soil, i) => ({
    geometry: { type: 'Point' as const, coordinates: [i, i] },
    values: { 'Kind "of" soil': soil, DEPTH: [-7, -5, 1e-7, null][i]! },
  }))
  const ref = { path: '/a.pqb', dataset: 'Soil' }
  await data.append(ref, features)
  const query = { bounds: { left: -1, bottom: -1, right: 9, top: 9 }, crs: wgs84, pixel: 1 }
  const block = await data.view(ref, { ...query, filter: shownCondition(theme) })
  expect([...block.ids]).toEqual(ids)
})
