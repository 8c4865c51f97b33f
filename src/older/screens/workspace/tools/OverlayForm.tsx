/*
 * Lets the user set up an overlay: the kind of the source, the two datasets and the method. The
 * choices live in local state, which begins with the stored setting and reaches setOverlaySetting
 * only on confirming. Which side is being chosen is the owner's state: ask changes it, and while
 * asking is set the form gives way to a DatasetChoice. As the component stays mounted meanwhile,
 * the other choices are still there when the form returns.
 */
import { useState } from 'react'
import { DatasetType, type DatasetVector } from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { type DatasetRow, vectorOf } from '../datasources'
import type { FormProps } from './AnalystSetting'
import { DatasetChoice } from './DatasetChoice'
import type { OverlayMethod } from './overlayAnalyst'
import { SettingFrame } from './SettingFrame'

/**
 * Each entry holds the source's kind, the word for that kind and the word for its layer. The other
 * side is made of regions in all three.
 */
const overlayKinds = [
  [DatasetType.POINT, 'POINT_ON_REGION', 'POINT_LAYER'],
  [DatasetType.LINE, 'LINE_ON_REGION', 'LINE_LAYER'],
  [DatasetType.REGION, 'REGION_ON_REGION', 'REGION_LAYER'],
] as const
const methods = [
  ['clip', 'CLIP'],
  ['erase', 'ERASE'],
  ['intersect', 'INTERSECT'],
  ['identity', 'IDENTITY'],
  ['union', 'UNION'],
  ['update', 'UPDATE'],
  ['xOR', 'XOR'],
] as const satisfies [OverlayMethod, string][]
/** Such a word leaves room for one more beside it on a phone. */
const longWord = /\p{L}{8}/u
/** These need regions on both sides. */
const forRegions: readonly OverlayMethod[] = ['union', 'update', 'xOR']

/**
 * The name is put on the vector by choose, so that the form can show it.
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
  const { Workspace_Tools, Prompt, Analyst_Methods } = words()
  const [type, setType] = useState<number>(overlaySetting.overlayType ?? DatasetType.POINT)
  const [method, setMethod] = useState<OverlayMethod>(overlaySetting.method ?? 'clip')
  const [source, setSource] = useState(overlaySetting.datasetVector as Chosen | undefined)
  const [target, setTarget] = useState(overlaySetting.targetDatasetVector as Chosen | undefined)
  // The word also gives the key of the prompt: for lines, LINE_LAYER leads to CHOOSE_LINE_LAYER.
  // An unknown kind falls back to the words for points.
  const [, , layer] = overlayKinds.find(([kind]) => kind === type) ?? overlayKinds[0]

  /** What was chosen for another kind doesn't fit any more. */
  function changeType(next: number) {
    setType(next)
    setSource(undefined)
    // The target may stay, since it consists of regions for every kind. With union chosen, a
    // change from regions to lines falls back to clip, because union is no longer offered.
    if (next !== DatasetType.REGION && forRegions.includes(method)) setMethod('clip')
  }
  async function choose({ name, dataset }: DatasetRow) {
    // The name is written onto the vector object itself. Where no vector comes back, the side that
    // was asked for becomes empty.
    const vector = await vectorOf(dataset)
    const chosen = vector && Object.assign(vector, { name })
    if (asking === 'source') setSource(chosen)
    else setTarget(chosen)
    // This comes after the choice is stored, and brings the form back.
    ask(undefined)
  }
  function confirm() {
    // Without both datasets nothing is stored and the form stays open.
    if (!source || !target) return Toast.show(Workspace_Tools.CHOOSE_ANALYSIS_LAYER)
    setOverlaySetting({
      ...{ datasetVector: source, targetDatasetVector: target },
      ...{ method, overlayType: type },
    })
    close()
    Toast.show(Prompt.SETTING_SUCCESS)
  }
  if (asking)
    return (
      <DatasetChoice
        {...props}
        title={Workspace_Tools[`CHOOSE_${asking === 'source' ? layer : 'REGION_LAYER'}`]}
        type={asking === 'source' ? type : DatasetType.REGION}
        cancel={() => ask(undefined)}
        choose={(row) => void choose(row)}
      />
    )
  // Regions are offered all seven methods, points and lines the first four. If one title has eight
  // letters in a row, the methods stand in two columns instead of three.
  const offered = methods
    .filter(([name]) => type === DatasetType.REGION || !forRegions.includes(name))
    .map(([value, name]) => ({ value, title: Analyst_Methods[name] }))
  return (
    <SettingFrame title={Workspace_Tools.CHOOSE_LAYER} confirm={confirm} cancel={close}>
      <Row
        type="radio_group"
        title={Workspace_Tools.OVERLAY_TYPE}
        radioColumn={1}
        radioArr={overlayKinds.map(([value, name]) => ({ value, title: Workspace_Tools[name] }))}
        defaultValue={type}
        getValue={({ value }) => changeType(Number(value))}
      />
      <Row
        type="text_btn"
        title={Workspace_Tools[layer]}
        value={source?.name ?? Workspace_Tools[`CHOOSE_${layer}`]}
        getValue={() => ask('source')}
      />
      <Row
        type="text_btn"
        title={Workspace_Tools.REGION_LAYER}
        value={target?.name ?? Workspace_Tools.CHOOSE_REGION_LAYER}
        getValue={() => ask('target')}
      />
      <Row
        type="radio_group"
        title={Workspace_Tools.OVERLAY_METHOD}
        radioColumn={offered.some(({ title }) => longWord.test(title)) ? 2 : 3}
        radioArr={offered}
        defaultValue={method}
        getValue={({ value }) => setMethod(value as OverlayMethod)}
      />
    </SettingFrame>
  )
}
