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
  /** Milliseconds between the two frames furthest apart, of so many. */
  slowestFrame: (count: number) =>
    new Promise<number>((resolve) => {
      let [slowest, last, left] = [0, performance.now(), count]
      const frame = (now: number) => {
        slowest = Math.max(slowest, now - last)
        last = now
        if (--left > 0) requestAnimationFrame(frame)
        else resolve(slowest)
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
