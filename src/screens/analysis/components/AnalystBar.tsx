import { StyleSheet, View } from 'react-native'
import { TextBtn } from '@/components'
import { look } from '@/components/look'
import { scaleSize } from '@/utils/screen'

interface AnalystBarProps {
  leftTitle: string
  leftAction: () => void
  rightTitle: string
  rightAction: () => void
  /** Looks as if it could do nothing. It answers all the same, to say what is missing. */
  rightDisable?: boolean
}

/** The two buttons below a form. */
export const AnalystBar = (props: AnalystBarProps) => (
  <View style={[styles.bar, { minHeight: Math.max(56, scaleSize(96)) }]}>
    <TextBtn btnText={props.leftTitle} btnClick={props.leftAction} textStyle={styles.left} />
    <TextBtn
      btnText={props.rightTitle}
      btnClick={props.rightAction}
      textStyle={props.rightDisable ? styles.waiting : styles.right}
    />
  </View>
)

const styles = StyleSheet.create({
  bar: {
    paddingHorizontal: 12,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: 1,
    borderTopColor: look.line,
    backgroundColor: look.surface,
  },
  left: { color: look.ink },
  right: { fontWeight: '600' },
  waiting: { color: look.quiet },
})
