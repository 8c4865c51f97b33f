import { StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { size } from '@/styles'
import { float } from './float'

/** What was measured, to be read at arm's length and in the sun. */
export function MeasureResult({ result }: { result: string | number }) {
  const isLow = isAcross(useDevice())
  return (
    <View role="status" style={[styles.strip, { top: isLow ? 8 : 20 }]}>
      <View style={[float.card, styles.box]}>
        <Text style={[styles.result, { fontSize: Math.max(28, size.fontSize.fontSizeXXl) }]}>{result}</Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  strip: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  box: { minWidth: 120, maxWidth: '90%', paddingVertical: 8, paddingHorizontal: 16 },
  result: { fontWeight: '700', textAlign: 'center', color: look.ink },
})
