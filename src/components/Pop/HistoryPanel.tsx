/*
 * Shows a row of step buttons in a `PopModal` that the owner opens through the handle. The owner's
 * `can` record decides both which buttons exist and which of them work, and a press goes straight
 * to `onStep`. A press doesn't close the panel, so several steps can be taken in a row while `can`
 * is updated from outside.
 */
import { type Ref, useImperativeHandle, useRef } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { words } from '@/language'
import { size } from '@/styles'
import { look } from '../look'
import { whyNot } from '../whyNot'
import { PopModal, type PopModalHandle } from './PopModal'

export type HistoryStep = 'undo' | 'redo' | 'revert'

export interface HistoryPanelHandle {
  open(): void
}

/**
 * `Step` ties `onStep` to the keys of `can`: an owner that offers only undo and redo needn't
 * handle revert.
 */
export interface HistoryPanelProps<Step extends HistoryStep> {
  ref?: Ref<HistoryPanelHandle>
  /** The steps that there are, each with whether it can be taken now. */
  can: Record<Step, boolean>
  onStep(step: Step): void
}

/** Leads back and forth through what was done. The map or table that it is about stays in sight. */
export function HistoryPanel<Step extends HistoryStep>({ ref, can, onStep }: HistoryPanelProps<Step>) {
  const panel = useRef<PopModalHandle>(null)
  // Without a dependency list the handle is made again at each render. It looks up `panel.current`
  // only when `open` is called, so the modal needn't be mounted earlier.
  useImperativeHandle(ref, () => ({ open: () => panel.current?.setVisible(true) }))

  const { icon_undo, icon_redo, icon_revert } = getThemeAssets().publicAssets
  const { icon_undo_disable, icon_redo_disable, icon_revert_disable } = getPublicAssets().attribute
  const { ATTRIBUTE_UNDO, ATTRIBUTE_REDO, ATTRIBUTE_REVERT } = words().Map_Attribute
  const { NOTHING_TO_UNDO, NOTHING_TO_REDO } = words().Application
  // Revert shares the reason of undo, as both need something that was done before.
  const buttons = {
    undo: { title: ATTRIBUTE_UNDO, icon: icon_undo, off: icon_undo_disable, reason: NOTHING_TO_UNDO },
    redo: { title: ATTRIBUTE_REDO, icon: icon_redo, off: icon_redo_disable, reason: NOTHING_TO_REDO },
    revert: { title: ATTRIBUTE_REVERT, icon: icon_revert, off: icon_revert_disable, reason: NOTHING_TO_UNDO },
  }
  return (
    <PopModal
      ref={panel}
      aria-label={ATTRIBUTE_UNDO}
      overLayerStyle={styles.clear}
      contentStyle={styles.panel}
    >
      <View style={styles.row}>
        {(Object.keys(can) as Step[]).map((step) => {
          // The buttons follow the order of the keys in `can`. For `{ undo: true, redo: false }`
          // there are two: the first calls `onStep('undo')`, the second has the `off` icon and the
          // quiet colour and gets its props from `whyNot` instead of a step.
          const { title, icon, off, reason } = buttons[step]
          return (
            <Pressable
              key={step}
              role="button"
              aria-label={title}
              {...(can[step] ? { onPress: () => onStep(step) } : whyNot(reason))}
              style={({ pressed }) => [styles.button, pressed && styles.held]}
            >
              <Image source={can[step] ? icon : off} style={styles.icon} />
              <Text style={[styles.title, { fontSize: size.fontSize.fontSizeSm }, !can[step] && styles.off]}>
                {title}
              </Text>
            </Pressable>
          )
        })}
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
  off: { color: look.quiet },
})
