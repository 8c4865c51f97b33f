import { OMap } from '@/bridge/EngineBridge'
import { quietly, useRead } from '@/components/useRead'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'

/**
 * What plot symbols and their groups are called in the user's language. The store knows them by the names of their
 * pictures and folders, which do where a library says no more.
 */
export function usePlotTitles(): (entry: { code?: string; name?: string }) => string {
  const ids = useStore(({ template }) => template.plotLibIds)
  const [names] = useRead(
    async () => {
      const read = async (id: number | string) => [String(id), await OMap.getPlotNames(Number(id))] as const
      return new Map(await Promise.all(ids.map(read)))
    },
    [ids],
    quietly('Plot symbols stay without their names'),
  )
  return ({ code = '', name = '' }) => {
    // A library itself is listed by its place.
    const own = names?.get(code)?.[name] ?? [...(names?.values() ?? [])].find((each) => each[name])?.[name]
    return own?.[GLOBAL.language ?? 'EN'] ?? own?.EN ?? name
  }
}
