import { OMap } from '@/bridge/EngineBridge'
import { setCurrentPlotList, setCurrentSymbols, setCurrentTemplateList, store } from '@/store'
import { mapWays } from '../../mapModule'

/** Fills the list of symbols for the open map, unless the user has chosen a group before. */
export async function loadSymbols(): Promise<void> {
  const { map, symbol, template } = store.getState()
  if (map.currentMap.Template) {
    const first = template.template.symbols?.find(({ feature }) => feature?.length)
    if (template.currentTemplateList.length === 0 && first)
      await store.dispatch(setCurrentTemplateList(first))
  } else if (symbol.currentSymbols.length === 0) await loadFirstGroup()
  const [plots] = template.template.symbols ?? []
  if (mapWays().hasPlots && template.currentPlotList.length === 0 && plots)
    await store.dispatch(setCurrentPlotList(plots))
}

/** The first group that has symbols, on the way down. */
async function loadFirstGroup(): Promise<void> {
  let [group] = await OMap.getSymbolGroups()
  while (group) {
    const symbols = await OMap.findSymbolsByGroups(group.type, group.path)
    if (symbols.length > 0) {
      await store.dispatch(setCurrentSymbols(symbols.map((each) => ({ ...each }))))
      return
    }
    group = group.childGroups[0]
  }
}
