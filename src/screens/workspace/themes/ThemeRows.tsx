/*
 * Building blocks shared by the theme forms: rows that open a page to choose an expression, colour
 * scheme or font, and the layout with its reset and confirm buttons. The rows hold no state; they
 * show the value they are given and report a choice through the callback of their owner.
 */
import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { Layer } from '@/bridge/EngineBridge'
import { Button, Row } from '@/components'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Choice } from './ChoosePage'

/**
 * The layer is optional, since the font and scheme rows can be used without one.
 */
interface RowProps {
  layer?: Layer
  value: string
  choose(value: string, choice: Choice): void
}

/**
 * The type tells the page what to list.
 */
const ask = (type: string, { layer, choose }: RowProps) =>
  NavigationService.navigate('ChoosePage', {
    type,
    layer,
    // The key comes first and the whole choice second, so a form that needs only the key can take
    // a single argument.
    cb: (choice: Choice) => choose(choice.key, choice),
  })

/** The field that a theme goes by. */
export const ExpressionRow = (props: RowProps) => (
  <Row
    type="text_btn"
    title="表达式"
    value={props.value || '请选择'}
    getValue={() => ask('expression', props)}
  />
)
export const SchemeRow = (props: RowProps) => (
  <Row type="text_btn" title="颜色方案" value={props.value} getValue={() => ask('color', props)} />
)
export const FontRow = (props: RowProps) => (
  <Row type="text_btn" title="字体" value={props.value} getValue={() => ask('font', props)} />
)

/**
 * The result of confirm is neither awaited nor caught here, so it has to deal with its own
 * failures.
 */
export const FormButtons = ({ confirm, reset }: { confirm(): unknown; reset(): void }) => (
  <View style={styles.buttons}>
    <Button type="GRAY" title="重置" onPress={reset} />
    <Button title="确定" onPress={() => void confirm()} />
  </View>
)
export const Rows = ({ children }: { children: ReactNode }) => <View style={styles.rows}>{children}</View>

const styles = StyleSheet.create({
  rows: { padding: 16, gap: 12 },
  buttons: { padding: 12, gap: 12, flexDirection: 'row', justifyContent: 'center' },
})
