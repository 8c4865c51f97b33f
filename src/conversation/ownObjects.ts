import { type GeometryKind, OMap, type StoredObject } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { Toast } from '@/utils/toast'
import { CoworkSession } from './CoworkSession'
import { me } from './currentUser'
import { DrawnObjects } from './DrawnObjects'
import type { GeometryNews, News } from './GeometryNews'
import { MsgConstant } from './MsgConstant'
import { oweLetter } from './owedToCowork'

type Layer = Pick<StoredObject['layerInfo'], 'path' | 'name' | 'caption'>
type Fields = StoredObject['fieldInfo']

type Deed = Pick<StoredObject, 'done' | 'fieldInfo' | 'id' | 'geometryType'> & { layerInfo: Layer }

/** When something was done: by this device's clock, and by the one that all members share. */
interface Moment {
  time: number
  edited: number
}
const now = (): Moment => ({ time: Date.now(), edited: DrawnObjects.moment() })

/** What was done and isn't owed to the others yet: the page may end before. */
const records = browserKeyValueStore('coworkDeeds')
/** Those of this page. */
const underWay = new Set<string>()

/** Tells the other members of every object that the user draws, changes or deletes on the open map. */
export function reportObjects(): void {
  OMap.addGeometryStoredListener(({ done, layerInfo, fieldInfo, id, geometryType }) => {
    const { path, name, caption } = layerInfo
    void tell({ done, layerInfo: { path, name, caption }, fieldInfo, id, geometryType }, now())
  })
}

async function tell(deed: Deed, moment: Moment): Promise<void> {
  const { done, layerInfo, fieldInfo, id, geometryType } = deed
  const key = `${CoworkSession.coworkId} ${moment.edited}`
  underWay.add(key)
  const kept = records.set(key, { deed, moment }).catch(() => {})
  if (done === 'added') await onGeometryAdd(layerInfo, moment)
  else if (done === 'edited') await onGeometryEdit(layerInfo, fieldInfo, id, geometryType, moment)
  else await onGeometryDelete(layerInfo, fieldInfo, id, geometryType, moment)
  await kept
  await records.remove(key).catch(() => {})
  underWay.delete(key)
}

/** Tells what was done just before the former page ended. The map of the cowork is open again. */
export async function tellLeft(): Promise<void> {
  for (const key of (await records.keys()).sort()) {
    if (underWay.has(key)) continue
    const left = await records.get<{ deed: Deed; moment: Moment }>(key)
    const isMeant = left && key.startsWith(`${CoworkSession.coworkId} `) && (await isStillThere(left.deed))
    if (isMeant) await tell(left.deed, left.moment)
    else await records.remove(key)
  }
}

const isStillThere = async ({ done, layerInfo, id }: Deed): Promise<boolean> =>
  done !== 'added' || OMap.noteAddedGeometry(layerInfo.path, id)

/** Fulfilled when all that was done until now is on its way. */
export async function stopReporting(): Promise<void> {
  await CoworkSession.inTurn(() => {})
  OMap.removeGeometryStoredListener()
}

export const onGeometryAdd = (layer: Layer, moment = now()): Promise<void> =>
  report(MsgConstant.MSG_COWORK_ADD, layer, moment, async () => {
    const { userId } = me()
    const { geoID, geoType, geometry } = await OMap.getUserAddGeometry(layer.path, userId)
    return { id: geoID, geoUserID: userId, geometry, geoType }
  })

export const onGeometryEdit = (
  layer: Layer,
  fields: Fields,
  id: number,
  geoType: GeometryKind,
  moment = now(),
): Promise<void> =>
  report(MsgConstant.MSG_COWORK_UPDATE, layer, moment, async () => ({
    ...keyOf(fields, id),
    geometry: await OMap.getUserEditGeometry(layer.path, id),
    geoType,
  }))

export const onGeometryDelete = (
  layer: Layer,
  fields: Fields,
  id: number,
  geoType: GeometryKind,
  moment = now(),
): Promise<void> =>
  report(MsgConstant.MSG_COWORK_DELETE, layer, moment, async () => ({
    ...keyOf(fields, id),
    geometry: null,
    geoType,
  }))

function report(
  type: number,
  { path: layerPath, name: layerName, caption }: Layer,
  // What goes out late was done at this moment all the same.
  { time, edited }: Moment,
  read: () => Promise<Omit<GeometryNews, 'type' | 'layerPath' | 'layerName' | 'caption'>>,
): Promise<void> {
  const { coworkId } = CoworkSession
  return CoworkSession.inTurn(async () => {
    const message = { type, layerPath, layerName, caption, ...(await read()), edited }
    if (CoworkSession.coworkId === coworkId)
      note({ type: MsgConstant.MSG_COWORK, time, user: self(coworkId), message })
    // Once it is over nobody else hears of it, but it still counts against what they did before.
    if (coworkId && !(await oweLetter({ coworkId, message, time })))
      Toast.show(words().Application.COWORK_TOO_LARGE)
  }).catch((error: unknown) => console.warn(`The others don't hear of an object: ${error}`))
}

function self(groupID: string): News['user'] {
  const { userId: id, nickname: name } = me()
  return { id, name, groupID }
}

function note(news: News): void {
  DrawnObjects.hear(news)
  CoworkSession.show(news)
}

/** Under what the members know an object: its own number until somebody draws in a cowork. */
function keyOf(fields: Fields, id: number): { id: number; geoUserID: string } {
  const value = (name: string) => fields.find((field) => field.name === name)?.value
  return { id: Number(value('geoID') ?? id), geoUserID: String(value('userID') ?? '') }
}
