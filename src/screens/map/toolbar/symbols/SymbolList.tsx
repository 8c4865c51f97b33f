/*
 * Offers the symbols that fit the open tool and the type of the current layer, and applies the one
 * that is tapped. The tool and the layer's type decide the kind, the kind decides which symbols
 * the bridge is asked for, and applySymbol passes the choice on to the map.
 */
import { OMap, OVSymbolTable, type SymbolRecord } from '@/bridge/EngineBridge'
import { isAcross, useDevice } from '@/components/useDevice'
import { useRead } from '@/components/useRead'
import { useStore } from '@/store'
import type { ToolBarShell, ToolbarState } from '../ToolBarShell'
import { useChosen } from '../useChosen'
import { applySymbol, kindFor } from './applySymbol'
import { symbolTitle } from './symbolTitle'
import { tableStyle } from './tableStyle'

/** Symbols for what is being styled. A tap changes it at once. */
export function SymbolList({ shell, state: { type } }: { shell: ToolBarShell; state: ToolbarState }) {
  const layerType = useStore(({ layers }) => layers.currentLayer.type)
  const across = isAcross(useDevice())
  const kind = kindFor(type, layerType)
  const [chosen, setChosen] = useChosen(type)
  // Without a kind the bridge isn't asked, and the table gets an empty list.
  const [symbols = []] = useRead(async () => (kind ? OMap.findSymbolsByGroups(kind, '') : []), [kind])
  async function choose({ id }: SymbolRecord) {
    // The mark moves only after the change has gone through; if applying rejects, the former
    // choice stays marked.
    await applySymbol(type, id)
    setChosen(id)
  }
  return (
    <OVSymbolTable
      data={symbols}
      tableStyle={{ ...tableStyle(across ? 3 : 4), imageSize: 50 }}
      titleOf={symbolTitle}
      isChosen={({ id }) => id === chosen}
      onSymbolClick={(symbol) => void shell.tap('symbol', () => choose(symbol))}
    />
  )
}
