import { useEffect, useState } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'

type Names = Awaited<ReturnType<typeof OMap.getPlotNames>>

/**
 * What plot symbols and their groups are called in the user's language. The store knows them by the names of their
 * pictures and folders, which do where a library says no more.
 */
export function usePlotTitles(): (entry: { code?: string; name?: string }) => string {
  const ids = useStore(({ template }) => template.plotLibIds)
  const [names, setNames] = useState<ReadonlyMap<string, Names>>(new Map())
  useEffect(() => {
    let isWanted = true
    const read = async (id: number | string) => [String(id), await OMap.getPlotNames(Number(id))] as const
    void Promise.all(ids.map(read))
      .then((found) => isWanted && setNames(new Map(found)))
      .catch((error: unknown) => console.warn(`Plot symbols stay without their names: ${error}`))
    return () => {
      isWanted = false
    }
  }, [ids])
  return ({ code = '', name = '' }) => {
    // A library itself is listed by its place.
    const own = names.get(code)?.[name] ?? [...names.values()].find((each) => each[name])?.[name]
    return own?.[GLOBAL.language ?? 'EN'] ?? own?.EN ?? name
  }
}
