/*
 * Lists the line datasets and lets one be chosen as the target for new roads. A tap on a row
 * changes only `chosen`; the engine and `GLOBAL.INCREMENT_DATA` follow on confirm. Renaming and
 * deleting take effect at once: the engine goes first, then the target, the rows and the choice
 * are brought into line, and the layers are read again. Merging opens a bar of its own over this
 * list.
 */
import { useState } from 'react'
import { OMap, type RoadDataset } from '@/bridge/EngineBridge'
import { NameList } from '@/components'
import { Height } from '@/constants/Height'
import { words } from '@/language'
import { getLayers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { datasetTitle } from '../../../datasetTitle'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { keepOnMap } from '../collection/keepOnMap'
import { DatasetPanel } from './DatasetPanel'
import { DatasetRow } from './DatasetRow'
import { LineDatasetMergeView } from './LineDatasetMergeView'
import { roadAction } from './roadAction'
import { isTarget } from './roadTarget'

/**
 * At least one character, and only ASCII letters, digits, @, # and _. So "road_1" passes, while
 * "road 1" and an empty name are turned down before the engine is asked.
 */
const plainName = /^[a-zA-Z0-9@#_]+$/

/**
 * A dataset's name alone isn't enough, as two datasources may hold the same one. Without a first
 * dataset the answer is false.
 */
const isSame = (one: RoadDataset | undefined, other: RoadDataset) =>
  one?.datasetName === other.datasetName && one.datasourceName === other.datasourceName

/** Chooses the dataset that takes the next roads; there it can also get another name, take in others, or go. */
export function LineDatasetSwitchView({ datasets }: { datasets: readonly RoadDataset[] }) {
  // The one that takes roads now is seen at once.
  const [rows, setRows] = useState(() =>
    datasets.toSorted((one, other) => Number(isTarget(other)) - Number(isTarget(one))),
  )
  // Starts with the dataset that takes roads now, so confirming without a tap switches nothing.
  const [chosen, setChosen] = useState(GLOBAL.INCREMENT_DATA)
  const { Prompt } = words()

  async function rename(row: RoadDataset, newDatasetName: string): Promise<boolean> {
    if (!plainName.test(newDatasetName)) {
      Toast.show(Prompt.DATASET_RENAME_FAILED)
      return false
    }
    try {
      await OMap.modifyDatasetName({ ...row, newDatasetName })
    } catch (error) {
      // A name that is already in use is told apart by the error's name; any other error counts as
      // a failed edit.
      const isTaken = (error as Error).name === 'Exists'
      tellFailure(isTaken ? Prompt.INVALID_DATASET_NAME : Prompt.EDIT_FAILED, error)
      return false
    }
    // From here on the engine has the new name. `row` still carries the old one, which is what the
    // target, the rows and the choice are compared with, so each of them is still found.
    const renamed = { ...row, datasetName: newDatasetName }
    if (isTarget(row)) GLOBAL.INCREMENT_DATA = renamed
    setRows((present) => present.map((each) => (isSame(each, row) ? renamed : each)))
    setChosen((present) => (isSame(present, row) ? renamed : present))
    await store.dispatch(getLayers())
    return true
  }

  async function remove(row: RoadDataset): Promise<void> {
    try {
      await OMap.deleteDatasetAndLayer(row)
    } catch (error) {
      return tellFailure(Prompt.FAILED_TO_DELETE, error)
    }
    // The target is emptied, not moved to a neighbour: only `confirm` makes another dataset the
    // target.
    if (isTarget(row)) GLOBAL.INCREMENT_DATA = undefined
    const place = rows.findIndex((each) => isSame(each, row))
    const left = rows.toSpliced(place, 1)
    setRows(left)
    // The choice moves to the row that takes the removed one's place. With A, B, C and B removed,
    // place is 1 and `left[1]` is C. With C removed, `left[2]` is undefined and nothing is chosen.
    if (isSame(chosen, row)) setChosen(left[place])
    await store.dispatch(getLayers())
  }
  async function askToRemove(row: RoadDataset): Promise<void> {
    let names: string[]
    try {
      // The maps that show the dataset are looked up before asking, so that the question can name
      // them. If the lookup fails, nothing is asked and nothing is deleted.
      names = await OMap.getMapsShowing(row.datasourceName, [row.datasetName])
    } catch (error) {
      return tellFailure(Prompt.FAILED_TO_DELETE, error)
    }
    GLOBAL.SimpleDialog?.set({
      text: [
        ...[Prompt.DELETE_CONFIRM, isolated(datasetTitle(row.datasetName, row.datasourceName))],
        ...(names.length > 0 ? [Prompt.DELETE_MAP_RELATE_DATA] : []),
      ].join('\n'),
      renderExtra: () => <NameList names={names} />,
      confirmText: Prompt.DELETE,
      cancelText: Prompt.CANCEL,
      confirmAction: () => remove(row),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  }

  async function confirm(): Promise<void> {
    try {
      // With no choice, or with the present target chosen, the switch is skipped and collecting
      // just goes on.
      if (chosen && !isTarget(chosen))
        await keepOnMap(async () => {
          await OMap.setCurrentDataset(chosen)
          // Set after the engine has accepted the dataset. If `setCurrentDataset` throws, the
          // former target stays.
          GLOBAL.INCREMENT_DATA = chosen
        })
      await store.dispatch(getLayers())
      await roadAction.goOn()
    } catch (error) {
      tellFailure(Prompt.EDIT_FAILED, error)
    }
  }

  return (
    <DatasetPanel
      title={Prompt.SWITCH_LINE}
      back={{ title: Prompt.CANCEL, action: roadAction.goOn }}
      confirm={{ title: Prompt.CONFIRM, action: confirm }}
    >
      {rows.map((row) => (
        <DatasetRow
          key={`${row.datasetName}@${row.datasourceName}`}
          dataset={row}
          isChosen={isSame(chosen, row)}
          choose={() => setChosen(row)}
          merge={() => void showMerging(row)}
          rename={(name) => rename(row, name)}
          remove={() => void askToRemove(row)}
        />
      ))}
    </DatasetPanel>
  )
}

/**
 * Opens the merge view under the code 'MERGE_DATASET'. `roadAction.close` knows that code and
 * leads back to the list of datasets instead of ending the tool.
 */
async function showMerging(into: RoadDataset): Promise<void> {
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, 'MERGE_DATASET', {
    containerType: 'list',
    isFullScreen: false,
    height: Height.LIST_HEIGHT_P,
    data: [],
    buttons: [],
    customView: () => <LineDatasetMergeView into={into} />,
  })
}
