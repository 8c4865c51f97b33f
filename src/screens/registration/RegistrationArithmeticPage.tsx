import { useState } from 'react'
import { TransformationMode } from '@/bridge/EngineBridge'
import { Container } from '@/components'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { type ArithmeticMode, arithmeticModes } from './arithmeticModes'

interface RegistrationArithmeticPageProps {
  /** Leaves the page, which stays open by itself. */
  cb: (mode: ArithmeticMode) => void
}

/** Shapes and symbols that are kept together would not fit each other after a turn or a bend. */
const bending: number[] = [TransformationMode.LINE, TransformationMode.QUADRATIC]

/** How control points move data. */
export function RegistrationArithmeticPage({ cb }: RegistrationArithmeticPageProps) {
  const [modes] = useState(() =>
    arithmeticModes().filter(
      ({ arithmeticMode }) => !GLOBAL.IsHaveCadDataset || !bending.includes(arithmeticMode),
    ),
  )
  return (
    <Container headerProps={{ title: words().Analyst_Labels.REGISTRATION_ARITHMETIC }}>
      {modes.map((mode) => (
        <SettingRow key={mode.arithmeticMode} title={mode.title} withArrow={false} onPress={() => cb(mode)} />
      ))}
    </Container>
  )
}
