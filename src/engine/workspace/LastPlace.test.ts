/*
 * Checks that a map opened on a new page returns to the place where a dead page left it, and only
 * when the path and the coordinate system allow it. One key-value store outlives the sessions and
 * stands for the device, while each session with its LastPlace stands for one page.
 */
import { expect, test } from 'vitest'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { EventConst } from '../codes/EventConst'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import { newMap } from '../document/newMap'
import { wgs84 } from '../geometry/crs'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { lookFrom, mapPlace } from '../session/place'
import { LastPlace } from './LastPlace'

const file = (name: string) => `/Quorvi/User/anna/Data/Map/${name}.xml`

test.each([
  ['died', () => {}, 'Harbour', [8, 47]],
  ['died on another map', () => {}, 'Quay', newMap().view.center],
  ['closed the map', (session: Session) => session.replace(null), 'Harbour', newMap().view.center],
  [
    'died before the map was deleted',
    (_: Session, place: LastPlace) => place.forget(file('Harbour')),
    'Harbour',
    newMap().view.center,
  ],
])('after a page that %s, a map is looked at where that makes sense', async (_, end, next, center) => {
  const records = memoryKeyValueStore()
  const open = async (name: string) => {
    const session = createSession(new DataFiles(memoryStore()))
    session.replace(newMap(), file(name))
    // The map has to be open before this: taking up compares the record's path with that of the
    // open map, and does so only once.
    await new LastPlace(session, records).takeUp()
    return session
  }
  const session = await open('Harbour')
  lookFrom(session, { center: [8, 47], scale: 500 })
  // Only this event makes LastPlace write a record; the place itself comes from the session, not
  // from the event's values.
  session.events.emit(EventConst.MAP_SCALEVIEW_CHANGE, { scale: 1 / 500, title: '', width: 0 })
  await end(session, new LastPlace(session, records))
  expect(mapPlace(await open(next)).center).toEqual(center)
})

test.each([
  ['of another coordinate system', { crs: wgs84 }, [1_113_194.908, 6_446_275.841]],
  ['that nobody knows the system of', {}, newMap().view.center],
])('a place %s is no place of the map by its numbers', async (_, system, [x, y]) => {
  const records = memoryKeyValueStore()
  // Longitude 10 is 10 × 111,319.49 = 1,113,194.908 metres on the new map. Without `crs` the same
  // numbers are passed over.
  await records.set('open map', { path: file('Harbour'), center: [10, 50], scale: 500, ...system })
  const session = createSession(new DataFiles(memoryStore()))
  session.replace(newMap(), file('Harbour'))
  await new LastPlace(session, records).takeUp()
  expect(mapPlace(session).center).toEqual([expect.closeTo(x, 2), expect.closeTo(y, 2)])
})
