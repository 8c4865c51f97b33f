/*
 * A panel that asks for resampling, cell size and method. The owner drives it through the ref:
 * setData fills it, setVisable opens it, and the answer comes back through getData, either on
 * Confirm or when getSelectData is called. Until then changes stay in the panel's own state.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet, Text, TextInput, View } from 'react-native'
import { CheckBox, PopView, type PopViewHandle, RadioGroup, TextBtn } from '@/components'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { fieldLook, look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { typedCellSize } from './typedCellSize'

/** How a picture or grid is made anew. Owners may keep more in it. */
export interface SampleModeData {
  checked: boolean
  /**
   * Can be text as well as a number, since the input field shows and changes it directly.
   */
  cellSize: number | string
  /** 0 nearest neighbour, 1 bilinear, 2 cubic; absent until one is chosen. */
  sampleMode?: number
  /**
   * Kept beside the number, so that a table row can show the method without looking it up.
   */
  sampleModeTitle?: string
  index?: number
}

export interface SampleModeViewHandle {
  setData(data: SampleModeData): void
  setVisable(visible: boolean): void
  /**
   * Returns nothing itself: the data arrive through the getData callback.
   */
  getSelectData(): void
}

interface SampleModeViewProps {
  ref?: Ref<SampleModeViewHandle>
  getData?: (data: SampleModeData) => void
}

/** Asks whether a result is resampled, how finely and in which way. */
export function SampleModeView({ ref, getData }: SampleModeViewProps) {
  const panel = useRef<PopViewHandle>(null)
  const [data, setData] = useState<SampleModeData>({ checked: false, cellSize: 0 })
  const hand = () => getData?.(data)
  // No dependency list, so the handle is renewed with each render. With an empty list
  // getSelectData would go on handing out the data of the first render.
  useImperativeHandle(ref, () => ({
    setData,
    setVisable: (visible) => panel.current?.setVisible(visible),
    getSelectData: hand,
  }))
  // Merges into the last data, so index and whatever else an owner keeps in there survive an edit.
  const change = (changes: Partial<SampleModeData>) => setData((last) => ({ ...last, ...changes }))

  const { Analyst_Labels } = words()
  const text = [styles.text, { fontSize: size.fontSize.fontSizeMd }]
  // The order carries meaning: a title's position becomes sampleMode. Picking the second one
  // stores 1, which is bilinear, so a reordering would change the method behind each title.
  const modes = [
    Analyst_Labels.REGISTRATION_SAMPLE_MODE_NEAR,
    Analyst_Labels.REGISTRATION_SAMPLE_MODE_BILINEARITY,
    Analyst_Labels.REGISTRATION_SAMPLE_MODE_CUBIC_SONVOLUTION,
  ]
  return (
    <PopView ref={panel} contentStyle={{ minHeight: scaleSize(300) }}>
      <View style={styles.head}>
        <TextBtn btnText={Analyst_Labels.CANCEL} btnClick={() => panel.current?.setVisible(false)} />
        <TextBtn
          btnText={Analyst_Labels.CONFIRM}
          btnClick={() => {
            // Confirm closes the panel and hands the data over; Cancel closes it without calling
            // getData.
            panel.current?.setVisible(false)
            hand()
          }}
        />
      </View>
      <View style={styles.row}>
        <CheckBox
          checked={data.checked}
          aria-label={Analyst_Labels.REGISTRATION_RESAMPLE}
          onChange={(checked) => change({ checked })}
        >
          <Text style={text}>{Analyst_Labels.REGISTRATION_RESAMPLE}</Text>
        </CheckBox>
      </View>
      <View style={styles.row}>
        <Text style={text}>{`${Analyst_Labels.REGISTRATION_SAMPLE_PIXEL}:`}</Text>
        <TextInput
          value={String(data.cellSize)}
          keyboardType={numberKeyboard}
          onFocus={markText}
          aria-label={Analyst_Labels.REGISTRATION_SAMPLE_PIXEL}
          onChangeText={(typed) => change({ cellSize: typedCellSize(typed) })}
          style={styles.input}
        />
      </View>
      <View style={styles.modes}>
        <Text style={text}>{`${Analyst_Labels.REGISTRATION_SAMPLE_MODE}:`}</Text>
        <RadioGroup
          aria-label={Analyst_Labels.REGISTRATION_SAMPLE_MODE}
          column={1}
          data={modes.map((title, value) => ({ title, value }))}
          getSelected={({ title, value }) =>
            change({ sampleMode: Number(value), sampleModeTitle: String(title) })
          }
        />
      </View>
    </PopView>
  )
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  row: { minHeight: 52, paddingHorizontal: 12, gap: 8, flexDirection: 'row', alignItems: 'center' },
  modes: { paddingHorizontal: 12, paddingBottom: 16, gap: 8 },
  text: { color: look.ink, textAlign: 'left' },
  input: { ...fieldLook, width: 140, height: 44, paddingHorizontal: 10, fontSize: letters(16) },
})
