import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { Container, TextBtn } from '@/components'
import { look } from '@/components/look'

/** What a page of the map's settings is opened with. */
export interface SettingsParams {
  /** Tells which page it is, so the texts in use differ from each other in every language. */
  title: string
  /** Text of the button in the header, for pages that have one. */
  rightBtn?: string
  /** Takes what was chosen, for the page below. */
  cb?(chosen: unknown): void
}

interface SettingsFrameProps extends Pick<SettingsParams, 'title' | 'rightBtn'> {
  onButton?: () => void
  children?: ReactNode
}

export const SettingsFrame = ({ title, rightBtn = '', onButton, children }: SettingsFrameProps) => (
  <Container
    style={styles.page}
    headerProps={{
      title,
      headerRight: rightBtn !== '' && <TextBtn btnText={rightBtn} btnClick={onButton} />,
    }}
  >
    {children}
  </Container>
)

const styles = StyleSheet.create({ page: { backgroundColor: look.surface } })
