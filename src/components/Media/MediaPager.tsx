/*
 * Shows a list of photos and videos as pages side by side, within its holder or over the whole
 * screen. The handle sets whether the pager shows and where it opens; while it is hidden or the
 * list is empty no page is mounted, so each opening starts afresh from that index. Scrolling then
 * sets the current page, which decides what is mounted around it, which dot is large and which
 * video has to pause.
 */
import { type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { words } from '@/language'
import { getMediaTypeByPath } from '../checkType'
import { useBackKey } from '../useBackKey'
import { WholeScreen } from '../WholeScreen'
import { MediaImageView } from './MediaImageView'
import { MediaVideoView, type MediaVideoViewHandle } from './MediaVideoView'
import { TYPE } from './MediaViewer'
import { pageAt } from './zoom'

export interface MediaPagerHandle {
  /** Toggles without a flag. The pager opens at the page with this index. */
  setVisible(visible?: boolean, index?: number): void
}

export interface MediaPagerProps {
  ref?: Ref<MediaPagerHandle>
  data?: readonly { uri: string }[]
  defaultIndex?: number
  /** Over the whole screen in place of the view that holds it. */
  isModal?: boolean
  /** On videos; a picture is left by a tap. */
  withBackBtn?: boolean
  /** The back key closes a modal pager. */
  backHide?: boolean
}

const nothing: readonly { uri: string }[] = []

/** Photos and videos to swipe through. */
export function MediaPager(props: MediaPagerProps) {
  const { data = nothing, isModal = false, withBackBtn, backHide = true } = props
  // `defaultIndex` counts at the first render only.
  const [{ visible, index }, setShown] = useState({ visible: false, index: props.defaultIndex ?? 0 })
  useImperativeHandle(
    props.ref,
    () => ({
      // The new state comes from the last one, so the handle can stay the same for good. An index
      // left out means page 0, also when toggling.
      setVisible: (next, index = 0) => setShown((last) => ({ visible: next ?? !last.visible, index })),
    }),
    [],
  )
  const hide = () => setShown((last) => ({ ...last, visible: false }))
  const isShown = visible && data.length > 0
  // The hook has to run before the early return below, as hooks need the same order in each
  // render.
  useBackKey(isShown && isModal, () => backHide && hide())

  if (!isShown) return null
  const pages = <Pages data={data} first={index} withBackBtn={withBackBtn} hide={hide} />
  if (!isModal) return pages
  return (
    <WholeScreen
      visible
      ground="#000000"
      aria-label={words().Map_Tools.PHOTO}
      onRequestClose={() => backHide && hide()}
    >
      {pages}
    </WholeScreen>
  )
}

interface PagesProps {
  data: readonly { uri: string }[]
  first: number
  withBackBtn?: boolean
  hide: () => void
}

function Pages({ data, first, withBackBtn, hide }: PagesProps) {
  // `first` counts only when the pages mount; after that scrolling leads.
  const [current, setCurrent] = useState(first)
  const [width, setWidth] = useState(0)
  const pager = useRef<ScrollView>(null)
  // Holds the mounted videos by page index. Only the current page and its direct neighbours are
  // mounted, so pictures and far pages have no entry.
  const videos = useRef(new Map<number, MediaVideoViewHandle>())
  // The pages are as wide as the pager, so another width has moved them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the user turns the pages otherwise
  useLayoutEffect(() => {
    // The width is 0 until the first layout. When it becomes 400, page 2 is brought to 800 without
    // a visible glide.
    pager.current?.scrollTo({ x: current * width, animated: false })
  }, [width])

  function turnTo(page: number) {
    // One swipe sends many scroll events; only the one that crosses the middle between two pages
    // goes on.
    if (page === current) return
    // The page being left stays mounted as a neighbour, so its video would play on unseen.
    videos.current.get(current)?.pause()
    setCurrent(page)
  }
  return (
    <View style={styles.pager}>
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={1}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onScroll={({ nativeEvent }) => {
          // Without a width `pageAt` answers 0, which would throw away the page to open at before
          // the first layout.
          if (width > 0) turnTo(pageAt(nativeEvent.contentOffset.x, width, data.length))
        }}
        style={styles.pages}
      >
        {data.map(({ uri }, index) => (
          <View key={index} style={[styles.page, { width }]}>
            {Math.abs(index - current) > 1 ? null : getMediaTypeByPath(uri) === TYPE.VIDEO ? (
              <MediaVideoView
                ref={(video) => {
                  // React calls this with null when the video leaves, and also before it hands
                  // over the handle anew, so the map ends up with the live ones.
                  if (video) videos.current.set(index, video)
                  else videos.current.delete(index)
                }}
                uri={uri}
                withBackBtn={withBackBtn}
                backAction={hide}
              />
            ) : (
              <MediaImageView uri={uri} backAction={hide} />
            )}
          </View>
        ))}
      </ScrollView>
      <View aria-hidden style={styles.dots}>
        {data.map((_, index) => (
          <View key={index} style={[styles.dot, index === current && styles.currentDot]} />
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  pager: { position: 'absolute', inset: 0, backgroundColor: '#000000' },
  pages: { flex: 1, overscrollBehavior: 'contain' },
  page: { height: '100%' },
  dots: {
    position: 'absolute',
    left: 16,
    right: 16,
    bottom: 20,
    gap: 8,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  dot: { width: 5, height: 5, borderRadius: 4, backgroundColor: '#FFFFFF' },
  currentDot: { width: 8, height: 8 },
})
