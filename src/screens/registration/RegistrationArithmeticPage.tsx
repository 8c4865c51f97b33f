import { useState } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { TransformationMode } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { look } from '@/components/look'
import { words } from '@/components/words'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { usePageParams } from '@/utils/navigation/page'
import { scaleSize } from '@/utils/screen'
import { type ArithmeticMode, arithmeticModes } from './arithmeticModes'

export interface RegistrationArithmeticParams {
  /** Leaves the page, which stays open by itself. */
  cb: (mode: ArithmeticMode) => void
}

/** Shapes and symbols that are kept together would not fit each other after a turn or a bend. */
const bending: number[] = [TransformationMode.LINE, TransformationMode.QUADRATIC]

/** How control points move data. */
export function RegistrationArithmeticPage() {
  const { cb } = usePageParams<RegistrationArithmeticParams>()
  const [modes] = useState(() =>
    arithmeticModes().filter(
      ({ arithmeticMode }) => !GLOBAL.IsHaveCadDataset || !bending.includes(arithmeticMode),
    ),
  )
  return (
    <Container headerProps={{ title: words().Analyst_Labels.REGISTRATION_ARITHMETIC }}>
      {modes.map((mode, place) => (
        <Pressable
          key={mode.arithmeticMode}
          role="button"
          onPress={() => cb?.(mode)}
          style={({ pressed }) => [
            styles.row,
            { minHeight: Math.max(52, scaleSize(80)) },
            place > 0 && styles.next,
            pressed && styles.held,
          ]}
        >
          <Text style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>{mode.title}</Text>
        </Pressable>
      ))}
    </Container>
  )
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingVertical: 8, justifyContent: 'center' },
  next: { borderTopWidth: 1, borderTopColor: look.line },
  held: { backgroundColor: look.held },
  title: { color: look.ink, textAlign: 'left' },
})
