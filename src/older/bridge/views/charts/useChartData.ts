import { useEffect, useState } from 'react'
import { native } from '@/bridge/registry'
import { colorSchemes } from '@/engine/theme/colorSchemes'
import type { ChartRecord } from '@/older/engine/objects/chartDataObjects'

/** Chart data of the older interface, as callers hold them. */
export interface ChartDataHandle {
  chartDataId?: string
}

const none: never[] = []

/** What the given chart data say; read anew when the list is another one. */
export function useChartData(list: readonly ChartDataHandle[] = none): readonly ChartRecord[] {
  const [records, setRecords] = useState<readonly ChartRecord[]>(none)
  useEffect(() => {
    let isWanted = true
    Promise.all(list.map(({ chartDataId }) => native('Objects')['JSChartData.read']!(chartDataId))).then(
      (read) => isWanted && setRecords(read as ChartRecord[]),
      (error: Error) => console.error(`The chart has no data: ${error.message}`),
    )
    return () => {
      isWanted = false
    }
  }, [list])
  return records
}

const colors = colorSchemes.graph.CD_Concise.colors

/** Of what has no colour of its own. */
export const colorAt = (place: number): string => colors[place % colors.length]!
