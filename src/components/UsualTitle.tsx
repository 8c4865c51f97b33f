/*
 * Draws a heading in a row, with a text button at the end if one is asked for.
 */
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { size } from '@/styles'
import { TextBtn } from './Button/TextBtn'
import { look } from './look'

export interface UsualTitleProps {
  title?: string
  titleStyle?: StyleProp<TextStyle>
  style?: StyleProp<ViewStyle>
  /** The ground of the row. */
  themeColor?: string
  /**
   * This alone decides whether the button shows; `btnText` and `btnClick` have no effect without
   * it.
   */
  isRightBtn?: boolean
  btnText?: string
  btnClick?: () => void
}

/** Names a section, with or without a button at its end. */
export function UsualTitle({
  title = words().Workspace_Tools.DEFAULT_TITLE,
  themeColor,
  isRightBtn,
  ...props
}: UsualTitleProps) {
  // The caller's styles come last in their arrays and so win, even over the background from
  // `themeColor`.
  return (
    <View style={[styles.row, { backgroundColor: themeColor }, props.style]}>
      <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeXl }, props.titleStyle]}>
        {title}
      </Text>
      {isRightBtn && <TextBtn btnText={props.btnText} btnClick={props.btnClick} />}
    </View>
  )
}

/**
 * The title may shrink, so a long one wraps instead of pushing the button out of the row.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    paddingLeft: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  title: { flexShrink: 1, color: look.ink, fontWeight: '600', textAlign: 'left' },
})
