import { type NavigationData, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { findLeg } from './findLeg'
import type { NavigationLeg } from './plannedRoute'
import { type NavigationDataSelection, type NavPathInfo, routeOnMap } from './routeOnMap'

/** What came of a search on this device. */
export type RouteResult =
  | { kind: 'found'; route: NavPathInfo; mode: 'INDOOR' | 'OUTDOOR'; legs: NavigationLeg[] }
  /** Nothing on this device covers both points. */
  | { kind: 'uncovered' }
  | { kind: 'failed'; reason: string }

interface Ends {
  startX: number
  startY: number
  endX: number
  endY: number
}

/** Nobody waits longer than this, in ms. */
const timeLimit = 20_000

/**
 * Looks for the way between the start and the destination in the registry: through a building, over roads, or to a door
 * and on from there. Leaves the legs and the kind of the way in the registry. `isAgain` keeps to the data that were
 * used before.
 */
export async function findRoute(isAgain = false): Promise<RouteResult> {
  const { PATH_ANALYSIS_FAILED } = words().Prompt
  const { STARTX: startX, STARTY: startY, ENDX: endX, ENDY: endY } = GLOBAL
  // Legs of a way that was given up would be offered when this one ends.
  GLOBAL.NAV_PARAMS = []
  if (startX === undefined || startY === undefined || endX === undefined || endY === undefined)
    return failed(PATH_ANALYSIS_FAILED)
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<RouteResult>((resolve) => {
    timer = setTimeout(() => resolve(failed(PATH_ANALYSIS_FAILED)), timeLimit)
  })
  const search = searchRoute({ startX, startY, endX, endY }, isAgain).catch((error: unknown) => {
    console.warn(`No way can be looked for: ${error}`)
    return failed(PATH_ANALYSIS_FAILED)
  })
  const result = await Promise.race([search, late])
  clearTimeout(timer)
  if (result.kind === 'found')
    Object.assign(GLOBAL, { CURRENT_NAV_MODE: result.mode, NAV_PARAMS: result.legs })
  return result
}

async function searchRoute(ends: Ends, isAgain: boolean): Promise<RouteResult> {
  const [atStart, atEnd] = await around(ends).catch((error: unknown) => {
    console.warn(`Nobody can say what lies around the two points: ${error}`)
    return [null, null]
  })
  if (!atStart || !atEnd) return failed(words().Profile.GET_DATA_FAILED)
  const choice = choose(atStart, atEnd, await whatIsLeft(routeOnMap.getNavigationDatas()), isAgain)
  routeOnMap.setNavigationDatas(choice.selection)
  const { indoor, outdoor, others, startIndoor, endIndoor } = choice
  if (indoor) return throughBuilding(ends, indoor)
  if (!outdoor) return { kind: 'uncovered' }
  // From one building into another: nobody knows the way through both.
  if (startIndoor && endIndoor) return failed(words().Prompt.PATH_ANALYSIS_FAILED)
  const over = (network: NavigationData) => {
    if (startIndoor) return outOfBuilding(ends, startIndoor, network)
    return endIndoor ? intoBuilding(ends, network, endIndoor) : overRoads(ends, network)
  }
  const result = await over(outdoor)
  // Another network that reaches both points may have the road that this one lacks.
  for (const network of result.kind === 'failed' ? others : []) {
    const next = await over(network)
    if (next.kind !== 'found') continue
    routeOnMap.setNavigationDatas({ ...choice.selection, currentDataset: network })
    return next
  }
  return result
}

async function around({ startX, startY, endX, endY }: Ends) {
  const atStart: NavigationData[] = await OMap.getPointBelongs(startX, startY)
  const atEnd: NavigationData[] = await OMap.getPointBelongs(endX, endY)
  return [atStart, atEnd]
}

/** The entries of one list whose names the other has, too. */
export function getSameInfoFromArray(
  one: readonly NavigationData[] = [],
  other: readonly NavigationData[] = [],
): NavigationData[] {
  return one.flatMap((entry) => other.filter(({ name }) => name === entry.name).map(() => ({ ...entry })))
}

/**
 * What somebody has selected, without data that were deleted since. Whoever chose among networks, or buildings, and has none of
 * these left has no choice any more: otherwise no way would ever be found again.
 */
async function whatIsLeft(selected: NavigationDataSelection): Promise<NavigationDataSelection> {
  const { selectedDatasources, selectedDatasets } = selected
  if (selected.isAutomatic || !(selectedDatasources.length + selectedDatasets.length)) return selected
  const [indoor, outdoor] = await OMap.getAllNavData()
  const left = [
    getSameInfoFromArray(selectedDatasources, indoor.data),
    getSameInfoFromArray(selectedDatasets, outdoor.data),
  ]
  const isEmptied = [selectedDatasources, selectedDatasets].some((all, n) => all.length && !left[n].length)
  return { ...selected, selectedDatasources: left[0], selectedDatasets: left[1], isAutomatic: isEmptied }
}

interface Choice {
  /** Knows both points. */
  indoor?: NavigationData
  outdoor?: NavigationData
  /** More road networks that know both points. */
  others: NavigationData[]
  startIndoor?: NavigationData
  endIndoor?: NavigationData
  selection: NavigationDataSelection
}

/** Which data the way is looked for in. Where the user has selected some, no others are used. */
export function choose(
  atStart: readonly NavigationData[],
  atEnd: readonly NavigationData[],
  selected: NavigationDataSelection,
  isAgain: boolean,
): Choice {
  const { selectedDatasources, selectedDatasets } = selected
  const isEmpty = !selectedDatasources.length && !selectedDatasets.length
  // What the last search has chosen by itself binds nobody.
  const isSelected = isEmpty ? isAgain : !selected.isAutomatic
  const indoorOf = (all: readonly NavigationData[]) => all.filter(({ isIndoor }) => isIndoor)
  const outdoorOf = (all: readonly NavigationData[]) => all.filter(({ isIndoor }) => !isIndoor)
  let indoor = getSameInfoFromArray(indoorOf(atStart), indoorOf(atEnd))
  let outdoor = getSameInfoFromArray(outdoorOf(atStart), outdoorOf(atEnd))
  if (isSelected) {
    indoor = getSameInfoFromArray(indoor, selectedDatasources)
    outdoor = getSameInfoFromArray(outdoor, selectedDatasets)
  }
  const nothing = { currentDatasource: [], currentDataset: {} }
  const keep = (used: Partial<NavigationDataSelection>, found: Partial<NavigationDataSelection>) => ({
    ...{ selectedDatasources: [], selectedDatasets: [], isAutomatic: true, ...nothing, ...found },
    ...(isSelected && { selectedDatasources, selectedDatasets, isAutomatic: isEmpty }),
    ...used,
  })
  if (indoor.length)
    return {
      ...{ indoor: indoor[0], others: [] },
      selection: keep({ currentDatasource: indoor }, { selectedDatasources: indoor }),
    }
  if (!outdoor.length) return { others: [], selection: keep({}, {}) }
  const usesBuildings = !isSelected || selectedDatasources.length > 0
  const [startIndoor, endIndoor] = [atStart, atEnd].map((all) =>
    usesBuildings ? indoorOf(all)[0] : undefined,
  )
  const buildings = [startIndoor, endIndoor].filter((entry) => entry !== undefined)
  return {
    ...{ outdoor: outdoor[0], others: outdoor.slice(1), startIndoor, endIndoor },
    selection: keep(
      { currentDatasource: buildings, currentDataset: outdoor[0] },
      { selectedDatasources: buildings, selectedDatasets: outdoor },
    ),
  }
}

async function throughBuilding(ends: Ends, { datasourceName }: NavigationData): Promise<RouteResult> {
  const { STARTPOINTFLOOR, ENDPOINTFLOOR } = GLOBAL
  const floors = { startFloor: STARTPOINTFLOOR, endFloor: ENDPOINTFLOOR }
  const leg = { ...ends, ...floors, datasourceName, isIndoor: true, hasNaved: true }
  if (!(await findLeg(leg))) return failed(words().Prompt.PATH_ANALYSIS_FAILED)
  return found('INDOOR')
}

async function overRoads(ends: Ends, network: NavigationData): Promise<RouteResult> {
  if (!(await findLeg(roadLeg(ends, network, true)))) return failed(words().Application.NO_ROAD_THERE)
  return found('OUTDOOR')
}

async function outOfBuilding(
  ends: Ends,
  { datasourceName }: NavigationData,
  network: NavigationData,
): Promise<RouteResult> {
  const door = await doorOf(ends, datasourceName)
  if (!door) return { kind: 'uncovered' }
  const inside: NavigationLeg = {
    ...{ startX: ends.startX, startY: ends.startY, endX: door.x, endY: door.y },
    ...{ isIndoor: true, hasNaved: true, datasourceName },
    ...{ startFloor: GLOBAL.STARTPOINTFLOOR || door.floorID, endFloor: door.floorID },
  }
  const outside = roadLeg({ ...ends, startX: door.x, startY: door.y }, network, false)
  // Nobody is led to a door behind which there is no road.
  if (!(await findLeg(outside))) return failed(words().Application.NO_ROAD_THERE)
  if (!(await findLeg(inside))) {
    await OMap.clearPoint()
    return failed(words().Prompt.PATH_ANALYSIS_FAILED)
  }
  await OMap.addLineOnTrackingLayer(door, { x: ends.endX, y: ends.endY })
  return found('INDOOR', [inside, outside])
}

async function intoBuilding(
  ends: Ends,
  network: NavigationData,
  { datasourceName }: NavigationData,
): Promise<RouteResult> {
  const door = await doorOf(ends, datasourceName)
  if (!door) return { kind: 'uncovered' }
  const outside = roadLeg({ ...ends, endX: door.x, endY: door.y }, network, true)
  const inside: NavigationLeg = {
    ...{ startX: door.x, startY: door.y, endX: ends.endX, endY: ends.endY },
    ...{ isIndoor: true, hasNaved: false, datasourceName },
    ...{ startFloor: door.floorID, endFloor: GLOBAL.ENDPOINTFLOOR || door.floorID },
  }
  await OMap.getStartPoint(ends.startX, ends.startY, false)
  await OMap.getEndPoint(ends.endX, ends.endY, false)
  if (!(await findLeg(outside))) return failed(words().Application.NO_ROAD_THERE)
  await OMap.addLineOnTrackingLayer(door, { x: ends.endX, y: ends.endY })
  return found('OUTDOOR', [outside, inside])
}

const roadLeg = (ends: Ends, network: NavigationData, hasNaved: boolean): NavigationLeg => {
  const { datasourceName, datasetName, modelFileName } = network
  return { ...ends, isIndoor: false, hasNaved, datasourceName, datasetName, modelFileName }
}

async function doorOf(ends: Ends, datasourceName: string) {
  const door = await OMap.getDoorPoint({ ...ends, datasourceName })
  return door?.x && door.y && door.floorID ? door : undefined
}

async function found(mode: 'INDOOR' | 'OUTDOOR', legs: NavigationLeg[] = []): Promise<RouteResult> {
  const isIndoor = mode === 'INDOOR'
  const pathLength = await OMap.getNavPathLength(isIndoor)
  const path = await OMap.getPathInfos(isIndoor)
  return { kind: 'found', route: { path, pathLength }, mode, legs }
}

const failed = (reason: string): RouteResult => ({ kind: 'failed', reason })
