/*
 * Lists the importable data found in two folders of the device, then the account's online data,
 * and lets the user add, import or delete them. `findFiles` gives the sections that `useRead`
 * holds; adding files reads them again, while deleting edits them in place. The running import and
 * the paths still waiting come from the store, so the rows take their busy state and their note
 * from there. Local and online rows share one popup menu, to which a pressed row hands a function
 * that yields its entries.
 */
import { useEffect, useRef, useState } from 'react'
import { type GestureResponderEvent, ScrollView, StyleSheet, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import {
  Button,
  Container,
  type ContainerHandle,
  PopMenu,
  type PopMenuHandle,
  type PopMenuItem,
} from '@/components'
import { EmptyView } from '@/components/EmptyView'
import { useGrowth } from '@/components/List/useGrowth'
import { IndicatorLoading } from '@/components/Progress/IndicatorLoading'
import { RefreshControl } from '@/components/RefreshControl'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { onFilesDropped, pickFiles } from '@/platform/files/doors'
import { extension } from '@/platform/files/path'
import { ADD_WAITING_FILES, REMOVE_WAITING_FILE, store, useStore } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { notUnpacked } from '@/utils/DataImportUtils/innerArchives'
import { isTakenHere, kindsTaken, nothingToImport } from '@/utils/DataImportUtils/kindsTaken'
import { FileTools } from '@/utils/FileTools'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { toggled } from '@/utils/toggled'
import { showOutcome, succeeds, tellFailure, whyNotImported } from '@/utils/whyFailed'
import { BottomRow } from '../BottomRow'
import { titleOf } from '../list/MyData'
import { addFiles, type LeftOut } from './addFiles'
import { deleteItem } from './deleteItem'
import { ImportRow } from './ImportRow'
import { importItems, stopImport } from './importItem'
import { OnlineRows } from './OnlineRows'
import { useOnlineData } from './useOnlineData'

interface ImportSection {
  title: string
  /**
   * Serves as the React key of the section and as the mark by which `remove` finds it again, so no
   * two sections may have the same value.
   */
  dataType: 'cache' | 'external'
  /** The folder in which the items were found. */
  root: string
  data: ExternalDataItem[]
}

/** What lies on the device and can be brought into the account. */
export function MyLocalData({ userName }: { userName?: string }) {
  const importing = useStore(({ externalData }) => externalData.importItem)
  // Titles of the folded sections. The online rows go by the title ON_DEVICE as well, so folding
  // that section hides them, too.
  const [folded, setFolded] = useState<readonly string[]>([])
  const waiting = useStore(({ waitingFiles }) => waitingFiles.paths)
  const online = useOnlineData()
  const container = useRef<ContainerHandle>(null)
  const menu = useRef<PopMenuHandle>(null)
  // A ref, because choosing other entries needs no new render: `getData` calls whatever function
  // is kept here when the menu asks.
  const entries = useRef<() => PopMenuItem[]>(() => [])
  const { ON_DEVICE } = words().Profile
  const ownFolder = accountFolder(userName) + ConstPath.RelativeFilePath.ExternalData
  /** The list may have been read again since the import began. */
  const busyPath = importing ? (importing.item as ExternalDataItem).filePath : undefined
  // Compared with the ids of the online items; undefined where the imported item has none.
  const importedId = importing ? (importing.item as { id?: string }).id : undefined
  // Undefined as long as the import has told no progress, and `lineOf` then leaves the figure out.
  const percent = importing ? (importing.percent as number | undefined) : undefined
  const isBusy = ({ filePath }: ExternalDataItem) => filePath === busyPath

  async function findFiles(): Promise<ImportSection[]> {
    // Nobody waits for the network to see what lies on the device.
    void online.reload()
    const wanted = [
      { title: words().Profile.SAMPLEDATA, dataType: 'cache', folder: ConstPath.CachePath2 },
      { title: ON_DEVICE, dataType: 'external', folder: ownFolder },
    ] as const
    // Both folders are read at the same time. `Promise.all` keeps the order of `wanted`, so the
    // samples stay on top whichever is done first; if one read rejects, all of it does.
    const found = wanted.map(async ({ folder, ...section }): Promise<ImportSection> => {
      // Kept with the section because `deleteItem` touches only files inside this folder.
      const root = await FileTools.appendingHomeDirectory(folder)
      return { ...section, root, data: await DataImportUtils.getExternalData(root) }
    })
    return (await Promise.all(found)).filter(({ data }) => data.length > 0)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: read when the page opens, and then when asked
  const [read, readAgain, setSections] = useRead(() => whileLoading(container, findFiles), [])
  // `read` itself is still needed further down: undefined means that there is no list yet, and the
  // empty view waits for one, while an empty list lets it show.
  const sections = read ?? []

  // Takes files in and marks as waiting what the list has gained. `addFiles` answers only what it
  // left out, so the gain is told from the paths before and after: with a.shp listed and b.shp
  // added, only the path of b.shp goes to the store.
  async function add(chosen: File[]) {
    if (chosen.length === 0) return
    // Has to come before `addFiles`. Where the page has no list yet, one is read first, since
    // everything already in the folders would otherwise count as added.
    const before = pathsOf(read ?? (await readAgain()) ?? [])
    container.current?.setLoading(true, words().Prompt.LOADING)
    try {
      const leftOut = await addFiles(chosen, await FileTools.appendingHomeDirectory(ownFolder))
      const reasons = whyLeftOut(chosen, leftOut)
      // One failed archive is enough for the failure title. Files that were merely left out are
      // told without a title, and with no reasons at all nothing is shown.
      if (leftOut.failed.length > 0) showOutcome(words().Prompt.FAILED_TO_IMPORT, reasons)
      else if (reasons) showOutcome('', reasons)
    } catch (error) {
      tellFailure(words().Prompt.FAILED_TO_IMPORT, error, whyNotImported(error))
    }
    // Read again after an error as well, since some of the files may have come in before it.
    const added = pathsOf((await readAgain()) ?? []).filter((path) => !before.includes(path))
    store.dispatch(ADD_WAITING_FILES(added))
  }

  // Each time anew: what is added is told from what the list has by then.
  useEffect(() => onFilesDropped(document.body, (dropped) => void add(dropped)))

  async function remove(item: ExternalDataItem, section: ImportSection) {
    if (isBusy(item)) return Toast.show(words().Prompt.DATA_BEING_IMPORT)
    container.current?.setLoading(true, words().Prompt.DELETING_DATA)
    const isDone = await succeeds(deleteItem(item, section.root), words().Prompt.FAILED_TO_DELETE)
    container.current?.setLoading(false)
    // After a failure the row and its waiting mark stay, so the deletion can be tried again.
    if (!isDone) return
    Toast.show(words().Prompt.DELETED_SUCCESS)
    store.dispatch(REMOVE_WAITING_FILE(item.filePath))
    // Comparing by identity works because `item` was taken from this very array when its row was
    // drawn.
    const without = { ...section, data: section.data.filter((each) => each !== item) }
    // Only the section with the same `dataType` is replaced. One that has lost its last item is
    // dropped with its title, as in `findFiles`.
    setSections((all) =>
      all
        ?.map((each) => (each.dataType === section.dataType ? without : each))
        .filter(({ data }) => data.length > 0),
    )
  }

  // CANCEL aborts the whole run, so items that were ordered together with this one and come after
  // it are not imported either. Importing stays on offer meanwhile, but `importItems` answers with
  // a toast while the store holds a running import.
  const entriesOf = (item: ExternalDataItem, section: ImportSection): PopMenuItem[] => [
    ...(isBusy(item) ? [{ title: words().Prompt.CANCEL, action: stopImport }] : []),
    { title: words().Profile.IMPORT_DATA, action: () => void importItems([item]) },
    { title: words().Profile.DELETE_DATA, action: () => void remove(item, section) },
  ]
  function openMenu({ nativeEvent }: GestureResponderEvent, getEntries: () => PopMenuItem[]) {
    // Has to be set before the menu becomes visible, or the menu could show the entries of the row
    // pressed before.
    entries.current = getEntries
    menu.current?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
  }
  // The path is shown from the first 'Quorvi' on: '/data/Quorvi/ExternalData' becomes
  // 'Quorvi/ExternalData'. Where that isn't found, `indexOf` gives -1, which `Math.max` turns into
  // 0, and the whole directory is shown. A `percent` of 0 is shown too, as only undefined is left
  // out.
  const lineOf = (item: ExternalDataItem) =>
    isBusy(item)
      ? words().Prompt.IMPORTING + (percent === undefined ? '' : ` ${percent} %`)
      : `${words().Profile.PATH}:${item.directory.slice(Math.max(0, item.directory.indexOf('Quorvi')))}`

  // The longest section sets the limit, since each one cuts its data at the same `drawn`. Without
  // sections `Math.max()` gives -Infinity.
  const { drawn, scroll } = useGrowth(Math.max(...sections.map(({ data }) => data.length)))

  const isWaiting = ({ filePath }: ExternalDataItem) => waiting.includes(filePath)
  // Goes by the list and not by the store alone: a waiting path that is no longer listed doesn't
  // count, and `importItems` needs whole items, not paths.
  const unimported = sections.flatMap(({ data }) => data).filter(isWaiting)

  const fold = (title: string) => setFolded(toggled(folded, title))

  return (
    <Container ref={container} headerProps={{ title: words().Profile.IMPORT }}>
      <ScrollView
        contentContainerStyle={styles.list}
        refreshControl={<RefreshControl onRefresh={readAgain} />}
        {...scroll}
        onScroll={(event) => {
          // This prop replaces the `onScroll` that came with the spread above it, so the handler
          // of `useGrowth` has to be called here, or it would hear of no scrolling.
          scroll.onScroll(event)
          const { contentOffset, layoutMeasurement: room, contentSize } = event.nativeEvent
          // True when less than half a screen is left below the visible part. With a room of 800
          // and a content of 2000, an offset of 900 leaves 1100 < 1200 and loads more, while an
          // offset of 800 leaves 1200 and doesn't. Near the end this runs at each scroll event.
          if (contentSize.height - contentOffset.y < 1.5 * room.height) void online.loadMore()
        }}
      >
        {sections.map((section) => (
          <View key={section.dataType}>
            <FoldingTitle
              title={section.title}
              isFolded={folded.includes(section.title)}
              onPress={() => fold(section.title)}
            />
            {!folded.includes(section.title) &&
              section.data
                .slice(0, drawn)
                .map((item) => (
                  <ImportRow
                    key={item.filePath + item.fileType}
                    name={item.fileType === 'plotting' ? item.fileName : titleOf({ name: item.fileName })}
                    line={lineOf(item)}
                    note={isWaiting(item) && !isBusy(item) ? words().Application.NOT_IMPORTED : undefined}
                    icon={iconOf(item.fileType)}
                    isBusy={isBusy(item)}
                    onPress={(event) => openMenu(event, () => entriesOf(item, section))}
                  />
                ))}
          </View>
        ))}
        {online.items.length > 0 && !sections.some(({ title }) => title === ON_DEVICE) && (
          <FoldingTitle
            title={ON_DEVICE}
            isFolded={folded.includes(ON_DEVICE)}
            onPress={() => fold(ON_DEVICE)}
          />
        )}
        {!folded.includes(ON_DEVICE) && (
          <OnlineRows online={online} importedId={importedId} openMenu={openMenu} />
        )}
        {read && !online.isLoading && sections.length + online.items.length === 0 && (
          <EmptyView title={`${words().Application.IMPORT_HERE}\n\n${kindsTaken()}`} />
        )}
        {online.isLoading && <IndicatorLoading title={words().Prompt.LOADING} />}
      </ScrollView>
      <BottomRow>
        <Button
          type={unimported.length > 0 ? 'GRAY' : 'BLUE'}
          title={words().Application.ADD_FILES}
          onPress={async () => add(await pickFiles({ several: true }))}
        />
        {unimported.length > 0 && !importing && (
          <Button title={words().Application.IMPORT_NOW} onPress={() => void importItems(unimported)} />
        )}
      </BottomRow>
      <PopMenu ref={menu} hasCancel={false} getData={() => entries.current()} />
    </Container>
  )
}

/**
 * Puts what `addFiles` left out into lines for the user; an empty text means that there is nothing
 * to tell. A failed archive is named only if several files were chosen.
 */
function whyLeftOut(chosen: File[], { useless, inside, failed }: LeftOut): string {
  const { DRAWING_ELSEWHERE, NOT_IMPORTABLE } = words().Application
  const reasons = failed.map(({ name, error }) => {
    const reason = whyNotImported(error)
    return chosen.length === 1 ? reason : `${isolated(name)}: ${reason}`
  })
  // At most one of these three lines is added, and a kind that isn't taken here goes before the
  // others. Otherwise the count decides: of three chosen files, two useless ones are named, while
  // three get the general sentence.
  if (chosen.some(({ name }) => !isTakenHere(extension(name)))) reasons.push(DRAWING_ELSEWHERE)
  else if (useless.length === chosen.length) reasons.push(nothingToImport())
  else if (useless.length > 0) reasons.push(`${NOT_IMPORTABLE} ${useless.map(isolated).join(', ')}`)
  if (inside.length > 0) reasons.push(notUnpacked(inside))
  return reasons.join('\n')
}

const pathsOf = (sections: readonly ImportSection[]) =>
  sections.flatMap(({ data }) => data.map(({ filePath }) => filePath))

const styles = StyleSheet.create({ list: { flexGrow: 1 } })

const icons = {
  plotting: 'my_import_plot',
  workspace: 'my_import_ws',
  workspace3d: 'my_import_ws3d',
  datasource: 'my_import_pqb',
  tif: 'my_import_tif',
  shp: 'my_import_shp',
  mif: 'my_import_mif',
  kml: 'my_import_kml',
  kmz: 'my_import_kmz',
  dwg: 'my_import_dwg',
  dxf: 'my_import_dxf',
  gpx: 'my_import_gpx',
  img: 'my_import_img',
  geojson: 'my_import_geojson',
  color: 'my_color',
  symbol: 'my_symbol',
} as const

/**
 * `Object.hasOwn` keeps out what objects inherit: a plain lookup of 'constructor' would find a
 * function. Kinds without a picture of their own, such as 'aimodel', get 'my_local_data'.
 */
const iconOf = (fileType: string) =>
  getThemeAssets().mine[
    Object.hasOwn(icons, fileType) ? icons[fileType as keyof typeof icons] : 'my_local_data'
  ]
