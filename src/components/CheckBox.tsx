import { type ReactNode, type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { Image, type ImageStyle, Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import { getPublicAssets } from '@/assets'
import { isDark, look } from './look'

export interface CheckBoxHandle {
  /** Does what a tap on the box does, for a text beside it. */
  _btnPress(): void
}

export interface CheckBoxProps {
  ref?: Ref<CheckBoxHandle>
  /** Rules at every drawing of the parent. Without it the box keeps what the user chose. */
  checked?: boolean
  disable?: boolean
  onChange?: (checked: boolean) => void
  style?: StyleProp<ViewStyle>
  imgStyle?: StyleProp<ImageStyle>
  /** The sentence that the box agrees to. */
  'aria-label'?: string
  /** Stands beside the box and is pressed with it. */
  children?: ReactNode
}

export function CheckBox(props: CheckBoxProps) {
  const { disable = false } = props
  const [shown, setShown] = useState(props.checked ?? false)
  // The record of properties is a new one only when the parent draws.
  useEffect(() => {
    if (props.checked !== undefined) setShown(props.checked)
  }, [props])

  function toggle() {
    if (disable) return
    setShown(!shown)
    props.onChange?.(!shown)
  }
  useImperativeHandle(props.ref, () => ({ _btnPress: toggle }))

  const { icon_check, icon_uncheck, icon_check_disable, icon_uncheck_disable } = getPublicAssets().common
  const icon = disable
    ? shown
      ? icon_check_disable
      : icon_uncheck_disable
    : shown
      ? icon_check
      : icon_uncheck
  return (
    <Pressable
      role="checkbox"
      aria-checked={shown}
      aria-label={props['aria-label']}
      disabled={disable}
      onPress={toggle}
      style={({ pressed }) => [
        styles.area,
        Boolean(props.children) && styles.line,
        props.style,
        pressed && styles.held,
      ]}
    >
      <Image
        source={icon}
        style={[styles.icon, isDark && !shown && !disable && styles.onDark, props.imgStyle]}
      />
      {props.children}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  area: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  line: {
    width: 'auto',
    height: 'auto',
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    paddingStart: 7,
    gap: 12,
    flexDirection: 'row',
    justifyContent: 'flex-start',
  },
  held: { opacity: 0.6 },
  icon: { width: 30, height: 30 },
  onDark: { tintColor: look.ink },
})
