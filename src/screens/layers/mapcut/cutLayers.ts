import { type ClipLayer, DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { CheckStatus } from '@/constants'
import { isGrid } from '@/utils/isGrid'
import { layerTitle } from '../../map/layerTitle'

const { CHECKED, UN_CHECK, CHECKED_DISABLE, UN_CHECK_DISABLE } = CheckStatus

export type CutOption = 'inRangeStatus' | 'eraseStatus' | 'exactCutStatus'

/** A layer of the map, and what a cut does to it. */
export interface CutLayer extends LayerRecord, Record<CutOption, CheckStatus> {
  isSelected: boolean
  /** Alias of the datasource that gets the result. */
  target: string
}

/** The user's marks have a datasource that takes nothing else. */
export const isTagging = (alias: string) => /^Label_.*#(_\d+|#\d+)?$/.test(alias)

/** Texts and pictures have no parts that could be left out; only grids can be cut along their cells. `other` takes marks. */
export function toCut(layer: LayerRecord, other = ''): CutLayer {
  const alias = layer.datasourceAlias
  const hasCells = isGrid(layer.type)
  const isWhole = hasCells || layer.type === DatasetType.TEXT
  return {
    ...layer,
    caption: layerTitle(layer),
    ...{ isSelected: true, target: isTagging(alias) ? other : alias, inRangeStatus: CHECKED },
    eraseStatus: isWhole ? UN_CHECK_DISABLE : UN_CHECK,
    exactCutStatus: hasCells ? UN_CHECK : CHECKED_DISABLE,
  }
}

export const isOn = (status: CheckStatus) => status === CHECKED || status === CHECKED_DISABLE
export const isFixed = (status: CheckStatus) => status === CHECKED_DISABLE || status === UN_CHECK_DISABLE

/** An option that can't be chosen for this layer stays as it is. */
export const withOption = (layer: CutLayer, option: CutOption, isChosen: boolean): CutLayer =>
  isFixed(layer[option]) ? layer : { ...layer, [option]: isChosen ? CHECKED : UN_CHECK }

export const clipLayer = (layer: CutLayer): ClipLayer => ({
  LayerName: layer.name,
  IsClipInRegion: isOn(layer.inRangeStatus),
  IsErase: isOn(layer.eraseStatus),
  ...(!isFixed(layer.exactCutStatus) && { IsExactClip: isOn(layer.exactCutStatus) }),
  DatasourceTarget: layer.target,
})

/** What is set for all selected layers at once; nothing for what stays as it is. */
export interface CommonSetting extends Partial<Record<CutOption, boolean>> {
  target?: string
}

export function withSetting(layer: CutLayer, { target, ...options }: CommonSetting): CutLayer {
  const set = Object.entries(options) as [CutOption, boolean][]
  const next = set.reduce((last, [option, isChosen]) => withOption(last, option, isChosen), layer)
  return target === undefined ? next : { ...next, target }
}
