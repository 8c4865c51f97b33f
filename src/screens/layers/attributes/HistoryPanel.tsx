/*
 * Offers undo, redo and revert as three buttons in a panel that the parent opens through a ref. It
 * knows nothing of the edits themselves: `can` says which buttons work, and a press hands the name
 * of the step to `onStep`. The panel doesn't close after a press, so several steps can follow one
 * another while `can` is updated from outside.
 */
import { type Ref, useImperativeHandle, useRef } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { PopModal, type PopModalHandle } from '@/components'
import { look } from '@/components/look'
import { words } from '@/components/words'
import { size } from '@/styles'

export type HistoryStep = 'undo' | 'redo' | 'revert'

export interface HistoryPanelHandle {
  open(): void
}

export interface HistoryPanelProps {
  ref?: Ref<HistoryPanelHandle>
  /**
   * Decides for each step whether its button can be pressed, and which icon and text colour it
   * gets.
   */
  can: Record<HistoryStep, boolean>
  onStep(step: HistoryStep): void
}

/** Leads back and forth through the edits of a table, which stays in sight. */
export function HistoryPanel({ ref, can, onStep }: HistoryPanelProps) {
  const panel = useRef<PopModalHandle>(null)
  // The handle looks up the panel when `open` is called, so it may be created before the panel is
  // mounted.
  useImperativeHandle(ref, () => ({ open: () => panel.current?.setVisible(true) }))

  const { icon_undo, icon_redo, icon_revert } = getThemeAssets().publicAssets
  const off = getPublicAssets().attribute
  const { ATTRIBUTE_UNDO, ATTRIBUTE_REDO, ATTRIBUTE_REVERT } = words().Map_Attribute
  // `as const` keeps the step names as literals, which lets them index `can` and go to `onStep`
  // without a cast.
  const steps = [
    { step: 'undo', title: ATTRIBUTE_UNDO, image: can.undo ? icon_undo : off.icon_undo_disable },
    { step: 'redo', title: ATTRIBUTE_REDO, image: can.redo ? icon_redo : off.icon_redo_disable },
    { step: 'revert', title: ATTRIBUTE_REVERT, image: can.revert ? icon_revert : off.icon_revert_disable },
  ] as const
  return (
    <PopModal ref={panel} overLayerStyle={styles.clear} contentStyle={styles.panel}>
      <View style={styles.row}>
        {steps.map(({ step, title, image }) => (
          <Pressable
            key={step}
            role="button"
            aria-label={title}
            disabled={!can[step]}
            onPress={() => onStep(step)}
            style={({ pressed }) => [styles.button, pressed && styles.held]}
          >
            <Image source={image} style={styles.icon} />
            <Text style={[styles.title, { fontSize: size.fontSize.fontSizeSm }, !can[step] && styles.off]}>
              {title}
            </Text>
          </Pressable>
        ))}
      </View>
    </PopModal>
  )
}

/**
 * The overlay is transparent so that changes in the table can be seen behind the panel; the shadow
 * marks its edge instead.
 */
const styles = StyleSheet.create({
  clear: { backgroundColor: 'transparent' },
  panel: { boxShadow: '0 -2px 12px rgba(0, 0, 0, 0.3)' },
  row: { flexDirection: 'row', height: 72 },
  button: { flex: 1, gap: 4, alignItems: 'center', justifyContent: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 30, height: 30 },
  title: { color: look.ink },
  off: { color: look.quiet },
})
