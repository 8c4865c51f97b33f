/*
 * A panel that leads to the first row, the last row or one given by number. The owner opens it
 * through the ref, and each opening resets the choice and the texts. The panel knows nothing of
 * the rows: it closes itself and then hands the target to one of the callbacks.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Button, PopModal, type PopModalHandle, Radio } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'

/**
 * An absolute index is the number as typed, counted from 1, while currentIndex counts from 0. A
 * relative one is a distance and may be negative. The receiver has to turn both into a place.
 */
export interface RowTarget {
  type: 'relative' | 'absolute'
  index: number
}

export interface LocationViewHandle {
  show(visible?: boolean): void
}

export interface LocationViewProps {
  ref?: Ref<LocationViewHandle>
  /** Place of the chosen row; -1 for none. */
  currentIndex: number
  locateToTop(): void
  locateToBottom(): void
  locateToPosition(target: RowTarget): void
}

/** Leads to the first row of a table, to its last, or to one by its number. */
export function LocationView(props: LocationViewProps) {
  const { currentIndex, locateToPosition } = props
  const panel = useRef<PopModalHandle>(null)
  const [type, setType] = useState<RowTarget['type']>('absolute')
  const [typed, setTyped] = useState({ relative: '', absolute: '' })
  // Part of the keys of the radios: raising it makes their fields anew, with the texts that were
  // just reset.
  const [opening, setOpening] = useState(0)
  // Without a list of dependencies the handle is renewed after each render. It has to be, since
  // show reads currentIndex and opening from the render it was made in. A chosen row at place 6 is
  // proposed as 7; with none chosen the field is blank.
  useImperativeHandle(props.ref, () => ({
    show(visible) {
      setOpening(opening + 1)
      setType('absolute')
      setTyped({ relative: '', absolute: currentIndex < 0 ? '' : String(currentIndex + 1) })
      panel.current?.setVisible(visible)
    },
  }))

  const leave = () => panel.current?.setVisible(false)
  // An empty text must be refused here, because Number would make 0 of it. A lone minus has no
  // digit either.
  const isPossible = /\d/.test(typed[type])
  // Checks again, since the keyboard's submit key comes here without passing the button. Fractions
  // are cut towards zero: 12.7 leads to 12, and -3.9 to -3.
  function go() {
    if (!isPossible) return
    leave()
    locateToPosition({ type, index: Math.trunc(Number(typed[type])) })
  }
  const { Map_Attribute, Prompt } = words()
  // Each way has a text of its own, so changing the choice loses neither. Only the text of the
  // chosen way is used.
  const way = (key: RowTarget['type'], title: string) => (
    <Radio
      // Its field takes another text only when it is made anew.
      key={`${key} ${opening}`}
      title={title}
      value={key}
      hasInput
      keyboardType="numeric"
      inputValue={typed[key]}
      selected={type === key}
      onPress={() => setType(key)}
      onChangeText={({ value }) => setTyped({ ...typed, [key]: String(value ?? '') })}
      onSubmitEditing={go}
    />
  )
  return (
    <PopModal ref={panel} aria-label={Map_Attribute.ATTRIBUTE_LOCATION} contentStyle={styles.panel}>
      <Text style={styles.current}>
        {`${Map_Attribute.ATTRIBUTE_CURRENT}: ${currentIndex < 0 ? '' : currentIndex + 1}`}
      </Text>
      <View style={styles.row}>
        <Button
          type="GRAY"
          title={Map_Attribute.ATTRIBUTE_FIRST_RECORD}
          onPress={() => {
            leave()
            props.locateToTop()
          }}
          style={styles.button}
        />
        <Button
          type="GRAY"
          title={Map_Attribute.ATTRIBUTE_LAST_RECORD}
          onPress={() => {
            leave()
            props.locateToBottom()
          }}
          style={styles.button}
        />
      </View>
      <View role="radiogroup" aria-label={Map_Attribute.ATTRIBUTE_LOCATION} style={styles.ways}>
        {way('relative', Map_Attribute.ATTRIBUTE_RELATIVE)}
        {way('absolute', Map_Attribute.ATTRIBUTE_ABSOLUTE)}
      </View>
      <View style={[styles.row, styles.last]}>
        <Button type="GRAY" title={Prompt.CANCEL} onPress={leave} style={styles.button} />
        <Button
          title={Map_Attribute.ATTRIBUTE_LOCATION}
          isReady={isPossible}
          onPress={go}
          style={styles.button}
        />
      </View>
    </PopModal>
  )
}

const styles = StyleSheet.create({
  panel: {
    padding: 16,
    gap: 14,
    // A low phone has no room for all of it above its keyboard.
    overflow: 'auto' as 'scroll',
    alignSelf: 'center',
    maxWidth: 560,
    marginHorizontal: 'auto',
  },
  current: { fontSize: letters(17), fontWeight: '600', color: look.ink, textAlign: 'left' },
  row: { flexDirection: 'row', gap: 12 },
  // Below itself, the panel leaves only the room of the device's own bars.
  last: { marginBottom: 16 },
  button: { flex: 1 },
  ways: { gap: 8 },
})
