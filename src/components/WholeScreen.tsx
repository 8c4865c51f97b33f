import { type ColorValue, Modal, type ModalProps, StyleSheet, View } from 'react-native'
import { covered } from './covered'

/** Shows something over the whole screen. Its ground reaches under the device's own bars, its content doesn't. */
export function WholeScreen({
  ground,
  children,
  ...modal
}: ModalProps & { ground: ColorValue; 'aria-label': string }) {
  return (
    <Modal {...modal}>
      <View style={[styles.ground, { backgroundColor: ground }]}>
        <View style={styles.content}>{children}</View>
      </View>
    </Modal>
  )
}

const styles = StyleSheet.create({
  ground: {
    flex: 1,
    paddingTop: covered.top,
    paddingRight: covered.right,
    paddingBottom: covered.bottom,
    paddingLeft: covered.left,
  },
  content: { flex: 1 },
})
