import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { StyleSheet, Text, TextInput, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { clearNoNum, coordinateOf } from './coordinateText'

export interface Coordinate {
  x: number
  y: number
}

export interface CoordinateInputHandle {
  updateLatitudeAndLongitude(point: Coordinate): void
  getLatitudeAndLongitude(): Coordinate
  setVisible(visible: boolean): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The point that was picked on the map last, as longitude and latitude. */
    SELECTPOINTLATITUDEANDLONGITUDE?: { x: number; y: number }
  }
}

/** Devices tell more decimals than they know: the seventh is a centimetre. */
function textsOf(point: Coordinate) {
  const [x, y] = [point.x, point.y].map((degrees) => String(Number(degrees.toFixed(7)))) as [string, string]
  return { x, y }
}

/** A longitude and a latitude, to be read or typed. It begins with the point that was picked last, else with the device's. */
export function CoordinateInputView({ ref, isEdit }: { ref?: Ref<CoordinateInputHandle>; isEdit: boolean }) {
  const [isShown, setShown] = useState(true)
  const [{ x, y }, setTexts] = useState({ x: '', y: '' })
  const updateLatitudeAndLongitude = (point: Coordinate) => setTexts(textsOf(point))
  useImperativeHandle(ref, () => ({
    updateLatitudeAndLongitude,
    getLatitudeAndLongitude: () => ({ x: coordinateOf(x), y: coordinateOf(y) }),
    setVisible: setShown,
  }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: it only begins with this
  useEffect(() => {
    const picked = GLOBAL.SELECTPOINTLATITUDEANDLONGITUDE
    if (picked) return updateLatitudeAndLongitude(picked)
    OMap.getCurrentLocation().then(
      // Whoever has typed something meanwhile knows better.
      ({ longitude, latitude }) =>
        setTexts((now) => (now.x || now.y ? now : textsOf({ x: longitude, y: latitude }))),
      (error: unknown) => console.warn(`There is no position to begin with: ${error}`),
    )
  }, [])
  if (!isShown) return null

  const { X_COORDINATE, Y_COORDINATE } = words().Profile
  const row = (title: string, value: string, change: (text: string) => void) => (
    <ListRow>
      <Text style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
      <TextInput
        aria-label={title}
        value={value}
        editable={isEdit}
        keyboardType={numberKeyboard}
        onFocus={markText}
        onChangeText={(text) => change(clearNoNum(text))}
        style={[styles.field, { fontSize: Math.max(16, size.fontSize.fontSizeMd) }]}
      />
    </ListRow>
  )
  return (
    <View style={styles.panel}>
      {row(X_COORDINATE, x, (text) => setTexts({ x: text, y }))}
      {row(Y_COORDINATE, y, (text) => setTexts({ x, y: text }))}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: { backgroundColor: look.surface },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  field: { width: '55%', height: 44, color: look.ink, textAlign: 'right' },
})
