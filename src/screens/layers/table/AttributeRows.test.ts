/*
 * Tests how `AttributeRows` keeps a window of pages over a long table while the user scrolls,
 * changes the source, edits and looks for objects. Most tests use `source`, whose answers wait in
 * a queue until `settle` lets them go, so a test decides what arrives late or fails. `open` builds
 * the rows on such a source and returns helpers that scroll and report the ids held. Ids start at
 * 1 and places at 0, so the object at place 200 has the id 201.
 */
import { expect, test } from 'vitest'
import { type TableCell, withPage } from '../attributePages'
import { AttributeRows, idOf, type RowSource } from './AttributeRows'

const fieldInfo = { caption: '', isSystemField: false } as TableCell['fieldInfo']
const row = (id: number, name = `W${id}`): TableCell[] => [
  { name: 'OvID', value: id, fieldInfo },
  { name: 'NAME', value: name, fieldInfo },
]

/** A table of so many rows. Its answers wait until they are let go; `fails` makes the next one fail. */
function source(total: number, name?: string) {
  // One entry for each page asked for and not yet answered, the oldest first.
  const waiting: (() => void)[] = []
  const table = { total, fails: false }
  const page: RowSource['page'] = async (before, page, size, mode) => {
    // Read and cleared when the page is asked for, not when its answer is let go, so exactly one
    // request fails even if others follow before it is answered.
    const { fails } = table
    table.fails = false
    await new Promise<void>((go) => waiting.push(go))
    if (fails) throw new Error('no answer')
    const startIndex = page * size
    // With 75 rows and pages of 30, page 2 starts at 60 and gets 15 rows; a page beyond the end
    // gets none. The total is read after the wait, so a change made before `settle` counts.
    const count = Math.max(0, Math.min(size, table.total - startIndex))
    const data = Array.from({ length: count }, (_, place) => row(startIndex + place + 1, name))
    return withPage(before, { data, total: table.total, currentPage: page, startIndex }, page, mode)
  }
  // Each turn lets one answer go and then waits for a timer, so that the code behind it can run
  // and ask for more. Such a request joins the queue and is answered in a later turn, up to twenty
  // in all.
  async function settle() {
    for (let turn = 0; turn < 20; turn++) {
      waiting.shift()?.()
      await new Promise((done) => setTimeout(done))
    }
  }
  // Adds to `table` itself and makes no copy: a test that sets `total` or `fails` on the result
  // thereby changes what `page` reads.
  return Object.assign(table, { page, settle })
}

/**
 * Opening isn't awaited directly, since it can't finish before `settle` lets the first page go.
 */
async function open(from: ReturnType<typeof source>) {
  const faults: unknown[] = []
  const rows = new AttributeRows(from, (error) => faults.push(error))
  void rows.open()
  await from.settle()
  const held = () => {
    const ids = rows.state.rows.map(idOf)
    // Whatever is held follows one another without a gap.
    expect(ids).toEqual(ids.map((_, place) => rows.state.start + place + 1))
    // The first and last id are enough to name the window, because the check above has shown that
    // nothing is left out between them.
    return `${ids[0]}-${ids.at(-1)}`
  }
  const see = async (first: number, last: number) => {
    rows.see(first, last)
    await from.settle()
    return held()
  }
  return { rows, faults, held, see }
}

// Pages have 30 rows. Places 100 to 112 are the ids 101 to 113, held with a page on either side as
// 61 to 150. Jumping back to the top drops the far pages again.
test('holds what is in sight and a little more, down a long table and up again', async () => {
  const { see, rows } = await open(source(300))
  expect(await see(0, 12)).toBe('1-30')
  expect(await see(12, 24)).toBe('1-60')
  expect(await see(100, 112)).toBe('61-150')
  expect(await see(285, 299)).toBe('271-300')
  expect(await see(262, 280)).toBe('241-300')
  expect(await see(0, 14)).toBe('1-30')
  expect(rows.state.total).toBe(300)
})

// The 135 rows make four full pages and one of 15. At the end 31 to 135 are held, more than three
// full pages, because the last one is short.
test('a window that grows by short pages never drops what is in sight', async () => {
  const { see } = await open(source(135))
  for (const last of [25, 50, 80, 110]) await see(last - 10, last)
  expect(await see(124, 134)).toBe('31-135')
})

// The old source still owes a page when the new one is opened, and it answers after the new one
// has settled. Its rows must neither join the new ones nor change the total.
test('answers that come late fill nothing', async () => {
  const old = source(300, 'old')
  const { rows, held } = await open(old)
  rows.see(40, 50)
  const next = source(40, 'new')
  void rows.open(next)
  await next.settle()
  await old.settle()
  expect(held()).toBe('1-30')
  expect(rows.state).toMatchObject({ total: 40, rows: { 0: { 1: { value: 'new' } } } })
})

// After the failed change the next page has to come from the old source as well, which the value
// at place 59 proves.
test('another source that fails leaves the rows, and those that follow them, as they were', async () => {
  const { rows, see, held } = await open(source(75, 'old'))
  const next = source(75, 'new')
  next.fails = true
  const opened = rows.open(next)
  await next.settle()
  expect(await opened).toBe(false)
  expect(held()).toBe('1-30')
  expect(await see(20, 35)).toBe('1-60')
  expect(rows.state.rows[59]?.[1]?.value).toBe('old')
})

test('a page that fails is told, leaves the rows and is asked for again', async () => {
  const from = source(75)
  const { see, faults, held } = await open(from)
  // Set after opening, so the first page is there and the request for the second one fails.
  from.fails = true
  expect(await see(10, 29)).toBe('1-30')
  expect(faults).toHaveLength(1)
  expect(await see(11, 30)).toBe('1-60')
  expect(held()).toBe('1-60')
})

test('rows that joined the end or went since the last page was read leave no gap', async () => {
  const from = source(100)
  const { see, rows, held } = await open(from)
  await see(88, 99)
  // The last page held 91 to 100 and was short. It has to be read again before 101 to 130 can
  // follow without a gap.
  from.total = 130
  await see(60, 99)
  expect(await see(95, 110)).toMatch(/-130$/)
  // Now the table ends before the window begins, so reloading has to move back to the first page.
  from.total = 20
  void rows.reload()
  await from.settle()
  expect(held()).toBe('1-20')
})

test('the chosen object is found again wherever it is, and values go by object and field', async () => {
  const from = source(300)
  const { rows, see } = await open(from)
  const located = rows.locate(200)
  await from.settle()
  expect(await located).toBe(true)
  expect(rows.state.chosen).toMatchObject({ id: 201, index: 200 })
  // Scrolling away drops the page of the chosen object, but the choice keeps its place.
  await see(0, 10)
  expect(rows.state.chosen?.index).toBe(200)
  // The object is found whether its id comes as text or as a number. The value for `OvID` is not
  // taken over: the row keeps its id 3.
  rows.patch([
    { ovID: '3', name: 'NAME', value: 'new' },
    { ovID: 3, name: 'OvID', value: 7 },
  ])
  expect(rows.state.rows[2]?.map(({ value }) => value)).toEqual([3, 'new'])
})

test('an object that an edit has moved is chosen itself, not the one that stood there before', async () => {
  // Reassigned below; `page` and `placeOf` read the variable at each call and so see the new
  // order.
  let order = Array.from({ length: 300 }, (_, place) => place + 1)
  const page: RowSource['page'] = async (before, page, size, mode) => {
    const startIndex = page * size
    const data = order.slice(startIndex, startIndex + size).map((id) => row(id))
    return withPage(before, { data, total: 300, currentPage: page, startIndex }, page, mode)
  }
  const rows = new AttributeRows({ page, placeOf: async (id) => order.indexOf(Number(id)) }, console.error)
  await rows.open()
  await rows.locate(299)
  // Object 5 moves to the end, and 300, held at place 299 until now, slips to 298. Relying on the
  // rows already held would choose 300.
  order = [...order.filter((id) => id !== 5), 5]
  expect(await rows.locateObject(5)).toBe(299)
  expect(rows.state.chosen).toMatchObject({ id: 5, index: 299 })
})

test('a value that is still being written shows as such, and an older outcome never takes its place', async () => {
  const { rows } = await open(source(3))
  // Two empty objects serve as marks for the edits. They are told apart by identity, not by
  // content.
  const [first, second] = [{}, {}]
  const name = 'NAME'
  rows.patch([{ ovID: 1, name, value: 'one', edit: first }])
  rows.patch([{ ovID: 1, name, value: 'two', edit: second }])
  // The outcome of the first edit comes while the second is pending, so it must change neither the
  // value nor the mark.
  rows.patch([{ ovID: 1, name, value: 'one' }], first)
  expect(rows.state.rows[0]?.[1]).toMatchObject({ value: 'two', edit: second })
  // This outcome belongs to the pending edit and therefore clears the mark.
  rows.patch([{ ovID: 1, name, value: 'two' }], second)
  expect(rows.state.rows[0]?.[1]).toMatchObject({ value: 'two', edit: undefined })
})
