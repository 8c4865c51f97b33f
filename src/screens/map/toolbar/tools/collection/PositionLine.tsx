import { useEffect, useState } from 'react'
import { StyleSheet, Text } from 'react-native'
import { OCollector, type PositionReport } from '@/bridge/EngineBridge'
import { look } from '@/components/look'
import { size } from '@/styles'
import { notes } from './notes'
import { positionText } from './positionText'

/** One line on the device's positions in what is being collected: whoever looks sees whether they still come. */
export function PositionLine() {
  const [report, setReport] = useState<PositionReport>()
  useEffect(() => {
    const read = () => void OCollector.getPositionReport().then(setReport, () => {})
    read()
    const timer = setInterval(read, 1000)
    return () => clearInterval(timer)
  }, [])
  if (!report) return null
  const { text, isBad } = positionText(report, notes.isRecording)
  return (
    // A voice that read it out each second would never be silent.
    <Text aria-live="off" style={[styles.text, { fontSize: size.fontSize.fontSizeSm }, isBad && styles.bad]}>
      {text}
    </Text>
  )
}

const styles = StyleSheet.create({
  text: { color: look.ink, fontVariant: ['tabular-nums'] },
  bad: { fontWeight: '700', color: look.alarm },
})
