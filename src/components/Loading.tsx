import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { ActivityIndicator, Modal, StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { Toast } from '@/utils/toast'
import { TextBtn } from './Button/TextBtn'
import { useBackKey } from './useBackKey'

export const NORMAL = 'NORMAL'

export interface LoadingOptions {
  /** What covers the page meanwhile; nothing when missing. */
  bgColor?: string
  /** Milliseconds after which the overlay ends by itself. */
  timeout?: number
  /** Said when it had to end by itself. */
  timeoutMsg?: string
  /** What runs can be stopped: a button below the text does that. */
  onCancel?: () => void
}

export interface LoadingHandle {
  setLoading(visible: boolean, text?: string, options?: LoadingOptions): void
}

export interface LoadingProps {
  ref?: Ref<LoadingHandle>
  initLoading?: boolean
  /** The first text. An empty one leaves out the line of text for good. */
  info?: string
  bgColor?: string
  indicatorSize?: 'large' | 'small'
  indicatorColor?: string
  /** "MODAL" covers the whole screen in place of the parent. */
  displayMode?: 'NORMAL' | 'MODAL'
}

interface Shown extends Pick<LoadingOptions, 'bgColor' | 'onCancel'> {
  visible: boolean
  text?: string
}

/** Says that something long is running, and keeps fingers off what lies below. */
export function Loading({
  ref,
  initLoading = true,
  info,
  bgColor,
  indicatorSize = 'large',
  indicatorColor = 'white',
  displayMode = NORMAL,
}: LoadingProps) {
  const [shown, setShown] = useState<Shown>({ visible: initLoading, text: info, bgColor })
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  useImperativeHandle(
    ref,
    () => ({
      setLoading(visible, text, options = {}) {
        clearTimeout(timer.current)
        setShown({ visible, text, bgColor: options.bgColor, onCancel: options.onCancel })
        if (!visible || !options.timeout || options.timeout < 0) return
        timer.current = setTimeout(() => {
          setShown((last) => ({ ...last, visible: false }))
          if (options.timeoutMsg) Toast.show(options.timeoutMsg)
        }, options.timeout)
      },
    }),
    [],
  )
  useEffect(() => () => clearTimeout(timer.current), [])
  useBackKey(shown.visible && shown.onCancel !== undefined, () => shown.onCancel?.())

  if (!shown.visible) return null
  const text = info === '' ? '' : shown.text || words().Prompt.LOADING
  const layer = (
    <View
      role="progressbar"
      aria-label={text || words().Prompt.LOADING}
      style={[styles.layer, { backgroundColor: shown.bgColor ?? 'transparent' }]}
    >
      <View
        style={[
          styles.box,
          { minWidth: scaleSize(140), minHeight: scaleSize(140), borderRadius: scaleSize(16) },
        ]}
      >
        <ActivityIndicator aria-hidden size={indicatorSize} color={indicatorColor} />
        {text !== '' && <Text style={[styles.text, { fontSize: size.fontSize.fontSizeSm }]}>{text}</Text>}
        {shown.onCancel && (
          <TextBtn btnText={words().Prompt.CANCEL} btnClick={shown.onCancel} textStyle={styles.cancel} />
        )}
      </View>
    </View>
  )
  if (displayMode === NORMAL) return layer
  return (
    <Modal transparent visible aria-label={text || words().Prompt.LOADING}>
      {layer}
    </Modal>
  )
}

Loading.IndicatorColor = { BLACK: '#888888', WHITE: 'white' } as const
Loading.IndicatorSize = { LARGE: 'large', SMALL: 'small' } as const
Loading.DisplayMode = { NORMAL, MODAL: 'MODAL' } as const
Loading.IndicatorMode = { NORMAL, BLACK_WITH_TITLE: 'BLACK_WITH_TITLE' } as const

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    inset: 0,
    zIndex: 100001,
    alignItems: 'center',
    justifyContent: 'center',
  },
  box: {
    maxWidth: '80%',
    padding: 16,
    gap: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(24, 24, 24, 0.92)',
    // What ends at once shows no box that flickers.
    animationKeyframes: { '0%': { opacity: 0 }, '100%': { opacity: 1 } },
    animationDuration: '150ms',
    animationDelay: '120ms',
    animationFillMode: 'both',
  },
  cancel: { color: color.white, fontWeight: '600' },
  text: { maxWidth: 240, color: color.white, textAlign: 'center', whiteSpace: 'pre-wrap' },
})
