import { Action, DatasetType, OCollector, OMap, OVCollectorType } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { showMap } from './parts/showMap'

/** What fingers and walks do to the data, in a page that has nothing but the map. */
const fingers = {
  OMap,
  OCollector,
  Action,
  DatasetType,
  OVCollectorType,
  engine,
  /** Puts the map on the page and shows the account's datasource "Field", which the first call makes. */
  async openField(): Promise<void> {
    await showMap()
    const session = await engine()
    const server = `${session.account}/Data/Datasource/Field.pqb`
    await session.data.createDatasource(server).catch((error) => {
      if (error.name !== 'Exists') throw error
    })
    await session.openDatasource('Field', server)
  },
  /** Milliseconds from frame to frame while so many are drawn; few that take longer, as on a busy machine, don't count. */
  usualFrame: (count: number) =>
    new Promise<number>((resolve) => {
      const frames: number[] = []
      let last = performance.now()
      const frame = (now: number) => {
        frames.push(now - last)
        last = now
        if (frames.length < count) requestAnimationFrame(frame)
        else resolve(frames.sort((a, b) => a - b)[Math.floor(count / 2)]!)
      }
      requestAnimationFrame(frame)
    }),
  /** Where places of the map lie on the screen once it rests. */
  async onScreen(places: number[][]): Promise<{ x: number; y: number }[]> {
    const { view } = await engine()
    await view!.drawn()
    return places.map((place) => view!.toScreen(place))
  },
}
export type Fingers = typeof fingers
;(window as unknown as { fingers: Fingers }).fingers = fingers
