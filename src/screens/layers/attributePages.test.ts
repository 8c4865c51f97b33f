/*
 * Checks how a loaded page is merged into a table: where its rows go, and which columns the head
 * then has. No engine is needed, as the pages are made up here.
 */
import { expect, test } from 'vitest'
import { type TableCell, withPage } from './attributePages'

const field = (caption: string) => ({ caption, isSystemField: caption === 'OvID' }) as TableCell['fieldInfo']
const row = (...captions: string[]) =>
  captions.map((caption) => ({ name: caption, value: 1, fieldInfo: field(caption) }))
/**
 * Passed without rows, this stands for an empty page, since `data` and `head` may be left out.
 */
const place = { total: 45, currentPage: 1, startIndex: 20 }
const table = { head: [], data: [row('old')] }

test.each([
  ['refresh', ['new', 'old']],
  ['reset', ['new']],
  ['loadMore', ['old', 'new']],
] as const)('%s puts a page where it belongs', (mode, rows) => {
  const { attributes, resLength } = withPage(table, { ...place, data: [row('new')] }, 1, mode)
  expect(attributes.data.map(([cell]) => cell?.name)).toEqual(rows)
  expect(resLength).toBe(1)
})

test('the id is the first column, and only an empty first page empties the head', () => {
  const columns = (...page: Parameters<typeof withPage>) =>
    withPage(...page).attributes.head.map(({ value }) => value)
  // "OVID" in capitals is found too, as the caption is compared without regard to case.
  const filled = withPage({}, { ...place, data: [row('name', 'OVID', 'flow')] }, 0, 'reset').attributes
  expect(filled.head.map(({ value }) => value)).toEqual(['OVID', 'name', 'flow'])
  // An empty later page leaves the head alone; the next line shows that an empty page 0 clears it.
  expect(columns(filled, place, 2, 'loadMore')).toEqual(['OVID', 'name', 'flow'])
  expect(columns(filled, place, 0, 'reset')).toEqual([])
  expect(columns({}, { ...place, head: [field('name')] }, 0, 'reset')).toEqual(['name'])
})
