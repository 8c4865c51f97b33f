/*
 * Shows the network analyses as categories of buttons and runs them. A tap passes from the section
 * list to _btn_click_manager, which calls the item's action; actionOf ties each operation key to a
 * member, and the member hands the work to transportationAnalyst or facilityAnalyst, depending on
 * the kind. A change of category goes through changeTap, which empties the old and the new kind
 * before the new one is shown. The owner gets the same members through the ref.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Const } from '@/constants/Const'
import {
  type Category,
  type GridListProps,
  PopBtnSectionList,
  type PopBtnSectionListHandle,
  type Press,
  useColumns,
} from '@/older/components/Dataset/PopBtnSectionList'
import { facilityAnalyst } from './facilityAnalyst'
import { categoriesOf, type OperationKey } from './operations'
import { transportationAnalyst } from './transportationAnalyst'

interface Props {
  ref?: Ref<NetworkAnalystToolBarHandle>
  /** The kind that it begins with. */
  popType?: string
  columns?: number
  showSetting?(kind: string): void
  setLoading?(isLoading: boolean): void
}

/**
 * Every kind but these two goes to facilityAnalyst, even one that is unknown.
 */
const routineOf = (kind: string) =>
  kind === Const.NETWORK_ROUTE || kind === Const.NETWORK_TSP ? transportationAnalyst : facilityAnalyst

/**
 * For a kind that isn't listed, _analyst resolves without doing anything.
 */
const analyses: Record<string, () => Promise<void>> = {
  [Const.NETWORK_ROUTE]: transportationAnalyst.findPath,
  [Const.NETWORK_FACILITY]: facilityAnalyst.connectedAnalyst,
  [Const.NETWORK_TSP]: transportationAnalyst.findMTSPPath,
}

/** Ways, deliveries and flows in a network. */
export function NetworkAnalystToolBar({ ref, popType = Const.NETWORK_ROUTE, columns, ...props }: Props) {
  // popType counts at the first render only; afterwards the kind changes through setKind alone.
  const [kind, setKind] = useState(popType)
  const list = useRef<PopBtnSectionListHandle>(null)
  const usual = useColumns()
  const members = networkMembers(props, kind, setKind, list)
  // Without a dependency list the handle is renewed with each render, so its members work with the
  // present kind.
  useImperativeHandle(ref, () => members)

  const { data, currentOperation, currentIndex } = members.getData(kind)
  return (
    <PopBtnSectionList
      ref={list}
      data={data}
      subPopShow
      currentIndex={currentIndex}
      currentOperation={currentOperation}
      columns={columns ?? usual}
      operationAction={members._btn_click_manager}
    />
  )
}
export type NetworkAnalystToolBarHandle = ReturnType<typeof networkMembers>

/** All that the toolbar's buttons do. Its owner may do the same. */
function networkMembers(
  { showSetting, setLoading }: Props,
  present: string,
  setKind: (kind: string) => void,
  list: React.RefObject<PopBtnSectionListHandle | null>,
) {
  const members = {
    getData(kind?: string) {
      const data = categoriesOf('network', actionOf, (press, type) => members.changeTap(press, String(type)))
      // A kind that no category has gives the index -1 and no current operation.
      const currentIndex = data.findIndex(({ type }) => type === kind)
      return { data, currentOperation: data[currentIndex], currentIndex }
    },
    /** Another kind begins anew, with a network of its own. */
    async changeTap({ callback }: Partial<Press>, kind: string): Promise<void> {
      setLoading?.(true)
      try {
        // The Set makes one pass when the present kind is tapped again. From NETWORK_ROUTE to
        // NETWORK_FACILITY there are two: transportationAnalyst is emptied, then facilityAnalyst.
        // If either step rejects, the callback and setKind are skipped, so the old kind stays,
        // while the loading still ends.
        for (const of of new Set([present, kind])) {
          await members.clear(of)
          await members.dispose(of)
        }
        callback?.(true)
        setKind(kind)
      } finally {
        setLoading?.(false)
      }
    },
    _btn_click_manager: ({ item, index }: { item: Category; index: number }) =>
      item.action?.({ data: item, index, callback: () => true }),
    _analyst: async (kind: string) => analyses[kind]?.(),
    clear: (kind: string) => routineOf(kind).clear(),
    dispose: (kind: string) => routineOf(kind).dispose(),
    _setting: (kind: string) => showSetting?.(kind),
    _setCenter: () => transportationAnalyst.setCenter(),
    _setDist: () => transportationAnalyst.setDist(),
    _traceUp: () => facilityAnalyst.traceUp(),
    _traceDown: () => facilityAnalyst.traceDown(),
    setGridListProps: (props: GridListProps) => list.current?.setGridListProps(props),
  }
  // The type is bound here as the kind, so an operation acts on its own category. A key that isn't
  // listed gets no action.
  function actionOf(key: OperationKey, type: string | number = '') {
    const kind = String(type)
    const actions: Partial<Record<OperationKey, () => unknown>> = {
      SETTING: () => members._setting(kind),
      ANALYSIS: () => members._analyst(kind),
      CLEAR: () => members.clear(kind),
      CENTER: members._setCenter,
      TARGET: members._setDist,
      TRACE_UP: members._traceUp,
      TRACE_DOWN: members._traceDown,
    }
    return actions[key]
  }
  return members
}
