import type { ViewStyle } from 'react-native'

/** Over all that the parent shows. Between what lies in it, the parent is seen and touched. */
export const overlay: ViewStyle = {
  position: 'absolute',
  width: '100%',
  height: '100%',
  flex: 1,
  zIndex: 10,
  backgroundColor: 'transparent',
  pointerEvents: 'box-none',
}
