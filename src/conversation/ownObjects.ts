import { type GeometryKind, OMap, type StoredObject } from '@/bridge/EngineBridge'
import { getLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { CoworkSession } from './CoworkSession'
import { me } from './currentUser'
import { DrawnObjects } from './DrawnObjects'
import type { GeometryNews, News } from './GeometryNews'
import { MsgConstant } from './MsgConstant'
import { oweLetter } from './owedToCowork'

type Layer = Pick<StoredObject['layerInfo'], 'path' | 'name' | 'caption'>
type Fields = StoredObject['fieldInfo']

/** Tells the other members of every object that the user draws, changes or deletes on the open map. */
export function reportObjects(): void {
  OMap.addGeometryStoredListener(({ done, layerInfo, fieldInfo, id, geometryType }) => {
    if (done === 'added') void onGeometryAdd(layerInfo)
    else if (done === 'edited') void onGeometryEdit(layerInfo, fieldInfo, id, geometryType)
    else void onGeometryDelete(layerInfo, fieldInfo, id, geometryType)
  })
}
/** Fulfilled when all that was done until now is on its way. */
export async function stopReporting(): Promise<void> {
  await CoworkSession.inTurn(() => {})
  OMap.removeGeometryStoredListener()
}

export const onGeometryAdd = (layer: Layer): Promise<void> =>
  report(MsgConstant.MSG_COWORK_ADD, layer, async () => {
    const { userId } = me()
    const { geoID, geoType, geometry } = await OMap.getUserAddGeometry(layer.path, userId)
    return { id: geoID, geoUserID: userId, geometry, geoType }
  })

export const onGeometryEdit = (
  layer: Layer,
  fields: Fields,
  id: number,
  geoType: GeometryKind,
): Promise<void> =>
  report(MsgConstant.MSG_COWORK_UPDATE, layer, async () => ({
    ...keyOf(fields, id),
    geometry: await OMap.getUserEditGeometry(layer.path, id),
    geoType,
  }))

export const onGeometryDelete = (
  layer: Layer,
  fields: Fields,
  id: number,
  geoType: GeometryKind,
): Promise<void> =>
  report(MsgConstant.MSG_COWORK_DELETE, layer, async () => ({
    ...keyOf(fields, id),
    geometry: null,
    geoType,
  }))

function report(
  type: number,
  { path: layerPath, name: layerName, caption }: Layer,
  read: () => Promise<Omit<GeometryNews, 'type' | 'layerPath' | 'layerName' | 'caption'>>,
): Promise<void> {
  const { coworkId } = CoworkSession
  // What goes out late was done now all the same.
  const [time, edited] = [Date.now(), DrawnObjects.moment()]
  return CoworkSession.inTurn(async () => {
    if (!coworkId) return
    const message = { type, layerPath, layerName, caption, ...(await read()), edited }
    if (CoworkSession.coworkId === coworkId)
      note({ type: MsgConstant.MSG_COWORK, time, user: self(coworkId), message })
    if (!(await oweLetter({ coworkId, message, time })))
      Toast.show(getLanguage(GLOBAL.language).Application.COWORK_TOO_LARGE)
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
