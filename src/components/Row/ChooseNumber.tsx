/*
 * Lays out a number between two step buttons, while `useStepper` supplies the text and the rules.
 * Each button passes its direction, -1 or 1, to `may` to learn whether the step is possible and to
 * `press` to take it.
 */
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native'
import { size } from '@/styles'
import { look } from '../look'
import { StepButton } from './StepButton'
import { type StepperProps, useStepper } from './useStepper'

export interface ChooseNumberProps extends StepperProps {
  /** Shown after the number. */
  unit?: string
  valueStyle?: StyleProp<TextStyle>
}

/** A number between a minus and a plus button. */
export function ChooseNumber({ unit = '', valueStyle, ...props }: ChooseNumberProps) {
  // `props` no longer holds `unit` and `valueStyle`, which matter to the text alone. A shown 12
  // with the unit 'mm' reads '12 mm'.
  const { shown, may, press } = useStepper(props)
  return (
    <View style={styles.row}>
      <StepButton direction={-1} isAble={may(-1)} disabled={props.disable} onPress={() => press(-1)} />
      <Text
        role="status"
        numberOfLines={1}
        style={[styles.value, { fontSize: size.fontSize.fontSizeXXl }, valueStyle]}
      >{`${shown} ${unit}`}</Text>
      <StepButton direction={1} isAble={may(1)} disabled={props.disable} onPress={() => press(1)} />
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  value: { flex: 1, color: look.ink, fontWeight: '600', textAlign: 'center' },
})
