import { useEffect, useState } from 'react'
import { OMap, OVCollectorType, OVSymbolTable, type SymbolRecord } from '@/bridge/EngineBridge'
import { EmptyView, TreeList } from '@/components'
import { words } from '@/components/words'
import { setCurrentSymbol, setCurrentSymbols, store, useStore } from '@/store'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import type { TabPageProps } from './SymbolTabs'
import { tableStyle } from './tableStyle'

/** How each kind of symbol is drawn by hand. */
const collectors: Record<SymbolRecord['type'], number> = {
  marker: OVCollectorType.POINT_HAND,
  line: OVCollectorType.LINE_HAND_POINT,
  fill: OVCollectorType.REGION_HAND_POINT,
}

/** A tap on a symbol begins to draw with it. */
export function SymbolPage({ shell, isRecent = false }: TabPageProps & { isRecent?: boolean }) {
  const symbols = useStore(({ symbol }) => (isRecent ? symbol.latestSymbols : symbol.currentSymbols))
  if (symbols.length === 0) return <EmptyView />

  async function pick(symbol: SymbolRecord) {
    await store.dispatch(setCurrentSymbol({ ...symbol }))
    await ToolbarDispatcher.getData().actions?.showCollection?.(collectors[symbol.type])
  }
  return (
    <OVSymbolTable
      data={symbols as unknown as SymbolRecord[]}
      tableStyle={tableStyle(4)}
      onSymbolClick={(symbol) => void shell.tap('symbol', () => pick(symbol))}
    />
  )
}

type Group = Awaited<ReturnType<typeof OMap.getSymbolGroups>>[number]

/** The libraries come with fixed names of their own. */
function titled(groups: readonly Group[]): Group[] {
  const { POINT_SYMBOL_LIBRARY, LINE_SYMBOL_LIBRARY, REGION_SYMBOL_LIBRARY } = words().Map_Main_Menu
  const titles: Record<string, string> = {
    点符号库: POINT_SYMBOL_LIBRARY,
    线型符号库: LINE_SYMBOL_LIBRARY,
    填充符号库: REGION_SYMBOL_LIBRARY,
  }
  return groups.map((group) => ({ ...group, name: titles[group.name] ?? group.name }))
}

/** The symbol libraries. A tap on a group lists its symbols. */
export function SymbolGroupPage({ shell, goToPage }: TabPageProps) {
  const [groups, setGroups] = useState<readonly Group[]>([])
  useEffect(() => {
    void OMap.getSymbolGroups().then((found) => setGroups(titled(found)))
  }, [])

  async function open({ type, path }: Group) {
    const symbols = await OMap.findSymbolsByGroups(type, path)
    await store.dispatch(setCurrentSymbols(symbols.map((each) => ({ ...each }))))
    if (symbols.length > 0) goToPage(1)
  }
  return <TreeList data={groups} onPress={({ data }) => void shell.tap('group', () => open(data))} />
}
