/*
 * Lets the user choose the layer, the end type and the radius of a buffer. The form works on its
 * own copy of the setting, and the caller's one changes on confirming. Choosing a layer swaps the
 * form for a list and back within the same component, so the other values survive.
 */
import { useState } from 'react'
import { Action, BufferEndType, DatasetType, type LayerEntry } from '@/bridge/EngineBridge'
import { Row } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { LayerChoices } from '../LayerChoices'
import type { FormProps } from './AnalystSetting'
import type { BufferSetting } from './PopList'
import { SettingFrame } from './SettingFrame'

/**
 * Round has to stay first: for a layer other than lines, the form cuts this list down to its first
 * entry.
 */
export function bufferEnds() {
  const { BUFFER_ROUND, BUFFER_FLAT } = words().Analyst_Labels
  return [
    { title: BUFFER_ROUND, value: BufferEndType.ROUND },
    { title: BUFFER_FLAT, value: BufferEndType.FLAT },
  ]
}

/** What a buffer is drawn around, and how wide. */
export function BufferForm({ map, mapControl, bufferSetting, setBufferSetting, close }: FormProps) {
  const { Workspace_Pages, Workspace_Tools, Prompt, Analyst_Labels } = words()
  // `||` turns a distance of 0 into 3 as well, since the radius starts at 1. `??` replaces just a
  // missing end type and would keep a value of 0.
  const [setting, setSetting] = useState<BufferSetting>({
    ...{ distance: bufferSetting?.distance || 3, endType: bufferSetting?.endType ?? BufferEndType.ROUND },
    selectedLayer: bufferSetting?.selectedLayer,
  })
  // Undefined shows the form. A list, even an empty one, shows the choice of a layer.
  const [layers, setLayers] = useState<LayerEntry[]>()
  const { selectedLayer, endType, distance } = setting

  function choose({ id, name, caption, type }: LayerEntry) {
    const isLine = type === DatasetType.LINE
    // Flat ends are offered for lines alone, so another type falls back to round. Flat ends with a
    // distance of 10 become round with 10 after a change from a line layer to a region layer.
    setSetting({
      ...{ distance, endType: isLine ? endType : BufferEndType.ROUND },
      selectedLayer: { id, name, caption, type },
    })
    setLayers(undefined)
  }
  async function confirm() {
    if (!selectedLayer?.name) return Toast.show(Workspace_Tools.CHOOSE_ANALYSIS_LAYER)
    // The layer has to accept selection before the map goes into the select action below, or its
    // objects could not be picked.
    await (await map.getLayer(selectedLayer.name))?.setSelectable(true)
    // Hands over the whole setting at once. Cancelling never gets here, so the caller's setting
    // stays as it was.
    setBufferSetting(setting)
    await mapControl.setAction(Action.SELECT)
    close()
    Toast.show(Prompt.SETTING_SUCCESS)
  }
  if (layers)
    return (
      <SettingFrame title={Workspace_Tools.CHOOSE_LAYER} cancel={() => setLayers(undefined)}>
        <LayerChoices layers={layers} onPress={choose} />
      </SettingFrame>
    )
  return (
    <SettingFrame title={Analyst_Labels.PARAMETER_SETTINGS} confirm={confirm} cancel={close}>
      <Row
        type="text_btn"
        title={Workspace_Tools.BUFFER_DATA}
        value={selectedLayer?.caption ?? Workspace_Pages.PLEASE_CHOOSE}
        getValue={() => void map.getLayersByType().then((found) => setLayers(found ?? []))}
      />
      <Row
        type="radio_group"
        title={Analyst_Labels.BUFFER_TYPE}
        radioColumn={1}
        // Only lines have flat ends.
        radioArr={bufferEnds().slice(0, !selectedLayer || selectedLayer.type === DatasetType.LINE ? 2 : 1)}
        defaultValue={endType}
        getValue={({ value }) => setSetting({ ...setting, endType: Number(value) })}
      />
      <Row
        type="choose_number"
        title={Analyst_Labels.BUFFER_RADIUS}
        unit="m"
        minValue={1}
        maxValue={50}
        defaultValue={distance}
        getValue={(next) => setSetting({ ...setting, distance: next })}
      />
    </SettingFrame>
  )
}
