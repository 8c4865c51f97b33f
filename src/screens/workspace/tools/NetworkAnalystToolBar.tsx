/*
 * Offers the network operations by category and passes each press to the routine for the current
 * kind. Routes and tours go to one routine, the other kinds to another. Changing the category
 * first clears and disposes of the routines involved, so each kind starts with nothing left over,
 * and reports loading meanwhile.
 */
import { useState } from 'react'
import { Const } from '@/constants/Const'
import { facilityAnalyst } from './facilityAnalyst'
import { categoriesOf, type Operation } from './operations'
import { PopBtnSectionList } from './PopBtnSectionList'
import { transportationAnalyst } from './transportationAnalyst'

interface Props {
  /** The kind that it begins with. */
  popType?: string
  columns?: number
  showSetting?(kind: string): void
  setLoading?(isLoading: boolean): void
}

const routineOf = (kind: string) =>
  kind === Const.NETWORK_ROUTE || kind === Const.NETWORK_TSP ? transportationAnalyst : facilityAnalyst

/** What each operation does, whatever the kind; "ANALYSIS" and "SETTING" depend on it. */
const actions: Record<string, () => unknown> = {
  CENTER: transportationAnalyst.setCenter,
  TARGET: transportationAnalyst.setDist,
  TRACE_UP: facilityAnalyst.traceUp,
  TRACE_DOWN: facilityAnalyst.traceDown,
}
const analyses: Record<string, () => Promise<void>> = {
  [Const.NETWORK_ROUTE]: transportationAnalyst.findPath,
  [Const.NETWORK_FACILITY]: facilityAnalyst.connectedAnalyst,
  [Const.NETWORK_TSP]: transportationAnalyst.findMTSPPath,
}

/** Ways, deliveries and flows in a network. */
export function NetworkAnalystToolBar({ popType = Const.NETWORK_ROUTE, columns, ...props }: Props) {
  const [data] = useState(() => categoriesOf('network'))
  // An unknown popType gives -1, which is raised to 0, the first category. Later changes of the
  // prop have no effect.
  const [index, setIndex] = useState(() =>
    Math.max(
      0,
      data.findIndex(({ type }) => type === popType),
    ),
  )
  const kind = String(data[index]?.type)

  /** Another kind begins anew, with a network of its own. */
  async function change(next: number) {
    props.setLoading?.(true)
    try {
      // The Set drops duplicates: going from NETWORK_ROUTE to NETWORK_TSP cleans up one routine
      // once, going to NETWORK_FACILITY cleans up both.
      for (const routine of new Set([routineOf(kind), routineOf(String(data[next]?.type))])) {
        await routine.clear()
        await routine.dispose()
      }
      // Comes after the cleanup, so if that fails the old category stays current, while the
      // finally block still ends the loading state.
      setIndex(next)
    } finally {
      props.setLoading?.(false)
    }
  }
  function run({ key }: Operation) {
    if (key === 'SETTING') return props.showSetting?.(kind)
    if (key === 'CLEAR') return void routineOf(kind).clear()
    // A key or kind without an entry does nothing.
    void (key === 'ANALYSIS' ? analyses[kind] : actions[key])?.()
  }
  return (
    <PopBtnSectionList
      data={data}
      currentIndex={index}
      columns={columns}
      operationAction={(next) => void change(next)}
      onOperation={run}
    />
  )
}
