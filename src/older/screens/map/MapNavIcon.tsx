import { Image, Pressable, StyleSheet } from 'react-native'
import { picture } from '@/assets/picture'
import { isDark } from '@/components/look'
import { words } from '@/language'
import { float } from '@/screens/map/float'
import { setNavBarDisplay, store, useStore } from '@/store'

/** The handle at the edge of the map that slides `MapNavMenu` in and out. The next map is found as this one was left. */
export function MapNavIcon() {
  const isOpen = useStore(({ setting }) => setting.navBarDisplay)
  const arrow = isOpen ? 'chevron-right' : 'chevron-left'
  return (
    <Pressable
      role="button"
      aria-label={words().Application.MENU}
      aria-expanded={isOpen}
      onPress={() => void store.dispatch(setNavBarDisplay(!isOpen))}
      style={({ pressed }) => [float.card, styles.handle, pressed && styles.held]}
    >
      <Image source={picture(isDark ? `${arrow} white` : arrow)} style={styles.arrow} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  handle: {
    position: 'absolute',
    right: 0,
    top: '40%',
    width: 44,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopRightRadius: 0,
    borderBottomRightRadius: 0,
  },
  held: { opacity: 0.6 },
  arrow: { width: 28, height: 28 },
})
