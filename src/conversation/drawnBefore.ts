import { OMap } from '@/bridge/EngineBridge'
import { CoworkSession } from './CoworkSession'
import { DrawnObjects } from './DrawnObjects'
import { isNews, type News } from './GeometryNews'
import type { CoworkEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { tellLeft } from './ownObjects'

/** Characters of one letter: the broker's way takes a million. */
const mostAtOnce = 500_000

let waiting: News[] = []
/** The cowork whose map is open on this device. */
let openFor = ''

/** What became of each object, as far as this device has heard of it: it needn't be on its map yet. */
export const drawnSoFar = (): News[] => [...DrawnObjects.all(), ...waiting]

/** What is to be told, in parts that fit into a letter; at least one, which may be empty. */
export function inLetters(drawn: readonly News[]): News[][] {
  const parts: News[][] = [[]]
  let room = mostAtOnce
  for (const news of drawn) {
    const { length } = JSON.stringify(news)
    if (length > room) {
      parts.push([])
      room = mostAtOnce
    }
    parts.at(-1)!.push(news)
    room -= length
  }
  return parts
}

/** Takes what was drawn before this member came. */
export async function takeDrawn(drawn: readonly CoworkEnvelope[]): Promise<void> {
  const news = drawn.filter(isNews)
  waiting.push(...news)
  // Whatever the user does from now on is later, also while this still comes onto the map.
  for (const { message } of news) DrawnObjects.setClock(message.edited ?? 0)
  await showDrawn()
}

/** The map of the cowork is open: what was drawn before belongs on it. */
export async function showDrawnBefore(): Promise<void> {
  openFor = CoworkSession.coworkId
  await tellLeft().catch((error) => console.warn(`The others may lack what was done last: ${error}`))
  await showDrawn()
}

export function forgetDrawnBefore(): void {
  waiting = []
  openFor = ''
}

async function showDrawn(): Promise<void> {
  const { coworkId } = CoworkSession
  // The map may close while much comes onto it.
  const isOpen = () => coworkId !== '' && coworkId === CoworkSession.coworkId && coworkId === openFor
  while (isOpen() && waiting.length > 0)
    await CoworkSession.inTurn(async () => {
      const news = isOpen() && waiting.shift()
      // It has come as news of its own meanwhile, or tells of what is no longer so: letters can be long on their way.
      if (!news || !DrawnObjects.hear(news) || DrawnObjects.isOutdated(news)) return
      const isSettled = await settle(news).catch(() => false)
      if (!isOpen()) return
      if (!isSettled) return CoworkSession.pushMessage(news)
      CoworkSession.show(news)
      DrawnObjects.settle(news)
    })
}

/** Puts on the map what isn't there yet. True when nobody has to decide about it: what is there changes only by hand. */
async function settle({ message }: News): Promise<boolean> {
  const { type, layerPath, id, geoUserID, geometry, geoType } = message
  const isThere = await OMap.isUserGeometryExist(layerPath, id, geoUserID)
  if (type === MsgConstant.MSG_COWORK_DELETE) return !isThere
  if (isThere) return OMap.isUserGeometryLike(layerPath, id, geoUserID, geometry)
  return geoUserID !== '' && OMap.addUserGeometry(layerPath, id, geoUserID, geometry, geoType)
}
