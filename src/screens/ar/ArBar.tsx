/*
 * Draws a toolbar from a list of buttons and picks its layout by the titles and by how the device
 * lies.
 */
import { type ImageSourcePropType, StyleSheet, View } from 'react-native'
import { ImageButton } from '@/components'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { letters } from '@/platform/letters'

export interface ArButton {
  title: string
  /**
   * Drawn at 28 by 28.
   */
  image: ImageSourcePropType
  /**
   * The result is dropped, so a press that can fail has to catch its own error.
   */
  press(): unknown
}

/** Buttons at the foot of the camera's picture, beside it when the device lies across. `labelled`: with their titles. */
export function ArBar({ buttons, labelled = false }: { buttons: readonly ArButton[]; labelled?: boolean }) {
  // Titles win over the device's position: a labelled bar stays a wrapping row, and only one
  // without titles becomes a column.
  const across = isAcross(useDevice())
  return (
    <View role="toolbar" style={[styles.bar, labelled ? styles.wide : across && styles.across]}>
      {buttons.map(({ title, image, press }) => (
        <ImageButton
          key={title}
          icon={image}
          aria-label={title}
          title={labelled ? title : undefined}
          titleStyle={styles.title}
          iconStyle={styles.icon}
          containerStyle={[styles.button, labelled && styles.labelled]}
          onPress={() => void press()}
        />
      ))}
    </View>
  )
}

/**
 * With a basis of 0, buttons share a row evenly: three in 360 get 120 each. Labelled ones start
 * from their title's width instead.
 */
const styles = StyleSheet.create({
  bar: { flexGrow: 1, minHeight: 60, flexDirection: 'row', backgroundColor: look.surface },
  across: { minWidth: 72, flexDirection: 'column', justifyContent: 'space-evenly' },
  button: { flexGrow: 1, flexBasis: 0, minHeight: 56, paddingHorizontal: 2, paddingVertical: 6 },
  /** Long titles take a second row. */
  wide: { flexWrap: 'wrap' },
  labelled: { flexBasis: 'auto', paddingHorizontal: 6 },
  icon: { width: 28, height: 28 },
  title: { fontSize: letters(13), color: look.ink },
})
