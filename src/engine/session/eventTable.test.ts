import { test } from 'vitest'
import { placementEvent } from '../ar/things/placementEvents'
import { createEvents } from './events'

test('the build breaks on an event that nobody tells, and on what never comes with one', () => {
  const { emit, on } = createEvents()
  // @ts-expect-error: nothing has this name
  emit('dataChangd', { path: '', dataset: '' })
  // @ts-expect-error: a dataset comes with it
  emit('dataChanged', 5)
  // @ts-expect-error: nothing has this name
  on('dataChangd', () => {})
  // @ts-expect-error: a path comes with it
  on('mapSaved', (saved: { path: string }) => saved)
  // @ts-expect-error: what was tapped comes with it
  on(placementEvent('web', 'TAP'), (place: number) => place)
})
