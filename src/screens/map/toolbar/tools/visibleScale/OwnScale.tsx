import { useEffect, useRef, useState } from 'react'
import { StyleSheet, Text, TextInput, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { markText } from '@/components/Input/markText'
import { withPlainDigits } from '@/components/Input/typedNumber'
import { fieldLook, look } from '@/components/look'
import { words } from '@/language'
import { color, size } from '@/styles'
import { Toast } from '@/utils/toast'

/** As people read it. Only a scale of models needs decimals. */
const shown = (scale: number) => String(Number(scale.toFixed(scale < 100 ? 6 : 0)))

/** A scale that goes along with the map, and the map with it: fingers set it on the map, or it is typed. */
export function OwnScale({ title, scale }: { title: string; scale: number }) {
  const [text, setText] = useState(shown(scale))
  /** What the map was last known to show: only another number moves it. */
  const known = useRef(text)
  useEffect(() => {
    const follow = (bar: { scale: number }) => {
      known.current = shown(1 / bar.scale)
      setText(known.current)
    }
    const subscription = OMap.addScaleChangeDelegate({ scaleViewChange: follow })
    return () => subscription?.remove()
  }, [])

  async function end() {
    if (text === known.current) return
    const next = Number(text)
    if (text.trim() === '' || !(next > 0 && Number.isFinite(next))) {
      Toast.show(words().Prompt.TRANSFER_PARAMS)
      return setText('0')
    }
    await OMap.setMapScale(1 / next)
  }
  const fontSize = size.fontSize.fontSizeLg
  return (
    <View style={styles.panel}>
      <Text style={[styles.text, { fontSize }]}>{title}</Text>
      <View style={styles.scale}>
        <Text style={[styles.text, { fontSize }]}>1:</Text>
        <TextInput
          aria-label={title}
          value={text}
          onChangeText={(typed) => setText(withPlainDigits(typed))}
          onBlur={() => void end()}
          keyboardType="numeric"
          returnKeyType="done"
          onFocus={markText}
          style={[styles.input, { fontSize: Math.max(16, fontSize) }]}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  panel: { gap: 8, paddingVertical: 12, paddingHorizontal: 16 },
  scale: { gap: 8, flexDirection: 'row', alignItems: 'center' },
  text: { color: look.ink },
  input: {
    ...fieldLook,
    borderColor: color.switch,
    flex: 1,
    minWidth: 0,
    height: 44,
    paddingHorizontal: 8,
    textAlign: 'right',
  },
})
