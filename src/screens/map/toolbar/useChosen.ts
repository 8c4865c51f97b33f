import { quietly, useRead } from '@/components/useRead'
import type { Chosen, ToolCode } from './FunctionModule'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** What is in use now of all that the panel of a code offers, and a way to note what was chosen since. */
export function useChosen(type: ToolCode) {
  const [found, , setFound] = useRead<{ type: ToolCode; chosen?: Chosen }>(
    async () => ({ type, chosen: await ToolbarDispatcher.getData().actions?.getChosen?.(type) }),
    [type],
    quietly('Nobody knows what is chosen'),
  )
  const setChosen = (chosen: Chosen) => setFound({ type, chosen })
  return [found?.type === type ? found.chosen : undefined, setChosen] as const
}
