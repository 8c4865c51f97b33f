/*
 * Draws a cross with a gap at its centre, so the spot itself stays visible, and a line of text
 * below. The same path is drawn twice, white 5 wide and then red 2 wide, which leaves a white rim
 * of 1.5 on either side. The status box stays even when `said` is empty, so that screen readers
 * notice text that comes later.
 */
import { StyleSheet, Text, View } from 'react-native'
import { letters } from '@/platform/letters'

/** In the middle of a map that has the keyboard: where Enter taps. `said` names the place below it. */
export const Cross = ({ said }: { said: string }) => (
  <View style={styles.layer}>
    <svg width={44} height={44} viewBox="-22 -22 44 44" aria-hidden>
      {[
        ['#FFFFFF', 5],
        ['#C62828', 2],
      ].map(([stroke, width]) => (
        <path key={stroke} stroke={String(stroke)} strokeWidth={width} d="M-20 0H-4M4 0H20M0-20V-4M0 4V20" />
      ))}
    </svg>
    <View role="status" aria-live="polite" style={styles.place}>
      {said !== '' && <Text style={styles.text}>{said}</Text>}
    </View>
  </View>
)

/**
 * The cross reaches 22 below the middle; a margin of 28 leaves 6 between it and the text. The
 * layer takes no touches, so they go to what lies beneath.
 */
const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  place: { position: 'absolute', top: '50%', marginTop: 28 },
  text: {
    paddingVertical: 2,
    paddingHorizontal: 8,
    borderRadius: 6,
    fontSize: letters(14),
    fontVariant: ['tabular-nums'],
    color: '#181818',
    backgroundColor: 'rgba(255, 255, 255, 0.9)',
  },
})
