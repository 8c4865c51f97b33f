/*
 * Lets the user draw with symbols from the libraries: one page lists symbols, the other shows the
 * tree of groups. They meet in the store, where a tap on a group puts the symbols that the list
 * then reads. A tap on a symbol stores it as the current one and then begins collecting in the way
 * that fits its type.
 */
import { OMap, OVCollectorType, OVSymbolTable, type SymbolRecord } from '@/bridge/EngineBridge'
import { TreeList } from '@/components'
import { useRead } from '@/components/useRead'
import { setCurrentSymbol, setCurrentSymbols, store, useStore } from '@/store'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import { NoSymbols } from './NoSymbols'
import type { TabPageProps } from './SymbolTabs'
import { symbolTitle } from './symbolTitle'
import { tableStyle } from './tableStyle'
import { type SymbolGroup, titledGroups } from './titledGroups'

/** How each kind of symbol is drawn by hand. */
const collectors: Record<SymbolRecord['type'], number> = {
  marker: OVCollectorType.POINT_HAND,
  line: OVCollectorType.LINE_HAND_POINT,
  fill: OVCollectorType.REGION_HAND_POINT,
}

/** A tap on a symbol begins to draw with it. */
export function SymbolPage({ shell, isRecent = false }: TabPageProps & { isRecent?: boolean }) {
  const symbols = useStore(({ symbol }) => (isRecent ? symbol.latestSymbols : symbol.currentSymbols))
  // A symbol is marked only when both its id and its type match the current one, so a line with id
  // 5 isn't taken for the marker with id 5.
  const current = useStore(({ symbol }) => symbol.currentSymbol)
  if (symbols.length === 0) return <NoSymbols isRecent={isRecent} />

  async function pick(symbol: SymbolRecord) {
    // Stored before collecting begins, and as a shallow copy, so that the store's current symbol
    // and the record in the list are separate objects.
    await store.dispatch(setCurrentSymbol({ ...symbol }))
    await ToolbarDispatcher.getData().actions?.showCollection?.(collectors[symbol.type])
  }
  return (
    <OVSymbolTable
      data={symbols as unknown as SymbolRecord[]}
      tableStyle={tableStyle(4)}
      titleOf={symbolTitle}
      isChosen={({ id, type }) => id === current.id && type === current.type}
      onSymbolClick={(symbol) => void shell.tap('symbol', () => pick(symbol))}
    />
  )
}

/** The symbol libraries. A tap on a group lists its symbols. */
export function SymbolGroupPage({ shell, goToPage }: TabPageProps) {
  const [groups = []] = useRead(async () => titledGroups(await OMap.getSymbolGroups()), [])

  async function open({ type, path }: SymbolGroup) {
    const symbols = await OMap.findSymbolsByGroups(type, path)
    await store.dispatch(setCurrentSymbols(symbols.map((each) => ({ ...each }))))
    // When the group yields no symbols, the user stays at the tree instead of landing on an empty
    // list.
    if (symbols.length > 0) goToPage(1)
  }
  return <TreeList data={groups} onPress={({ data }) => void shell.tap('group', () => open(data))} />
}
