/*
 * Orders two imports at once through `run`, and checks that they take turns and that a stop
 * reaches only the running one. Each task waits until the store names its own item, and then notes
 * that name and whether its signal was aborted.
 */
import { expect, test, vi } from 'vitest'
import { store } from '@/store'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { run, stopImport } from './importItem'

const imported = () => {
  const { importItem } = store.getState().externalData
  return importItem && (importItem.item as ExternalDataItem).fileName
}

test('of two imports that are ordered at once the second waits, and whoever stops the first stops that alone', async () => {
  const seen: unknown[] = []
  const order = (fileName: string, after = () => {}) =>
    run([
      {
        item: { fileName, filePath: fileName } as ExternalDataItem,
        async work(_, signal) {
          await vi.waitFor(() => expect(imported()).toBe(fileName))
          after()
          seen.push([imported(), signal.aborted])
          return !signal.aborted
        },
      },
    ])
  // The first task calls `stopImport` during its own turn; the second gets a new signal when its
  // turn begins.
  await Promise.all([order('roads.shp', stopImport), order('wells.shp')])
  expect(seen).toEqual([
    ['roads.shp', true],
    ['wells.shp', false],
  ])
  expect(imported()).toBe('')
})
