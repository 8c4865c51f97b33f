/*
 * Shows a panel at the lower edge that is dragged by its handle and settles at a resting height
 * when let go. The shown height is state, while the last resting height sits in a ref as the base
 * from which a drag is measured. A drawer that may hide gives way to a button once it rests at 0,
 * and that button brings it back at its first height. Changes of height are reported to the
 * listener.
 */
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import {
  Image,
  type ImageSourcePropType,
  Pressable,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { PanResponderView } from '@/components'
import { look } from '@/components/look'
import { scaleSize } from '@/utils/screen'
import { restingHeight } from './restingHeight'

export interface DrawerViewHandle {
  setDialogVisible(isVisible: boolean): void
  getDrawerHeight(): number
  getChildrenHeight(): number
  /** Shows it again, as high as at first. */
  showBtnAction(): void
  /** Where it rests when it is let go at a height. */
  threshold(height: number): number
}

interface Props {
  ref?: Ref<DrawerViewHandle>
  /** Heights at which it comes to rest, the handle included. */
  thresholds?: readonly number[]
  /**
   * When false, the drawer stays on screen even at height 0 or after `setDialogVisible(false)`.
   */
  hiddenAble?: boolean
  heightChangeListener?(heights: { drawerHeight: number; childrenHeight: number }): void
  /** Says what the button of the hidden drawer shows. */
  title?: string
  /**
   * Runs before the drawer appears again, by the button or by the handle's function of the same
   * name.
   */
  showBtnAction?(): void
  /** Stands in place of the usual button. */
  showBtn?: ReactNode
  showBtnStyle?: StyleProp<ViewStyle>
  showBtnImage?: ImageSourcePropType
  /** Of the pressed button. */
  activeOpacity?: number
  containerStyle?: StyleProp<ViewStyle>
  children?: ReactNode
}

const handleHeight = scaleSize(40)

/** A panel at the lower edge, as high as it was drawn. */
export function DrawerView({ ref, thresholds = [], hiddenAble = true, ...props }: Props) {
  // The first threshold is the height to begin with and to return to, so the order of the list
  // matters.
  const first = thresholds[0] ?? scaleSize(300)
  const [height, setHeight] = useState(first)
  const [isVisible, setVisible] = useState(true)
  // Changes at the end of a drag or when the drawer is shown again, but not during a drag.
  const resting = useRef(first)
  const tell = (drawerHeight: number) =>
    props.heightChangeListener?.({ drawerHeight, childrenHeight: drawerHeight - handleHeight })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the height that it begins with
  useEffect(() => void tell(first), [])
  // State and listener are served together, so that whoever lays out around the drawer follows
  // each move.
  function change(next: number) {
    setHeight(next)
    tell(next)
  }
  function show() {
    props.showBtnAction?.()
    setVisible(true)
    // Without this the next drag would start from the old resting height, often 0, and the panel
    // would jump.
    resting.current = first
    change(first)
  }
  // No dependency list, so the getters return the height of the latest render. `setDialogVisible`
  // switches visibility alone: unlike `showBtnAction` it leaves the height as it is and tells
  // nobody.
  useImperativeHandle(ref, () => ({
    setDialogVisible: setVisible,
    getDrawerHeight: () => height,
    getChildrenHeight: () => height - handleHeight,
    showBtnAction: show,
    threshold: (at) => restingHeight(at, thresholds),
  }))

  const { showBtn, activeOpacity = 0.8 } = props
  if (!isVisible && hiddenAble)
    return (
      <Pressable
        role="button"
        aria-label={props.title}
        onPress={show}
        style={({ pressed }) => [
          !showBtn && styles.show,
          props.showBtnStyle,
          pressed && { opacity: activeOpacity },
        ]}
      >
        {showBtn ?? (
          <Image
            source={props.showBtnImage ?? getPublicAssets().mapTools.icon_arrow_up}
            style={styles.icon}
          />
        )}
      </Pressable>
    )
  // `dy` is the distance since the touch began and grows downwards, so it is taken from the
  // resting height and not from the current one. From 300, a `dy` of -50 gives 350, and one of 400
  // stops at 0.
  const drag = (_: unknown, { dy }: { dy: number }) => change(Math.max(0, resting.current - dy))
  const end = (_: unknown, { dy }: { dy: number }) => {
    // The base moves here, once per drag. If `drag` moved it too, the same distance would count
    // again with each event.
    resting.current = restingHeight(Math.max(0, resting.current - dy), thresholds)
    change(resting.current)
    // Hiding needs a resting height of exactly 0. At other heights the handle stays within reach.
    if (hiddenAble && resting.current === 0) setVisible(false)
  }
  return (
    <View style={[styles.drawer, { height }, props.containerStyle]}>
      <View style={styles.handle}>
        <PanResponderView onHandleMove={drag} onHandleMoveEnd={end}>
          <View style={styles.grip} />
        </PanResponderView>
      </View>
      {props.children}
    </View>
  )
}

/**
 * The drawer clips its content, since its height can be lower than its children. The handle takes
 * its height from the same constant as the reported children height, so both change together.
 */
const styles = StyleSheet.create({
  drawer: {
    position: 'absolute',
    insetInline: 0,
    bottom: 0,
    zIndex: 101,
    overflow: 'hidden',
    backgroundColor: look.surface,
  },
  handle: { height: handleHeight, alignItems: 'center', justifyContent: 'center' },
  grip: { width: 40, height: 5, borderRadius: 3, backgroundColor: look.line },
  show: {
    position: 'absolute',
    insetInlineStart: 20,
    bottom: 30,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 8,
    backgroundColor: look.surface,
  },
  icon: { width: 28, height: 28 },
})
