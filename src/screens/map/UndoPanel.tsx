/*
 * Joins the shared history panel to the engine's history, which is read when the panel opens and
 * again after each step, so that `can` follows the position reached.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { HistoryPanel, type HistoryPanelHandle } from '@/components'
import { getLayers, store } from '@/store'
import { takeStep } from './takeStep'

/** Takes back what was done to the map, step by step, and does it again. */
export function UndoPanel({ ref }: { ref?: Ref<HistoryPanelHandle> }) {
  const panel = useRef<HistoryPanelHandle>(null)
  const [can, setCan] = useState({ undo: false, redo: false })

  async function readHistory() {
    const [count, index] = [await OMap.getMapHistoryCount(), await OMap.getMapHistoryCurrentIndex()]
    // The index is that of the last step in force, -1 for none. With 3 steps, index 2 allows only
    // undo, 0 both, and -1 only redo.
    setCan({ undo: index >= 0, redo: index < count - 1 })
  }
  useImperativeHandle(ref, () => ({
    open() {
      panel.current?.open()
      void readHistory()
    },
  }))

  async function step(way: 'undo' | 'redo') {
    await takeStep(way)
    await readHistory()
    await store.dispatch(getLayers())
  }
  return <HistoryPanel ref={panel} can={can} onStep={(way) => void step(way)} />
}
