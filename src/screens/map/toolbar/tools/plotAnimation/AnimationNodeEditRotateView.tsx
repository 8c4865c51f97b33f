/*
 * Shows a page with one field for each part of an angle and hands the result to cb when it is
 * confirmed. Typing changes only a copy in the page's state, so the caller's object stays
 * untouched. A part that was typed reaches cb as text, and one that was left alone keeps the type
 * it came with.
 */
import { useState } from 'react'
import { Container, Input, TextBtn } from '@/components'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { SettingRow } from '@/components/Row/SettingRow'
import { words } from '@/language'
import { useOnce } from '@/screens/projection/useOnce'

/** Whole degrees and their decimals. What was typed is text. */
export interface Angle {
  x: number | string
  /**
   * The digits behind the point, not a number of their own: "05" after 45 reads as 45.05, while 5
   * reads as 45.5. Turning the text into a number would lose that zero.
   */
  y: number | string
}

interface AnimationNodeEditRotateViewProps {
  headerTitle?: string
  data: Angle
  btnTitle?: string
  /** Receives the new angle. */
  cb?: (angle: Angle) => void
  /** In place of going back. */
  backcb?: () => void
}

/** Edits one angle. Back leaves the old one as it was. */
export function AnimationNodeEditRotateView({
  headerTitle,
  data,
  btnTitle,
  cb,
  backcb,
}: AnimationNodeEditRotateViewProps) {
  // The data is taken on the first render only; later data doesn't replace what was typed.
  const [angle, setAngle] = useState(data)
  const once = useOnce()
  return (
    <Container
      scrollable
      headerProps={{
        title: headerTitle,
        headerOnTop: true,
        backAction: backcb && (() => backcb()),
        headerRight: (
          <TextBtn
            btnText={btnTitle || words().Prompt.CONFIRM}
            btnClick={() => void once(() => cb?.(angle))}
          />
        ),
      }}
    >
      {(['x', 'y'] as const).map((part) => (
        <SettingRow
          key={part}
          title={part.toUpperCase()}
          right={
            <Input
              value={String(angle[part])}
              keyboardType={numberKeyboard}
              accessibilityLabel={part.toUpperCase()}
              onChangeText={(text) => setAngle((last) => ({ ...last, [part]: text }))}
              style={{ width: 160 }}
            />
          }
        />
      ))}
    </Container>
  )
}
