/*
 * Draws an icon as a button that fades while it is held down.
 */
import {
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  Pressable,
  StyleSheet,
} from 'react-native'

/**
 * All but `icon` is spread onto the Pressable, so a field added here ends up there too, unless it
 * is taken out first.
 */
interface HeaderButtonProps {
  icon: ImageSourcePropType
  /** What it does. */
  'aria-label': string
  'aria-haspopup'?: 'menu' | 'dialog'
  onPress: (event: GestureResponderEvent) => void
}

/** An icon at the right end of a page's header. */
export const HeaderButton = ({ icon, ...props }: HeaderButtonProps) => (
  <Pressable role="button" {...props} style={({ pressed }) => [styles.button, pressed && styles.held]}>
    <Image source={icon} style={styles.icon} />
  </Pressable>
)

const styles = StyleSheet.create({
  button: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.6 },
  icon: { width: 28, height: 28 },
})
