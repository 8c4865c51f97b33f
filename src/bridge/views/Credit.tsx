import { useState } from 'react'
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native'
import { letters } from '@/platform/letters'

export interface CreditProps {
  /** Whom the map names. */
  text: string
  style?: StyleProp<TextStyle>
}

/** The providers of the online maps in view. Where two lines are too short for them, a tap shows the rest. */
export function Credit({ text, style }: CreditProps) {
  const [isWhole, setWhole] = useState(false)
  const [isCut, setCut] = useState(false)
  return (
    <Text
      ref={(line) => {
        const box = line as unknown as HTMLElement | null
        if (box && !isWhole) setCut(box.scrollHeight > box.clientHeight + 1)
      }}
      numberOfLines={isWhole ? undefined : 2}
      // What hides nothing lets every touch through to the map.
      {...(isCut && { role: 'button', 'aria-expanded': isWhole, onPress: () => setWhole(!isWhole) })}
      style={[styles.credit, isCut && styles.touchable, style]}
    >
      {text}
    </Text>
  )
}

const styles = StyleSheet.create({
  credit: {
    position: 'absolute',
    right: 8,
    bottom: 4,
    maxWidth: '50%',
    fontSize: letters(11),
    textAlign: 'right',
    color: '#303030',
    textShadow: '0 0 2px #FFFFFF, 0 0 2px #FFFFFF, 0 0 4px #FFFFFF',
    pointerEvents: 'none',
  },
  touchable: { pointerEvents: 'auto' },
})
