/*
 * Checks which data a route search picks and how it goes on when a network fails, was deleted, or
 * old legs are left over. The table and the test after it call choose directly; the remaining
 * tests run findRoute against a faked engine. Those share GLOBAL and routeOnMap, so what one of
 * them sets reaches the next unless it is replaced or reset.
 */
import { expect, test } from 'vitest'
import type { NavigationData } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { GLOBAL } from '@/utils/GLOBAL'
import { choose, findRoute } from './findRoute'
import { type NavigationDataSelection, routeOnMap } from './routeOnMap'

/**
 * The choice goes by name and isIndoor. The datasource bears the same name so that a fake can tell
 * which network was opened.
 */
const entry = (name: string, isIndoor: boolean): NavigationData => ({
  ...{ name, isIndoor, datasourceName: name, datasetName: '', modelFileName: '' },
})
const [mall, school, town, region] = [
  entry('Mall', true),
  entry('School', true),
  entry('Town', false),
  entry('Region', false),
]
const nothing: NavigationDataSelection = {
  ...{ selectedDatasources: [], selectedDatasets: [], currentDatasource: [], currentDataset: {} },
}
/**
 * Leaves isAutomatic out, so a selection that is not empty counts as made by the user.
 */
const chosen = (indoor: NavigationData[], outdoor: NavigationData[]) => ({
  ...{ ...nothing, selectedDatasources: indoor, selectedDatasets: outdoor },
})

// The columns are the title, the data around the start and around the destination, the selection,
// isAgain, and the expected choice.
test.each<[string, NavigationData[], NavigationData[], NavigationDataSelection, boolean, object]>([
  ['through the building that knows both', [mall, town], [mall, town], nothing, false, { indoor: mall }],
  ['over roads', [town], [region, town], nothing, false, { outdoor: town }],
  ['to the door of a building', [town], [mall, town], nothing, false, { outdoor: town, endIndoor: mall }],
  ['nowhere without common data', [town], [region], nothing, false, { outdoor: undefined }],
  [
    'over selected roads alone',
    [mall, town, region],
    [school, town, region],
    chosen([], [region]),
    false,
    { outdoor: region, startIndoor: undefined, endIndoor: undefined },
  ],
  ['nowhere in what was not selected', [town], [town], chosen([mall], []), false, { outdoor: undefined }],
  [
    'into a building also after a way that needed none',
    [town],
    [mall, town],
    { ...chosen([], [town]), isAutomatic: true },
    false,
    { outdoor: town, endIndoor: mall },
  ],
  ['online again from a way that was found online', [town], [town], nothing, true, { outdoor: undefined }],
])('a way leads %s', (_, atStart, atEnd, selection, isAgain, expected) => {
  // In the last row nothing is selected but isAgain is true, so the empty selection is binding:
  // Town is filtered out and no network remains.
  const choice = choose(atStart, atEnd, selection, isAgain)
  const { indoor, outdoor, startIndoor, endIndoor } = choice
  expect({ indoor, outdoor, startIndoor, endIndoor }).toMatchObject(expected)
})

test('what a search has taken by itself is told, and what was selected stays selected', () => {
  // Mall lies only at the start, so it is no common building but the one to be left, and is told
  // as current beside the network.
  expect(choose([mall, town], [town], nothing, false).selection).toEqual({
    ...{ selectedDatasources: [mall], selectedDatasets: [town], currentDatasource: [mall] },
    ...{ currentDataset: town, isAutomatic: true },
  })
  // With networks alone selected, buildings stay out of use although Mall lies at the start.
  const selected = chosen([], [town])
  expect(choose([mall, town], [town], selected, false).selection).toMatchObject({
    ...{ selectedDatasources: [], selectedDatasets: [town], currentDatasource: [], isAutomatic: false },
  })
})

test('a network that lacks the road leaves the search to the next one', async () => {
  // beginNavigation gets coordinates alone, so the fake remembers the network from the call before
  // it.
  let opened = ''
  fakeService('OMap', {
    getPointBelongs: () => [region, town],
    startNavigation: ({ datasourceName }: NavigationData) => {
      opened = datasourceName
      return true
    },
    // Region comes first and fails, which sends the search on to Town.
    beginNavigation: () => opened === 'Town',
  })
  Object.assign(GLOBAL, { STARTX: 1, STARTY: 1, ENDX: 3, ENDY: 3 })
  expect(await findRoute()).toMatchObject({ kind: 'found' })
  // The network that led to the destination is stored, not the one tried first.
  expect(routeOnMap.getNavigationDatas().currentDataset).toEqual(town)
})

test('a network that was selected and then deleted leaves the search to those that are left', async () => {
  fakeService('OMap', {
    getAllNavData: () => [{ data: [mall] }, { data: [town] }],
    getPointBelongs: () => [town],
    beginNavigation: () => true,
  })
  // Mall still exists, but of the networks nothing is left. One emptied kind is enough to make the
  // selection automatic, so Town may be used.
  routeOnMap.setNavigationDatas(chosen([mall], [region]))
  Object.assign(GLOBAL, { STARTX: 1, STARTY: 1, ENDX: 3, ENDY: 3 })
  expect(await findRoute()).toMatchObject({ kind: 'found' })
  // Keeps this selection from reaching the tests that follow.
  routeOnMap.setNavigationDatas()
})

test('legs of a route that was given up are not offered when the next one ends', async () => {
  const calls = fakeService('OMap', {
    // Only the destination lies in a building, so the way goes over Town to the door, and there is
    // no second network to try.
    getPointBelongs: (x: number) => (x === 1 ? [town] : [town, mall]),
    getDoorPoint: () => ({ x: 2, y: 2, floorID: 'F1' }),
    beginNavigation: () => false,
  })
  // The leg stands for what an earlier route left behind.
  Object.assign(GLOBAL, { STARTX: 1, STARTY: 1, ENDX: 3, ENDY: 3, NAV_PARAMS: [{ hasNaved: false }] })
  expect(await findRoute()).toMatchObject({ kind: 'failed' })
  expect(GLOBAL.NAV_PARAMS).toEqual([])
  // Shows that the failure came from looking for the road, not from an earlier exit.
  expect(calls.map(([name]) => name)).toContain('beginNavigation')
})
