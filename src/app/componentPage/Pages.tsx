/*
 * Shows whole pages inside sections: two text inputs in low frames and the colour picker in two
 * variants, one with a default colour and one with the ColorWheel view. SamplePage supplies the
 * route and the frame that a navigator would otherwise give them. Results go through cb to say;
 * the styled text reports two arguments, which are joined into one object because say takes a
 * single report.
 */
import { ColorPickerPage, InputPage, InputStyledText } from '@/components'
import { words } from '@/language'
import { Sample } from './Sample'
import { SamplePage } from './SamplePage'
import { say } from './say'

export function Pages() {
  const { Map_Settings } = words()
  return (
    <>
      <Sample name="InputPage: name">
        <SamplePage low>
          <InputPage type="name" value="1road" headerTitle={Map_Settings.MAP_NAME} cb={say} />
        </SamplePage>
      </Sample>
      <Sample name="InputStyledText">
        <SamplePage low>
          <InputStyledText headerTitle={Map_Settings.REMARKS} cb={(value, style) => say({ value, style })} />
        </SamplePage>
      </Sample>
      <Sample name="ColorPickerPage">
        <SamplePage>
          <ColorPickerPage defaultColor="#3366CC" cb={say} />
        </SamplePage>
      </Sample>
      <Sample name="ColorPickerPage: ColorWheel">
        <SamplePage>
          <ColorPickerPage colorViewType="ColorWheel" cb={say} />
        </SamplePage>
      </Sample>
    </>
  )
}
