/*
 * Builds the buttons of a map module and lays them out along the right edge or the bottom, as the
 * device is held. The module's factories are awaited first, then functions that don't suit the map
 * or the camera are filtered out, and the number left decides the width of the row and whether
 * arrows are needed. Other code shows and hides the toolbar through its handle, while a press goes
 * through `GLOBAL.toolBox`. The toolbar stays mounted when hidden, and so keeps its scroll
 * position and the button that last had focus.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Image, type ImageSourcePropType, Pressable, ScrollView, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { MTBtn } from '@/components'
import { headerHeight } from '@/components/Container/headerHeight'
import { glide, wantsCalm } from '@/components/glide'
import { isAcross, useDevice } from '@/components/useDevice'
import { useRead } from '@/components/useRead'
import { ConstToolType } from '@/constants/ConstToolType'
import { letters } from '@/platform/letters'
import { setMap2Dto3D, setOpenOnlineMap, store } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { float } from './float'
import { barWidth } from './MapToolbar'
import { type MapFunction, useMapModule } from './mapModule'

export interface FunctionToolbarHandle {
  /**
   * `immediately` leaves out the glide for this change; it is false unless given.
   */
  setVisible(visible: boolean, immediately?: boolean): void
  /** Said before a new map begins: it has no indoor floors. */
  isMapIndoorNavigation(): void
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    FUNCTIONTOOLBAR?: FunctionToolbarHandle | null
  }
}

interface FunctionToolbarProps {
  ref?: Ref<FunctionToolbarHandle>
  type: string
  /** The camera's picture is in place of the map. */
  ARView?: boolean
}

/** What has no sense in the camera's picture, and what needs it. */
const { MAP_STYLE, MAP_MARKS, MAP_TOOLS, ...codes } = ConstToolType
/**
 * Typed as `unknown` so that `includes` accepts whatever type a function has.
 */
const forMap: readonly unknown[] = [MAP_STYLE, MAP_MARKS, MAP_TOOLS]
const forCamera: readonly unknown[] = [
  codes.MAP_AR_MEASURE,
  codes.MAP_AR_AI_ASSISTANT,
  codes.MAP_AR_TOOL,
  codes.MAP_AR_EFFECT,
  codes.MAP_AR_MAPPING,
]

/** The functions of a map module, one large button each: a column when the device is upright, else a row. */
export function FunctionToolbar({ ref, type, ARView = false }: FunctionToolbarProps) {
  const device = useDevice()
  const across = isAcross(device)
  // The list names what is to be left out, so a function whose type is in neither list shows in
  // both cases.
  const unfit = ARView ? forMap : forCamera
  const functions = useFunctions(type).filter((each) => !unfit.includes(each.type))
  const [{ visible, immediately }, setShown] = useState({ visible: true, immediately: false })
  // A guess until the first scroll event: the list begins at its start and has more after it.
  // `after` then ends 3 units early, so that fractions of a unit don't keep the arrow on: with 504
  // of content in a room of 360, it is off from 141 on.
  const [more, setMore] = useState({ before: false, after: true })
  const buttons = useRef<ScrollView>(null)
  useImperativeHandle(
    ref,
    () => ({
      setVisible: (next, immediately = false) => setShown({ visible: next, immediately }),
      isMapIndoorNavigation() {
        void store.dispatch(setMap2Dto3D(false))
        void store.dispatch(setOpenOnlineMap(false))
      },
    }),
    [],
  )

  /** Whoever has opened a tool with a keyboard goes on from its button afterwards. */
  const last = useRef<HTMLElement>(undefined)
  // Focus is brought back only if it has nowhere sensible to be, on the body or inside something
  // inert. If the user has moved it elsewhere, it stays there. Before any button has had focus
  // there is nothing to return to.
  useEffect(() => {
    const active = document.activeElement
    if (visible && (active === document.body || active?.closest('[inert]')))
      last.current?.focus({ preventScroll: true })
  }, [visible])

  // Must stay below the hooks, since React needs the same ones in each render. The list is also
  // empty while the functions are being fetched.
  if (functions.length === 0) return null
  // The width beside the map's toolbar, which the row keeps clear of through `right`.
  const free = device.width - barWidth()
  const arrows = functions.length > most ? 2 * arrowWidth : 0
  // If a button is 72 wide, seven functions take 5 * 72 + 2 * 24 = 408, because more than five
  // scroll.
  const row = Math.min(most, functions.length) * buttonWidth + arrows
  // A centred row leaves half of the rest on each side, so the rest must exceed twice `besideRow`.
  // With a row of 408 that is a free width above 808; otherwise the row is centred in what lies
  // right of the first 200.
  const left = free - row > 2 * besideRow ? 0 : besideRow
  const away = across ? { translateY: 160 } : { translateX: 160 }
  const { icon_slide_left, icon_slide_right, icon_slide_up, icon_slide_down } = getPublicAssets().common
  // The start is 0 on both axes, so neither end needs to know which way the list runs.
  function turnTo(end: 'start' | 'end') {
    const animated = !wantsCalm()
    if (end === 'end') buttons.current?.scrollToEnd({ animated })
    else buttons.current?.scrollTo({ x: 0, y: 0, animated })
  }
  /** Says that there are more buttons this way, and leads to them. A few need no such room. */
  const arrow = (image: ImageSourcePropType, isOn: boolean, end: 'start' | 'end') =>
    functions.length > most && (
      <Pressable
        aria-hidden
        tabIndex={-1}
        disabled={!isOn}
        onPress={() => turnTo(end)}
        style={[styles.more, glide('opacity'), { opacity: isOn ? 1 : 0 }]}
      >
        <Image source={image} style={styles.arrow} />
      </Pressable>
    )
  // While hidden it is moved away and `inert`, so that its buttons can't be reached with the
  // keyboard.
  return (
    <View
      inert={!visible}
      onFocus={({ target }) => {
        // Noted on each focus and not on hiding, because by then focus may already be in the
        // opened tool.
        last.current = target as unknown as HTMLElement
      }}
      style={[
        styles.place,
        across
          ? [styles.atBottom, { left, right: barWidth() }]
          : { right: 12, top: headerHeight(device.orientation) + 16 },
        !immediately && glide('transform'),
        { transform: visible ? [] : [away] },
      ]}
    >
      <View style={[float.card, styles.bar, across && styles.row]}>
        {arrow(across ? icon_slide_left : icon_slide_up, more.before, 'start')}
        <ScrollView
          ref={buttons}
          role="toolbar"
          horizontal={across}
          showsHorizontalScrollIndicator={false}
          showsVerticalScrollIndicator={false}
          scrollEventThrottle={100}
          onScroll={({ nativeEvent: { contentOffset: at, layoutMeasurement: room, contentSize: all } }) =>
            setMore(
              across
                ? { before: at.x > 0, after: at.x + room.width + 3 < all.width }
                : { before: at.y > 0, after: at.y + room.height + 3 < all.height },
            )
          }
          style={[styles.buttons, across ? styles.wide : styles.high]}
        >
          {functions.map((each) => (
            <MTBtn
              key={each.title}
              title={each.title}
              image={each.image}
              onPress={() => void GLOBAL.toolBox?.begin(() => each.action())}
              style={styles.button}
              imageStyle={styles.icon}
              textStyle={[styles.title, { fontSize: Math.min(size.fontSize.fontSizeXs, buttonWidth / 6.2) }]}
            />
          ))}
        </ScrollView>
        {arrow(across ? icon_slide_right : icon_slide_down, more.after, 'end')}
      </View>
    </View>
  )
}

/** Fetched once: a map keeps the buttons that it was opened with. */
function useFunctions(type: string): readonly MapFunction[] {
  // Undefined for a type without a module, which leads to no buttons.
  const factories = useMapModule(type)?.functionModules
  // `Promise.all` keeps the order of the factories, and thereby that of the buttons. They appear
  // together, once the slowest is there.
  const [functions = []] = useRead<readonly MapFunction[]>(
    () => Promise.all((factories ?? []).map((make) => make())),
    [factories],
  )
  return functions
}

/** So many buttons show at once. */
const most = 5
/**
 * Part of the size is fixed, the rest goes through `letters`, as the titles' line height does.
 */
const buttonWidth = 36 + letters(36)
const buttonHeight = 34 + letters(34)
/** What the functions cover of the map, with the gap beside them. */
export const functionsWidth = buttonWidth + 12
export const functionsHeight = buttonHeight + 12
/**
 * Used both for the arrow's picture and for the width of the row, which must agree.
 */
const arrowWidth = 24
/** What the zoom buttons and the longest scale bar take to the left of a row. */
const besideRow = 200

/**
 * Reads the sizes above as soon as the module loads, so they have to be declared before it; the
 * component reads them only when it renders.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', pointerEvents: 'box-none' },
  atBottom: { bottom: 12, alignItems: 'center', paddingHorizontal: 12 },
  bar: { alignItems: 'center', maxWidth: '100%' },
  row: { flexDirection: 'row' },
  buttons: { flexGrow: 0, flexShrink: 1, scrollbarWidth: 'none' },
  high: { width: buttonWidth, maxHeight: most * buttonHeight },
  wide: { maxWidth: most * buttonWidth },
  more: { alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  arrow: { width: arrowWidth, height: 24 },
  button: { width: buttonWidth, height: buttonHeight },
  icon: { width: 30, height: 30 },
  title: { lineHeight: letters(16) },
})
