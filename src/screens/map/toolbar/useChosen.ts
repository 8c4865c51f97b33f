import { useEffect, useState } from 'react'
import type { Chosen, ToolCode } from './FunctionModule'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** What is in use now of all that the panel of a code offers, and a way to note what was chosen since. */
export function useChosen(type: ToolCode) {
  const [chosen, setChosen] = useState<Chosen>()
  useEffect(() => {
    let wanted = true
    setChosen(undefined)
    const read = async () => {
      const found = await ToolbarDispatcher.getData().actions?.getChosen?.(type)
      if (wanted) setChosen(found)
    }
    // The map may close meanwhile.
    read().catch((error: unknown) => console.warn(`Nobody knows what is chosen: ${error}`))
    return () => {
      wanted = false
    }
  }, [type])
  return [chosen, setChosen] as const
}
