/*
 * Shows a layer's attributes as a table and joins it to the panels, menu and dialogs that act on
 * it. The rows live in one AttributeRows object outside React; the page subscribes to its state
 * and changes it through open, locate, patch and reload. The first focus opens the rows, and later
 * ones reload them. Changes of a value go through writeEdit, while history steps go through the
 * store and are then patched into the rows. Adding or removing a field goes to the engine first,
 * and the rows are loaded anew only if that succeeds.
 */
import { type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import {
  DatasetType,
  type FieldEntry,
  isSystemName,
  type LayerRecord,
  type NewField,
  OMap,
} from '@/bridge/EngineBridge'
import {
  Container,
  type ContainerHandle,
  Dialog,
  type DialogHandle,
  EmptyView,
  HistoryPanel,
  type HistoryPanelHandle,
  type HistoryStep,
  InfoView,
  MTBtn,
  NameList,
  PopMenu,
  type PopMenuHandle,
  type PopMenuItem,
} from '@/components'
import type { ContainerProps } from '@/components/Container/Container'
import { Message } from '@/components/Dialog/Message'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { layerTitle } from '@/screens/map/layerTitle'
import { clearAttributeHistory, setAttributeHistory, store, useStore } from '@/store'
import { historySteps } from '@/store/attributeHistory'
import { isGrid } from '@/utils/isGrid'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { showOutcome, succeeds, tellFailure } from '@/utils/whyFailed'
import { LayerAttributeAdd, type LayerAttributeAddHandle } from '../fields/LayerAttributeAdd'
import { LayerUtils } from '../LayerUtils'
import { AttributeRows, type ChosenRow, type RowSource } from '../table/AttributeRows'
import { AttributeValueUtils } from '../table/AttributeValueUtils'
import type { GridHandle } from '../table/Grid'
import { LayerAttributeTable, type Sort } from '../table/LayerAttributeTable'
import { LayerTopBar } from './LayerTopBar'
import { LocationView, type LocationViewHandle, type RowTarget } from './LocationView'
import { openMedia } from './openMedia'
import { tellFault } from './tellFault'
import { type UsesOfField, usesOf } from './usesOf'
import { editsWritten, writeEdit } from './writeEdit'

export interface AttributePageProps {
  /**
   * Without a path nothing is loaded when the page opens.
   */
  layer: Partial<LayerRecord>
  /** Where the rows come from. */
  sourceFor(sort?: Sort): RowSource
  /** The table holds what is selected on the map: in the order of the ids, and nothing else. */
  isSelection?: boolean
  /** The row to begin with. */
  firstIndex?: number
  /**
   * Spread into the container, but the subtitle and the buttons at the right of the header are set
   * by the page and win over those given here.
   */
  frame: ContainerProps
  relateAction(chosen: ChosenRow): Promise<void>
  /**
   * Also called with undefined when no row is chosen.
   */
  onChoose?(chosen: ChosenRow | undefined): void
  tabsAction?: () => void
  children?: ReactNode
}

/** The attributes of a layer's objects, and all that can be done with them. */
export function AttributePage(props: AttributePageProps) {
  const { layer, sourceFor, isSelection = false } = props
  const { path = '' } = layer
  const frame = useRef<ContainerHandle>(null)
  const table = useRef<GridHandle>(null)
  const locatePanel = useRef<LocationViewHandle>(null)
  const historyPanel = useRef<HistoryPanelHandle>(null)
  const fieldForm = useRef<LayerAttributeAddHandle>(null)
  const deleteDialog = useRef<DialogHandle>(null)
  const menu = useRef<PopMenuHandle>(null)

  // Made once and kept for the life of the page. A changed `sourceFor` is used only at the next
  // `begin`, so a parent that switches to another layer should remount the page, for example with
  // a key.
  const [rows] = useState(() => new AttributeRows(sourceFor(), tellFault))
  const state = useSyncExternalStore(rows.subscribe, rows.getState)
  // The order that the rows on show really have; undefined is the order without sorting.
  const [sort, setSort] = useState<Sort>()
  const [isShowSystemFields, setShowSystemFields] = useState(true)
  // The field whose header was pressed last. The menu and the removal both work on it.
  const [field, setField] = useState<FieldEntry>()
  const [uses, setUses] = useState<UsesOfField>({ layers: [], scenes: [] })
  const can = useHistory(path)
  const { chosen, total } = state

  const { Prompt, Map_Attribute, Profile, Application } = words()
  const busy = (text: string, work: () => Promise<unknown>) => whileLoading(frame, work, text)

  // Opens the rows in a given order, or unsorted without an argument. If opening doesn't succeed,
  // the old sort mark and the scroll position stay as they are.
  async function begin(next?: Sort) {
    if (!(await rows.open(sourceFor(next)))) return
    setSort(next)
    table.current?.scrollToLocation({ itemIndex: 0 })
  }
  // The row has to be located in `rows` before the table can scroll to it. A `viewPosition` of 0
  // puts it at the top edge and 1 at the bottom edge, which suits the last row.
  async function locate(index: number, viewPosition: 0 | 1 = 0) {
    if (await rows.locate(index)) table.current?.scrollToLocation({ itemIndex: index, viewPosition })
  }
  // A ref rather than state, because the switch itself needs no new render.
  const isOpen = useRef(false)
  usePageFocus(() => {
    // A page that lay over this one may have changed the values.
    if (isOpen.current) return void editsWritten().then(() => rows.reload())
    // Set before the loading starts, so that a focus gained meanwhile reloads instead of opening
    // the rows a second time.
    isOpen.current = true
    if (!path || !hasAttributes(layer)) return
    void busy(Prompt.LOADING, async () => {
      await begin()
      if (props.firstIndex !== undefined) await locate(props.firstIndex)
    })
  })
  // The effect below runs after the first render and then when the id or the index of the choice
  // changes. A new object for the same row isn't reported again.
  const { onChoose } = props
  // biome-ignore lint/correctness/useExhaustiveDependencies: told of another choice, not of another listener
  useEffect(() => void onChoose?.(chosen), [chosen?.id, chosen?.index])

  function locateToPosition({ type, index }: RowTarget) {
    // Relative steps count from the chosen row: from index 4, a step of -2 leads to 2. With
    // nothing chosen the count starts at -1, so a step of 1 leads to the first row. Absolute
    // positions start at 1, so 5 means index 4.
    const target = type === 'relative' ? (chosen?.index ?? -1) + index : index - 1
    // Valid targets run from 0 to total - 1; an empty table therefore has none.
    if (target < 0 || target >= total) return Toast.show(Prompt.INDEX_OUT_OF_BOUNDS)
    void busy(Prompt.LOCATING, () => locate(target))
  }

  // Takes one step through the history and shows its result without loading the table again: the
  // values that come back are patched into the rows.
  const step = (type: HistoryStep) =>
    busy(Prompt.LOADING, async () => {
      // An unnamed map counts as ''. `useHistory` falls back to the same name, so the buttons and
      // the step look at the same history.
      const mapName = store.getState().map.currentMap.name ?? ''
      const {
        msg,
        result,
        data = [],
      } = await store.dispatch(setAttributeHistory({ mapName, layerPath: path, type }))
      // Every message but the one for success is shown, and before the return below, so that a
      // step without a result is still explained.
      if (msg !== '成功') Toast.show(msg)
      if (!result) return
      const values = data.flatMap(({ fieldInfo }) => fieldInfo)
      rows.patch(values)
      // The table follows a step only if it wrote a single value whose object is known. A revert
      // that writes two values leaves the scroll position alone, as there is no one place to go
      // to.
      const [only, ...others] = values
      if (total < 2 || only?.ovID === undefined || others.length > 0) return
      const itemIndex = await rows.locateObject(only.ovID)
      // The object may have no place among the rows, and then nothing scrolls.
      if (itemIndex !== undefined) table.current?.scrollToLocation({ itemIndex, viewPosition: 0 })
    })

  // Answers whether the field was added, so that the form learns the outcome.
  async function addAttributeField(added: NewField) {
    // An empty selection has no objects to take a field, so the engine isn't asked.
    if (isSelection && total === 0) {
      showOutcome(Prompt.ATTRIBUTE_ADD_FAILED, Application.NO_DATA)
      return false
    }
    const adding = OMap.addAttributeFieldInfo(path, isSelection, added)
    // The form has looked at all but names that the file keeps for itself.
    if (!(await succeeds(adding, Prompt.ATTRIBUTE_ADD_FAILED, Application.NAME_KEPT))) return false
    Toast.show(Prompt.ATTRIBUTE_ADD_SUCCESS)
    // Not awaited: the form gets its answer without waiting for the rows.
    void rows.reload()
    return true
  }
  // Looks up where the field is used before asking, since the dialog lists those layers and
  // scenes. If the lookup fails, the dialog stays closed and nothing can be removed.
  async function askToRemove({ name }: FieldEntry) {
    try {
      // No other field can be chosen meanwhile.
      setUses(await whileLoading(frame, () => usesOf(path, name), Prompt.LOADING))
      deleteDialog.current?.setDialogVisible(true)
    } catch (error) {
      tellFailure(Prompt.ATTRIBUTE_DELETE_FAILED, error)
    }
  }
  // Runs once the dialog is confirmed. The history and the rows are touched only after the engine
  // has removed the field; a failure leaves both as they were.
  async function removeField() {
    if (!field) return
    deleteDialog.current?.setDialogVisible(false)
    const removing = OMap.removeRecordsetFieldInfo(path, false, field.name)
    if (!(await succeeds(removing, Prompt.ATTRIBUTE_DELETE_FAILED))) return
    Toast.show(Prompt.ATTRIBUTE_DELETE_SUCCESS)
    // Recorded edits may belong to the field that is gone, so they can't be stepped through any
    // more.
    await store.dispatch(clearAttributeHistory())
    // Rows sorted by the removed field can't be asked for again in that order, so the table starts
    // over unsorted. In other cases a reload keeps the order.
    await (sort?.name === field.name ? begin() : rows.reload())
  }

  function actionsOf(of: FieldEntry): PopMenuItem[] {
    // Only fields that pass all three tests can be deleted. The field of media paths is kept
    // although it isn't marked as a system field here.
    const isOwn = !of.isSystemField && !isSystemName(of.caption) && of.name !== 'MediaFilePaths'
    // Sorting and statistics need at least two rows. A selection is left out because its order is
    // fixed by the ids.
    const isMany = total > 1 && !isSelection
    const sortBy = (isDescending: boolean) => () =>
      void busy(Prompt.LOADING, () => begin({ name: of.name, isDescending }))
    // Entries that don't apply turn into false and are filtered out at the end. For a user's own
    // field in a selection, the details and the deletion remain.
    return [
      { title: Map_Attribute.DETAIL, action: () => fieldForm.current?.open(of) },
      isMany && { title: Map_Attribute.ASCENDING, action: sortBy(false) },
      isMany && { title: Map_Attribute.DESCENDING, action: sortBy(true) },
      isOwn && { title: Profile.DELETE, action: () => void askToRemove(of) },
      isMany &&
        AttributeValueUtils.isNumber(of.type) && {
          title: Map_Attribute.ATTRIBUTE_STATISTIC,
          action: () => NavigationService.navigate('LayerAttributeStatistic', { fieldInfo: of, layer }),
        },
    ].filter((item) => item !== false)
  }

  const { icon_attribute_hide, icon_attribute_show } = getThemeAssets().attribute
  const { icon_undo, icon_search } = getPublicAssets().common
  const headerButtons = [
    {
      title: Application.SYSTEM_FIELDS,
      image: isShowSystemFields ? icon_attribute_hide : icon_attribute_show,
      action() {
        // Returns to the first column before the number of columns changes.
        table.current?.horizontalScrollToStart()
        setShowSystemFields(!isShowSystemFields)
      },
    },
    { title: Map_Attribute.ATTRIBUTE_UNDO, image: icon_undo, action: () => historyPanel.current?.open() },
    {
      title: Profile.SEARCH,
      image: icon_search,
      action: () => NavigationService.navigate('LayerAttributeSearch', { layerPath: path, isSelection }),
    },
  ]
  const isPicture = layer.type === DatasetType.IMAGE || layer.type === DatasetType.MBImage
  return (
    <Container
      ref={frame}
      showFullInMap
      {...props.frame}
      headerProps={{
        ...props.frame.headerProps,
        subTitle: layerTitle(layer),
        headerRight: headerButtons.map(({ title, image, action }) => (
          <MTBtn
            key={title}
            aria-label={title}
            image={image}
            onPress={action}
            style={styles.button}
            imageStyle={styles.icon}
          />
        )),
      }}
    >
      <LayerTopBar
        canAddField={isSelection || (Boolean(layer.name) && !isPicture && hasAttributes(layer))}
        canLocated={total > 1}
        canRelated={Boolean(chosen)}
        addFieldAction={() => fieldForm.current?.open()}
        locateAction={() => locatePanel.current?.show(true)}
        relateAction={() => chosen && void props.relateAction(chosen)}
        tabsAction={props.tabsAction}
      />
      <View style={styles.body}>
        {state.isLoaded && state.head.length > 0 ? (
          <LayerAttributeTable
            ref={table}
            aria-label={layerTitle(layer)}
            rows={rows}
            state={state}
            sort={sort}
            isShowSystemFields={isShowSystemFields}
            onPressHeader={(pressed, { left, top, width }) => {
              // The menu takes its title and its items from this field, so it is set before the
              // menu opens.
              setField(pressed)
              // The menu points at the middle of the header: left 100 and width 80 give x 140.
              menu.current?.setVisible(true, { x: left + width / 2, y: top })
            }}
            changeAction={(edit) => void writeEdit(rows, path, edit)}
            mediaAction={(row) => void openMedia(rows, layer, row)}
          />
        ) : (
          <InfoView image={getPublicAssets().attribute.info_no_attribute} title={Prompt.NO_ATTRIBUTES} />
        )}
        {state.head.length > 0 && total === 0 && <EmptyView style={styles.nothing} />}
      </View>
      <LocationView
        ref={locatePanel}
        currentIndex={chosen?.index ?? -1}
        locateToTop={() => void busy(Prompt.LOCATING, () => locate(0))}
        locateToBottom={() => void busy(Prompt.LOCATING, () => locate(total - 1, 1))}
        locateToPosition={locateToPosition}
      />
      <HistoryPanel ref={historyPanel} can={can} onStep={(type) => void step(type)} />
      <LayerAttributeAdd
        ref={fieldForm}
        template={state.head.length > 1 ? state.head.at(-1)?.fieldInfo : undefined}
        names={state.head.map(({ fieldInfo }) => fieldInfo.name)}
        addAttributeField={addAttributeField}
      />
      <PopMenu ref={menu} title={field?.caption} getData={() => (field ? actionsOf(field) : [])} />
      <Dialog
        ref={deleteDialog}
        type="modal"
        backHide
        title={Prompt.ATTRIBUTE_DELETE_CONFIRM}
        info={Prompt.ATTRIBUTE_DELETE_TIPS}
        confirmBtnTitle={Prompt.CONFIRM}
        cancelBtnTitle={Prompt.CANCEL}
        confirmAction={removeField}
      >
        {uses.layers.length > 0 && (
          <Message withPicture={false} text={Application.FIELD_USED}>
            <NameList names={uses.layers} />
          </Message>
        )}
        {uses.scenes.length > 0 && (
          <Message withPicture={false} text={Application.FIELD_IN_SCENES}>
            <NameList names={uses.scenes} />
          </Message>
        )}
      </Dialog>
      {props.children}
    </Container>
  )
}

/**
 * Typed as unknown so that `includes` accepts a layer type of any kind, even a missing one.
 */
const withoutAttributes: unknown[] = [DatasetType.IMAGE, DatasetType.MBImage, 'layerGroup']
const hasAttributes = ({ type }: Partial<LayerRecord>) => !withoutAttributes.includes(type) && !isGrid(type)

/** What the edits of a layer on the open map allow. */
function useHistory(layerPath: string): Record<HistoryStep, boolean> {
  // Finds nothing as long as the layer has no recorded edits on this map; the checks below take
  // undefined too.
  const history = useStore(({ layers, map }) =>
    layers.attributesHistory
      .find(({ mapName }) => mapName === (map.currentMap.name ?? ''))
      ?.layers.find((each) => each.layerPath === layerPath),
  )
  // The revert step is worked out only to see whether there is one; its result is not applied
  // here.
  return {
    undo: LayerUtils.canBeUndo(history),
    redo: LayerUtils.canBeRedo(history),
    // Just after a revert there is nothing left to give back.
    revert: Boolean(history && LayerUtils.canBeRevert(history) && historySteps.revert(history)),
  }
}

const styles = StyleSheet.create({
  button: { width: 48, height: 44 },
  icon: { width: 28, height: 28 },
  body: { flex: 1, minHeight: 0 },
  nothing: { position: 'absolute', inset: 0, backgroundColor: 'transparent', pointerEvents: 'none' },
})
