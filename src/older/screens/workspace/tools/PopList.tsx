/*
 * Chooses what the pop-up shows for its popType: the collection toolbar, the network toolbar or a
 * list of categories with their operations. The work behind the buttons is in popListMembers,
 * which gets the props, the refs and the setters from here and is also what the owner receives
 * through the ref. Whichever list is shown registers itself in one shared ref, so the members can
 * reach it without knowing which it is. The marked category is remembered together with the kind
 * it belongs to.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { View } from 'react-native'
import type { DatasetVector, Layer, MapControl, Map as OpenMap, Workspace } from '@/bridge/EngineBridge'
import { PopBtn } from '@/components'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import { PopBtnSectionList, type Toggle, useColumns } from '@/older/components/Dataset/PopBtnSectionList'
import { oneAtATime } from '@/platform/oneAtATime'
import { CollectionToolbar } from './CollectionToolbar'
import { NetworkAnalystToolBar } from './NetworkAnalystToolBar'
import type { OverlayMethod } from './overlayAnalyst'
import { findCurrentData, type PopListHandle, popListMembers, type ShownList } from './popListMembers'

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
  /** Of its layer. */
  name?: string
  layer?: Layer
  editable?: boolean
}
export interface BufferSetting {
  distance: number
  endType: number
  selectedLayer?: { id?: string; name?: string; caption?: string; type?: number | string }
}
/**
 * The form sends a Partial of this, so a receiver can't count on resultDataset being there.
 */
export interface OverlaySetting {
  datasetVector?: DatasetVector
  targetDatasetVector?: DatasetVector
  method: OverlayMethod
  overlayType: number
  resultDataset?: { resultDatasetName?: string; resultLayerName?: string }
}

export interface PopListProps {
  popType: string
  mapControl: MapControl
  map: OpenMap
  workspace: Workspace
  editLayer: EditedLayer
  selection?: SelectedObject
  bufferSetting?: BufferSetting
  overlaySetting?: OverlaySetting
  columns?: number
  /** Tells which kind of layer was chosen, if any. */
  chooseLayer?(
    request: { type: number; isEdit: true },
    done?: (isChosen: boolean, type: number) => void,
  ): void
  showSetting?(kind: string): void
  showMeasure?(): void
  measureLine?(): void
  measureSquare?(): void
  /** False when the measuring was left by its own button. */
  measurePause?(isPaused?: false): void
  setLoading(isLoading: boolean): void
  setOverlaySetting?(setting: Partial<OverlaySetting>): void
  /** Shows the pop-up as another kind. */
  POP_List?(isShown: true, popType: string): void
  showRemoveObjectDialog?(): void
  /** Called with nothing when nothing is selected any more. */
  setSelection(selection?: SelectedObject): void
}

/** Edits objects, analyses and measures on the map. */
export function PopList({ ref, ...props }: PopListProps & { ref?: Ref<PopListHandle> }) {
  const usual = useColumns()
  const { popType, editLayer, columns = usual } = props
  // The index means something only for the kind in of; under another kind it is ignored.
  const [chosen, setChosen] = useState<{ of: string; index: number }>()
  // While this is set, the network toolbar takes the place of the analysis list.
  const [network, setNetwork] = useState<string>()
  // Refs keep these values from render to render, and changing them draws nothing anew.
  const toggle = useRef<Toggle>(() => false)
  const subKey = useRef('')
  // useState calls oneAtATime for its first value only, so all renders share one guard. A new
  // guard per render would know nothing of work that is still running.
  const [once] = useState(oneAtATime)
  const list = useRef<ShownList>(null)
  // React also calls this with null when a list goes away, so current can be empty while one list
  // replaces another.
  const listRef = (shown: ShownList | null) => {
    list.current = shown
  }

  /** A layer of another kind brings its own category. */
  const kindOf = (type: string) => (type === Const.DATA_EDIT ? `${type} ${editLayer.type}` : type)
  const makeCurrent = (type: string, index: number) => setChosen({ of: kindOf(type), index })
  const members = popListMembers({ props, toggle, subKey, once, list, makeCurrent, showNetwork: setNetwork })
  useImperativeHandle(ref, () => members)

  if (popType === Const.COLLECTION)
    return (
      <CollectionToolbar
        // Another layer is collected into anew.
        key={editLayer.id}
        ref={listRef}
        direction="row"
        editLayer={editLayer}
        selection={props.selection}
        mapControl={props.mapControl}
        map={props.map}
        setLoading={props.setLoading}
        setSelection={props.setSelection}
      />
    )
  // The network toolbar has no way back of its own; the button above it clears network and the
  // analysis list returns.
  if (popType === Const.ANALYST && network)
    return (
      <View>
        <PopBtn title={words().Find.BACK} btnClick={() => setNetwork(undefined)} />
        <NetworkAnalystToolBar
          ref={listRef}
          popType={network}
          columns={columns}
          showSetting={props.showSetting}
          setLoading={props.setLoading}
        />
      </View>
    )
  const data = members.getData()
  // When objects are edited, the category that fits the layer's type comes first; other pop-ups
  // begin with their first category.
  const first = popType === Const.DATA_EDIT ? findCurrentData(data, editLayer.type).currentIndex : 0
  // Say index 2 was chosen while a layer of type 1 was edited. With a layer of type 5, kindOf
  // gives another text, the stored choice no longer matches, and first is used.
  const index = chosen?.of === kindOf(popType) ? chosen.index : first
  return (
    <PopBtnSectionList
      ref={listRef}
      data={data}
      subPopShow
      currentIndex={index}
      currentOperation={data[index]}
      columns={columns}
      operationAction={({ item, index }) =>
        item.action?.({
          ...{ data: item, index },
          // The mark moves only when the action reports true. The answer tells the action whether
          // that happened; undefined counts as not done.
          callback: (isDone) => {
            if (isDone) makeCurrent(popType, index)
            return isDone === true
          },
        })
      }
    />
  )
}
