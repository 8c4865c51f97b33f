import { useRef } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { useOneLine } from '@/components/Container/useOneLine'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { size } from '@/styles'
import { float } from './float'

/** On either side of the box, and inside of it. */
const margin = 16

/**
 * What was measured, to be read at arm's length and in the sun. Nobody reads a number that goes on in the next line.
 */
export function MeasureResult({ result }: { result: string | number }) {
  const isLow = isAcross(useDevice())
  const [text, strip] = [useRef<Text>(null), useRef<View>(null)]
  const fontSize = useOneLine(text, strip, 4 * margin, Math.max(28, size.fontSize.fontSizeXXl))
  return (
    <View ref={strip} role="status" style={[styles.strip, { top: isLow ? 8 : 20 }]}>
      <View style={[float.card, styles.box]}>
        <Text ref={text} style={[styles.result, { fontSize }]}>
          {result}
        </Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  strip: {
    position: 'absolute',
    left: 0,
    right: 0,
    paddingHorizontal: margin,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  box: { minWidth: 120, paddingVertical: 8, paddingHorizontal: margin },
  result: { fontWeight: '700', textAlign: 'center', color: look.ink },
})
