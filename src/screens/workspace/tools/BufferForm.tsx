/*
 * Edits a draft of the buffer settings and hands it to the caller only on confirmation. Pressing
 * the layer row loads the layers, and as long as that list is held it replaces the form; picking
 * one stores it in the draft and drops the list. Confirming makes the chosen layer selectable,
 * stores the draft and switches the map to selecting, so that an object can be picked next.
 */
import { useState } from 'react'
import { Action, BufferEndType, DatasetType, type LayerEntry } from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { Toast } from '@/utils/toast'
import { LayerChoices } from '../LayerChoices'
import type { FormProps } from './AnalystSetting'
import type { BufferSetting } from './PopList'
import { SettingFrame } from './SettingFrame'

const roundOnly = [{ title: '圆头缓冲', value: BufferEndType.ROUND }]
export const bufferEnds = [...roundOnly, { title: '平头缓冲', value: BufferEndType.FLAT }]

/** What a buffer is drawn around, and how wide. */
export function BufferForm({ map, mapControl, bufferSetting, setBufferSetting, close }: FormProps) {
  // A distance of 0 counts as missing and becomes 3, whereas an end type of 0 is kept because only
  // null and undefined fall back.
  const [setting, setSetting] = useState<BufferSetting>({
    ...{ distance: bufferSetting?.distance || 3, endType: bufferSetting?.endType ?? BufferEndType.ROUND },
    selectedLayer: bufferSetting?.selectedLayer,
  })
  const [layers, setLayers] = useState<LayerEntry[]>()
  const { selectedLayer, endType, distance } = setting

  function choose({ id, name, caption, type }: LayerEntry) {
    // The flat end is offered for lines only, so picking any other layer turns a flat setting back
    // to round.
    const isLine = type === DatasetType.LINE
    setSetting({
      ...{ distance, endType: isLine ? endType : BufferEndType.ROUND },
      selectedLayer: { id, name, caption, type },
    })
    setLayers(undefined)
  }
  // Each step waits for the one before, so a rejection leaves the form open and shows no success
  // message.
  async function confirm() {
    if (!selectedLayer?.name) return Toast.show('请选择分析图层')
    await (await map.getLayer(selectedLayer.name))?.setSelectable(true)
    setBufferSetting(setting)
    await mapControl.setAction(Action.SELECT)
    close()
    Toast.show('设置成功')
  }
  if (layers)
    return (
      <SettingFrame title="图层选择" cancel={() => setLayers(undefined)}>
        <LayerChoices layers={layers} onPress={choose} />
      </SettingFrame>
    )
  return (
    <SettingFrame title="参数设置" confirm={confirm} cancel={close}>
      <Row
        type="text_btn"
        title="缓冲数据"
        value={selectedLayer?.caption ?? '请选择'}
        getValue={() => void map.getLayersByType().then((found) => setLayers(found ?? []))}
      />
      <Row
        type="radio_group"
        title="缓冲类型"
        radioColumn={1}
        radioArr={!selectedLayer || selectedLayer.type === DatasetType.LINE ? bufferEnds : roundOnly}
        defaultValue={endType}
        getValue={({ value }) => setSetting({ ...setting, endType: Number(value) })}
      />
      <Row
        type="choose_number"
        title="缓冲半径"
        unit="m"
        minValue={1}
        maxValue={50}
        defaultValue={distance}
        getValue={(next) => setSetting({ ...setting, distance: next })}
      />
    </SettingFrame>
  )
}
