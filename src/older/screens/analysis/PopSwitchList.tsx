/*
 * Shows a strip of pages side by side, each with a wheel, and a bar below whose two buttons step
 * through them. The scroll position leads: buttons and swipes both move the strip, and its scroll
 * events set the page, which in turn sets the titles and actions of the bar. On the last page the
 * right button collects the choice of every wheel for the owner.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import {
  FingerMenu,
  type FingerMenuHandle,
  PopModal,
  type PopModalHandle,
  type WheelItem,
} from '@/components'
import { wantsCalm } from '@/components/glide'
import { getLanguage } from '@/language'
import { AnalystBar } from '@/screens/analysis/components/AnalystBar'
import { GLOBAL } from '@/utils/GLOBAL'

interface Props<Item extends WheelItem> {
  ref?: Ref<Pick<PopModalHandle, 'setVisible'>>
  /** What there is to choose, one page after the other. */
  data?: readonly (readonly Item[])[]
  /** The present choice of each page. */
  currentPopDatas?: readonly Item[]
  /** Gets a choice of each page. Its owner closes the panel. */
  confirm?(chosen: (Item | undefined)[]): void
  language?: string
  /** What it is about, for screen readers. */
  'aria-label'?: string
}

/** Asks for several things in turn, each with a wheel of its own. */
export function PopSwitchList<Item extends WheelItem>(props: Props<Item>) {
  const { ref, data = [], currentPopDatas = [], confirm, language } = props
  // Empty lists get no page and no place in what `confirm` gets, while present choices are still
  // found by the place in `data`. With [[a], [], [b]], b is on page 1 and starts at choice 2.
  const pages = data.filter((items) => items.length > 0)
  const panel = useRef<PopModalHandle>(null)
  // Wheels by page. All pages stay mounted, so those out of sight can be asked as well.
  const wheels = useRef<(FingerMenuHandle<Item> | null)[]>([])
  const strip = useRef<ScrollView>(null)
  // Zero until the strip is laid out; until then scroll events are ignored, as dividing by it
  // gives no page.
  const [width, setWidth] = useState(0)
  const [page, setPage] = useState(0)
  // Also true without pages, since 0 >= -1.
  const isLast = page >= pages.length - 1
  const goTo = (next: number) => strip.current?.scrollTo({ x: next * width, animated: !wantsCalm() })
  useImperativeHandle(
    ref,
    () => ({
      // Goes back to the first page without a glide, before the panel changes, so that each
      // opening starts there.
      setVisible(visible, changed) {
        strip.current?.scrollTo({ x: 0, animated: false })
        panel.current?.setVisible(visible, changed)
      },
    }),
    [],
  )
  const { CANCEL, PREVIOUS, NEXT, ADD } = getLanguage(language ?? GLOBAL.language).Analyst_Labels
  return (
    <PopModal ref={panel} aria-label={props['aria-label'] ?? ADD}>
      <ScrollView
        ref={strip}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={50}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onScroll={({ nativeEvent }) => width > 0 && setPage(Math.round(nativeEvent.contentOffset.x / width))}
      >
        {pages.map((items, place) => (
          <View key={place} inert={place !== page} style={{ width }}>
            <FingerMenu
              ref={(wheel) => {
                // React passes null here when a wheel goes away, hence the optional call on
                // confirming.
                wheels.current[place] = wheel
              }}
              data={items}
              initialKey={currentPopDatas[data.indexOf(items)]?.key}
            />
          </View>
        ))}
      </ScrollView>
      <AnalystBar
        leftTitle={page > 0 ? PREVIOUS : CANCEL}
        leftAction={() => (page > 0 ? goTo(page - 1) : panel.current?.setVisible(false))}
        rightTitle={isLast ? ADD : NEXT}
        rightAction={() =>
          isLast
            ? confirm?.(pages.map((_, place) => wheels.current[place]?.getCurrentData().data))
            : goTo(page + 1)
        }
      />
    </PopModal>
  )
}
