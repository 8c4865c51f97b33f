/*
 * Runs the collecting of one object after another into the edited layer and offers the steps as a
 * column of buttons. Starting sets the style and the target dataset before the collector is
 * initialised with a kind; submitting stops the collector, returns the map to selecting and tries
 * to select the new object. Most actions pass through a wrapper that turns a failure into a
 * message. The button column is independent of collecting and takes its actions from whoever
 * renders it.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { getToolAssets, type Picture } from '@/assets'
import {
  Action,
  CursorType,
  GeoStyle,
  type MapControl,
  OCollector,
  OVCollectorType,
} from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { Toast } from '@/utils/toast'
import { openObject } from './openObject'
import type { EditedLayer, SelectedObject } from './PopList'

/** What is collected, and how. */
export const CollectionKind = { POINT: 0, ...OVCollectorType } as const

interface Props {
  type?: number
  mapControl: MapControl
  editLayer: EditedLayer
  selection: SelectedObject
  setSelection?(selection: SelectedObject): void
}

type Way = 'GPS' | 'HAND_PATH' | 'HAND_POINT'
const shapes = ['POINT', 'LINE', 'REGION'] as const
type Kind = keyof typeof OVCollectorType

/** The same kind of object, collected in another way. */
function kindFor(type: number, way: Way): number {
  // Only the shape at the start of the name survives, and the way replaces the rest. For a LINE
  // kind, 'HAND_POINT' gives LINE_HAND_POINT, while 'GPS' gives LINE_GPS_PATH because lines and
  // regions carry the suffix. Points know just two ways, so both hand ways end at POINT_HAND, as
  // does a number without a name unless GPS is asked for.
  const name = Object.entries(OVCollectorType).find(([, value]) => value === type)?.[0] ?? 'POINT_HAND'
  const shape = shapes.find((each) => name.startsWith(each)) ?? 'POINT'
  const full = shape === 'POINT' ? (way === 'GPS' ? 'POINT_GPS' : 'POINT_HAND') : `${shape}_${way}`
  return OVCollectorType[(way === 'GPS' && shape !== 'POINT' ? `${shape}_GPS_PATH` : full) as Kind]
}

/** Collects objects into the layer that is edited. */
export function CollectionToolbar({ type = CollectionKind.POINT, ...props }: Props) {
  const { mapControl, editLayer, selection } = props
  // The point kind is 0 and therefore falsy, so it starts as POINT_HAND. The prop is read at the
  // first render only; afterwards start() decides.
  const [kind, setKind] = useState(type || OVCollectorType.POINT_HAND)

  async function start(next = kind) {
    // Remembered before the collector is prepared, so the start button repeats the way chosen
    // last.
    setKind(next)
    const style = new GeoStyle()
    style.setPointColor(0, 255, 0)
    style.setLineColor(0, 110, 220)
    style.setFillForeColor(255, 0, 0)
    await OCollector.setStyle(style)
    await OCollector.setDataset({ layerPath: editLayer.name })
    await OCollector.initCollect(next)
  }
  async function save() {
    // A refused submission leaves the collector running. It returns undefined rather than false,
    // so orSay() adds no second message.
    if (!(await OCollector.submit())) return Toast.show('保存失败')
    await OCollector.stopCollect()
    await mapControl.setAction(Action.SELECT)
    // The object is already submitted here, so a failure to select it is only logged and doesn't
    // count as a failed save.
    await selectLast().catch((error) => console.warn(`The new object isn't selected: ${error}`))
  }
  async function selectLast() {
    // The new object is taken to be the last record. Its number is read before the recordset is
    // disposed of, and the old selection is cleared before the number is added.
    const { layer, name } = editLayer
    const vector = await (await layer?.getDataset())?.toDatasetVector()
    const records = await vector?.getRecordset(false, CursorType.DYNAMIC)
    await records?.moveLast()
    // A missing field gives NaN, which is falsy like 0, so the check below then selects nothing.
    const id = Number((await records?.getFieldInfo())?.find((field) => field.name === 'OvID')?.value)
    await records?.dispose()
    const chosen = await layer?.getSelection()
    await chosen?.clear()
    // A missing answer counts as -1, and the caller hears of the object only if the layer really
    // took it into its selection.
    if (id && ((await chosen?.add(id)) ?? -1) >= 0)
      props.setSelection?.({ id, layerId: layer?._OVLayerId, layer, editable: Boolean(name) })
  }
  async function showAttributes() {
    if (selection.layerId !== editLayer.id) return Toast.show(`请选择图层${editLayer.name ?? ''}上的一个对象`)
    await openObject(selection.layer, selection.id)
  }

  /** False and a rejection both mean that it failed. */
  const orSay = (work: () => Promise<unknown>, trouble: string) => async () => {
    // A rejection becomes false, so both kinds of failure meet in one check. Work that resolves to
    // undefined, such as start(), passes as a success.
    const answer = await work().catch((error) => {
      console.warn(String(error))
      return false
    })
    if (answer === false) Toast.show(trouble)
  }
  const { collection, buttons } = getToolAssets()
  const data: ToolbarButton[] = [
    { key: '开始采集', image: collection.start, action: orSay(() => start(), '采集失败') },
    { key: '添加点', image: collection.addPoint, action: orSay(() => OCollector.addGPSPoint(), '定位失败') },
    { key: '撤销', image: collection.undo, action: orSay(async () => OCollector.undo(), '撤销失败') },
    { key: '重做', image: collection.redo, action: orSay(async () => OCollector.redo(), '重做失败') },
    { key: '取消', image: collection.cancel, action: orSay(() => OCollector.cancel(), '取消失败') },
    { key: '提交', image: collection.submit, action: orSay(save, '保存失败') },
    { key: '编辑', image: buttons.attribute, action: showAttributes },
    { key: 'GPS式', image: collection.gpsPath, action: () => start(kindFor(kind, 'GPS')) },
    { key: '手绘式', image: collection.freeDraw, action: () => start(kindFor(kind, 'HAND_PATH')) },
    { key: '打点式', image: collection.pointDraw, action: () => start(kindFor(kind, 'HAND_POINT')) },
  ]
  return <ToolbarButtonList data={data} />
}

export interface ToolbarButton {
  /** The title. */
  key: string
  image: Picture
  action(): unknown
}

/** Buttons above each other. */
export function ToolbarButtonList({
  data = [],
  hide = false,
}: {
  data?: readonly ToolbarButton[]
  hide?: boolean
}) {
  const [current, setCurrent] = useState<string>()
  // The return stands after useState because React needs the same hooks in each render, hidden or
  // not.
  if (hide) return null
  return (
    <ScrollView style={styles.list}>
      {data.map(({ key, image, action }) => (
        <View key={key} style={styles.button}>
          <MTBtn
            title={key}
            image={image}
            selected={key === current}
            onPress={() => {
              // The mark follows the press, not the outcome: it stays on the button even if the
              // action fails.
              setCurrent(key)
              action()
            }}
          />
        </View>
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  list: { backgroundColor: look.surface },
  button: { paddingVertical: 8, alignItems: 'center' },
})
