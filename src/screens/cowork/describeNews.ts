/*
 * Puts a short sentence together from two tables, one for the action and one for the kind of
 * object, in the language of the given pack.
 */
import { GeometryType } from '@/bridge/EngineBridge'
import { type GeometryNews, MsgConstant } from '@/conversation'
import type { LanguagePack } from '@/language'

/** What a member did to which kind of object: "Added point". */
export function describeNews(
  { type, geoType }: Pick<GeometryNews, 'type' | 'geoType'>,
  { Friends, Profile, Map_Main_Menu }: LanguagePack,
): string {
  // Each action has a text before the object and one after it, for languages whose verb encloses
  // the object.
  const actions: Record<number, string[]> = {
    [MsgConstant.MSG_COWORK_ADD]: [Friends.SYS_MSG_GEO_ADDED, Friends.SYS_MSG_GEO_ADDED2],
    [MsgConstant.MSG_COWORK_DELETE]: [Friends.SYS_MSG_GEO_DELETED, Friends.SYS_MSG_GEO_DELETED2],
    [MsgConstant.MSG_COWORK_UPDATE]: [Friends.SYS_MSG_GEO_UPDATED, Friends.SYS_MSG_GEO_UPDATED2],
  }
  const kinds: Record<number, string> = {
    [GeometryType.GEOPOINT]: Profile.DATASET_TYPE_POINT,
    [GeometryType.GEOLINE]: Profile.DATASET_TYPE_LINE,
    [GeometryType.GEOREGION]: Profile.DATASET_TYPE_REGION,
    [GeometryType.GEOTEXT]: Profile.DATASET_TYPE_TEXT,
    [GeometryType.GEOGRAPHICOBJECT]: Map_Main_Menu.PLOTTING,
  }
  // An empty second text is left out, so "Added", "point" and "" give "Added point" without a
  // blank at the end. An unknown action or kind adds no words and doesn't throw.
  const [before = '', after] = actions[type] ?? []
  return [before, kinds[geoType] ?? '', ...(after ? [after] : [])].join(' ')
}
