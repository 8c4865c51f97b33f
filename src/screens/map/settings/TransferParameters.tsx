/*
 * Shows the form for a transfer method's parameters and sets them all together when confirmed.
 * `values` holds the accepted numbers as texts, and `refused` the names of fields whose text was
 * turned down. Ending a field updates one of the two through `enter`. `confirm` goes ahead only
 * when nothing is refused; it turns the texts into numbers, sends them with the method's name,
 * reports to `cb` and goes back.
 */
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { OMap, type TransformationRecord } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { transfer3ParamsSetting, transfer7ParamsSetting } from '@/store/settingMenus'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { attempt } from './attempt'
import { EditableRow } from './EditableRow'
import { formatNumberToString, formatStringToNumber, isNumber } from './numberText'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'

type Parameter = Exclude<keyof TransformationRecord, 'coordSysTransMethod'>

/** In the order of the form's rows. */
const offsets: readonly Parameter[] = ['translateX', 'translateY', 'translateZ']
/**
 * The form's input rows take their names from here one by one, so a change of order would put
 * numbers under the wrong parameter.
 */
const all: readonly Parameter[] = ['scaleDifference', 'rotateX', 'rotateY', 'rotateZ', ...offsets]

/**
 * Holds every parameter, also those without a row, because `confirm` sends whatever stands in
 * `values`.
 */
const unchanged: Record<Parameter, string> = {
  scaleDifference: '0',
  rotateX: '0',
  rotateY: '0',
  rotateZ: '0',
  translateX: '0',
  translateY: '0',
  translateZ: '0',
}

/** Of rotations, the section's title says it. */
const units: Partial<Record<Parameter, string>> = {
  scaleDifference: 'ppm',
  translateX: 'm',
  translateY: 'm',
  translateZ: 'm',
}

/** The form of one method, which is named by the title. It starts from zeros, or from what the map has been told. */
export function TransferParameters({ title, rightBtn, cb }: SettingsParams) {
  const page = usePageName()
  const [values, setValues] = useState(unchanged)
  /** What was typed there is no number, and still stands in its field. */
  const refused = useRef(new Set<Parameter>())
  useEffect(() => {
    attempt(async () => {
      const known = await OMap.getCoordSysTransMethodAndParams()
      // Numbers known for another method don't belong in this form, so it keeps its zeros.
      if (known?.coordSysTransMethod !== title) return
      const texts = all.map((name) => [name, formatNumberToString(String(known[name]))])
      setValues(Object.fromEntries(texts))
    })
  }, [title])
  // The ending of the title decides between three rows and seven. With three, the scale difference
  // and the rotations have no field but are still sent, as zeros or as the map reported them.
  const hasThree = title.endsWith('(3-para)')
  const sections = hasThree ? transfer3ParamsSetting() : transfer7ParamsSetting()
  // An iterator made anew at each render, so that the first input row starts again at the first
  // name.
  const names = (hasThree ? offsets : all).values()

  // Answers whether the text was accepted, and false keeps the field open. `refused` is a ref, so
  // `confirm` sees a change at once, without waiting for a render. The update builds on the latest
  // values, so fields that end shortly after one another don't undo each other.
  function enter(name: Parameter, text: string) {
    if (isNumber(text)) {
      refused.current.delete(name)
      setValues((now) => ({ ...now, [name]: formatNumberToString(text) }))
      return true
    }
    refused.current.add(name)
    Toast.show(words().Prompt.TRANSFER_PARAMS)
    return false
  }
  const confirm = () =>
    attempt(async () => {
      const { TRANSFER_PARAMS, SETTING_SUCCESS, SETTING_FAILED } = words().Prompt
      if (refused.current.size > 0) return Toast.show(TRANSFER_PARAMS)
      const parameters = Object.entries(values).map(([name, text]) => [name, formatStringToNumber(text)])
      // The method's name is the page's title, the same text that the effect above compares when
      // the form is opened again.
      const record = { ...Object.fromEntries(parameters), coordSysTransMethod: title } as TransformationRecord
      if (!(await OMap.setCoordSysTransMethodAndParams(record))) return Toast.show(SETTING_FAILED)
      cb?.(title)
      NavigationService.goBack(page)
      Toast.show(SETTING_SUCCESS)
    })

  return (
    <SettingsFrame title={title} rightBtn={rightBtn} onButton={confirm}>
      <ScrollView keyboardShouldPersistTaps="handled">
        {sections.map((section) => (
          <View key={section.title} role="group" aria-label={section.title}>
            <Text role="heading" style={[styles.section, { fontSize: size.fontSize.fontSizeSm }]}>
              {section.title}
            </Text>
            {section.value.map((row) => {
              // Rows that aren't typed show the method and take no name from the iterator.
              if (row.iconType !== 'input')
                return <SettingRow key={row.title} title={row.title} value={title} />
              // In the form with three parameters the input rows get translateX, translateY and
              // translateZ in turn. There must not be more input rows than names, or this would be
              // undefined despite the cast.
              const name = names.next().value as Parameter
              return (
                <EditableRow
                  key={name}
                  title={row.title}
                  value={values[name]}
                  unit={units[name]}
                  onEnd={([text = '']) => enter(name, text)}
                />
              )
            })}
          </View>
        ))}
      </ScrollView>
    </SettingsFrame>
  )
}

const styles = StyleSheet.create({
  section: {
    paddingVertical: 8,
    paddingHorizontal: 16,
    color: look.quiet,
    backgroundColor: color.bgG2,
    textAlign: 'left',
  },
})
