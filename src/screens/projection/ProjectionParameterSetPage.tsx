/*
 * Edits the numbers of a datum transformation as text, and turns them into numbers only on
 * confirming. The `paraNumber` of the given record decides the form: with 3 there are just the
 * offsets, otherwise the ratio and the rotations too. The finished record goes to `cb` with the
 * same `paraNumber`, and the caller closes the page.
 */
import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { DatumTransformParams } from '@/bridge/EngineBridge'
import { Input, Row } from '@/components'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { look } from '@/components/look'
import { words } from '@/language'
import { FormFrame, FormSection } from './FormFrame'
import { useOnce } from './useOnce'

interface ProjectionParameterSetPageProps {
  transMothodParameter: DatumTransformParams
  /** Takes the edited record and closes the page. */
  cb?(parameters: DatumTransformParams): void
}

/**
 * `paraNumber` is no input: it selects the fields and is handed back unchanged.
 */
type Parameter = Exclude<keyof DatumTransformParams, 'paraNumber'>

/**
 * The keys are those of the record and the values are the titles of the rows, so one table serves
 * both the form and the result.
 */
const offsets = { offsetX: 'X', offsetY: 'Y', offsetZ: 'Z' } as const
const rotations = { rotationX: 'X', rotationY: 'Y', rotationZ: 'Z' } as const
/**
 * Both the first texts and the record handed back are built from this list. A parameter missing
 * here would have no text to start with and would not be returned.
 */
const names = ['ratitionDifference', ...Object.keys(rotations), ...Object.keys(offsets)] as Parameter[]

/** The numbers of a way from one datum to another. */
export function ProjectionParameterSetPage({
  transMothodParameter: given,
  cb,
}: ProjectionParameterSetPageProps) {
  // Text rather than numbers, so that unfinished input such as "-" or "0." survives while somebody
  // types. The function runs for the first render only: a missing number starts as "0", and a
  // later change of the prop doesn't overwrite what was typed.
  const [texts, setTexts] = useState(
    () =>
      Object.fromEntries(names.map((name) => [name, String(given[name] ?? 0)])) as Record<Parameter, string>,
  )
  const once = useOnce()
  const hasThree = given.paraNumber === 3

  function confirm() {
    // With three parameters, whatever isn't an offset goes out as 0, even if the given record held
    // something else, because its field isn't shown. In the fields, "1.5" gives 1.5, while ""
    // gives 0 and "-" gives NaN, which `|| 0` makes 0.
    const read = (name: Parameter) => (hasThree && !(name in offsets) ? 0 : Number(texts[name]) || 0)
    const numbers = Object.fromEntries(names.map((name) => [name, read(name)]))
    void once(() => cb?.({ paraNumber: given.paraNumber, ...numbers } as DatumTransformParams))
  }
  // `section` goes before the title in the spoken label, because rotations and offsets both have
  // rows titled X, Y and Z. Without a section, `trim` takes off the leading space.
  const field = (name: Parameter, title: string, unit: string, section = '') => (
    <Row
      key={name}
      title={title}
      style={styles.row}
      renderRightView={() => (
        <View style={styles.field}>
          <Input
            value={texts[name]}
            keyboardType={numberKeyboard}
            isKeyboardAvoiding
            accessibilityLabel={`${section} ${title}`.trim()}
            onChangeText={(text) => setTexts((now) => ({ ...now, [name]: text }))}
            style={styles.input}
          />
          <Text style={styles.unit}>{unit}</Text>
        </View>
      )}
    />
  )
  const { Analyst_Labels } = words()
  const { BASIC_PARAMETER, RATIO_DIFFERENCE, ROTATION_ANGLE_SECOND, OFFSET } = Analyst_Labels
  const axes = (fields: Partial<Record<Parameter, string>>, unit: string, section: string) =>
    Object.entries(fields).map(([name, axis]) => field(name as Parameter, axis, unit, section))
  return (
    <FormFrame title={Analyst_Labels.PROJECTION_PARAMETER_SETTING} onDone={confirm}>
      {!hasThree && (
        <>
          <FormSection title={BASIC_PARAMETER}>
            {field('ratitionDifference', RATIO_DIFFERENCE, 'ppm')}
          </FormSection>
          <FormSection title={ROTATION_ANGLE_SECOND}>
            {axes(rotations, '″', ROTATION_ANGLE_SECOND)}
          </FormSection>
        </>
      )}
      <FormSection title={OFFSET}>{axes(offsets, 'm', OFFSET)}</FormSection>
    </FormFrame>
  )
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingVertical: 4 },
  field: { gap: 8, flexDirection: 'row', alignItems: 'center' },
  input: { flex: 1 },
  unit: { width: 36, color: look.quiet, textAlign: 'left' },
})
