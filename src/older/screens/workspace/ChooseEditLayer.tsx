/*
 * Lists the editable layers of a map and makes the pressed one the edit layer. choose looks at the
 * locks first: a read-only datasource ends in a message, a read-only dataset opens a question, and
 * otherwise edit follows at once. Confirming the question runs unlock, which lifts the lock and
 * continues with the same edit. That sets up the layer in the engine, records it in the store,
 * goes back and then calls cb.
 */
import { useRef, useState } from 'react'
import { ScrollView } from 'react-native'
import { Action, type Dataset, DatasetType, type LayerEntry, type MapControl } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, Dialog, type DialogHandle, EmptyView } from '@/components'
import { isVectorDataset } from '@/components/checkType'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { setEditLayer, store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { LayerChoices } from './LayerChoices'
import { isGroup } from './mapLayers'

interface ChooseEditLayerProps {
  mapControl: MapControl
  /**
   * Goes to setEditable as it is, so with the default the layer becomes visible and selectable but
   * isn't opened for editing.
   */
  isEdit?: boolean
  /** A kind of dataset; -1 for all. */
  type?: number
  title?: string
  /**
   * Called after the page went back, with the kind that edit worked out.
   */
  cb?(isChosen: true, type: number): void
}

/** Texts and thematic layers aren't edited. */
const isEditable = (layer: LayerEntry) =>
  layer.type !== DatasetType.TEXT &&
  layer.themeType <= 0 &&
  (isGroup(layer) || isVectorDataset(layer.type as number))

/** Makes a layer of the map the one that is edited. */
export function ChooseEditLayer(params: ChooseEditLayerProps) {
  const { Workspace_Pages, Application } = words()
  const { mapControl, isEdit = false, type = -1, title = Workspace_Pages.CHOOSE_EDIT_LAYER, cb } = params
  // Carries the layer and its dataset from choose to unlock, as the dialog's confirmAction is
  // given neither of them.
  const [locked, setLocked] = useState<{ layer: LayerEntry; dataset: Dataset }>()
  const frame = useRef<ContainerHandle>(null)
  const question = useRef<DialogHandle>(null)
  const [once] = useState(oneAtATime)

  const [layers] = useRead(
    () =>
      whileLoading(frame, async () => {
        const found = await (await mapControl?.getMap())?.getLayersByType(type)
        // No map or no answer counts as no layers, which shows the empty view. While the read is
        // running layers is undefined, so that view doesn't appear too early.
        return (found ?? []).filter(isEditable)
      }),
    [mapControl, type],
  )

  async function choose(layer: LayerEntry) {
    const dataset = await layer.layer.getDataset()
    const datasource = await dataset?.getDatasource()
    // An entry without a dataset or datasource is passed over without a message.
    if (!dataset || !datasource) return
    if (await datasource.isReadOnly()) return Toast.show(Workspace_Pages.LAYER_DATASOURCE_READ_ONLY)
    // The datasource was checked before, because its lock ends the matter, while the lock of a
    // dataset can be lifted after a question.
    if (!(await dataset.isReadOnly())) return edit(layer, dataset)
    setLocked({ layer, dataset })
    question.current?.setDialogVisible(true)
  }
  async function edit(entry: LayerEntry, dataset: Dataset) {
    // Takes the engine's object out of the entry; the store gets plain values from the rest.
    const { layer, ...record } = entry
    // With type -1 the dataset is asked for its kind, and -1 remains if it has no answer. A page
    // opened for one kind passes that on without asking.
    const kind = type === -1 ? ((await dataset.getType()) ?? -1) : type
    await layer.setSelectable(true)
    await layer.setVisible(true)
    await layer.setEditable(isEdit)
    // Read back after setting, so the store holds what the engine reports and not what isEdit
    // asked for. No answer counts as false.
    const isEditableNow = (await layer.getEditable()) ?? false
    await mapControl?.setAction(Action.SELECT)
    await store.dispatch(
      setEditLayer({
        name: record.name,
        caption: record.caption,
        type: record.type,
        isEditable: isEditableNow,
      }),
    )
    NavigationService.goBack('ChooseEditLayer')
    cb?.(true, kind)
  }
  async function unlock() {
    if (!locked) return
    await locked.dataset.setReadOnly(false)
    question.current?.setDialogVisible(false)
    // What only shows other data can't be unlocked.
    if (await locked.dataset.isReadOnly()) return Toast.show(Application.DATA_LOCKED)
    // Reached only when the dataset reports that it is no longer read-only.
    await edit(locked.layer, locked.dataset)
  }

  return (
    <Container ref={frame} headerProps={{ title }}>
      {layers?.length === 0 && <EmptyView title={Application.NO_DATA} />}
      <ScrollView>
        <LayerChoices
          layers={layers ?? []}
          keep={isEditable}
          onPress={(layer) => void once(() => choose(layer))}
        />
      </ScrollView>
      <Dialog
        ref={question}
        type="modal"
        title={Workspace_Pages.NOTICE}
        info={Workspace_Pages.ASK_TO_UNLOCK}
        confirmAction={unlock}
      />
    </Container>
  )
}
