import { OMap } from '@/bridge/EngineBridge'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { type Kind, lookOf } from './kinds'

/** What a new node is called: "Attack · Grow", and the next one "Attack · Grow 2". */
export async function nameFor(object: { layerName: string; geoId: number }, kind: Kind): Promise<string> {
  const subject = await titleOf(object.layerName, object.geoId)
  const name = [subject, lookOf(kind).title].filter(Boolean).join(' · ')
  const taken = new Set((await OMap.getAnimationNodeList()).map((node) => node.name))
  let free = name
  for (let number = 2; taken.has(free); number++) free = `${name} ${number}`
  return free
}

/** Empty where nobody has the library any more. */
async function titleOf(layerName: string, geoId: number): Promise<string> {
  const symbol = await OMap.getPlotSymbol(layerName, geoId)
  for (const id of store.getState().template.plotLibIds) {
    if (!symbol || (await OMap.getPlotSymbolLibNameById(Number(id))) !== symbol.library) continue
    const names = (await OMap.getPlotNames(Number(id)))[symbol.code]
    return names?.[GLOBAL.language ?? 'EN'] ?? names?.EN ?? ''
  }
  return ''
}
