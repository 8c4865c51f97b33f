import type { Remote } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import type { DataService, ViewBlock } from '../data/types'
import type { VectorLayer } from '../document/types'
import type { Bounds, CoordinateSystem, Position } from '../geometry/types'
import { askShown } from '../theme/askShown'
import { showsObjects } from '../theme/themeKinds'
import { snap } from './snap'

/** Knows what lies around a finger, with every vertex where it is stored. */
export interface Snapping {
  /** Settles when touches near the position can snap; a busy device isn't waited for. */
  prepare(at: Position, reach: number): Promise<void>
  snapped(at: Position, reach: number): Position
}

/** Ms that a touch waits for what lies around it. */
const longestWait = 120

/** A symbol or a graph stands for the point that it lies on, but for no corner of a line or region. */
const showsPlaces = ({ theme, type }: VectorLayer) =>
  showsObjects(theme) ||
  (type === DatasetType.POINT && (theme?.kind === 'graduatedSymbol' || theme?.kind === 'graph'))

export function createSnapping(
  data: Remote<DataService>,
  layers: () => { layer: VectorLayer; path: string; hidden: number[] }[],
  system: () => CoordinateSystem,
): Snapping {
  let blocks: { block: ViewBlock; hidden: number[] }[] = []
  let known: Bounds | null = null
  let asking: Promise<void> | null = null

  const ask = async ([x, y]: Position, reach: number) => {
    const room = reach * 12
    const bounds = { left: x - room, right: x + room, bottom: y - room, top: y + room }
    const answers = await Promise.allSettled(
      layers()
        .filter(({ layer }) => showsPlaces(layer))
        .map(async ({ layer, path, hidden }) => ({
          block: await askShown(layer, (filter) =>
            data.view({ path, dataset: layer.dataset }, { bounds, crs: system(), pixel: 0, filter }),
          ),
          hidden,
        })),
    )
    blocks = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []))
    known = bounds
  }
  const knows = ([x, y]: Position, reach: number) =>
    known &&
    x - reach > known.left &&
    x + reach < known.right &&
    y - reach > known.bottom &&
    y + reach < known.top

  return {
    async prepare(at, reach) {
      asking ??= ask(at, reach).finally(() => {
        asking = null
      })
      await Promise.race([asking, new Promise((resolve) => setTimeout(resolve, longestWait))])
    },
    snapped(at, reach) {
      if (!knows(at, reach)) this.prepare(at, reach)
      return snap(at, blocks, reach) ?? at
    },
  }
}
