/*
 * Builds the handlers behind the collection toolbar: starting a way of collecting, undoing,
 * saving, pausing and giving the map back to fingers. Calls to the engine mostly go through orSay,
 * which turns a failure into a toast and a boolean that the next step can test. A start sets the
 * style, the dataset and the kind in the collector before positions are taken, and a save stops
 * collecting before it selects the new object. The isLocating ref is the state shared by starting,
 * pausing and saving.
 */
import type { RefObject } from 'react'
import { getToolAssets } from '@/assets'
import { Action, CursorType, GeoStyle, OCollector } from '@/bridge/EngineBridge'
import type { GridListProps, Operation, Press } from '@/components/Dataset/PopBtnSectionList'
import { Toast } from '@/utils/toast'
import { isTrack, kindFor, usualKind } from './CollectionKind'
import type { CollectionToolbarProps } from './CollectionToolbar'
import { openObject } from './openObject'
import type { ToolbarButton } from './ToolbarButtonList'

/**
 * The ref, unlike the kind, is read at the moment of use, so handlers made earlier still see its
 * present value.
 */
interface Parts {
  props: CollectionToolbarProps
  /** What is collected now. */
  kind: number
  setKind(kind: number): void
  /** The device's positions are being taken. */
  isLocating: RefObject<boolean>
}

/** Says what has gone wrong when work answers false or fails. */
async function orSay(work: () => Promise<unknown>, trouble: string): Promise<boolean> {
  // A rejection becomes false here, so callers get a boolean and need no catch of their own.
  const answer = await work().catch((error) => {
    console.warn(String(error))
    return false
  })
  // Only a strict false counts as failure: work that answers undefined, as many engine calls may,
  // has succeeded.
  if (answer === false) Toast.show(trouble)
  return answer !== false
}

/** All that the toolbar's buttons do. Its owner may do the same. */
export function collectionMembers({ props, kind: present, setKind, isLocating }: Parts) {
  const { mapControl, map, editLayer, selection } = props

  // The steps run in this order, and the first that throws skips the rest and shows one toast.
  const start = (kind: number) =>
    orSay(async () => {
      // This doesn't change `present` in the handlers that exist already, so the kind is also
      // passed on by hand below.
      setKind(kind)
      await members.createCollector()
      await OCollector.setDataset({ layerPath: editLayer.name })
      await OCollector.initCollect(kind)
      // Other kinds take no positions from the device, so isLocating stays as it was.
      if (isTrack(kind)) await members.openLocation(kind)
    }, '采集失败')

  /** The new object is the selected one. */
  async function selectLast(): Promise<void> {
    const { layer, name } = editLayer
    const vector = await (await layer?.getDataset())?.toDatasetVector()
    const records = await vector?.getRecordset(false, CursorType.DYNAMIC)
    await records?.moveLast()
    // Without a record or the field this is NaN, which the test of `id` below refuses.
    const id = Number((await records?.getFieldInfo())?.find((field) => field.name === 'OvID')?.value)
    await records?.dispose()
    const chosen = await layer?.getSelection()
    // Emptied first, so that the new object is the sole one selected. It stays empty if no id was
    // found.
    await chosen?.clear()
    if (id && ((await chosen?.add(id)) ?? -1) >= 0)
      props.setSelection?.({ id, layerId: layer?._OVLayerId, name, layer, editable: Boolean(name) })
  }

  // The handlers reach each other through this constant and not through `this`, so they may be
  // taken out of the object and passed around singly.
  const members = {
    /** Each button acts on this kind. */
    getData(given = present): ToolbarButton[] {
      // The default covers a missing argument, and `||` also a kind of 0: then the type of the
      // edited layer decides.
      const kind = given || usualKind(editLayer.type)
      const { collection, buttons } = getToolAssets()
      const { _collect, _addPoint, _undo, _redo, _cancel, _save, _attribute } = members
      return [
        { key: '开始采集', image: collection.start, action: () => _collect(kind) },
        { key: '添加点', image: collection.addPoint, action: _addPoint },
        { key: '撤销', image: collection.undo, action: () => _undo(kind) },
        { key: '重做', image: collection.redo, action: () => _redo(kind) },
        { key: '取消', image: collection.cancel, action: () => _cancel(kind) },
        { key: '提交', image: collection.submit, action: () => _save(kind) },
        { key: '编辑', image: buttons.attribute, action: _attribute },
        { key: 'GPS式', image: collection.gpsPath, action: () => start(kindFor(kind, 'GPS_PATH')) },
        { key: '手绘式', image: collection.freeDraw, action: () => start(kindFor(kind, 'HAND_PATH')) },
        { key: '打点式', image: collection.pointDraw, action: () => start(kindFor(kind, 'HAND_POINT')) },
      ]
    },
    _collect: (kind = present) => start(kind || usualKind(editLayer.type)),
    _addPoint: () => orSay(() => OCollector.addGPSPoint(), '定位失败'),
    // The async wrapper lets orSay handle a plain answer and an error thrown at once just like a
    // promise.
    _undo: (kind = present) => orSay(async () => OCollector.undo(kind), '撤销失败'),
    _redo: (kind = present) => orSay(async () => OCollector.redo(kind), '重做失败'),
    _cancel: (kind = present) => orSay(() => OCollector.cancel(kind), '取消失败'),
    async _save(kind = present, callback?: (isOver: true) => void): Promise<void> {
      const isStored = await orSay(() => OCollector.submit(kind), '保存失败')
      // Called before the result is looked at, so whoever waits for the end is released after a
      // failed save, too.
      callback?.(true)
      // After a failure the collector and isLocating are left as they are, so the user can submit
      // again.
      if (!isStored) return
      // What is stored stays stored, whatever goes wrong from here.
      isLocating.current = false
      await OCollector.stopCollect()
      await mapControl.setAction(Action.SELECT)
      // Caught by itself, so that the map is still refreshed and shows the stored object when
      // selecting it fails.
      await selectLast().catch((error) => console.warn(`The new object isn't selected: ${error}`))
      await map?.refresh()
    },
    async _attribute(): Promise<void> {
      // With nothing selected the layer id is undefined, which ends here as well, as does an
      // object of another layer.
      if (selection?.layerId !== editLayer.id)
        return Toast.show(`请选择图层${editLayer.name ?? ''}上的一个对象`)
      await openObject(selection?.layer, selection?.id)
    },

    async openLocation(kind = present): Promise<void> {
      // Set before the engine answers, so that a press on pause meanwhile counts as a stop. The
      // outcome then replaces it: a failed start leaves false.
      isLocating.current = true
      isLocating.current = await orSay(async () => OCollector.startCollect(kind), '定位失败')
    },
    async closeLocation(): Promise<void> {
      // Cleared first, and it stays false even if the engine fails to pause.
      isLocating.current = false
      await orSay(async () => OCollector.pauseCollect(), '关闭定位失败')
    },
    _pause() {
      // The toast has to read the ref before the next line, because both calls change it at once,
      // before they wait for anything.
      Toast.show(isLocating.current ? '暂停采集' : '继续采集')
      void (isLocating.current ? members.closeLocation() : members.openLocation())
    },
    _record: () => Toast.show('敬请期待'),
    toDoAction: () => Toast.show('敬请期待'),

    /** The collector follows the device by itself. */
    _collectionChanged(_event: { x: number; y: number; point2D?: unknown }) {},
    _onSensorChanged(_event: unknown) {},

    /** Collecting rests, and fingers move the map. */
    async changeTap({ callback }: Partial<Press> = {}, _type?: number): Promise<void> {
      // The finally below takes the loading sign away even when the map refuses the action. The
      // callback is then skipped.
      props.setLoading?.(true)
      try {
        await members.closeLocation()
        await mapControl.setAction(Action.PAN)
        callback?.(true)
      } finally {
        props.setLoading?.(false)
      }
    },
    // Points are green, lines blue and areas filled red while they are being collected.
    createCollector() {
      const style = new GeoStyle()
      style.setPointColor(0, 255, 0)
      style.setLineColor(0, 110, 220)
      style.setFillForeColor(255, 0, 0)
      return OCollector.setStyle(style)
    },
    /** The place of an operation in a list, by its type; the first one where it isn't there. */
    checkCurrentOperation<Typed extends { type?: unknown }>(list: readonly Typed[] = [], operation: Typed) {
      // With types 1, 2 and 3 in the list, an operation of type 3 gives place 2. Type 9 gives -1,
      // which becomes place 0 with the list's first entry. An empty list gives place 0 and no
      // operation.
      const index = list.findIndex(({ type }) => type === operation.type)
      const place = Math.max(0, index)
      return {
        currentOperation: index < 0 ? list[0] : operation,
        currentIndex: place,
        lastIndex: place,
      }
    },
    // An item without an action does nothing. The callback handed over answers true for exactly
    // true, and false for anything else.
    _btn_click_manager: ({ item, index }: { item: Operation; index: number }) =>
      item.action?.({ data: item, index, callback: (isOver) => isOver === true }),
    /** There is no grid here. */
    setGridListProps(_props: GridListProps) {},
  }
  return members
}
/**
 * Derived from the object itself, so a changed handler changes the type with it.
 */
export type CollectionHandle = ReturnType<typeof collectionMembers>
