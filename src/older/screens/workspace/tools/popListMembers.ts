/*
 * Binds the pop-up's buttons to the map, the analyses and the owner's callbacks. The returned
 * members serve both sides: owners call them directly, and getData wires them into the categories
 * that the pop-up lists. Modes that stay active share one toggle, so pressing the active button
 * again returns the map to selecting. Props and words are read when the members are built, so a
 * changed selection or setting reaches them only through a new call. The refs outlive such a
 * rebuild, as the caller owns them.
 */
import type { RefObject } from 'react'
import { Action } from '@/bridge/EngineBridge'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import type { GridListProps, Press, Toggle } from '@/older/components/Dataset/PopBtnSectionList'
import type { oneAtATime } from '@/platform/oneAtATime'
import { Toast } from '@/utils/toast'
import { bufferAnalyst } from './bufferAnalyst'
import { openObject } from './openObject'
import { categoriesOf, type Drawing, drawings, type OperationKey, type TypedCategory } from './operations'
import { overlayAnalyst } from './overlayAnalyst'
import type { PopListProps } from './PopList'

export interface ShownList {
  setGridListProps(props: GridListProps): void
}

interface Parts {
  props: PopListProps
  /** Marks the operation that was pressed last. */
  toggle: RefObject<Toggle>
  /** The operation that an owner has named last. */
  subKey: RefObject<string>
  /** For what a second tap would do again. */
  once: ReturnType<typeof oneAtATime>
  /** What the pop-up shows now. */
  list: RefObject<ShownList | null>
  makeCurrent(popType: string, index: number): void
  showNetwork(kind: string): void
}

/** All that the pop-up's buttons do. Its owner may do the same without a press. */
export function popListMembers({ props, toggle, subKey, once, list, makeCurrent, showNetwork }: Parts) {
  const { Workspace_Tools, Prompt, Analyst_Prompt } = words()
  const { mapControl, map, workspace, editLayer, selection } = props

  /** Fingers select again, and no operation is the active one. */
  async function select(): Promise<void> {
    // Acts on the callback of whichever operation began last, so this has to run before another
    // press replaces it.
    toggle.current(true)
    await mapControl.setAction(Action.SELECT)
    props.setSelection()
  }
  // Shows the message itself, so callers only need to stop on false.
  function checkSelection(): boolean {
    if (!selection?.editable) Toast.show(Workspace_Tools.CHOOSE_EDITABLE)
    return selection?.editable === true
  }
  /** False when the operation was the active one. */
  function begins({ callback = () => true }: Partial<Press>): boolean {
    // Stored before it is called, so that a later select() reaches this button. Without a press
    // the default answers true, and an owner's call always begins the operation.
    toggle.current = callback
    return callback()
  }
  const draw =
    (name: Drawing) =>
    async (press: Partial<Press> = {}): Promise<void> => {
      const [action, needsObject] = drawings[name]
      // The order matters: when no editable object is selected, begins() isn't reached and the
      // pressed button never becomes the current one. Both a missing object and a second press end
      // in select().
      if ((needsObject && !checkSelection()) || !begins(press)) return select()
      await mapControl.setAction(action)
    }
  // One function per drawing, under the drawing's own name. They are spread into the members
  // below, so owners can call members.addNode() or members.merge().
  const draws = Object.fromEntries(
    Object.keys(drawings).map((name) => [name, draw(name as Drawing)]),
  ) as Record<Drawing, ReturnType<typeof draw>>

  const toDoAction = () => Toast.show(Workspace_Tools.NOT_FINISHED)
  const measure =
    (begin?: () => void) =>
    async (press: Partial<Press> = {}): Promise<void> => {
      if (begins(press)) return begin?.()
      // A second press on the active measurement stops it: the owner is told with false, then
      // fingers select again.
      props.measurePause?.(false)
      await select()
    }

  async function attribute(): Promise<void> {
    if (selection?.layerId !== editLayer.id) return Toast.show(Workspace_Tools.CHOOSE_IN_EDITED_LAYER)
    await openObject(editLayer.layer, selection?.id)
  }
  async function _bufferAnalyst(): Promise<void> {
    const { bufferSetting } = props
    if (!bufferSetting?.selectedLayer?.id) return Toast.show(Workspace_Tools.SET_BUFFER)
    if (!selection?.layer?._OVLayerId) return Toast.show(Workspace_Tools.CHOOSE_OBJECT)
    // The settings name a layer, and the selection may lie in another. The ids have to agree
    // before the buffer is made.
    if (selection.layer._OVLayerId !== bufferSetting.selectedLayer.id)
      return Toast.show(Workspace_Tools.CHOOSE_IN_SET_LAYER)
    await bufferAnalyst.analyst({ layer: selection.layer, map, bufferSetting })
  }
  async function _overlayAnalyst(): Promise<void> {
    const { datasetVector, targetDatasetVector, method } = props.overlaySetting ?? {}
    if (!datasetVector?._OVDatasetVectorId || !targetDatasetVector?._OVDatasetVectorId || !method)
      return Toast.show(Workspace_Tools.SET_OVERLAY)
    props.setLoading(true)
    try {
      const request = { workspace, method, dataset: datasetVector, targetDataset: targetDatasetVector }
      const answer = await overlayAnalyst.analyst(request)
      // overlayAnalyst has already told the user about the failure, so nothing more is shown here.
      if (!answer) return
      // Splits the answer: `result`, which is true here, becomes the second argument of addLayer,
      // and the two names are kept as the setting that clearOverlay reads.
      const { result, ...resultDataset } = answer
      const dataset = await (await workspace.getDatasource(0))?.getDataset(answer.resultDatasetName)
      if (dataset) await map.addLayer(dataset, result)
      await map.refresh()
      props.setOverlaySetting?.({ resultDataset })
      Toast.show(Analyst_Prompt.ANALYSIS_SUCCESS)
      await select()
    } finally {
      props.setLoading(false)
    }
  }
  // Takes the result's layer off the map and forgets its name, so a second call does nothing. No
  // dataset is deleted here.
  async function clearOverlay(): Promise<void> {
    const name = props.overlaySetting?.resultDataset?.resultLayerName
    if (!name) return
    await map.removeLayer(name)
    props.setOverlaySetting?.({ resultDataset: {} })
    await map.refresh()
  }

  const members = {
    ...draws,
    select,
    checkSelection,
    toDoAction,
    attribute,
    async submit() {
      toggle.current(true)
      // What couldn't be stored stays on the map, to be tried again. False: there was nothing.
      if ((await mapControl.submit()) === undefined) return Toast.show(Prompt.SAVE_FAILED)
      await select()
    },
    delete: () => props.showRemoveObjectDialog?.(),
    _undo: () => mapControl?.undo(),
    _redo: () => mapControl?.redo(),
    break: async (press: Partial<Press> = {}) =>
      checkSelection() && begins(press) ? toDoAction() : select(),

    showMeasure: () => props.showMeasure?.(),
    measureLine: measure(props.measureLine),
    measureSquare: measure(props.measureSquare),
    // Starting a pause calls the owner without an argument, whereas ending a measurement passes
    // false.
    async measurePause(press: Partial<Press> = {}) {
      if (begins(press)) props.measurePause?.()
      else await select()
    },

    analystSetting: (kind: string) => props.showSetting?.(kind),
    _bufferAnalyst,
    _overlayAnalyst,
    clearBuffer: bufferAnalyst.clear,
    clearOverlay,
    openNetworkToolBar: showNetwork,

    // Calls actionOf and choose, which are declared further down but hoisted. They read `members`
    // only when they run, after it has been assigned.
    getData: (popType = props.popType) => categoriesOf(popType, actionOf, choose),
    findCurrentData,
    /** The owner lets the user choose any layer; its kind says which operations are offered. */
    _changeLayer: (popType: string) =>
      props.chooseLayer?.({ type: -1, isEdit: true }, (isChosen, type) => {
        // Nothing changes when the user leaves without choosing a layer.
        if (isChosen) members.setCurrentOption(popType, type)
      }),
    setCurrentOption(popType: string, type: number) {
      const index = members.getData(popType).findIndex((each) => each.type === type)
      // A type without a category leaves the pop-up as it is. Otherwise the category is made
      // current before the pop-up is shown.
      if (!props.POP_List || index < 0) return
      makeCurrent(popType, index)
      props.POP_List(true, popType)
      toggle.current(true)
    },
    async selectSubOperation(key = '') {
      // Naming the same key twice turns it off: 'a' is stored, the next 'a' empties the key and
      // goes back to selecting, and a third 'a' counts as new again. An empty key turns off
      // whatever was on.
      const isNew = key !== '' && key !== subKey.current
      subKey.current = isNew ? key : ''
      if (!isNew) await select()
    },
    setGridListProps: (next: GridListProps) => list.current?.setGridListProps(next),
  }

  async function choose({ callback }: Press, type: TypedCategory['type']): Promise<void> {
    if (props.popType === Const.TOOLS) props.showMeasure?.()
    // Outside data editing a category just gets marked as pressed. In data editing it first leaves
    // the active operation, then has the owner offer layers of the category's type.
    if (props.popType !== Const.DATA_EDIT) return void callback(true)
    // The layer that is chosen brings its own operations.
    await select()
    props.chooseLayer?.({ type: Number(type), isEdit: true })
  }

  // Looks up what a button does. ANALYSIS and CLEAR depend on the category's type, the others on
  // the key alone.
  function actionOf(key: OperationKey, type: TypedCategory['type']) {
    const [isBuffer, isOverlay] = [type === Const.BUFFER, type === Const.OVERLAY]
    const actions: Partial<Record<OperationKey, (press: Press) => unknown>> = {
      ...{ SUBMIT: members.submit, ATTRIBUTE: attribute, DELETE: members.delete },
      ...{ UNDO: members._undo, REDO: members._redo, MOVE: draws.move },
      ...{ EDIT_NODE: draws.editNode, DELETE_NODE: draws.deleteNode, ADD_NODE: draws.addNode },
      ...{ ERASE_REGION: draws.eraseRegion, SPLIT_REGION: draws.splitRegion, MERGE: draws.merge },
      DRAWREGION_ERASE_REGION: draws.drawRegionEraseRegion,
      DRAWREGION_HOLLOW_REGION: draws.drawRegionHollowRegion,
      FILL_HOLLOW_REGION: draws.fillHollowRegion,
      PATCH_HOLLOW_REGION: draws.patchHollowRegion,
      SETTING: () => members.analystSetting(String(type)),
      // Goes through `once`, because a second tap during a running analysis would start it again.
      ANALYSIS: () => once(isBuffer ? _bufferAnalyst : _overlayAnalyst),
      CLEAR: isBuffer ? members.clearBuffer : isOverlay ? clearOverlay : members.measurePause,
      ROUTANALYSIS: () => showNetwork(Const.NETWORK_ROUTE),
      CONNETCTED: () => showNetwork(Const.NETWORK_FACILITY),
      TRAVEL: () => showNetwork(Const.NETWORK_TSP),
      TRACK: () => showNetwork(Const.NETWORK_TRACKING),
      DISTANCECALCULATE: members.measureLine,
      ACREAGECALCULATE: members.measureSquare,
    }
    // Keys without an entry, such as TRACE_UP, give undefined, which is why the record is partial.
    return actions[key]
  }
  return members
}
export type PopListHandle = ReturnType<typeof popListMembers>

/** The category for a kind of layer; an empty one and −1 when there is none. */
export function findCurrentData(data: readonly TypedCategory[] = [], type?: number | string) {
  // An undefined type matches nothing, even though some categories have none. If two categories
  // share a type, the last one wins.
  const index = data.findLastIndex((each) => each.type !== undefined && each.type === type)
  const currentOperation: Partial<TypedCategory> = data[index] ?? {}
  return { currentOperation, currentIndex: index, lastIndex: index }
}
