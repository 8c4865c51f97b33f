/*
 * Supplies the rows and buttons that the theme editors share. A pressed row opens the choice page
 * for its type, and what is chosen there comes back through `choose`; the rows keep no value
 * themselves and show the one they are given.
 */
import { type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { Layer } from '@/bridge/EngineBridge'
import { Button, Row } from '@/components'
import { words } from '@/language'
import { oneAtATime } from '@/platform/oneAtATime'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Choice } from './ChoosePage'

interface RowProps {
  layer?: Layer
  value: string
  /**
   * `value` is the key of the choice. The whole choice follows for callers that need more, such as
   * the field's data.
   */
  choose(value: string, choice: Choice): void
}

const ask = (type: string, { layer, choose }: RowProps) =>
  NavigationService.navigate('ChoosePage', {
    type,
    layer,
    cb: (choice: Choice) => choose(choice.key, choice),
  })

/** The field that a theme goes by. */
export const ExpressionRow = (props: RowProps) => (
  <Row
    type="text_btn"
    title={words().Map_Main_Menu.THEME_EXPRESSION}
    value={props.value || words().Workspace_Pages.PLEASE_CHOOSE}
    getValue={() => ask('expression', props)}
  />
)
export const SchemeRow = (props: RowProps) => (
  <Row
    type="text_btn"
    title={words().Map_Main_Menu.THEME_COLOR_SCHEME}
    value={props.value}
    getValue={() => ask('color', props)}
  />
)
export const FontRow = (props: RowProps) => (
  <Row
    type="text_btn"
    title={words().Map_Main_Menu.THEME_FONT}
    value={props.value}
    getValue={() => ask('font', props)}
  />
)

/**
 * React calls `oneAtATime` once and keeps the function it returns. A guard made anew at each
 * render couldn't know of a confirmation still running.
 */
export function FormButtons({ confirm, reset }: { confirm(): unknown; reset(): void }) {
  const [once] = useState(oneAtATime)
  return (
    <View style={styles.buttons}>
      <Button type="GRAY" title={words().Analyst_Labels.RESET} onPress={reset} />
      <Button title={words().Prompt.CONFIRM} onPress={() => void once(confirm)} />
    </View>
  )
}
export const Rows = ({ children }: { children: ReactNode }) => <View style={styles.rows}>{children}</View>

const styles = StyleSheet.create({
  rows: { padding: 16, gap: 12 },
  buttons: { padding: 12, gap: 12, flexDirection: 'row', justifyContent: 'center' },
})
