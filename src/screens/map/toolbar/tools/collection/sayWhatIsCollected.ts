import { type LayerRecord, OCollector } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { store } from '@/store'
import { layerTitle } from '../../../layerTitle'
import { presentWork } from '../../../strip/presentWork'
import { symbolTitle } from '../../symbols/symbolTitle'
import { methodTitle } from './methodTitle'
import { type Kind, wayOf } from './ways'

const shapes = { point: 'POINT', line: 'LINE', region: 'REGION' } as const

/** In the strip above the map: what is collected, the layer that takes it, and the way. */
export function sayWhatIsCollected(mode: number, layer: LayerRecord): void {
  const way = wayOf(mode)
  if (!way) return
  presentWork.say({
    bar: mode,
    kind: layer.type,
    subject: subjectOf(way.kind),
    layer: layerTitle(layer),
    path: layer.path,
    way: methodTitle(way.method),
    hasPositions: way.method.startsWith('gps'),
  })
}

/** Adds how many objects the layer has: whoever submits sees that it has one more. */
export async function sayHowManyAreStored(): Promise<void> {
  const work = presentWork.now()
  const stored = work && (await OCollector.countStored().catch(() => undefined))
  if (work && presentWork.now() === work) presentWork.say({ ...work, stored })
}

/** The template's kind, the symbol, or else the kind of shape. */
function subjectOf(kind: Kind): string {
  const { template, symbol } = store.getState()
  const { name } = template.currentTemplateInfo
  if (name) return String(name)
  const { name: drawnWith } = symbol.currentSymbol
  return drawnWith ? symbolTitle({ name: String(drawnWith) }) : words().Application[shapes[kind]]
}
