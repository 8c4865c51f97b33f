/*
 * Checks that saving a point fails while the device has no position.
 */
import { expect, test } from 'vitest'
import { ArStage } from '../ar/ArStage'
import { createEvents } from '../session/events'
import { createOCollectSceneFormView } from './OCollectSceneFormView'

test('a point that nobody can place is refused, not answered like a saved one', async () => {
  // Events are enough for a session here: the missing position is noticed before a datasource is
  // asked for.
  const session = { events: createEvents() } as unknown as Parameters<typeof createOCollectSceneFormView>[0]
  const service = createOCollectSceneFormView(session, new ArStage(), {} as never)
  await expect(service.saveGPSData('point')).rejects.toThrow('Nobody knows yet where the device stands')
})
