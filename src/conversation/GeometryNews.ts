import type { GeometryKind } from '@/bridge/EngineBridge'
import type { CoworkEnvelope } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'

/** What a member did to an object, as it travels. */
export interface GeometryNews {
  type: number
  layerPath: string
  layerName: string
  caption: string
  id: number
  /** Who drew it; empty for what was there before. */
  geoUserID: string
  geometry: unknown
  geoType: GeometryKind
  /** When, in milliseconds by the clock that all members share. Older versions don't say it. */
  edited?: number
}

/** A letter of a cowork that tells of an object. */
export type News = CoworkEnvelope & { message: GeometryNews }

const objectNews: readonly number[] = [
  MsgConstant.MSG_COWORK_ADD,
  MsgConstant.MSG_COWORK_UPDATE,
  MsgConstant.MSG_COWORK_DELETE,
]

/** Whoever has drawn an object adds it as their own. */
export function isNews(envelope: CoworkEnvelope): envelope is News {
  const { type, layerPath, id, geoUserID, edited } = envelope.message
  return (
    objectNews.includes(type) &&
    typeof layerPath === 'string' &&
    Number.isSafeInteger(id) &&
    typeof geoUserID === 'string' &&
    (edited === undefined || Number.isSafeInteger(edited)) &&
    (type !== MsgConstant.MSG_COWORK_ADD || geoUserID === envelope.user.id)
  )
}
