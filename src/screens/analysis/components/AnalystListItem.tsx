import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { look } from '@/components/look'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'

interface Props {
  title: string
  icon?: ImageSourcePropType
  onPress?(item: { title: string }): void
  style?: StyleProp<ViewStyle>
  imgStyle?: StyleProp<ImageStyle>
  titleStyle?: StyleProp<TextStyle>
}

/** One of the methods that can be chosen. */
export const AnalystListItem = ({ title, icon, onPress, style, imgStyle, titleStyle }: Props) => (
  <Pressable
    role="button"
    onPress={() => onPress?.({ title })}
    style={({ pressed }) => [
      styles.row,
      { minHeight: Math.max(56, scaleSize(80)) },
      pressed && styles.held,
      style,
    ]}
  >
    {icon !== undefined && <Image source={icon} style={[styles.icon, imgStyle]} />}
    <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }, titleStyle]}>{title}</Text>
  </Pressable>
)

const styles = StyleSheet.create({
  row: {
    gap: 16,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  held: { backgroundColor: look.held },
  icon: { width: 30, height: 30 },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
})
