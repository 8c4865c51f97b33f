import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { PopModal, type PopModalHandle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/components/words'
import { getLayers, store } from '@/store'
import { size } from '@/styles'
import { Toast } from '@/utils/toast'

export interface UndoPanelHandle {
  open(): void
}

/** Takes back what was done to the map, step by step, and does it again. The map stays in sight. */
export function UndoPanel({ ref }: { ref?: Ref<UndoPanelHandle> }) {
  const panel = useRef<PopModalHandle>(null)
  const [can, setCan] = useState({ undo: false, redo: false })

  async function readHistory() {
    const [count, index] = [await OMap.getMapHistoryCount(), await OMap.getMapHistoryCurrentIndex()]
    setCan({ undo: index >= 0, redo: index < count - 1 })
  }
  useImperativeHandle(ref, () => ({
    open() {
      panel.current?.setVisible(true)
      void readHistory()
    },
  }))

  async function step(way: 'undo' | 'redo') {
    const { UNDO_FAILED, REDO_FAILED } = words().Prompt
    const isDone = await OMap[way]().catch(() => false)
    if (!isDone) Toast.show(way === 'undo' ? UNDO_FAILED : REDO_FAILED)
    await readHistory()
    await store.dispatch(getLayers())
  }

  const { icon_undo, icon_redo, icon_undo_disable, icon_redo_disable } = getThemeAssets().publicAssets
  const { ATTRIBUTE_UNDO, ATTRIBUTE_REDO } = words().Map_Attribute
  const steps = [
    { way: 'undo', title: ATTRIBUTE_UNDO, image: can.undo ? icon_undo : icon_undo_disable },
    { way: 'redo', title: ATTRIBUTE_REDO, image: can.redo ? icon_redo : icon_redo_disable },
  ] as const
  return (
    <PopModal ref={panel} overLayerStyle={styles.clear} contentStyle={styles.panel}>
      <View style={styles.row}>
        {steps.map(({ way, title, image }) => (
          <Pressable
            key={way}
            role="button"
            aria-label={title}
            disabled={!can[way]}
            onPress={() => void step(way)}
            style={({ pressed }) => [styles.button, pressed && styles.held]}
          >
            <Image source={image} style={styles.icon} />
            <Text style={[styles.title, { fontSize: size.fontSize.fontSizeSm }, !can[way] && styles.off]}>
              {title}
            </Text>
          </Pressable>
        ))}
      </View>
    </PopModal>
  )
}

const styles = StyleSheet.create({
  clear: { backgroundColor: 'transparent' },
  panel: { boxShadow: '0 -2px 12px rgba(0, 0, 0, 0.3)' },
  row: { flexDirection: 'row', height: 72 },
  button: { flex: 1, gap: 4, alignItems: 'center', justifyContent: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 30, height: 30 },
  title: { color: look.ink },
  off: { color: '#8A8A8F' },
})
