/*
 * Shows the form components: rows of several types, radio groups, counters and text inputs. Most
 * of them start from a default value and report changes to say, which shows them in a toast. One
 * counter is different: its value lives in this component's state and comes back to it on each
 * render. Titles are taken from the current language at each render, while sample values such as
 * "Harbour" are fixed.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Input, NumberCounter, RadioGroup, Row, SearchBar } from '@/components'
import { words } from '@/language'
import { Sample } from './Sample'
import { say } from './say'

export function Rows() {
  const { Prompt, Map_Main_Menu, Map_Settings, Map_Attribute } = words()
  // Holds the value of the 'input' counter, which starts at 2 within its limits of 1 and 10.
  // getValue writes here and value reads from here, so without the setter the counter would be
  // handed 2 on every render. Strings are allowed besides numbers, so code that calculates with it
  // must convert first.
  const [scale, setScale] = useState<number | string>(2)
  // The values are booleans and not texts, so a default has to be given as {true}, which picks the
  // first entry. Both the radio_group row and the disabled RadioGroup use this array, so a new
  // entry appears in both.
  const yesNo = [
    { title: Prompt.YES, value: true },
    { title: Prompt.NO, value: false },
  ]
  return (
    <>
      <Sample name="Row: input, input_wrap, disable, choose_number, choose_color, text_btn, radio_group">
        <View style={styles.column}>
          <Row title={Map_Settings.MAP_NAME} defaultValue="Harbour" getValue={say} />
          <Row type="input_wrap" title={Map_Settings.REMARKS} defaultValue="الميناء (2027)" getValue={say} />
          <Row type="input_wrap" title={Map_Settings.REMARKS} defaultValue="Harbour" disable />
          <Row
            type="choose_number"
            title={Map_Main_Menu.STYLE_FONT_SIZE}
            defaultValue={5}
            minValue={1}
            maxValue={6}
            unit="mm"
            getValue={say}
          />
          <Row type="choose_color" title={Map_Main_Menu.STYLE_COLOR} value="#2E9E4F" getValue={say} />
          <Row type="text_btn" title={Map_Settings.COORDINATE_SYSTEM} value="UTM 50N" getValue={say} />
          <Row
            type="radio_group"
            title={Map_Attribute.REQUIRED}
            radioArr={yesNo}
            defaultValue={true}
            getValue={say}
          />
        </View>
      </Sample>
      <Sample name="RadioGroup: fields of their own; disable">
        <View style={styles.column}>
          <RadioGroup
            column={1}
            defaultValue="relative"
            data={[
              {
                title: Map_Attribute.ATTRIBUTE_RELATIVE,
                value: 'relative',
                hasInput: true,
                keyboardType: 'numeric',
              },
              {
                title: Map_Attribute.ATTRIBUTE_ABSOLUTE,
                value: 'absolute',
                hasInput: true,
                keyboardType: 'numeric',
              },
            ]}
            onSubmitEditing={say}
          />
          <RadioGroup disable defaultValue={true} data={yesNo} />
        </View>
      </Sample>
      <Sample name="NumberCounter: default, input">
        <NumberCounter defaultValue={1} minValue={1} maxValue={2} unit="m" />
        <NumberCounter type="input" value={scale} minValue={1} maxValue={10} getValue={setScale} />
      </Sample>
      <Sample name="Input, SearchBar">
        <View style={styles.column}>
          <Input showClear placeholder={Prompt.ENTER_NAME} />
          <SearchBar placeholder={Prompt.ENTER_KEY_WORDS} onSubmitEditing={say} />
        </View>
      </Sample>
    </>
  )
}

/**
 * Full width up to a limit: in a parent 400 wide the column takes 400, in one 900 wide it stops at
 * 560.
 */
const styles = StyleSheet.create({ column: { width: '100%', maxWidth: 560, gap: 10 } })
