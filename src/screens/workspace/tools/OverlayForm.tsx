/*
 * Edits a draft of an overlay: its kind, the dataset on each side and the method. The parent holds
 * which side is being chosen; while it is set, a dataset list replaces the form, and the drafts
 * survive because they live in this component. The kind decides which datasets fit the source and
 * which methods are offered, whereas the target is a region dataset throughout. Only confirmation
 * passes the settings on.
 */
import { useState } from 'react'
import { DatasetType, type DatasetVector } from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { Toast } from '@/utils/toast'
import { type DatasetRow, vectorOf } from '../datasources'
import type { FormProps } from './AnalystSetting'
import { DatasetChoice } from './DatasetChoice'
import type { OverlayMethod } from './overlayAnalyst'
import { SettingFrame } from './SettingFrame'

const overlayKinds = [
  [DatasetType.POINT, '点/面叠加', '点图层'],
  [DatasetType.LINE, '线/面叠加', '线图层'],
  [DatasetType.REGION, '面/面叠加', '面图层'],
] as const
const methods: [OverlayMethod, string][] = [
  ['clip', '裁剪'],
  ['erase', '擦除'],
  ['intersect', '求交'],
  ['identity', '同一'],
  ['union', '合并'],
  ['update', '更新'],
  ['xOR', '对称差'],
]
/** These need regions on both sides. */
const forRegions: readonly OverlayMethod[] = ['union', 'update', 'xOR']

/**
 * The name travels on the vector itself, so the form can still show it when it is opened again
 * with stored settings.
 */
type Chosen = DatasetVector & { name?: string }

export type OverlaySide = 'source' | 'target'
interface Props extends FormProps {
  /** The side whose dataset is being chosen. */
  asking?: OverlaySide
  ask(side?: OverlaySide): void
}

/** What is laid over what, and in which way. */
export function OverlayForm({ overlaySetting = {}, setOverlaySetting, close, asking, ask, ...props }: Props) {
  const [type, setType] = useState<number>(overlaySetting.overlayType ?? DatasetType.POINT)
  const [method, setMethod] = useState<OverlayMethod>(overlaySetting.method ?? 'clip')
  const [source, setSource] = useState(overlaySetting.datasetVector as Chosen | undefined)
  const [target, setTarget] = useState(overlaySetting.targetDatasetVector as Chosen | undefined)
  // Takes the layer title, the third entry of the matching row, and falls back to the point row
  // for an unknown kind.
  const [, , layer] = overlayKinds.find(([kind]) => kind === type) ?? overlayKinds[0]

  /** What was chosen for another kind doesn't fit any more. */
  function changeType(next: number) {
    setType(next)
    // The target stays, since it is a region dataset for each kind.
    setSource(undefined)
    // A method that is no longer offered must not stay chosen: going from regions to lines turns
    // 'union' into 'clip' but leaves 'erase' alone.
    if (next !== DatasetType.REGION && forRegions.includes(method)) setMethod('clip')
  }
  async function choose({ name, dataset }: DatasetRow) {
    const vector = await vectorOf(dataset)
    // Object.assign writes the name onto the same vector and returns it. If no vector comes back,
    // the side being chosen becomes empty.
    const chosen = vector && Object.assign(vector, { name })
    if (asking === 'source') setSource(chosen)
    else setTarget(chosen)
    // Ends the choosing only after the draft is set, which brings the form back with the new name.
    ask(undefined)
  }
  function confirm() {
    // Both sides are required; the form stays open until they are chosen.
    if (!source || !target) return Toast.show('请选择分析图层')
    setOverlaySetting({
      ...{ datasetVector: source, targetDatasetVector: target },
      ...{ method, overlayType: type },
    })
    close()
    Toast.show('设置成功')
  }
  // The source list is limited to the current kind, the target list to regions.
  if (asking)
    return (
      <DatasetChoice
        {...props}
        title={asking === 'source' ? `${layer}选择` : '面图层选择'}
        type={asking === 'source' ? type : DatasetType.REGION}
        cancel={() => ask(undefined)}
        choose={(row) => void choose(row)}
      />
    )
  return (
    <SettingFrame title="图层选择" confirm={confirm} cancel={close}>
      <Row
        type="radio_group"
        title="缓冲类型"
        radioColumn={1}
        radioArr={overlayKinds.map(([value, title]) => ({ value, title }))}
        defaultValue={type}
        getValue={({ value }) => changeType(Number(value))}
      />
      <Row
        type="text_btn"
        title={layer}
        value={source?.name ?? `${layer}选择`}
        getValue={() => ask('source')}
      />
      <Row
        type="text_btn"
        title="面图层"
        value={target?.name ?? '面图层选择'}
        getValue={() => ask('target')}
      />
      <Row
        type="radio_group"
        title="叠加方式"
        radioColumn={3}
        radioArr={methods
          .filter(([name]) => type === DatasetType.REGION || !forRegions.includes(name))
          .map(([value, title]) => ({ value, title }))}
        defaultValue={method}
        getValue={({ value }) => setMethod(value as OverlayMethod)}
      />
    </SettingFrame>
  )
}
