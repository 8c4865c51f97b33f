import {
  ColorPickerPage,
  type ColorPickerPageParams,
  InputPage,
  type InputPageParams,
  InputStyledText,
  type InputStyledTextParams,
} from '@/components'
import { words } from '@/language'
import { Sample } from './Sample'
import { SamplePage } from './SamplePage'
import { say } from './say'

export function Pages() {
  const { Map_Settings } = words()
  return (
    <>
      <Sample name="InputPage: name">
        <SamplePage<InputPageParams>
          low
          params={{ type: 'name', value: '1road', headerTitle: Map_Settings.MAP_NAME, cb: say }}
        >
          <InputPage />
        </SamplePage>
      </Sample>
      <Sample name="InputStyledText">
        <SamplePage<InputStyledTextParams>
          low
          params={{ headerTitle: Map_Settings.REMARKS, cb: (value, style) => say({ value, style }) }}
        >
          <InputStyledText />
        </SamplePage>
      </Sample>
      <Sample name="ColorPickerPage">
        <SamplePage<ColorPickerPageParams> params={{ defaultColor: '#3366CC', cb: say }}>
          <ColorPickerPage />
        </SamplePage>
      </Sample>
      <Sample name="ColorPickerPage: ColorWheel">
        <SamplePage<ColorPickerPageParams> params={{ colorViewType: 'ColorWheel', cb: say }}>
          <ColorPickerPage />
        </SamplePage>
      </Sample>
    </>
  )
}
