/*
 * Checks on one made-up navigation state where a page would open and which back action would run.
 * `placeOf` reads that state as it is, while the back key gets the record that `navRecord` makes
 * of it.
 */
import { expect, test } from 'vitest'
import { BackHandlerUtil } from './BackHandlerUtil'
import { navRecord, placeOf } from './routes'

/**
 * Both the root stack and the map's stack know `LayerManager`, so the inner one must win. Index 1
 * makes the map active and leaves `Home` out of sight.
 */
const withMap = {
  key: 'root',
  index: 1,
  routeNames: ['Tabs', 'MapStack', 'LayerManager', 'Setting', 'InputPage'],
  routes: [
    {
      name: 'Tabs',
      key: 'tabs',
      state: {
        key: 'tabbar',
        index: 0,
        routeNames: ['Home', 'Mine'],
        routes: [{ name: 'Home', key: 'home' }],
      },
    },
    {
      name: 'MapStack',
      key: 'maps',
      state: {
        key: 'map',
        index: 0,
        routeNames: ['MapView', 'LayerManager', 'LayerAttribute'],
        routes: [{ name: 'MapView', key: 'view', params: { mapTitle: 'Harbour' } }],
      },
    },
  ],
} as never as Parameters<typeof placeOf>[0]

test.each([
  ['layers beside the open map', 'LayerManager', undefined, { target: 'map' }],
  ['a page of the root stack', 'Setting', undefined, { target: 'root' }],
  ['a scene while a map is open', 'Map3D', 'Map3DStack', { target: 'root', stack: 'Map3DStack' }],
  ['another tab', 'Mine', 'Tabs', { target: 'root', stack: 'Tabs' }],
] as const)('finds the place for %s', (_, name, frame, place) => {
  expect(placeOf(withMap, name, frame)).toEqual(place)
})

test('the back key runs what the deepest visible page registered, and nothing else', () => {
  const nav = navRecord(withMap)
  let ran = ''
  expect(BackHandlerUtil.backHandler(nav, { MapView: () => (ran = 'map'), Home: () => (ran = 'home') })).toBe(
    true,
  )
  expect(ran).toBe('map')
  expect(BackHandlerUtil.backHandler(nav, { MapStack: () => (ran = 'stack') })).toBe(false)
  // A record without routes makes the handler turn to the navigator's own state; none is set here,
  // so no action runs.
  expect(BackHandlerUtil.backHandler({}, { MapView: () => (ran = 'none') })).toBe(false)
  expect(ran).toBe('map')
})
