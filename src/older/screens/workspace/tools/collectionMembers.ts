/*
 * Holds the work of collecting new objects into a layer, from choosing a way of drawing to storing
 * the result. start prepares the collector in a fixed order, the drawing buttons change the open
 * object, and _save stores it, stops collecting and selects what was stored. Most steps run
 * through orSay, which turns a failure into a message and a false. The members see the kind of the
 * render they were made in, while isLocating is a ref and so has the same value for all of them.
 */
import type { RefObject } from 'react'
import { getToolAssets, type Picture } from '@/assets'
import { Action, CursorType, GeoStyle, OCollector } from '@/bridge/EngineBridge'
import { filled, words } from '@/language'
import type { GridListProps, Operation, Press } from '@/older/components/Dataset/PopBtnSectionList'
import type { oneAtATime } from '@/platform/oneAtATime'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { presentId } from '../writeObject'
import { isTrack, kindFor, usualKind } from './CollectionKind'
import type { CollectionToolbarProps } from './CollectionToolbar'
import { openObject } from './openObject'
import type { ToolbarButton } from './ToolbarButtonList'

interface Parts {
  props: CollectionToolbarProps
  /** What is collected now. */
  kind: number
  setKind(kind: number): void
  /** The device's positions are being taken. */
  isLocating: RefObject<boolean>
  /** For what a second tap would do again. */
  once: ReturnType<typeof oneAtATime>
}

/** Work that answers nothing has gone well: only false and a rejection mean that it failed. */
const orSay = (work: () => Promise<unknown>, trouble: string): Promise<boolean> =>
  succeeds(
    work().then((answer) => answer !== false),
    trouble,
  )

/** All that the toolbar's buttons do. Its owner may do the same. */
export function collectionMembers({ props, kind: present, setKind, isLocating, once }: Parts) {
  const { mapControl, map, editLayer, selection } = props
  const { Workspace_Tools, Prompt, Application, Map_Main_Menu } = words()

  // A step that fails skips those after it, but the kind has been changed by then. A position that
  // can't be had doesn't count as a failure here: openLocation shows its own message and resolves.
  const start = (kind: number) =>
    orSay(async () => {
      setKind(kind)
      await members.createCollector()
      await OCollector.setDataset({ layerPath: editLayer.name })
      await OCollector.initCollect(kind)
      // The kind is passed on because the default, present, is still the one from before setKind.
      if (isTrack(kind)) await members.openLocation(kind)
    }, Workspace_Tools.NOT_COLLECTED)

  /** The new object is the selected one. */
  async function selectLast(): Promise<void> {
    // Takes the last record of the dataset for the new object, so it has to run right after
    // storing.
    const { layer, name } = editLayer
    const vector = await (await layer?.getDataset())?.toDatasetVector()
    const records = await vector?.getRecordset(false, CursorType.DYNAMIC)
    await records?.moveLast()
    // The id must be read before the records are disposed of.
    const id = await presentId(records)
    await records?.dispose()
    const chosen = await layer?.getSelection()
    await chosen?.clear()
    // No answer from add counts as -1, which means not selected. The owner hears of the object
    // only when the layer's own selection has taken it.
    if (id && ((await chosen?.add(id)) ?? -1) >= 0)
      props.setSelection?.({ id, layerId: layer?._OVLayerId, name, layer, editable: Boolean(name) })
  }

  const members = {
    /** Each button acts on this kind. Owners know them by their keys, whatever the user's language. */
    getData(given = present): ToolbarButton[] {
      // A kind of 0 means that none is chosen yet, so the layer's type decides. The buttons below
      // get the result and needn't work it out again.
      const kind = given || usualKind(editLayer.type)
      const { collection, buttons } = getToolAssets()
      const { _collect, _addPoint, _undo, _redo, _cancel, _save, _attribute } = members
      const { COLLECTION_ADD_POINT, COLLECTION_UNDO, COLLECTION_SUBMIT, EDIT } = Map_Main_Menu
      const { START_COLLECTING, REDO, BY_GPS, FREE_DRAW, POINT_BY_POINT } = Workspace_Tools
      // Only submitting goes through once here: a second tap during the saving must not store the
      // object twice. An owner that calls _save directly goes round that guard.
      const buttonsOf: [key: string, title: string, image: Picture, action: () => unknown][] = [
        ['开始采集', START_COLLECTING, collection.start, () => _collect(kind)],
        ['添加点', COLLECTION_ADD_POINT, collection.addPoint, _addPoint],
        ['撤销', COLLECTION_UNDO, collection.undo, () => _undo(kind)],
        ['重做', REDO, collection.redo, () => _redo(kind)],
        ['取消', Prompt.CANCEL, collection.cancel, () => _cancel(kind)],
        ['提交', COLLECTION_SUBMIT, collection.submit, () => once(() => _save(kind))],
        ['编辑', EDIT, buttons.attribute, _attribute],
        ['GPS式', BY_GPS, collection.gpsPath, () => start(kindFor(kind, 'GPS_PATH'))],
        ['手绘式', FREE_DRAW, collection.freeDraw, () => start(kindFor(kind, 'HAND_PATH'))],
        ['打点式', POINT_BY_POINT, collection.pointDraw, () => start(kindFor(kind, 'HAND_POINT'))],
      ]
      return buttonsOf.map(([key, title, image, action]) => ({ key, title, image, action }))
    },
    _collect: (kind = present) => start(kind || usualKind(editLayer.type)),
    _addPoint: () => orSay(() => OCollector.addGPSPoint(), Workspace_Tools.NO_POSITION),
    // The async function gives orSay a promise even where the collector answers at once, and turns
    // an exception into a rejection.
    _undo: (kind = present) => orSay(async () => OCollector.undo(kind), Prompt.UNDO_FAILED),
    _redo: (kind = present) => orSay(async () => OCollector.redo(kind), Workspace_Tools.NOT_REDONE),
    _cancel: (kind = present) => orSay(() => OCollector.cancel(kind), Workspace_Tools.NOT_CANCELED),
    async _save(kind = present, callback?: (isOver: true) => void): Promise<void> {
      // The callback says that the attempt is over, not that it went well; it comes after a failed
      // submit too. In that case collecting goes on, so the user can try again.
      const isStored = await orSay(() => OCollector.submit(kind), Prompt.SAVE_FAILED)
      callback?.(true)
      if (!isStored) return
      // What is stored stays stored, whatever goes wrong from here.
      isLocating.current = false
      await OCollector.stopCollect()
      await mapControl.setAction(Action.SELECT)
      // A failure here is only logged, so that the map is still refreshed and shows the stored
      // object.
      await selectLast().catch((error) => console.warn(`The new object isn't selected: ${error}`))
      await map?.refresh()
    },
    async _attribute(): Promise<void> {
      // Attributes open only for an object of the edited layer; with a selection in another layer,
      // the message names the layer to choose from.
      if (selection?.layerId !== editLayer.id)
        return Toast.show(filled(Workspace_Tools.CHOOSE_OBJECT_OF, { name: editLayer.name ?? '' }))
      await openObject(selection?.layer, selection?.id)
    },

    async openLocation(kind = present): Promise<void> {
      // Set before the waiting, so that a tap on pause during the start already finds it true. The
      // outcome then replaces it, and a failed start leaves false.
      isLocating.current = true
      isLocating.current = await orSay(async () => OCollector.startCollect(kind), Workspace_Tools.NO_POSITION)
    },
    async closeLocation(): Promise<void> {
      // Stays false even if pausing fails; the user gets a message then.
      isLocating.current = false
      await orSay(async () => OCollector.pauseCollect(), Workspace_Tools.POSITION_NOT_ENDED)
    },
    _pause() {
      // Both lines read the ref before either call changes it, so the message and the action
      // agree.
      Toast.show(isLocating.current ? Workspace_Tools.COLLECTING_RESTS : Application.POSITION_GO_ON)
      void (isLocating.current ? members.closeLocation() : members.openLocation())
    },
    _record: () => Toast.show(Workspace_Tools.COMING),
    toDoAction: () => Toast.show(Workspace_Tools.COMING),

    /** The collector follows the device by itself. */
    _collectionChanged(_event: { x: number; y: number; point2D?: unknown }) {},
    _onSensorChanged(_event: unknown) {},

    /** Collecting rests, and fingers move the map. */
    async changeTap({ callback }: Partial<Press> = {}, _type?: number): Promise<void> {
      // Loading ends in any case, but the callback is reached only if the map has taken the PAN
      // action. A failure to pause doesn't prevent that, as closeLocation turns it into a message.
      props.setLoading?.(true)
      try {
        await members.closeLocation()
        await mapControl.setAction(Action.PAN)
        callback?.(true)
      } finally {
        props.setLoading?.(false)
      }
    },
    // Points are drawn in green, lines in blue and areas in red. start awaits the result before it
    // sets the dataset.
    createCollector() {
      const style = new GeoStyle()
      style.setPointColor(0, 255, 0)
      style.setLineColor(0, 110, 220)
      style.setFillForeColor(255, 0, 0)
      return OCollector.setStyle(style)
    },
    /** The place of an operation in a list, by its type; the first one where it isn't there. */
    checkCurrentOperation<Typed extends { type?: unknown }>(list: readonly Typed[] = [], operation: Typed) {
      // In a list with the types 1, 2 and 3, an operation of type 2 gives the index 1 and is
      // itself returned. Type 9 gives -1, hence the first entry and index 0; an empty list gives
      // undefined and 0.
      const index = list.findIndex(({ type }) => type === operation.type)
      const place = Math.max(0, index)
      return {
        currentOperation: index < 0 ? list[0] : operation,
        currentIndex: place,
        lastIndex: place,
      }
    },
    // An item without an action does nothing. The callback just hands back whether the work is
    // over, as no mark is kept here.
    _btn_click_manager: ({ item, index }: { item: Operation; index: number }) =>
      item.action?.({ data: item, index, callback: (isOver) => isOver === true }),
    /** There is no grid here. */
    setGridListProps(_props: GridListProps) {},
  }
  return members
}
/**
 * Derived from the function, so a member added above belongs to the handle at once.
 */
export type CollectionHandle = ReturnType<typeof collectionMembers>
