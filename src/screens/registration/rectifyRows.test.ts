/*
 * Runs registerRows with a fake `register`, and checks how orderOf turns a row's resample choice
 * into an order. The batch tests feed the rows of one run into the next, or stop a run midway, and
 * read the outcome from `fault`: empty for done, a text for failed, undefined for a row without an
 * outcome.
 */
import { expect, test, vi } from 'vitest'
import { orderOf, type RectifyRow, registerRows } from './rectifyRows'

const row = (datasetName: string, more: Partial<RectifyRow> = {}): RectifyRow => ({
  ...{ datasetName, datasourceName: 'Site', datasetType: 1, description: '' },
  ...{ title: datasetName, parentTitle: 'Site', isSelect: false },
  ...{ outputDatasetName: datasetName, outputDatasourceName: 'Site' },
  ...more,
})

const { signal: never } = new AbortController()

test('half of the datasets fail: the others are done, and only what failed runs again', async () => {
  const register = vi.fn(async ({ datasetName }: RectifyRow) => {
    if (datasetName === 'Roads') throw new Error('Busy')
    return datasetName !== 'Trees'
  })
  const shares: number[] = []
  const rows = await registerRows(
    ['Wells', 'Roads', 'Trees', 'Plots'].map((name) => row(name)),
    register,
    (share) => shares.push(share),
    never,
  )
  expect(rows.map(({ fault }) => fault === '')).toEqual([true, false, false, true])
  // The fake reports no progress of its own, so only the start of each row is told: the third of
  // four starts at (2 + 0) / 4 = 0.5.
  expect(shares).toEqual([0, 0.25, 0.5, 0.75])
  // Forgets the calls of the first run, so that those counted below belong to the second alone.
  register.mockClear()
  register.mockResolvedValue(true)
  const again = await registerRows(rows, register, () => {}, never)
  expect(register.mock.calls.map(([{ datasetName }]) => datasetName)).toEqual(['Roads', 'Trees'])
  expect(again.every(({ fault }) => fault === '')).toBe(true)
})

test('who stops a run keeps what is done, and finds no fault in the others', async () => {
  const stop = new AbortController()
  const register = vi.fn(async ({ datasetName }: RectifyRow) => {
    if (datasetName === 'Roads') stop.abort()
    // The abort comes while Roads is at work, so the call rejects; registerRows then keeps the row
    // as it was instead of noting a fault.
    stop.signal.throwIfAborted()
    return datasetName
  })
  const rows = ['Wells', 'Roads', 'Trees'].map((name) => row(name))
  const done = await registerRows(rows, register, () => {}, stop.signal)
  expect(done.map(({ fault }) => fault)).toEqual(['', undefined, undefined])
  // Trees is never handed over, as the signal is looked at before each row.
  expect(register).toHaveBeenCalledTimes(2)
})

// A chosen size of 0 leaves the row's own 2 in place.
test.each([
  ['nothing chosen', undefined, { isResmaple: false, cellSize: 2 }],
  [
    'a way and no size',
    { checked: true, cellSize: 0, sampleMode: 1 },
    { isResmaple: true, resmapleMode: 1, cellSize: 2 },
  ],
  ['a size and no way', { checked: true, cellSize: '0.5' }, { isResmaple: true, cellSize: '0.5' }],
])('asks for cells made anew: %s', (_, sampleModeData, asked) => {
  const { isResmaple, resmapleMode, cellSize } = orderOf(row('Heights', { cellSize: 2, sampleModeData }))
  expect({ isResmaple, resmapleMode, cellSize }).toEqual(asked)
})
