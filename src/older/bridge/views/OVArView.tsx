import { View } from 'react-native'
import { ArView, type ArViewProps } from '@/bridge/views/ArView'
import { overlay } from './overlay'

/** The camera's picture over all that its parent shows. */
export const OVArView = ({ customStyle: _customStyle, ...more }: ArViewProps) => (
  <View style={overlay}>
    <ArView {...more} />
  </View>
)
