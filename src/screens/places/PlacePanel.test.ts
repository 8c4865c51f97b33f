/*
 * Drives a PlacePanel without any view, against a faked map service, and checks what it leaves in
 * GLOBAL, the store and its own state. The first test follows a search for a route end and then an
 * ordinary one on the same panel. The second plans a way from the device's position, first refused
 * and then granted.
 */
import { beforeEach, expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { loadLanguage } from '@/language'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { PlacePanel } from './PlacePanel'

let calls: unknown[][]
/**
 * Only Inn has a floor of its own, which lets the tests tell a place's floor from the one that the
 * map shows.
 */
const found = ['Inn', 'Bar'].map((name, place) => ({
  ...{ name, location: { x: 10 + place, y: 50 }, address: '' },
  ...(name === 'Inn' && { floor: 'F3' }),
}))

beforeEach(async () => {
  GLOBAL.language = 'EN'
  await loadLanguage('EN')
  calls = fakeService('OMap', {
    getMapcenterPosition: () => ({ x: 10, y: 50 }),
    findPlaces: () => found,
    toLocationPoint: () => true,
    getCurrentFloorID: () => 'F2',
  })
})

test('a search for the destination gives it once, with its floor; the next place is only looked at', async () => {
  const panel = new PlacePanel()
  Object.assign(GLOBAL, { STARTX: 9, STARTY: 49, STARTPOINTFLOOR: 'F1' })
  await panel.search('inn', { routeEnd: 'Set As Destination' })
  await panel.pick(panel.state.results[1]!)
  // Bar has no floor, so F2 comes from the faked current floor.
  expect(GLOBAL).toMatchObject({ ENDX: 11, ENDNAME: 'Bar', ENDPOINTFLOOR: 'F2', STARTPOINTFLOOR: 'F1' })
  expect(calls).toContainEqual(['getStartPoint', 9, 49, false])
  expect(panel.state.isShown).toBe(false)
  // With a route end wanted, pick returns before it remembers the place.
  expect(store.getState().histories.mapSearchHistory).toEqual([])

  // Closing has cleared the wanted route end, so this pick shows the place instead of planning
  // with it.
  await panel.search('inn')
  await panel.pick(panel.state.results[0]!)
  expect(GLOBAL.ENDNAME).toBe('Bar')
  expect(panel.state).toMatchObject({ face: 'place', place: { pointName: 'Inn' } })
  await panel.back()
  expect(panel.state).toMatchObject({ face: 'list', keyWords: 'inn', results: [{}, {}] })
})

test('the way to a place begins where the device is; without a position the planned route stays', async () => {
  const panel = new PlacePanel()
  await panel.search('inn')
  await panel.pick(panel.state.results[0]!)
  Object.assign(GLOBAL, { STARTX: 9, ENDNAME: 'Bar' })
  const noPosition = () => Promise.reject(Object.assign(new Error('none'), { code: 'denied' }))
  // The fake calls whatever this variable holds at the time, so the position can be granted later
  // without a new fake.
  let here: () => Promise<object> = noPosition
  fakeService('OMap', { getCurrentLocation: () => here() })
  await panel.navitoHere()
  // The position is asked for before either end is set, so a refusal changes neither and leaves
  // the panel open.
  expect([GLOBAL.STARTX, GLOBAL.ENDNAME, panel.state.isShown]).toEqual([9, 'Bar', true])

  here = async () => ({ longitude: 10.5, latitude: 50.5 })
  await panel.navitoHere()
  expect(GLOBAL).toMatchObject({
    STARTX: 10.5,
    STARTY: 50.5,
    STARTNAME: 'My location',
    ENDX: 10,
    ENDNAME: 'Inn',
    ENDPOINTFLOOR: 'F3',
  })
  expect(panel.state.isShown).toBe(false)
})
