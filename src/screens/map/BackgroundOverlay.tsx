import { StyleSheet, View } from 'react-native'
import { glide } from '@/components/glide'
import { zIndexLevel } from '@/styles'

/** Dims the map while another page lies over a part of it. */
export function BackgroundOverlay({ visible }: { visible: boolean }) {
  return <View style={[styles.layer, glide('opacity'), { opacity: visible ? 1 : 0 }]} />
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    inset: 0,
    zIndex: zIndexLevel.THREE,
    backgroundColor: 'rgba(48, 48, 48, 0.5)',
    pointerEvents: 'none',
  },
})
