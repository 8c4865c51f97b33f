import { type ReactNode, type Ref, useEffect, useImperativeHandle, useReducer, useRef, useState } from 'react'
import { Pressable, ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { zIndexLevel } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { getMapChildPageWith } from '@/utils/screen'
import { glide } from '../glide'
import { Loading, type LoadingHandle } from '../Loading'
import { look } from '../look'
import { isAcross, useDevice } from '../useDevice'
import { EdgeDrawer } from './EdgeDrawer'
import { Header, type HeaderHandle, type HeaderProps } from './Header'
import { type PageNavigation, usePageNavigation } from './PageNavigation'

export interface ContainerHandle extends LoadingHandle {
  /** `immediate` leaves out the movement. */
  setHeaderVisible(visible: boolean, immediate?: boolean): void
  setBottomVisible(visible: boolean, immediate?: boolean): void
  /** Over an open map the page slides away when it isn't in front. Its navigation object does this too. */
  setPageVisible(visible: boolean): void
  /**
   * Looks anew how the device lies, and how much of the page an open map leaves. A turn of the device does this, too.
   */
  onOrientationChange(): void
}

export interface ContainerProps {
  ref?: Ref<ContainerHandle>
  /** `headerOnTop`: above the scrolling body in place of inside it. */
  headerProps?: HeaderProps & { headerOnTop?: boolean }
  /** In place of the usual header. */
  header?: ReactNode
  withoutHeader?: boolean
  navigation?: PageNavigation
  scrollable?: boolean
  /** Of the body. */
  style?: StyleProp<ViewStyle>
  bottomBar?: ReactNode
  /** "fix" lays the bar over the body. */
  bottomProps?: { type?: 'fix'; style?: StyleProp<ViewStyle> }
  initWithLoading?: boolean
  /** The first text of the loading overlay. */
  dialogInfo?: string
  /** Covers an open map wholly, also across. */
  showFullInMap?: boolean
  hideInBackground?: boolean
  /** The strip that shows the map lies left of the page. */
  isOverlayBefore?: boolean
  blankOpacity?: number
  onOverlayPress?: () => void
  children?: ReactNode
}

const isMapOpen = () => NavigationService.isInMap() || NavigationService.isInMap3D()

/** The frame of a page. Across, a page over an open map leaves a strip that shows the map and leads back to it. */
export function Container(props: ContainerProps) {
  const { headerProps, hideInBackground = true, isOverlayBefore = true, bottomProps } = props
  const device = useDevice()
  const across = isAcross(device)
  const [isInFront, setInFront] = useState(true)
  /** A page that was there before the map lies below it. */
  const [isOverMap] = useState(isMapOpen)
  const [headerState, setHeaderState] = useState({ visible: true, immediate: false })
  const [bottomState, setBottomState] = useState({ visible: true, immediate: false })
  const loading = useRef<LoadingHandle>(null)
  const header = useRef<HeaderHandle>(null)
  const [, lookAnew] = useReducer((count: number) => count + 1, 0)

  useImperativeHandle(
    props.ref,
    () => ({
      setLoading: (visible, text, options) => loading.current?.setLoading(visible, text, options),
      setHeaderVisible(visible, immediate = false) {
        header.current?.setVisible(visible)
        setHeaderState({ visible, immediate })
      },
      setBottomVisible: (visible, immediate = false) => setBottomState({ visible, immediate }),
      setPageVisible: setInFront,
      onOrientationChange: lookAnew,
    }),
    [],
  )

  const navigation = usePageNavigation(props.navigation ?? headerProps?.navigation)
  useEffect(() => {
    const ends = [
      navigation?.addListener?.('focus', () => setInFront(true)),
      navigation?.addListener?.('blur', () => setInFront(false)),
    ]
    return () => {
      for (const end of ends) end?.()
    }
  }, [navigation])

  function leaveToMap() {
    if (props.onOverlayPress) return props.onOverlayPress()
    if (headerProps?.backAction) return headerProps.backAction()
    if (headerProps) return navigation?.goBack()
    if (NavigationService.isInMap()) NavigationService.navigate('MapView')
    if (NavigationService.isInMap3D()) NavigationService.navigate('Map3D')
  }

  const besideMap = across && isOverMap && isMapOpen()
  const pageShare =
    besideMap && !props.showFullInMap ? getMapChildPageWith(device.orientation) / device.width : 1
  const isAway = besideMap && hideInBackground && !isInFront
  const strip = pageShare < 1 && (
    <Pressable
      role="button"
      aria-label={words().Map_Label.MAP}
      onPress={leaveToMap}
      style={[styles.strip, { backgroundColor: `rgba(0, 0, 0, ${props.blankOpacity ?? 0})` }]}
    />
  )

  const top = props.withoutHeader ? null : props.header ? (
    <EdgeDrawer
      edge="top"
      {...headerState}
      style={headerProps?.type === 'fix' && [styles.fixTop, { zIndex: zIndexLevel.THREE }]}
    >
      {props.header}
    </EdgeDrawer>
  ) : (
    <Header ref={header} {...headerProps} navigation={navigation} />
  )
  const body = (
    <>
      {!headerProps?.headerOnTop && top}
      {props.children}
    </>
  )

  return (
    <View
      inert={isAway}
      style={[styles.frame, glide('transform'), { transform: [{ translateX: isAway ? device.width : 0 }] }]}
    >
      {isOverlayBefore && strip}
      <View style={[styles.page, glide('width'), { width: `${pageShare * 100}%` }]}>
        {headerProps?.headerOnTop && top}
        <View style={[styles.rest, { flexDirection: across ? 'row' : 'column' }]}>
          {props.scrollable ? (
            <ScrollView style={[styles.body, props.style]} keyboardShouldPersistTaps="handled">
              {body}
            </ScrollView>
          ) : (
            <View style={[styles.body, props.style]}>{body}</View>
          )}
          {props.bottomBar && (
            <EdgeDrawer
              edge={across ? 'right' : 'bottom'}
              {...bottomState}
              style={[
                { zIndex: zIndexLevel.TWO, flexDirection: across ? 'row' : 'column' },
                bottomProps?.type === 'fix' && (across ? styles.fixRight : styles.fixBottom),
                bottomProps?.style,
              ]}
            >
              {props.bottomBar}
            </EdgeDrawer>
          )}
        </View>
        <Loading ref={loading} info={props.dialogInfo} initLoading={props.initWithLoading ?? false} />
      </View>
      {!isOverlayBefore && strip}
    </View>
  )
}

/** Unlike what is hidden, bars that have slid out can't be scrolled to: a focus on one would move the whole page. */
const clip = 'clip' as 'hidden'

const styles = StyleSheet.create({
  frame: { flex: 1, flexDirection: 'row', overflow: clip, pointerEvents: 'box-none' },
  strip: { flex: 1 },
  page: { height: '100%', backgroundColor: look.surface, overflow: clip },
  rest: { flex: 1, overflow: clip },
  body: { flex: 1 },
  fixTop: { position: 'absolute', top: 0, left: 0, right: 0 },
  fixBottom: { position: 'absolute', bottom: 0, left: 0, right: 0 },
  fixRight: { position: 'absolute', top: 0, bottom: 0, right: 0 },
})
