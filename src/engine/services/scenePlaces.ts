/*
 * Searches the datasets of the scene and the open workspace for places, then draws one found place
 * or the road way between two of them. A search stores its result for the listener and for later
 * picks by index; picked places are kept apart from that list, so a newer search leaves them
 * alone. Routing needs both ends picked first, tries the road networks one after another, and
 * lifts the result onto the ground before drawing. Way and single place share one drawing group,
 * so each replaces the other.
 */
import type { FileService } from '@/platform/files/files'
import type { DatasourceInfo, FoundPlace, PlaceQuery } from '../data/types'
import type { Position } from '../geometry/types'
import { findPlacesIn } from '../places/findPlacesIn'
import { createNetworksAt } from '../roads/networksAt'
import type { Way } from '../roads/types'
import { besideRoads } from '../roads/WayFinder'
import { wayOf } from '../roads/wayOf'
import type { Drawing } from '../scene/Drawing'
import type { SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import { createSideWork } from '../worker/sideWork'
import type { SceneTools } from './SceneTools'

/** A found place as lists show it. */
export interface ScenePlace {
  pointName: string
  x: number
  y: number
  address: string
  /** From the middle of the scene, as a text. */
  distance: string
}

/**
 * The order counts: the first name is where the way starts, the second where it ends.
 */
const ends = ['firstPoint', 'secondPoint']
const [startColor, endColor, wayColor] = ['#2E9E4F', '#E53935', '#1E6FFF']
const mostPlaces = 50

/** What is where in the scene, and the way from one place to another. */
export function createScenePlaceOperations(
  session: DeviceSession,
  scene: SceneSession,
  tools: SceneTools,
  files: FileService,
  sideWork = createSideWork(session.data, files),
) {
  const { data } = session
  const networksAt = createNetworksAt(session, files, sideWork)
  tools.onEnd(() => tools.draw('way', []))
  // Does nothing until a listener is set, so a search before that still fills the list.
  let tell: (places: ScenePlace[]) => void = () => {}
  let found: ScenePlace[] = []
  // Number of the latest search; a slower, older one compares it and drops its result.
  let searches = 0
  const chosen = new Map<string, ScenePlace>()

  const stage = () => {
    if (!scene.stage) throw new Error('No scene is on the screen')
    return scene.stage
  }
  /** The data files of the scene and of the open workspace. */
  const datasources = async (): Promise<DatasourceInfo[]> => {
    const own = (scene.document?.layers ?? []).flatMap(({ source }) =>
      'data' in source ? [source.data.path] : [],
    )
    // A file used by both a layer and the workspace is read once, otherwise its places would be
    // found twice.
    const paths = [...new Set([...own, ...session.datasources.values()])]
    // One datasource that can't be read is left out instead of failing the whole search.
    const infos = await Promise.allSettled(paths.map((path) => data.datasource(path)))
    return infos.flatMap((info) => (info.status === 'fulfilled' ? [info.value] : []))
  }
  const findPlaces = async (query: PlaceQuery): Promise<FoundPlace[]> => {
    const datasets = (await datasources()).flatMap(({ path, datasets }) =>
      datasets.filter(({ raster }) => !raster).map(async ({ name }) => ({ path, dataset: name })),
    )
    return findPlacesIn(data, datasets, query)
  }
  const pin = ({ pointName }: Pick<ScenePlace, 'pointName'>, place: Position, color: string): Drawing => ({
    ...{ kind: 'point', positions: [place], text: pointName, color },
  })
  /** With the heights of the ground there, wherever the camera is. */
  const onGround = async (places: readonly Position[]): Promise<Position[]> => {
    const { groundBelow } = await import('../scene/groundBelow')
    const ground = await groundBelow(data, scene.document, places)
    // Keeps count and order of the places, which callers rely on when they take the result apart.
    // Where no ground height is known, 0 is used.
    return places.map(([x, y]) => [x, y, ground?.heightAt([x, y]) || 0])
  }
  const findWay = async (from: Position, to: Position): Promise<Way | null> => {
    // The first network that joins both places wins, even if a later one had a shorter way. One
    // without a road near either end is passed over.
    for await (const network of networksAt([from, to], await datasources())) {
      const [start, end] = [from, to].map((place) => network.nearest(place, besideRoads))
      const way = start && end && network.path(start, end)
      if (way) return wayOf(way, network.about.isOnEarth)
    }
    return null
  }

  return {
    findPlaces,
    async initPointSearch() {
      found = []
      chosen.clear()
      tools.draw('way', [])
      return true
    },
    async setPointSearchListener({ callback }: { callback(places: ScenePlace[]): void }) {
      tell = callback
      return true
    },
    /** The listener gets what was found, also when that is nothing. */
    async pointSearch(text: string) {
      const [x, y] = stage().middle()
      const now = ++searches
      const places = await findPlaces({ text, near: [x, y], limit: mostPlaces })
      // Who types on has asked for something else meanwhile.
      if (now !== searches) return true
      // Metres are rounded down and kilometres get two decimals: 652.9 becomes 652m, exactly 1000
      // stays 1000m, and 35850 becomes 35.85km.
      found = places.map(({ name, address, location, distance }) => ({
        ...{ pointName: name, ...location, address },
        distance: distance > 1000 ? `${(distance / 1000).toFixed(2)}km` : `${Math.floor(distance)}m`,
      }))
      tell(found)
      return true
    },
    async savePoint(index: number, end: string) {
      // An index outside the latest result or an unknown end changes nothing, so the earlier pick
      // stays.
      if (!found[index] || !ends.includes(end)) return false
      chosen.set(end, found[index])
      return true
    },
    /** Draws the way between both places over the roads. False when there is none. */
    async navigationLine() {
      const [from, to] = ends.map((end) => chosen.get(end))
      const way = from && to && (await findWay([from.x, from.y], [to.x, to.y]))
      // Leaves before anything is drawn, so an earlier way remains on the screen.
      if (!way) return false
      const line = way.steps.flatMap(({ positions }) => positions)
      // Both places go in front of the line so that one ground lookup serves them all: a line of 3
      // positions gives 5 points, of which the first two become pins.
      const [start, end, ...positions] = await onGround([[from.x, from.y], [to.x, to.y], ...line])
      tools.draw('way', [
        { kind: 'line', positions, color: wayColor },
        pin(from, start, startColor),
        pin(to, end, endColor),
      ])
      ;(await tools.hands()).show([start, end, ...positions])
      return true
    },
    async toLocationPoint(place: Pick<ScenePlace, 'pointName' | 'x' | 'y'>) {
      // Coordinates that arrive as text are turned into numbers; what can't be read as one becomes
      // NaN and is refused below.
      const at: Position = [Number(place.x), Number(place.y)]
      if (!at.every(Number.isFinite)) return false
      const [ground] = await onGround([at])
      tools.draw('way', [pin(place, ground, endColor)])
      ;(await tools.hands()).show([ground])
      return true
    },
  }
}
