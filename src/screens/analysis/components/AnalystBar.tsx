import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { Button } from '@/components'
import { look } from '@/components/look'

interface AnalystBarProps {
  leftTitle: string
  leftAction: () => void
  rightTitle: string
  rightAction: () => void
  /** Looks as if it could do nothing. It answers all the same, to say what is missing. */
  leftDisable?: boolean
  rightDisable?: boolean
  style?: StyleProp<ViewStyle>
}

/** The two buttons below a form. */
export const AnalystBar = (props: AnalystBarProps) => (
  <View style={[styles.bar, props.style]}>
    <Button
      type="GRAY"
      title={props.leftTitle}
      isReady={!props.leftDisable}
      onPress={props.leftAction}
      style={styles.button}
    />
    <Button
      title={props.rightTitle}
      isReady={!props.rightDisable}
      onPress={props.rightAction}
      style={styles.button}
    />
  </View>
)

const styles = StyleSheet.create({
  bar: {
    padding: 12,
    gap: 12,
    flexDirection: 'row',
    justifyContent: 'center',
    borderTopWidth: 1,
    borderTopColor: look.line,
    backgroundColor: look.surface,
  },
  button: { flex: 1, maxWidth: 320 },
})
