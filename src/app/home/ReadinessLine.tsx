import { StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { size } from '@/styles'
import { useReadiness } from '../readiness'

/** Says at the foot of Home whether this device can go into the field. Who isn't new there only hears while it can't. */
export function ReadinessLine({ isNew }: { isNew: boolean }) {
  const readiness = useReadiness()
  if (!readiness || (readiness.isComplete && !isNew)) return null
  const { fontSizeSm } = size.fontSize
  return (
    <View style={styles.line}>
      <Text style={[styles.state, { fontSize: fontSizeSm }]}>{readiness.state}</Text>
      {readiness.detail && <Text style={[styles.detail, { fontSize: fontSizeSm }]}>{readiness.detail}</Text>}
    </View>
  )
}

const styles = StyleSheet.create({
  // Where both don't fit beside each other, each has a line of its own.
  line: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    columnGap: 10,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
  },
  state: { color: look.ink },
  // A sentence takes as many lines as it needs.
  detail: { maxWidth: '100%', color: look.quiet, textAlign: 'center' },
})
