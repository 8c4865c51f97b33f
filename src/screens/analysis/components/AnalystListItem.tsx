/*
 * Draws a settings row without an arrow that hands its own title back when pressed, so one handler
 * can serve a whole list of rows.
 */
import type { ImageStyle, StyleProp } from 'react-native'
import { SettingRow, type SettingRowProps } from '@/components/Row/SettingRow'

interface Props extends Pick<SettingRowProps, 'title' | 'icon' | 'style' | 'titleStyle'> {
  onPress?(item: { title: string }): void
  imgStyle?: StyleProp<ImageStyle>
}

/** One of the methods that can be chosen. */
export const AnalystListItem = ({ title, onPress, imgStyle, ...row }: Props) => (
  <SettingRow
    {...row}
    title={title}
    iconStyle={imgStyle}
    withArrow={false}
    onPress={() => onPress?.({ title })}
  />
)
