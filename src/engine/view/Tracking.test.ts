/*
 * Checks that items given in one coordinate system are converted when read in another, and that
 * items added later join them in the new one.
 */
import { expect, test } from 'vitest'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import { newMap } from '../document/newMap'
import { wgs84 } from '../geometry/crs'
import { createSession } from '../session/createSession'
import { trackingOf } from './Tracking'

test('what tools show stays at its place when the map gets another coordinate system', () => {
  const session = createSession(new DataFiles(memoryStore()))
  session.replace(newMap())
  const tracking = trackingOf(session)
  // In metres of Web Mercator this is 10 degrees east on the equator, hence the near match below.
  tracking.set('way', [{ geometry: { type: 'Point', coordinates: [1_113_194.908, 0] }, style: {} }])
  session.change((document) => ({ ...document, crs: wgs84 }))
  tracking.add('way', { geometry: { type: 'Point', coordinates: [10, 0] }, style: {} })
  const places = tracking.get('way').map(({ geometry }) => geometry.coordinates)
  expect(places).toEqual([
    [expect.closeTo(10, 6), expect.closeTo(0, 6)],
    [10, 0],
  ])
})
