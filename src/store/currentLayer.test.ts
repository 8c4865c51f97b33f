/*
 * Checks, through the application's own store, that its subscriber copies a named current layer to
 * `GLOBAL` and clears it when none is chosen.
 */
import { expect, test } from 'vitest'
import { GLOBAL } from '@/utils/GLOBAL'
import { setCurrentLayer, store } from '.'

test('what lies below the store knows the current layer as soon as it is chosen, and forgets it with it', async () => {
  await store.dispatch(setCurrentLayer({ name: 'Hydrants@Harbour' }))
  expect(GLOBAL.currentLayer).toEqual({ name: 'Hydrants@Harbour' })
  await store.dispatch(setCurrentLayer())
  expect(GLOBAL.currentLayer).toBeUndefined()
})
