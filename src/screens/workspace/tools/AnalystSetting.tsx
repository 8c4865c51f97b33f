/*
 * Shows a panel over the screen where the user sets up a buffer, overlay or network analysis. The
 * parent opens it through a handle with a kind, and that kind decides which form appears. The
 * buffer and overlay forms keep a draft and pass it to the parent only on confirm, whereas picking
 * a network dataset closes the panel and loads it into an analyst right away. The forms share one
 * frame, and overlay and network use the same dataset picker.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import {
  Action,
  BufferEndType,
  type Dataset,
  DatasetType,
  type DatasetVector,
  GeoStyle,
  heldStyle,
  type LayerEntry,
  type MapControl,
  type Map as OpenMap,
  type Workspace,
} from '@/bridge/EngineBridge'
import { Button, Row } from '@/components'
import { look } from '@/components/look'
import { Const } from '@/constants/Const'
import { size } from '@/styles'
import { Toast } from '@/utils/toast'
import { DatasourceList, folded } from '../DatasourceList'
import { type DatasetRow, type DatasourceSection, readDatasources, shownBy } from '../datasources'
import { LayerChoices } from '../LayerChoices'
import { facilityAnalyst } from './facilityAnalyst'
import type { OverlayMethod } from './overlayAnalyst'
import type { BufferSetting, OverlaySetting } from './PopList'
import { transportationAnalyst } from './transportationAnalyst'

/**
 * What the parent can do through the ref. Closing this way drops the draft of the open form.
 */
export interface AnalystSettingHandle {
  showSetting(kind: string, isVisible?: boolean): void
  isVisible(): boolean
  close(): void
}

/**
 * The two settings belong to the parent. The forms start from them and hand back a new object on
 * confirm.
 */
interface Props {
  ref?: Ref<AnalystSettingHandle>
  map: OpenMap
  mapControl: MapControl
  workspace: Workspace
  setLoading(isLoading: boolean): void
  bufferSetting?: BufferSetting
  setBufferSetting(setting: BufferSetting): void
  overlaySetting?: Partial<OverlaySetting>
  setOverlaySetting(setting: Partial<OverlaySetting>): void
}

/** What an analysis works on, above the whole screen. */
export function AnalystSetting({ ref, ...props }: Props) {
  // Kind and visibility are one state: undefined means hidden, so the panel can't be open without
  // a kind.
  const [kind, setKind] = useState<string>()
  const close = () => setKind(undefined)
  // There is no dependency list, so the handle is renewed with each render and isVisible answers
  // for the current kind.
  useImperativeHandle(ref, () => ({
    showSetting: (next, isVisible = true) => setKind(isVisible ? next : undefined),
    isVisible: () => kind !== undefined,
    close,
  }))
  // Returning null unmounts the form, so an unconfirmed draft is lost and the next opening starts
  // from the parent's settings.
  if (!kind) return null
  return (
    <View style={styles.panel}>
      {kind === Const.BUFFER && <BufferForm {...props} close={close} />}
      {kind === Const.OVERLAY && <OverlayForm {...props} close={close} />}
      {kind.startsWith('network') && (
        <DatasetChoice
          {...props}
          title="图层选择"
          type={DatasetType.Network}
          cancel={close}
          choose={(row) => {
            // Closed first, because the panel covers the map. The loading goes on without it and
            // reports through setLoading and messages.
            close()
            void loadModel(props, kind, row)
          }}
        />
      )}
    </View>
  )
}

type FormProps = Omit<Props, 'ref'> & { close(): void }

/**
 * The only end offered for layers that aren't lines.
 */
const roundOnly = [{ title: '圆头缓冲', value: BufferEndType.ROUND }]
const allEnds = [...roundOnly, { title: '平头缓冲', value: BufferEndType.FLAT }]

/**
 * The draft holds layer, end type and distance. While layers is set, the list of layers takes the
 * place of the form, and choosing or cancelling clears it again.
 */
function BufferForm({ map, mapControl, bufferSetting, setBufferSetting, close }: FormProps) {
  // A distance of 0 or none becomes 3, while for the end type only a missing value falls back, so
  // a 0 would be kept.
  const [setting, setSetting] = useState<BufferSetting>({
    ...{ distance: bufferSetting?.distance || 3, endType: bufferSetting?.endType ?? BufferEndType.ROUND },
    selectedLayer: bufferSetting?.selectedLayer,
  })
  const [layers, setLayers] = useState<LayerEntry[]>()
  const { selectedLayer, endType, distance } = setting

  function choose({ id, name, caption, type }: LayerEntry) {
    // Flat ends are for lines. Going from a line layer with flat ends to a region layer resets the
    // type to round, which matches the single option then shown.
    const isLine = type === DatasetType.LINE
    setSetting({
      ...{ distance, endType: isLine ? endType : BufferEndType.ROUND },
      selectedLayer: { id, name, caption, type },
    })
    setLayers(undefined)
  }
  async function confirm() {
    if (!selectedLayer?.name) return Toast.show('请选择分析图层')
    // The layer is looked up by name and made selectable before the select action starts, so that
    // its objects can be picked on the map.
    await (await map.getLayer(selectedLayer.name))?.setSelectable(true)
    setBufferSetting(setting)
    await mapControl.setAction(Action.SELECT)
    close()
    Toast.show('设置成功')
  }
  if (layers)
    return (
      <Frame title="图层选择" cancel={() => setLayers(undefined)}>
        <LayerChoices layers={layers} onPress={choose} />
      </Frame>
    )
  return (
    <Frame title="参数设置" confirm={confirm} cancel={close}>
      <Row
        type="text_btn"
        title="缓冲数据"
        value={selectedLayer?.caption ?? '请选择'}
        getValue={() => void map.getLayersByType().then((found) => setLayers(found ?? []))}
      />
      <Row
        type="radio_group"
        title="缓冲类型"
        radioColumn={1}
        radioArr={!selectedLayer || selectedLayer.type === DatasetType.LINE ? allEnds : roundOnly}
        defaultValue={endType}
        getValue={({ value }) => setSetting({ ...setting, endType: Number(value) })}
      />
      <Row
        type="choose_number"
        title="缓冲半径"
        unit="m"
        minValue={1}
        maxValue={50}
        defaultValue={distance}
        getValue={(next) => setSetting({ ...setting, distance: next })}
      />
    </Frame>
  )
}

/**
 * Dataset type, title of the radio option, and name of the source layer. The first entry is also
 * the fallback for an unknown type.
 */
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
 * The name is attached to the vector itself, so the form can show it without asking the engine,
 * also when the setting comes back from the parent.
 */
type Chosen = DatasetVector & { name?: string }

/**
 * An overlay takes a source of the chosen type and a target that is always a region dataset. Both
 * are picked through the same chooser, and asking says which of the two is being picked; while it
 * is set, the chooser replaces the form.
 */
function OverlayForm({ overlaySetting = {}, setOverlaySetting, close, ...props }: FormProps) {
  const [type, setType] = useState<number>(overlaySetting.overlayType ?? DatasetType.POINT)
  const [method, setMethod] = useState<OverlayMethod>(overlaySetting.method ?? 'clip')
  const [source, setSource] = useState(overlaySetting.datasetVector as Chosen | undefined)
  const [target, setTarget] = useState(overlaySetting.targetDatasetVector as Chosen | undefined)
  const [asking, setAsking] = useState<'source' | 'target'>()
  const [, , layer] = overlayKinds.find(([kind]) => kind === type) ?? overlayKinds[0]

  /** What was chosen for another kind doesn't fit any more. */
  function changeType(next: number) {
    setType(next)
    // The target stays, since it is a region dataset for each of the kinds.
    setSource(undefined)
    // Keeps the method among the options shown. Going from regions to lines turns union into clip,
    // while erase stays erase.
    if (next !== DatasetType.REGION && forRegions.includes(method)) setMethod('clip')
  }
  async function choose({ name, dataset }: DatasetRow) {
    const vector = await (dataset as Dataset).toDatasetVector()
    // Object.assign changes the vector and returns that same object, so its methods stay usable.
    // If the conversion gave nothing, chosen is empty and confirm will ask for a layer.
    const chosen = vector && Object.assign(vector, { name })
    // Has to be read before asking is cleared, as it decides which side gets the dataset.
    if (asking === 'source') setSource(chosen)
    else setTarget(chosen)
    setAsking(undefined)
  }
  function confirm() {
    // Both sides are needed. Type and method have defaults, so they need no check.
    if (!source || !target) return Toast.show('请选择分析图层')
    setOverlaySetting({
      ...{ datasetVector: source, targetDatasetVector: target },
      ...{ method, overlayType: type },
    })
    close()
    Toast.show('设置成功')
  }
  if (asking)
    return (
      <DatasetChoice
        {...props}
        title={asking === 'source' ? `${layer}选择` : '面图层选择'}
        type={asking === 'source' ? type : DatasetType.REGION}
        cancel={() => setAsking(undefined)}
        choose={(row) => void choose(row)}
      />
    )
  return (
    <Frame title="图层选择" confirm={confirm} cancel={close}>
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
        getValue={() => setAsking('source')}
      />
      <Row
        type="text_btn"
        title="面图层"
        value={target?.name ?? '面图层选择'}
        getValue={() => setAsking('target')}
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
    </Frame>
  )
}

/**
 * The picker only reports the row that was pressed. Converting the dataset and closing the picker
 * are up to the owner.
 */
interface DatasetChoiceProps {
  workspace: Workspace
  title: string
  /** The kind of dataset to choose from. */
  type: number
  cancel(): void
  choose(row: DatasetRow): void
}

function DatasetChoice({ workspace, title, type, cancel, choose }: DatasetChoiceProps) {
  const [sections, setSections] = useState<DatasourceSection[]>()
  if (!sections) {
    // Keeps the rows of the wanted type and then drops the sources left without one, so no empty
    // section is listed.
    const ofKind = (all: DatasourceSection[]) =>
      all
        .map((section) => ({ ...section, data: section.data.filter((row) => row.type === type) }))
        .filter(({ data }) => data.length > 0)
    // A failed read ends in an empty list instead of an unhandled rejection.
    readDatasources(workspace).then(
      (all) => setSections(ofKind(all)),
      () => setSections([]),
    )
  }
  return (
    <Frame title={title} cancel={cancel}>
      <DatasourceList
        sections={sections ?? []}
        onFold={(index) => setSections(folded(sections ?? [], index))}
        onPress={choose}
      />
    </Frame>
  )
}

/**
 * Without confirm the frame shows only the cancel button, as in the lists where a tap on a row is
 * the choice.
 */
interface FrameProps {
  title: string
  confirm?(): unknown
  cancel(): void
  children: React.ReactNode
}

const Frame = ({ title, confirm, cancel, children }: FrameProps) => (
  <View style={styles.frame}>
    <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeXl }]}>
      {title}
    </Text>
    <ScrollView contentContainerStyle={styles.rows}>{children}</ScrollView>
    <View style={styles.buttons}>
      <Button type="GRAY" title="取消" onPress={cancel} />
      {confirm && <Button title="确定" onPress={() => void confirm()} />}
    </View>
  </View>
)

/** Puts a network on the map, and gives it to the analysis of this kind. */
async function loadModel(
  { map, mapControl, setLoading }: Props,
  kind: string,
  row: DatasetRow,
): Promise<void> {
  setLoading(true)
  try {
    const dataset = row.dataset as Dataset
    const network = await dataset.toDatasetVector()
    const nodes = await network?.getChildDataset()
    // Both the network and its child dataset of nodes are required, whichever analyst is used. An
    // early return still passes through the finally block.
    if (!network || !nodes) return Toast.show('加载数据失败')
    const layersOf = await shownBy(map)
    // A layer that already shows the dataset is reused, so loading the same network again doesn't
    // add it twice.
    const edges = layersOf(row)[0]?.layer ?? (await map.addLayer(dataset, true))
    // These two kinds go to the facility analyst, and any other network kind goes to the
    // transportation analyst.
    const isFacility = kind === Const.NETWORK_TRACKING || kind === Const.NETWORK_FACILITY
    if (!isFacility) {
      await edges?.setSelectable(false)
      const isLoaded = await transportationAnalyst.loadModel(mapControl, network, kind, setLoading)
      return Toast.show(isLoaded ? '加载数据成功' : '加载数据失败')
    }
    // The nodes have no row of their own here, so one is derived from the row of the network, with
    // their own name and dataset, for the same lookup that found the edges.
    const nodesRow = { ...row, name: (await nodes.getName()) ?? '', dataset: nodes, network: dataset }
    const shown = layersOf(nodesRow)[0]?.layer ?? (await map.addLayer(nodes, true))
    // Hides the imported look within this function. A marker size of 0 gives the points of the
    // node layer no size, though the analyst still gets the layer.
    const look = new GeoStyle()
    look.setLineWidth(0.1)
    look.setMarkerSize(0)
    await (await shown?.getAdditionalSetting())?.setStyle(await heldStyle(look))
    // If either layer is missing, the analyst isn't called and the result counts as a failure.
    const isLoaded =
      edges && shown && (await facilityAnalyst.loadModel(mapControl, edges, shown, network, setLoading))
    Toast.show(isLoaded ? '加载数据成功' : '加载数据失败')
  } finally {
    // Runs after success, early return and error alike, so the loading state can't stay on; the
    // refresh then brings the map up to date with the layers added.
    setLoading(false)
    await map.refresh()
  }
}

/**
 * The absolute position with zero insets and the high zIndex lay the panel over its surroundings.
 */
const styles = StyleSheet.create({
  panel: { position: 'absolute', inset: 0, zIndex: 1000, backgroundColor: look.surface },
  frame: { flex: 1 },
  title: { padding: 16, color: look.ink, textAlign: 'center' },
  rows: { padding: 16, gap: 16 },
  buttons: { padding: 12, gap: 12, flexDirection: 'row', justifyContent: 'center' },
})
