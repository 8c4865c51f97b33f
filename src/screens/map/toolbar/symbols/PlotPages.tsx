/*
 * Leads from plot libraries through their groups to single symbols, with the store carrying the
 * choice from one page to the next. Loading a library puts its groups in the store and turns to
 * the tree; opening a group lists its symbols and turns to the grid; tapping a symbol makes it the
 * current one and begins collecting by hand. The taps run through shell.tap, and a toast names
 * what was chosen.
 */
import { Image, StyleSheet } from 'react-native'
import { OVCollectorType } from '@/bridge/EngineBridge'
import { RowList, TreeList } from '@/components'
import { useFileAddress } from '@/components/useFileAddress'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { type PickedKind, setCurrentPlotInfo, store, useStore } from '@/store'
import { ownPlotFolder } from '@/store/plotLibrary'
import type { TemplateFeatureNode } from '@/store/templateTree'
import { SectionRow } from '../list/SectionRow'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import { KindGrid } from './KindGrid'
import { choosePlots, groupsOf, loadPlots } from './loadPlots'
import type { TabPageProps } from './SymbolTabs'
import { tellSelection } from './tellSelection'
import { usePlotTitles } from './usePlotTitles'

function PlotPicture({ path }: { path: string }) {
  // Until there is an address for the file, nothing is drawn in the picture's place.
  const { address } = useFileAddress(path)
  return address ? <Image source={{ uri: address }} resizeMode="contain" style={styles.picture} /> : null
}

/** Symbols of the chosen plot library. A tap begins to draw with one. */
export function PlotSymbolPage({ shell, isRecent = false }: TabPageProps & { isRecent?: boolean }) {
  const titleOf = usePlotTitles()
  // A recent symbol's code is the id of its library as text, so the ids are turned to text before
  // they are compared: id 12 keeps the symbols whose code is "12".
  const { latestPlotSymbols, currentPlotList, plotLibIds } = useStore(({ template }) => template)
  // Nobody can draw with a symbol whose library was changed for another.
  const symbols: readonly PickedKind[] = isRecent
    ? latestPlotSymbols.filter(({ code }) => plotLibIds.some((id) => String(id) === code))
    : currentPlotList
  async function pick(symbol: PickedKind) {
    tellSelection({ name: titleOf(symbol) })
    // The symbol is stored, and the dispatch awaited, before collecting begins, so that whatever
    // reads the current plot symbol from then on finds this one.
    await store.dispatch(setCurrentPlotInfo(symbol))
    // The code gives the library and the digits at the start of the name give the symbol: code
    // "12" with name "305_flag" becomes libId 12 and symbolCode 305. A name that doesn't begin
    // with a number gives NaN.
    const plot = { libId: Number(symbol.code), symbolCode: Number.parseInt(symbol.name ?? '', 10) }
    await ToolbarDispatcher.getData().actions?.showCollection?.(OVCollectorType.POINT_HAND, plot)
  }
  return (
    <KindGrid<PickedKind>
      kinds={symbols}
      isRecent={isRecent}
      titleOf={titleOf}
      renderPicture={({ path }) => <PlotPicture path={String(path ?? '')} />}
      onPress={(symbol) => void shell.tap('symbol', () => pick(symbol))}
    />
  )
}

type TitledGroup = TemplateFeatureNode & { title: string }

/** The groups of the loaded plot library. A tap lists the symbols in one and below it. */
export function PlotGroupPage({ shell, goToPage }: TabPageProps) {
  const nodes = useStore(({ template }) => template.template.symbols)
  const titleOf = usePlotTitles()
  // Copies a group and those below it, adding titles on the way down. The copies keep the same $
  // object, and choosePlots relies on that: it finds the full node in the library by comparing $
  // by reference.
  const titled = (group: TemplateFeatureNode): TitledGroup => ({
    ...group,
    title: titleOf(group.$),
    feature: group.feature?.map(titled),
  })
  async function open(group: TemplateFeatureNode) {
    tellSelection({ name: titleOf(group.$) })
    // The tree shows groups alone; the symbols are in the library itself.
    await choosePlots(nodes, group)
    goToPage(1)
  }
  return (
    <TreeList
      data={groupsOf(nodes).map(titled)}
      onPress={({ data }) => void shell.tap('group', () => open(data))}
    />
  )
}

const libraryTitle = ({ name }: { name: string }) =>
  name === ownPlotFolder ? words().Map_Module.MAP_PLOTTING : name

/** The plot libraries of the account. A tap loads one in place of the last. */
export function PlotLibraryPage({ shell, goToPage }: TabPageProps) {
  const libraries = useStore(({ template }) => template.plotLibPaths)
  async function load({ name, path }: (typeof libraries)[number]) {
    // Rejects when the library didn't take the place of the last one; then neither the toast nor
    // the change of page follows.
    await loadPlots(path)
    tellSelection({ name: libraryTitle({ name }) })
    goToPage(2)
  }
  return (
    <RowList
      data={libraries}
      rowHeight={letters(56)}
      renderRow={(library) => (
        <SectionRow
          row={{ name: libraryTitle(library) }}
          isSelectable={false}
          onPress={() => void shell.tap('library', () => load(library))}
        />
      )}
      style={styles.libraries}
    />
  )
}

const styles = StyleSheet.create({ picture: { width: 40, height: 40 }, libraries: { flex: 1 } })
