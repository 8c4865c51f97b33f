/*
 * Lists the datasources of a workspace with their datasets and offers a menu for each. An entry
 * for renaming, deleting or closing stores its row or section in chosen and opens one of two
 * shared dialogs. rename and remove then work on the engine, refresh the map and read the list
 * again; if the engine doesn't comply, a message appears and the dialog stays open. The bar above
 * the list leads to the pages that make a datasource or a dataset, and these get read as their cb.
 */
import { useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Action, type MapControl, type Map as OpenMap, type Workspace } from '@/bridge/EngineBridge'
import {
  BtnOne,
  Container,
  type ContainerHandle,
  Dialog,
  type DialogHandle,
  InputDialog,
  type InputDialogHandle,
  ListSeparator,
} from '@/components'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { filled, words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { proposedName } from '@/utils/dataUtil'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { DatasourceList, folded } from './DatasourceList'
import { closeDatasource, type DatasetRow, type DatasourceSection, readDatasources } from './datasources'

interface DataManagementProps {
  workspace: Workspace
  map: OpenMap
  mapControl: MapControl
}

/** What the open dialog is about: a dataset, or a datasource. */
type Chosen = DatasetRow | DatasourceSection
/**
 * The test must use dataset: rows and sections both have a datasource, so that field wouldn't tell
 * them apart.
 */
const isDataset = (chosen: Chosen): chosen is DatasetRow => 'dataset' in chosen

/** The datasources of a workspace: each of their datasets can be shown, renamed and deleted. */
export function DataManagement({ workspace, map, mapControl }: DataManagementProps) {
  const { Workspace_Pages, Prompt, Profile, Application, Map_Label } = words()
  const [chosen, setChosen] = useState<Chosen>()
  const frame = useRef<ContainerHandle>(null)
  const nameDialog = useRef<InputDialogHandle>(null)
  const question = useRef<DialogHandle>(null)
  const [once] = useState(oneAtATime)

  // Three results are used here: the sections, read to load them again after a change, and
  // setSections to fold one without asking the engine.
  const [sections = [], read, setSections] = useRead(
    () =>
      whileLoading(frame, async () => {
        const found = await readDatasources(workspace)
        await mapControl.setAction(Action.PAN)
        return found
      }),
    [workspace, mapControl],
  )

  // A datasource goes by its key, which is also what renameDatasource takes. The empty string
  // serves the dialogs, which are rendered before anything is chosen.
  const nameOf = (one?: Chosen) => (!one ? '' : isDataset(one) ? one.name : one.key)
  // The confirm action holds one itself, so renaming doesn't wait for the state; chosen is set for
  // the title and label of the dialog.
  function askForName(one: Chosen) {
    setChosen(one)
    nameDialog.current?.setDialogVisible(true, {
      value: proposedName(nameOf(one)),
      confirmAction: (name) => rename(one, name),
    })
  }
  async function rename(one: Chosen, name: string) {
    if (!name) return Toast.show(Prompt.ENTER_NAME)
    // An unchanged name is stopped here, because the comparison after renaming would take it for a
    // success.
    if (name === nameOf(one)) return Toast.show(Workspace_Pages.ENTER_OTHER_NAME)
    // The cast makes setName optional. On a dataset without it nothing happens, the name read back
    // below is the old one, and the user is told that it wasn't renamed.
    if (isDataset(one)) await (one.dataset as { setName?(name: string): Promise<unknown> }).setName?.(name)
    else await workspace.renameDatasource(one.key, name)
    // The engine refuses names that are taken.
    const now = isDataset(one) ? await one.dataset.getName() : await one.datasource.getAlias()
    // Returns before the dialog is closed, so another name can be tried at once.
    if (now !== name) return Toast.show(Workspace_Pages.NOT_RENAMED)
    Toast.show(Workspace_Pages.RENAMED)
    nameDialog.current?.setDialogVisible(false)
    await map.refresh()
    // The sections still carry the old name and key, and a later rename or delete would use them.
    await read()
  }

  function ask(one: Chosen) {
    setChosen(one)
    question.current?.setDialogVisible(true)
  }
  // Works on what ask left in chosen: a dataset is deleted from its datasource, a section goes to
  // closeDatasource.
  async function remove() {
    if (!chosen) return
    // The layers of a dataset go with it: no undo brings them back without their data.
    const isDone = isDataset(chosen)
      ? await chosen.datasource.deleteDataset(chosen.name)
      : await closeDatasource(chosen, workspace, map)
    // Anything but true counts as a failure and keeps the question open; the map and the list stay
    // untouched then.
    if (isDone !== true) return Toast.show(Prompt.FAILED_TO_DELETE)
    question.current?.setDialogVisible(false)
    await map.refresh()
    await read()
  }

  // The answer of addLayer serves only to pick the message. The list isn't read again, since the
  // datasets stay the same.
  async function addToMap({ dataset }: DatasetRow) {
    Toast.show(
      (await map.addLayer(dataset, true)) ? Workspace_Pages.LAYER_ADDED : Workspace_Pages.LAYER_NOT_ADDED,
    )
  }
  const open = NavigationService.navigate
  // Rows with network set get neither renaming nor deleting; the remaining three options are there
  // for each row.
  const rowOptions = (row: DatasetRow) => [
    { key: Workspace_Pages.ADD_TO_MAP, action: () => void once(() => addToMap(row)) },
    ...(row.network
      ? []
      : [
          { key: Prompt.RENAME, action: () => askForName(row) },
          { key: Prompt.DELETE, action: () => ask(row) },
        ]),
    { key: Map_Label.ATTRIBUTE, action: () => open('LayerAttributeEdit', { dataset: row.dataset }) },
    { key: Workspace_Pages.BROWSE_TABLE, action: () => open('LayerAttributeObj', { dataset: row.dataset }) },
  ]
  // For a datasource the question is about closing, not deleting, and the text of the dialog
  // changes with it through isRow.
  const sectionOptions = (section: DatasourceSection) => [
    { key: Prompt.RENAME, action: () => askForName(section) },
    { key: Application.CLOSE, action: () => ask(section) },
  ]

  // Undefined until something is chosen. The dialogs carry the texts for a datasource then, but
  // ask and askForName set chosen before they open one.
  const isRow = chosen && isDataset(chosen)
  return (
    <Container ref={frame} headerProps={{ title: Workspace_Pages.DATA_MANAGEMENT }}>
      <DataManagerTab
        dSource={() => open('NewDSource', { workspace, map, cb: read })}
        dSet={() => open('ChooseDatasource', { workspace, map, data: sections, cb: read })}
      />
      <DatasourceList
        sections={sections}
        onFold={(index) => setSections(folded(sections, index))}
        rowOptions={rowOptions}
        sectionOptions={sectionOptions}
      />
      <InputDialog
        ref={nameDialog}
        title={isRow ? Workspace_Pages.RENAME_DATASET : Workspace_Pages.RENAME_DATASOURCE}
        label={isRow ? Profile.DATASET_NAME : Workspace_Pages.DATASOURCE_NAME}
      />
      <Dialog
        ref={question}
        type="modal"
        title={Workspace_Pages.NOTICE}
        info={filled(
          isRow ? Workspace_Pages.ASK_TO_DELETE_DATASET : Workspace_Pages.ASK_TO_CLOSE_DATASOURCE,
          { name: nameOf(chosen) },
        )}
        confirmAction={remove}
      />
    </Container>
  )
}

interface DataManagerTabProps {
  dSource?: () => void
  dSet?: () => void
}

/** Makes new datasources and datasets. */
export function DataManagerTab({ dSource, dSet }: DataManagerTabProps) {
  // Read inside the component, so the titles come from words() at each render.
  const { Profile } = words()
  const { icon_datasource, btn_increment_merge_dataset } = getPublicAssets().navigation
  return (
    <View style={styles.bar}>
      <BtnOne
        size="small"
        title={Profile.NEW_DATASOURCE}
        image={icon_datasource}
        onPress={dSource}
        style={styles.button}
      />
      <ListSeparator mode="vertical" />
      <BtnOne
        size="small"
        title={Profile.NEW_DATASET}
        image={btn_increment_merge_dataset}
        onPress={dSet}
        style={styles.button}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row' },
  button: { flex: 1, paddingHorizontal: 8, paddingBottom: 4 },
})
