/*
 * Shows the current clip setting in two tabs and writes every edit straight back to it. The panel
 * subscribes to clipSetting, so a change made here or elsewhere draws both pages anew from the
 * same object. The pages hold no copy of the box; only a number field remembers for itself that it
 * has been emptied. Ticks and the switch reach the scene at once, typed numbers after a pause.
 */
import { useState, useSyncExternalStore } from 'react'
import { ScrollView, StyleSheet, Text } from 'react-native'
import { CheckBox, SwipeTabs } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { NumberCounter } from '@/components/Row/NumberCounter'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { words } from '@/language'
import { size } from '@/styles'
import { type BoxValue, type ClipSetting, clipSetting, limits } from './clipSetting'

/** Whoever types a number isn't done after its first digit, in ms. */
const pause = 400

/** Which layers are cut, and the box in numbers. */
export function ClipPanel() {
  const setting = useSyncExternalStore(clipSetting.subscribe, clipSetting.now)
  // There is no setting before a box has been cut or after the clipping has ended, and then
  // nothing is drawn.
  if (!setting) return null
  const { CLIP_LAYER, CLIP } = words().Map_Main_Menu
  return (
    <SwipeTabs
      tabs={[
        { title: CLIP_LAYER, page: () => <Layers {...setting} /> },
        { title: CLIP, page: () => <Values {...setting} /> },
      ]}
    />
  )
}

function Layers({ layers }: ClipSetting) {
  // Builds a new array with one layer replaced, because the setting is shared and compared by
  // identity. Layers are told apart by name alone, so two of the same name would be ticked
  // together.
  const choose = (name: string, selected: boolean) =>
    clipSetting.change({
      layers: layers.map((layer) => (layer.name === name ? { ...layer, selected } : layer)),
    })
  return (
    <ScrollView style={styles.page}>
      {layers.map(({ name, selected }) => (
        <ListRow key={name} style={styles.layer}>
          <CheckBox aria-label={name} checked={selected} onChange={(checked) => choose(name, checked)}>
            <Text style={[styles.name, { fontSize: size.fontSize.fontSizeLg }]}>{name}</Text>
          </CheckBox>
        </ListRow>
      ))}
    </ScrollView>
  )
}

function Values({ clipInner, ...box }: ClipSetting) {
  const texts = words().Map_Main_Menu
  // The order of these keys is the order of the rows, and the Record type demands a title for each
  // box value.
  const titles: Record<BoxValue, string> = {
    length: texts.CLIP_AREA_SETTINGS_LENGTH,
    width: texts.CLIP_AREA_SETTINGS_WIDTH,
    height: texts.CLIP_AREA_SETTINGS_HEIGHT,
    X: 'X',
    Y: 'Y',
    Z: 'Z',
    zRot: texts.CLIP_AREA_SETTINGS_ZROT,
  }
  return (
    <ScrollView style={styles.page}>
      {(Object.keys(titles) as BoxValue[]).map((name) => (
        <SettingRow
          key={name}
          title={titles[name]}
          right={<ValueField name={name} title={titles[name]} value={box[name]} />}
        />
      ))}
      <SwitchRow
        title={texts.CLIP_INNER}
        value={clipInner}
        onChange={(next) => clipSetting.change({ clipInner: next })}
      />
    </ScrollView>
  )
}

/** An emptied field leaves the box as it is. */
function ValueField({ name, title, value }: { name: BoxValue; title: string; value: number }) {
  // Kept apart from the setting, since an empty field has no number to store: the old value would
  // otherwise jump back into it.
  const [isEmpty, setEmpty] = useState(false)
  const { least, most, step } = limits[name]
  return (
    <NumberCounter
      type="input"
      aria-label={title}
      value={isEmpty ? '' : value}
      minValue={least}
      maxValue={most}
      commonDifference={step}
      valueStyle={styles.value}
      getValue={(next) => {
        setEmpty(next === '')
        // Number('') would be 0, so empty text must not get this far. The stored value changes at
        // once and only the scene waits: typing 125 quickly cuts once, not three times.
        if (next !== '') clipSetting.change({ [name]: Number(next) }, pause)
      }}
    />
  )
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  layer: { paddingStart: 8 },
  name: { flex: 1, color: look.ink, textAlign: 'left' },
  // Angles have many digits.
  value: { width: 112 },
})
