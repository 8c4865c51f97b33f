/*
 * Lists the datasets of one datasource and offers what can be done with them: export, deletion,
 * projection and, for images, pyramids and statistics. Everything that needs the datasource waits
 * for one shared promise that opens it, so it is opened once and its alias is reused. When the
 * page closes, the datasource is closed again unless it was open before. Drawing, sharing and
 * deleting are left to MyDataPage, which calls back into the functions given here.
 */
import { useEffect, useRef } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { DatasetType, EngineType, OMap, OScene } from '@/bridge/EngineBridge'
import { RadioGroup } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { setProjection } from '@/screens/projection/setProjection'
import { size } from '@/styles'
import { FileTools } from '@/utils/FileTools'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { scaleSize } from '@/utils/screen'
import { Toast } from '@/utils/toast'
import { notExported, showOutcome, succeeds, whyFailed } from '@/utils/whyFailed'
import {
  captionOf,
  type MyDataItem,
  type MyDataRow,
  type MyDataSection,
  titleOf,
  types,
} from '../list/MyData'
import { MyDataPage, type MyDataPageHandle } from '../list/MyDataPage'
import { exportTypes, wantsWGS1984 } from './exportTypes'

interface MyDatasetProps {
  /** The datasource, as its list has it. */
  data: MyDataItem
  /**
   * Coming from "MapView", rows have no menu button and the page menu has no batch entry; making a
   * new dataset is still offered.
   */
  from?: string
  /** A dataset that is to be told its coordinate system at once. */
  unplaced?: string
}

/** The datasets of one datasource, which is open for as long as the page is. */
export function MyDataset({ data, from, unplaced }: MyDatasetProps) {
  const page = useRef<MyDataPageHandle>(null)
  // Keeps the promise and not its result, so calls made while the datasource is still opening join
  // the same attempt and don't open it a second time.
  const connection = useRef<Promise<Opened>>(undefined)
  const opened = () => {
    connection.current ??= openDatasource(data).catch((error) => {
      // The next reading of the list tries again.
      connection.current = undefined
      throw error
    })
    return connection.current
  }
  useEffect(
    () => () => {
      // A datasource that was open before this page came is left open, because something else is
      // using it.
      const leave = ({ alias, isAlreadyOpen }: Opened) => !isAlreadyOpen && OMap.closeDatasource(alias)
      // Waits for an opening that is still under way, so leaving early doesn't keep the datasource
      // open. A failed opening has nothing to close, and its error was already shown.
      void connection.current?.then(leave).catch(() => {})
    },
    [],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page opens
  useEffect(() => {
    if (unplaced) void opened().then(({ alias }) => setProjection(alias, unplaced))
  }, [])

  async function getData(): Promise<MyDataSection[]> {
    const { alias } = await opened()
    const [{ list }, names] = await Promise.all([
      OMap.getDatasetsByDatasource({ alias }),
      OMap.getNamesOnMaps(await FileTools.appendingHomeDirectory(data.path)),
    ])
    // Adds to each dataset the names it has on maps, looked up by dataset name; otherNames shows
    // them under the row.
    const named = list.map((dataset) => ({ ...dataset, namesOnMaps: names[dataset.datasetName] }))
    return [{ title: 'DATASET', data: named, isShowItem: true }]
  }

  // Asks for the export format and returns it as the file ending. Undefined tells MyDataPage to
  // send nothing: the type has no formats, the user cancelled, or the coordinate system doesn't
  // fit.
  async function getExportType({ item }: MyDataRow): Promise<string | undefined> {
    const dialog = page.current!.dialog
    const offered = exportTypes(item.datasetType)
    if (offered.length === 0) {
      dialog.set({ text: words().Profile.DATASET_EXPORT_NOT_SUPPORTED })
      dialog.setVisible(true)
      return undefined
    }
    const chosen = await new Promise<string | undefined>((resolve) => {
      // Starts as the first format offered, so confirming without touching the choice exports that
      // one. The radio buttons then change this variable, which is read only on confirming.
      let exportType = offered[0]!
      void OMap.prepareExport(exportType)
      // The height grows by one step for every two formats, rounded up: three formats give
      // scaleSize(130) plus two times scaleSize(70).
      dialog.set({
        text: words().Profile.SELECT_DATASET_EXPORT_TYPE,
        showTitleImage: false,
        dialogStyle: { height: scaleSize(130) + scaleSize(70) * Math.ceil(offered.length / 2) },
        renderExtra: () => (
          <View style={styles.formats}>
            <RadioGroup
              aria-label={words().Profile.SELECT_DATASET_EXPORT_TYPE}
              data={offered.map((value) => ({ title: `*.${value}`, value }))}
              defaultValue={exportType}
              getSelected={({ value }) => {
                exportType = String(value)
                void OMap.prepareExport(exportType)
              }}
            />
          </View>
        ),
        // Each answer settles the promise, so getExportType doesn't hang when the dialog is
        // cancelled.
        confirmAction: () => resolve(exportType),
        cancelAction: () => resolve(undefined),
      })
      dialog.setVisible(true)
    })
    if (!chosen || !wantsWGS1984(chosen)) return chosen
    // Reached only for formats that need WGS 1984. A dataset in another coordinate system isn't
    // converted; the user is told and the export ends.
    if (await OMap.isPrgCoordSysWGS1984({ ...(item as Dataset) })) return chosen
    dialog.set({ text: words().Prompt.REQUIRE_PRJ_1984 })
    dialog.setVisible(true)
    return undefined
  }

  /** Smaller copies and value ranges of a picture. */
  const prepare =
    (work: (alias: string, dataset: string) => Promise<unknown>, { item }: MyDataRow) =>
    () => {
      // Only asks, as the work can take long. It starts on confirming, with the loading display
      // shown until it is done or has failed.
      page.current?.dialog.set({
        text: words().Profile.TIME_SPEND_OPERATION,
        async confirmAction() {
          page.current?.setLoading(true, words().Profile.BUILDING)
          // Opening is part of what succeeds watches, so a datasource that can't be opened also
          // ends as a failed build.
          const building = opened().then(({ alias }) => work(alias, item.datasetName!))
          const isDone = await succeeds(building, words().Profile.BUILD_FAILED)
          page.current?.setLoading(false)
          if (isDone) Toast.show(words().Profile.BUILD_SUCCESS)
        },
      })
      page.current?.dialog.setVisible(true)
    }

  return (
    <MyDataPage
      ref={page}
      title={captionOf(data)}
      type={types.dataset}
      shareToLocal
      showMore={from !== 'MapView'}
      getData={getData}
      deleteData={async ({ item }) =>
        (await OMap.deleteDataset((await opened()).alias, item.datasetName!)) === true
      }
      mapsThatUse={async (items) =>
        OMap.getMapsShowing(
          (await opened()).alias,
          items.map(({ datasetName }) => datasetName!),
        )
      }
      scenesThatUse={(items) =>
        OScene.getScenesShowing(
          [data.path!],
          items.map(({ datasetName }) => datasetName!),
        )
      }
      getExportType={getExportType}
      renderExtra={otherNames}
      exportData={async ([row], path, _, tell) =>
        (await OMap.exportDataset(
          path.slice(path.lastIndexOf('.') + 1),
          path,
          { ...(row!.item as Dataset) },
          { onLost: (dimensions) => tell?.(notExported(dimensions)) },
        )) === true
      }
      getCustomPagePopupData={() => [
        {
          title: words().Profile.NEW_DATASET,
          action: () =>
            void opened().then(({ alias }) =>
              NavigationService.navigate('NewDataset', {
                title: alias,
                // Passed as a function, so the form reads the datasets as they are when it asks
                // and not as they were when the menu was used.
                getDatasets: async () => (await getData())[0]!.data,
                refreshCallback: () => page.current?._getSectionData(),
              }),
            ),
        },
      ]}
      getCustomItemPopupData={(row) => [
        {
          title: words().Profile.SET_PROJECTION,
          // Goes by the alias from opened(), which can differ from the title on the page when that
          // name was already taken.
          action: () => void opened().then(({ alias }) => setProjection(alias, row.item.datasetName!)),
        },
        ...(row.item.datasetType === DatasetType.IMAGE || row.item.datasetType === DatasetType.MBImage
          ? [
              { title: words().Profile.DATASET_BUILD_PYRAMID, action: prepare(OMap.buildPyramid, row) },
              {
                title: words().Profile.DATASET_BUILD_STATISTICS,
                action: prepare(OMap.updataStatistics, row),
              },
            ]
          : []),
      ]}
    />
  )
}

/** What else its user calls a dataset. */
function otherNames(item: MyDataItem) {
  // Names equal to the caption are dropped, since the row already shows that one; if none are
  // left, nothing is drawn.
  const names = item.namesOnMaps?.filter((name) => name !== captionOf(item)) ?? []
  if (names.length === 0) return null
  return (
    <Text numberOfLines={2} style={[styles.names, { fontSize: size.fontSize.fontSizeSm }]}>
      {names.map(isolated).join(', ')}
    </Text>
  )
}

type Dataset = Parameters<typeof OMap.isPrgCoordSysWGS1984>[0]

interface Opened {
  alias: string
  /** A map uses it, so it stays open. */
  isAlreadyOpen: boolean
}

/** Another datasource may be open under the same name: then this one gets a name of its own. */
async function openDatasource(data: MyDataItem): Promise<Opened> {
  const server = await FileTools.appendingHomeDirectory(data.path)
  try {
    const open = await OMap.getDatasources()
    // Compares the full path and not the alias, because another datasource may go by the same
    // name.
    const same = open.find((each) => each.server === server)
    if (same) return { alias: same.alias, isAlreadyOpen: true }
    let alias = titleOf(data)
    // Counts up until the alias is free: with "Roads" and "Roads_1" both open, this one becomes
    // "Roads_2".
    for (let number = 1; open.some((each) => each.alias === alias); number++)
      alias = `${titleOf(data)}_${number}`
    await OMap.openDatasource2({ server, engineType: EngineType.PQB, alias })
    return { alias, isAlreadyOpen: false }
  } catch (error) {
    // Shows the reason here, once for all callers, and throws on so that opened() forgets the
    // failed attempt and no caller goes on without an alias.
    showOutcome(words().Profile.OPEN_DATASROUCE_FAILED, whyFailed(error))
    throw error
  }
}

const styles = StyleSheet.create({
  formats: { alignSelf: 'stretch' },
  names: { color: look.quiet, textAlign: 'left' },
})
