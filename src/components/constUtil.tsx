import { View } from 'react-native'
import { px, screen } from '@/utils/screen'

/** Sizes and colours of the oldest pages and of a few rows and buttons that they share. */
export const constUtil = {
  get WIDTH() {
    return screen.getScreenWidth()
  },
  get HEIGHT() {
    return screen.getScreenHeight()
  },
  get USUAL_LINEWIDTH() {
    return px(2)
  },
  USUAL_SEPARATORCOLOR: 'rgba(59,55,56,0.3)',
  UNDERLAYCOLOR: 'rgba(255,255,255,0.1)',
  UNDERLAYCOLOR_TINT: '#D3D3D3',
  USUAL_GREEN: '#F5FCFF',
  USUAL_BLUE: '#2196f3',
  USUAL_PURPLE: '#871F78',
  HEADER_HEIGHT: 50,
  HEADER_COLOR: '#2196f3',
  SEPARATOR: () => <View style={{ height: px(2), backgroundColor: '#bbbbbb', marginHorizontal: 7 }} />,
}
