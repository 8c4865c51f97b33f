/*
 * Lists the datasets of a workspace, tables left out, and adds the chosen ones to a map as layers.
 * The read works out for each row whether a layer shows it already; presses then collect rows in
 * chosen, and the button in the header runs add on them. If all rows were added, the page goes
 * back and calls cb. Otherwise it stays open, keeps the failed rows chosen and reads the list
 * again.
 */
import { useRef, useState } from 'react'
import { DatasetType, type LayerEntry, type Map as OpenMap, type Workspace } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, TextBtn } from '@/components'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { isGrid } from '@/utils/isGrid'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { DatasourceList, folded } from './DatasourceList'
import { type DatasetRow, readDatasources, shownBy } from './datasources'

interface AddDatasetProps {
  workspace: Workspace
  map: OpenMap
  /** The layers that count as added; all of the map by default. */
  layerList?: readonly LayerEntry[]
  cb?(): void
}

interface Row extends DatasetRow {
  /**
   * Whether at least one of the counted layers shows this dataset, as of the last read.
   */
  isAdd: boolean
}

const isPicture = ({ type }: Row) => type === DatasetType.IMAGE || isGrid(type)

/** Puts datasets on the map. */
export function AddDataset({ workspace, map, layerList, cb }: AddDatasetProps) {
  const { Workspace_Pages, Analyst_Labels } = words()
  const [chosen, setChosen] = useState<Row[]>([])
  const frame = useRef<ContainerHandle>(null)
  // useState calls oneAtATime for the first value and keeps the result, so later renders go
  // through the same guard.
  const [once] = useState(oneAtATime)

  const [sections = [], read, setSections] = useRead(
    () =>
      whileLoading(frame, async () => {
        const layersOf = await shownBy(map, layerList)
        const all = await readDatasources(workspace)
        return all.map((section) => ({
          ...section,
          data: section.data
            .filter(({ type }) => type !== DatasetType.TABULAR)
            .map((row): Row => ({ ...row, isAdd: layersOf(row).length > 0 })),
        }))
      }),
    [workspace, map, layerList],
  )

  const toggle = (row: Row) =>
    setChosen((rows) => {
      // The filter is also the test: a shorter list means that the row was chosen and now drops
      // out, an equal length means that it is new and goes to the end. With A and B chosen, a
      // press on A leaves B.
      const others = rows.filter(({ key }) => key !== row.key)
      return others.length < rows.length ? others : [...rows, row]
    })

  async function add() {
    if (chosen.length === 0) return
    const left: Row[] = []
    // What comes later lies above, and pictures would hide it.
    const rows = [...chosen.filter(isPicture), ...chosen.filter((row) => !isPicture(row))]
    // One call waits for the other, since the order of adding decides which layer lies above. A
    // row that gets no layer is collected and doesn't stop the rest.
    for (const row of rows) if (!(await map.addLayer(row.dataset, true))) left.push(row)
    await map.refresh()
    // What couldn't be added stays chosen.
    setChosen(left)
    // One failure is enough to stay on the page, even if other rows were added. Reading again
    // works out isAdd anew.
    if (left.length > 0) {
      Toast.show(Workspace_Pages.LAYER_NOT_ADDED)
      return read()
    }
    Toast.show(Workspace_Pages.LAYER_ADDED)
    // chosen is still the list that this call started with, although setChosen has emptied the
    // state by now.
    if (chosen.some(isPicture)) await map.viewEntire()
    NavigationService.goBack('AddDataset')
    cb?.()
  }

  return (
    <Container
      ref={frame}
      headerProps={{
        title: Workspace_Pages.ADD_LAYERS,
        headerRight: <TextBtn btnText={Analyst_Labels.ADD} btnClick={() => void once(add)} />,
      }}
    >
      <DatasourceList
        sections={sections}
        onFold={(index) => setSections(folded(sections, index))}
        radio
        subTitle={Workspace_Pages.IS_ADDED}
        onPress={toggle}
      />
    </Container>
  )
}
