/*
 * Turns presses in the toolbar of the current popType into map actions, measuring, analyses or
 * callbacks. A press is looked up first among the networks, then among the map actions, then among
 * the remaining actions. Map actions and measuring share one active key, and pressing the active
 * button again returns to plain selecting. Collecting and network analysis have toolbars of their
 * own, which replace the list. Settings and the selection belong to the parent and come back as
 * props.
 */
import { useState } from 'react'
import { View } from 'react-native'
import {
  Action,
  type DatasetVector,
  type Layer,
  type MapControl,
  type Map as OpenMap,
  type Workspace,
} from '@/bridge/EngineBridge'
import { PopBtn } from '@/components'
import { Const } from '@/constants/Const'
import { Toast } from '@/utils/toast'
import { bufferAnalyst } from './bufferAnalyst'
import { CollectionToolbar } from './CollectionToolbar'
import { NetworkAnalystToolBar } from './NetworkAnalystToolBar'
import { openObject } from './openObject'
import { categoriesOf, mapActions, type Operation } from './operations'
import { type OverlayMethod, overlayAnalyst } from './overlayAnalyst'
import { PopBtnSectionList } from './PopBtnSectionList'

export interface EditedLayer {
  id?: string
  name?: string
  type?: number
  layer?: Layer
}
export interface SelectedObject {
  /** Its number in the dataset. */
  id?: number
  layerId?: string
  layer?: Layer
  editable?: boolean
}
export interface BufferSetting {
  distance: number
  endType: number
  /**
   * The id is compared with the layer of the selected object before a buffer is made, so the two
   * must belong to the same layer.
   */
  selectedLayer?: { id?: string; name?: string; caption?: string; type?: number | string }
}
export interface OverlaySetting {
  datasetVector?: DatasetVector
  targetDatasetVector?: DatasetVector
  method: OverlayMethod
  overlayType: number
  /**
   * Names of the last result. The layer name is what clear() needs to remove it from the map.
   */
  resultDataset?: { resultDatasetName?: string; resultLayerName?: string }
}

export interface PopListProps {
  popType: string
  mapControl: MapControl
  map: OpenMap
  workspace: Workspace
  editLayer: EditedLayer
  selection: SelectedObject
  bufferSetting?: BufferSetting
  overlaySetting?: OverlaySetting
  columns?: number
  chooseLayer?(request: { type: number; isEdit: true }): void
  showSetting?(kind: string): void
  showMeasure?(): void
  measureLine?(): void
  measureSquare?(): void
  measurePause?(): void
  setLoading(isLoading: boolean): void
  setOverlaySetting?(setting: Partial<OverlaySetting>): void
  showRemoveObjectDialog?(): void
  /** Called with nothing when nothing is selected any more. */
  setSelection(selection?: SelectedObject): void
}

const networks: Record<string, string> = {
  ROUTANALYSIS: Const.NETWORK_ROUTE,
  CONNETCTED: Const.NETWORK_FACILITY,
  TRAVEL: Const.NETWORK_TSP,
  TRACK: Const.NETWORK_TRACKING,
}

/** Edits objects, analyses and measures on the map. */
export function PopList(props: PopListProps) {
  const { popType, mapControl, map, workspace, editLayer, selection } = props
  const data = categoriesOf(popType)
  // The pick is stored with its popType, so it stops counting as soon as another popType is shown,
  // without an effect to reset it.
  const [chosen, setChosen] = useState<{ popType: string; index: number }>()
  const [active, setActive] = useState<string>()
  const [network, setNetwork] = useState<string>()

  // The undefined check matters: without it, a category that has no type would match an edited
  // layer that has none either.
  const ofLayer = data.findIndex(({ type }) => type !== undefined && type === editLayer.type)
  // Without a valid pick, the category of the edited layer is current. If none matches, -1 is
  // raised to 0, the first one.
  const index = chosen?.popType === popType ? chosen.index : Math.max(0, ofLayer)
  const kind = data[index]?.type

  // The common way back to rest: no active button, the map selecting and nothing selected. It
  // therefore also drops the object the user had picked.
  async function select() {
    setActive(undefined)
    await mapControl.setAction(Action.SELECT)
    props.setSelection()
  }
  async function change(next: number) {
    // Ends the running action before the category changes, so no drawing mode carries over to the
    // next one.
    await select()
    const type = data[next]?.type
    if (popType === Const.DATA_EDIT && typeof type === 'number') props.chooseLayer?.({ type, isEdit: true })
    if (popType === Const.TOOLS) props.showMeasure?.()
    setChosen({ popType, index: next })
  }

  async function draw(key: string) {
    // The key must exist in mapActions; run() checks that before calling.
    const { action, needsObject } = mapActions[key]!
    const isAllowed = !needsObject || selection.editable
    if (!isAllowed) Toast.show('请选择一个可编辑对象')
    // Both a missing editable object and a second press on the active button end in select(), but
    // only the first shows a message.
    if (!isAllowed || active === key) return select()
    setActive(key)
    await mapControl.setAction(action)
  }
  async function measure(key: string, begin?: () => void) {
    // A second press pauses the measuring and returns to selecting; pressing the other measure
    // starts it directly.
    if (active === key) {
      props.measurePause?.()
      return select()
    }
    setActive(key)
    begin?.()
  }
  async function showAttributes() {
    if (selection.layerId !== editLayer.id) return Toast.show('请选择可编辑图层中的对象')
    await openObject(editLayer.layer, selection.id)
  }

  async function buffer() {
    const { bufferSetting } = props
    // The checks go from the setting to the selection to their match, so the message names the
    // first thing that is missing.
    if (!bufferSetting?.selectedLayer?.id) return Toast.show('请设置缓冲区分析')
    if (!selection.layer?._OVLayerId) return Toast.show('请选择分析对象')
    if (selection.layer._OVLayerId !== bufferSetting.selectedLayer.id)
      return Toast.show('请选择设置的图层进行分析')
    await bufferAnalyst.analyst({ layer: selection.layer, map, bufferSetting })
  }
  async function overlay() {
    const { datasetVector, targetDatasetVector, method } = props.overlaySetting ?? {}
    if (!datasetVector?._OVDatasetVectorId || !targetDatasetVector?._OVDatasetVectorId || !method)
      return Toast.show('请设置叠加分析')
    props.setLoading(true)
    try {
      const request = { workspace, method, dataset: datasetVector, targetDataset: targetDatasetVector }
      const answer = await overlayAnalyst.analyst(request)
      // Without an answer nothing is added and the stored settings stay as they are; the finally
      // block still ends the loading state.
      if (!answer) return
      // Splits the answer: result goes to addLayer(), and the rest, with the names, is kept for
      // clearing later.
      const { result, ...resultDataset } = answer
      // The result dataset is looked up by name in the first datasource of the workspace. If it
      // isn't found, no layer is added, but the map is still refreshed.
      const dataset = await (await workspace.getDatasource(0))?.getDataset(answer.resultDatasetName)
      if (dataset) await map.addLayer(dataset, result)
      await map.refresh()
      props.setOverlaySetting?.({ resultDataset })
      Toast.show('分析成功')
      await select()
    } finally {
      props.setLoading(false)
    }
  }
  // What is cleared depends on the place: measuring is paused, a buffer is left to its own
  // routine, and otherwise the layer of the last overlay is removed.
  async function clear() {
    if (popType === Const.TOOLS) return props.measurePause?.()
    if (kind === Const.BUFFER) return bufferAnalyst.clear(map)
    const name = props.overlaySetting?.resultDataset?.resultLayerName
    if (!name) return
    await map.removeLayer(name)
    // Forgetting the names makes a second press do nothing instead of removing the same layer
    // again.
    props.setOverlaySetting?.({ resultDataset: {} })
    await map.refresh()
  }

  const actions: Record<string, () => unknown> = {
    // Submits before select() changes the map action and drops the selection.
    SUBMIT: async () => {
      await mapControl.submit()
      await select()
    },
    ATTRIBUTE: showAttributes,
    DELETE: () => props.showRemoveObjectDialog?.(),
    UNDO: () => mapControl.undo(),
    REDO: () => mapControl.redo(),
    SETTING: () => props.showSetting?.(String(kind)),
    ANALYSIS: kind === Const.BUFFER ? buffer : overlay,
    CLEAR: clear,
    DISTANCECALCULATE: () => measure('DISTANCECALCULATE', props.measureLine),
    ACREAGECALCULATE: () => measure('ACREAGECALCULATE', props.measureSquare),
  }
  // The order of the lookups decides if a key occurs in more than one table. A key found in none
  // of them does nothing.
  function run({ key }: Operation) {
    if (key in networks) return setNetwork(networks[key])
    void (key in mapActions ? draw(key) : actions[key]?.())
  }

  if (popType === Const.COLLECTION)
    return (
      <CollectionToolbar
        editLayer={editLayer}
        selection={selection}
        mapControl={mapControl}
        setSelection={props.setSelection}
      />
    )
  // The network is kept while another popType is shown, so coming back opens its toolbar again
  // until the back button clears it.
  if (popType === Const.ANALYST && network)
    return (
      <View>
        <PopBtn title="返回" btnClick={() => setNetwork(undefined)} />
        <NetworkAnalystToolBar
          popType={network}
          columns={props.columns}
          showSetting={props.showSetting}
          setLoading={props.setLoading}
        />
      </View>
    )
  return (
    <PopBtnSectionList
      data={data}
      currentIndex={index}
      currentSubKey={active}
      columns={props.columns}
      operationAction={(next) => void change(next)}
      onOperation={run}
    />
  )
}
