/*
 * Draws a wrapping row of picture buttons; one that brings no action shows a message with its
 * title instead.
 */
import { type ImageSourcePropType, StyleSheet, View } from 'react-native'
import { ImageButton } from '@/components'
import { filled, words } from '@/language'
import { Toast } from '@/utils/toast'

/**
 * Titles also serve as keys of the row, so they must differ from each other.
 */
interface HomeButton {
  title: string
  image: ImageSourcePropType
  /** Without one there is still something to do here. */
  action?(): void
}

/** A row of pictures to press. */
export const BtnbarHome = ({ buttons = [] }: { buttons?: readonly HomeButton[] }) => (
  <View style={styles.row}>
    {buttons.map(
      ({ title, image, action = () => Toast.show(filled(words().Workspace_Tools.TO_DO, { title })) }) => (
        <ImageButton key={title} title={title} icon={image} onPress={action} />
      ),
    )}
  </View>
)

/**
 * Buttons that don't fit go on to a further line.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-around' },
})
