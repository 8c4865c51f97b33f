import { createRoot } from 'react-dom/client'
import type { GuidanceReport } from '../src/bridge/EngineBridge'
import { engine } from '../src/bridge/engine'
import { Guide } from '../src/engine/roads/guidance/Guide'
import type { Way } from '../src/engine/roads/types'
import { position } from '../src/platform/position'
import { GuidanceBar } from '../src/screens/navigation/GuidanceBar'
import './viewPage'

/** To and fro across the middle of the map, by many roads with a thousand corners each. */
const way: Way = {
  length: 400_000,
  steps: Array.from({ length: 20 }, (_, road) => ({
    positions: Array.from({ length: 1001 }, (_, corner) => [
      0.35 + (0.2 * (road % 2 ? 1000 - corner : corner)) / 1000,
      0.4 + road / 200 + (corner % 2) / 2000,
    ]),
    length: 20_000,
    road: `Road ${road}`,
    turn: road === 19 ? 12 : 3,
  })),
}

let guide: Guide | undefined

const guided = {
  /** Leads along the way, with the bar that users see. */
  async start() {
    const session = await engine()
    const place = document.body.appendChild(document.createElement('div'))
    place.style.cssText = 'position:fixed;inset:0;display:flex;pointer-events:none'
    const root = createRoot(place)
    guide = new Guide(
      session,
      { indoor: null, outdoor: way },
      { position, keepScreenOn: () => () => {}, findAnew: async () => null, showFloor: () => {} },
    )
    guide.listeners.report = (report: GuidanceReport | null) =>
      root.render(report && <GuidanceBar report={report} />)
    guide.start('outdoor', true)
    // As much in view as without it.
    session.view!.moveTo({ center: [50_000, 50_000], scale: 500_000 })
    await new Promise((moved) => setTimeout(moved, 500))
    await session.view!.drawn()
  },
  stop: () => guide?.stop(),
}
export type GuidedPage = typeof guided
Object.assign(window, { guided })
