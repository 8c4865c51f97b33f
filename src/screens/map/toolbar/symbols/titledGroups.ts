import type { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { symbolTitle } from './symbolTitle'

export type SymbolGroup = Awaited<ReturnType<typeof OMap.getSymbolGroups>>[number]

/** The libraries come with fixed names of their own. Here they have those that the user reads. */
export function titledGroups(groups: readonly SymbolGroup[]): SymbolGroup[] {
  const { POINT_SYMBOL_LIBRARY, LINE_SYMBOL_LIBRARY, REGION_SYMBOL_LIBRARY } = words().Map_Main_Menu
  const titles: Record<string, string> = {
    点符号库: POINT_SYMBOL_LIBRARY,
    线型符号库: LINE_SYMBOL_LIBRARY,
    填充符号库: REGION_SYMBOL_LIBRARY,
  }
  const titled = (group: SymbolGroup): SymbolGroup => ({
    ...group,
    name: titles[group.name] ?? symbolTitle(group),
    childGroups: group.childGroups.map(titled),
  })
  return groups.map(titled)
}
