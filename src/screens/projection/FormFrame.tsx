/*
 * Gives form pages a common frame: a header whose button calls `onDone`, and titled groups for the
 * rows below it.
 */
import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Container, TextBtn, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'

interface FormFrameProps {
  title: string
  onDone: () => void
  /**
   * False where the content scrolls by itself, as the lists in ProjectionTargetCoordsPage's tabs
   * do, so that one scroll view doesn't lie within another.
   */
  scrollable?: boolean
  children?: ReactNode
}

/** A page that is filled in, with "Done" in its header. */
export const FormFrame = ({ title, onDone, scrollable = true, children }: FormFrameProps) => (
  <Container
    scrollable={scrollable}
    headerProps={{
      title,
      headerOnTop: true,
      headerRight: <TextBtn btnText={words().Analyst_Labels.CONFIRM} btnClick={onDone} />,
    }}
  >
    {children}
  </Container>
)

export const FormSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <View role="group" aria-label={title}>
    <UsualTitle title={title} themeColor={look.held} />
    {children}
  </View>
)
