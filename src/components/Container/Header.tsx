import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { words } from '@/language'
import { size, zIndexLevel } from '@/styles'
import { scaleSize, setSpText } from '@/utils/screen'
import { glide } from '../glide'
import { isDark, look } from '../look'
import { isAcross, isSmallPhone, useDevice } from '../useDevice'
import { headerHeight } from './headerHeight'
import { type PageNavigation, usePageNavigation } from './PageNavigation'
import { useOneLine } from './useOneLine'

export interface HeaderHandle {
  setVisible(visible: boolean): void
  /** What the back button does. Without a navigation object, only what the page has for it in place of going back. */
  handleBack(navigation?: PageNavigation, event?: GestureResponderEvent): void
}

export interface HeaderProps {
  ref?: Ref<HeaderHandle>
  title?: string
  /** Smaller, in the same line. */
  subTitle?: string
  /** The page's own by default. */
  navigation?: PageNavigation
  /** The title begins beside the back button, or at the edge without one, in place of the middle. */
  titleAtStart?: boolean
  /** In place of going back. The strip beside a page calls it without an event. */
  backAction?: (event?: GestureResponderEvent) => void
  withoutBack?: boolean
  backImg?: ImageSourcePropType
  /** A dark disc behind the back icon, for headers over a map or a photo. */
  darkBackBtn?: boolean
  count?: number
  headerLeft?: ReactNode
  headerCenter?: ReactNode
  headerRight?: ReactNode
  /** "fix" and "float" lie over the body; "float" is transparent. */
  type?: 'default' | 'fix' | 'float' | 'floatNoTitle'
  /** In place of everything. */
  header?: ReactNode
  opacity?: number
  /** Of the back button while it is held down. */
  activeOpacity?: number
  headerStyle?: StyleProp<ViewStyle>
  headerViewStyle?: StyleProp<ViewStyle>
  headerLeftStyle?: StyleProp<ViewStyle>
  headerTitleViewStyle?: StyleProp<ViewStyle>
  headerTitleStyle?: StyleProp<TextStyle>
  subTitleStyle?: StyleProp<TextStyle>
  headerRightStyle?: StyleProp<ViewStyle>
}

export function Header(props: HeaderProps) {
  const { ref, type = 'default', opacity = 1 } = props
  const { orientation } = useDevice()
  const [visible, setVisible] = useState(true)
  const [leftWidth, setLeftWidth] = useState(0)
  const [rightWidth, setRightWidth] = useState(0)
  const { backAction } = props
  useImperativeHandle(
    ref,
    () => ({ setVisible, handleBack: (navigation, event) => handleBack(backAction, navigation, event) }),
    [backAction],
  )

  const height = headerHeight(orientation)
  return (
    <View
      role="banner"
      inert={!visible}
      style={[
        styles.header,
        type !== 'default' && styles.overBody,
        type.startsWith('float') && styles.float,
        type === 'floatNoTitle' && { zIndex: 100019 },
        glide('height', 'margin-top'),
        {
          height,
          opacity,
          marginTop: visible ? 0 : -height,
        },
        props.headerStyle,
      ]}
    >
      {props.header ?? (
        <View style={[styles.row, props.headerViewStyle]}>
          {type !== 'floatNoTitle' && <Title {...props} before={leftWidth} beside={rightWidth} />}
          {props.headerLeft ? (
            <View
              onLayout={({ nativeEvent }) => setLeftWidth(nativeEvent.layout.width)}
              style={[styles.left, props.headerLeftStyle]}
            >
              {props.headerLeft}
            </View>
          ) : (
            !props.withoutBack && <BackButton {...props} />
          )}
          <View style={styles.rest} />
          {props.headerRight && (
            <View
              onLayout={({ nativeEvent }) => setRightWidth(nativeEvent.layout.width)}
              style={[styles.right, props.headerRightStyle]}
            >
              {props.headerRight}
            </View>
          )}
        </View>
      )}
    </View>
  )
}

function handleBack(
  backAction: HeaderProps['backAction'],
  navigation?: PageNavigation,
  event?: GestureResponderEvent,
): void {
  if (backAction) backAction(event)
  // A page that is closing already lost the focus, so a second tap doesn't close the next one too.
  else if (navigation && navigation.isFocused?.() !== false) navigation.goBack()
}

function BackButton(props: HeaderProps) {
  const { count = 0, activeOpacity = 0.2, darkBackBtn } = props
  const navigation = usePageNavigation(props.navigation)
  const device = useDevice()
  const isLow = isAcross(device)
  const edge = Math.max(24, scaleSize(isLow ? 40 : 60) * 0.7)
  const arrow =
    darkBackBtn || isDark ? getThemeAssets().ar.icon_ar_back_white : getPublicAssets().common.icon_back

  return (
    <Pressable
      role="button"
      aria-label={words().Find.BACK}
      onPress={(event) => handleBack(props.backAction, navigation, event)}
      style={({ pressed }) => [
        styles.back,
        isSmallPhone(device) && styles.close,
        props.headerLeftStyle,
        pressed && { opacity: activeOpacity },
      ]}
    >
      <View style={[styles.disc, darkBackBtn && styles.darkDisc]}>
        <Image source={props.backImg ?? arrow} style={{ width: edge, height: edge }} resizeMode="contain" />
      </View>
      {count !== 0 && <Text style={[styles.count, { fontSize: size.fontSize.fontSizeSm }]}>({count})</Text>}
    </Pressable>
  )
}

/** In the middle of the header, or as near to it as its ends allow. `before` and `beside`: how much room these take. */
function Title({ before, beside, ...props }: HeaderProps & { before: number; beside: number }) {
  const device = useDevice()
  const isLow = isAcross(device)
  const isNarrow = isSmallPhone(device)
  const usualLeft = props.withoutBack && !props.headerLeft ? 16 : props.count ? 84 : isNarrow ? 46 : 56
  const left = Math.max(usualLeft, before)
  const right = Math.max(16, beside)
  // It is large already, and the buttons beside it leave little room.
  const usual = Math.min(24, Math.max(18, setSpText(isLow ? 26 : 36) * (isLow ? 1 : 0.85)))
  const isTight = props.subTitle || device.width - left - right < 120
  const [text, room] = [useRef<Text>(null), useRef<View>(null)]
  const fontSize = useOneLine(text, room, left + right, !isNarrow ? usual : isTight ? 13 : 15)
  if (props.headerCenter)
    return (
      <View style={[styles.title, { marginLeft: left, marginRight: right }, props.headerTitleViewStyle]}>
        {props.headerCenter}
      </View>
    )

  const title = (
    <Text
      ref={text}
      numberOfLines={props.subTitle && isLow ? 1 : 2}
      role={props.subTitle ? undefined : 'heading'}
      style={[
        styles.titleText,
        props.titleAtStart && styles.textAtStart,
        props.headerTitleStyle,
        { fontSize, lineHeight: 1.15 * fontSize },
      ]}
    >
      {props.title}
    </Text>
  )
  return (
    <View ref={room} style={[styles.title, styles.between, props.headerTitleViewStyle]}>
      <View style={[styles.end, props.titleAtStart && styles.still, { minWidth: left }]} />
      {props.subTitle ? (
        // Two texts, since one may run to the left and the other to the right.
        <View role="heading" style={[styles.titles, props.titleAtStart && styles.toStart]}>
          {title}
          <Text
            numberOfLines={1}
            style={[styles.subTitle, { fontSize: size.fontSize.fontSizeSm }, props.subTitleStyle]}
          >
            {props.subTitle}
          </Text>
        </View>
      ) : (
        title
      )}
      <View style={[styles.end, { minWidth: right }]} />
    </View>
  )
}

const styles = StyleSheet.create({
  header: {
    width: '100%',
    backgroundColor: look.surface,
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  overBody: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: zIndexLevel.FOUR + 1 },
  float: { backgroundColor: 'transparent', borderBottomWidth: 0, pointerEvents: 'box-none' },
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', pointerEvents: 'box-none' },
  left: { minWidth: 44, height: '100%', justifyContent: 'center' },
  right: { minHeight: 44, flexDirection: 'row', alignItems: 'center', paddingRight: 8 },
  rest: { flex: 1, pointerEvents: 'none' },
  back: { minWidth: 52, height: '100%', paddingHorizontal: 6, flexDirection: 'row', alignItems: 'center' },
  close: { minWidth: 44, paddingHorizontal: 2 },
  disc: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  darkDisc: { backgroundColor: 'rgba(24, 24, 24, 0.6)' },
  count: { color: look.alarm, fontWeight: '600' },
  title: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  between: { flexDirection: 'row' },
  end: { flex: 1, pointerEvents: 'none' },
  still: { flexGrow: 0 },
  titleText: { flexShrink: 1, color: look.ink, fontWeight: '600', textAlign: 'center' },
  toStart: { justifyContent: 'flex-start' },
  textAtStart: { textAlign: 'left' },
  titles: {
    flexShrink: 1,
    columnGap: 6,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'center',
  },
  subTitle: { maxWidth: '100%', color: look.quiet, fontWeight: '400' },
})
