import type { LayerRecord } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { store } from '@/store'
import { workStrip } from '../../../strip/workStrip'
import { methodTitle } from './methodTitle'
import { wayOf } from './ways'

const subjects = { point: 'POINT', line: 'LINE', region: 'REGION' } as const

/** In the strip above the map: the template's kind or the kind of shape, the layer that takes it, and the way. */
export function sayWhatIsCollected(mode: number, layer: LayerRecord): void {
  const way = wayOf(mode)
  if (!way) return
  const { name } = store.getState().template.currentTemplateInfo
  const subject = name ? String(name) : words().Application[subjects[way.kind]]
  workStrip.say({
    work: { bar: mode, kind: layer.type, subject, layer: layer.caption, way: methodTitle(way.method) },
  })
}
