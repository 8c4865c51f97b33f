/*
 * Picks the set of tabs for the open map and shows them side by side. The pages get the shell and
 * a way to turn to another tab, while the choices themselves pass between them through the store.
 * A change of the map's name or template calls loadSymbols, which fills lists that are still
 * empty.
 */
import { type ReactNode, useEffect } from 'react'
import { SwipeTabs } from '@/components'
import { words } from '@/language'
import { useStore } from '@/store'
import { mapWays } from '../../mapModule'
import type { ToolBarShell } from '../ToolBarShell'
import { loadSymbols } from './loadSymbols'
import { PlotGroupPage, PlotLibraryPage, PlotSymbolPage } from './PlotPages'
import { SymbolGroupPage, SymbolPage } from './SymbolPages'
import { TemplateGroupPage, TemplateSymbolPage } from './TemplatePages'

export interface TabPageProps {
  shell: ToolBarShell
  /**
   * Indexes follow the order in tabsFor: 0 recent, 1 symbols, 2 groups and, when plotting, 3
   * libraries. The pages turn to 1 and 2 by number, so another order there would lead them to the
   * wrong tab.
   */
  goToPage(index: number): void
}

interface Tab {
  title: string
  page: (props: TabPageProps) => ReactNode
}

/**
 * Plotting goes first: where the map has plots, its template has no say in which tabs appear.
 */
function tabsFor(isPlotting: boolean, hasTemplate: boolean): readonly Tab[] {
  const { COLLECTION_RECENT, COLLECTION_SYMBOL, COLLECTION_GROUP, PLOTTING_LIB } = words().Map_Main_Menu
  if (isPlotting)
    return [
      { title: COLLECTION_RECENT, page: (props) => <PlotSymbolPage {...props} isRecent /> },
      { title: COLLECTION_SYMBOL, page: (props) => <PlotSymbolPage {...props} /> },
      { title: COLLECTION_GROUP, page: (props) => <PlotGroupPage {...props} /> },
      { title: PLOTTING_LIB, page: (props) => <PlotLibraryPage {...props} /> },
    ]
  const [List, Groups] = hasTemplate ? [TemplateSymbolPage, TemplateGroupPage] : [SymbolPage, SymbolGroupPage]
  return [
    { title: COLLECTION_RECENT, page: (props) => <List {...props} isRecent /> },
    { title: COLLECTION_SYMBOL, page: (props) => <List {...props} /> },
    { title: COLLECTION_GROUP, page: (props) => <Groups {...props} /> },
  ]
}

/** What to draw with: symbols, the kinds of the map's template, or plot symbols. */
export function SymbolTabs({ shell }: { shell: ToolBarShell }) {
  const { name, Template } = useStore(({ map }) => map.currentMap)
  const isPlotting = Boolean(mapWays().hasPlots)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another map has other symbols
  useEffect(() => void loadSymbols(), [name, Template])
  const tabs = tabsFor(isPlotting, Boolean(Template)).map(({ title, page }) => ({
    title,
    page: (goToPage: TabPageProps['goToPage']) => page({ shell, goToPage }),
  }))
  // Opens at index 1, the symbols, rather than at the recent ones.
  return <SwipeTabs tabs={tabs} start={1} />
}
