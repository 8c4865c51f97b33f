/*
 * Checks that an attribute table fed by `datasetRows` finds the true number of objects, though the
 * record set never tells it. A fake dataset steps through numbered records, and the table is moved
 * to its end until the total stops growing.
 */
import { expect, test } from 'vitest'
import type { Dataset } from '@/bridge/EngineBridge'
import { AttributeRows } from '@/screens/layers/table/AttributeRows'
import { datasetRows } from './datasetRows'

/** Holds objects with the numbers from 1. */
function datasetOf(count: number): Dataset {
  const getRecordset = async () => {
    let at = 0
    return {
      async moveFirst() {
        at = 0
      },
      async moveNext() {
        at++
      },
      isEOF: async () => at >= count,
      getFieldInfo: async () => [{ name: 'OvID', value: at + 1 }],
      dispose: async () => {},
    }
  }
  const fieldInfo = { name: 'OvID', caption: 'OvID', isSystemField: true }
  const vector = { getRecordset, getFieldInfos: async () => [{ fieldInfo }] }
  return { toDatasetVector: async () => vector } as unknown as Dataset
}

test.each([0, 1, 30, 75])('a table of %i objects ends with the last one', async (count) => {
  const rows = new AttributeRows(datasetRows(datasetOf(count)), (error) => expect.unreachable(String(error)))
  await rows.open()
  // Starting from -1 makes the loop run at least once. Each round asks for the last row known so
  // far, which may reveal more.
  for (let total = -1; total !== rows.state.total; ) {
    total = rows.state.total
    await rows.locate(Math.max(0, total - 1))
  }
  expect(rows.state.total).toBe(count)
  // With 0 objects there is no last row, hence `undefined`.
  expect(rows.state.rows.at(-1)?.[0]?.value).toBe(count || undefined)
  await rows.locate(0)
  expect(rows.state).toMatchObject({ total: count, start: 0 })
})
