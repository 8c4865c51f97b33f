/*
 * Draws the part of a table that is in sight and leads taps and keys to its cells. Scrolling and
 * changes of size end in draw, which stores the visible range; that range decides which rows are
 * rendered and is reported through onSee. Taps and the opening keys meet in act, which picks the
 * handler for the cell. The offset in the whole table is place.top plus place.above: the first is
 * the scroller's own scrollTop, the second is what the rows are shifted up by, so the two must be
 * read and replaced together.
 */
import {
  type KeyboardEvent,
  type Ref,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react'
import { StyleSheet, View } from 'react-native'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { letters } from '@/platform/letters'
import { scaleSize } from '@/utils/screen'
import type { TableCell } from '../attributePages'
import { type GridColumn, GridHead, GridRow, type GridRowProps, isEditable, isMedia } from './GridRow'
import { contentHeight, placeFor, scrolledTo } from './tallScroll'

export interface GridHandle {
  /** Brings a row into sight, at the top edge or the bottom. */
  scrollToLocation(to: { itemIndex: number; viewPosition?: 0 | 1 }): void
  horizontalScrollToStart(): void
}

export interface GridLine {
  title: string
  /** None while they are on their way. */
  cells?: readonly TableCell[]
  isChosen?: boolean
}

export interface GridProps {
  ref?: Ref<GridHandle>
  'aria-label': string
  /** Of the first column, which stays in sight. */
  title: string
  firstWidth: number
  columns: readonly GridColumn[]
  rowCount: number
  isReadOnly?: boolean
  /**
   * Called for each drawn row on every render, and again when a cell is tapped, so it has to
   * answer at once, even for a row without cells yet.
   */
  lineAt(index: number): GridLine
  /** Rows that are in sight now. */
  onSee?(first: number, last: number): void
  onPressHeader?(column: number, place: DOMRect): void
  /** The first cell of a row was tapped. */
  onPressTitle?(index: number, place: DOMRect): void
  /** The photos and videos of an object are wanted. */
  onPressMedia?(cells: readonly TableCell[]): void
  onEdited?: GridRowProps['onEdited']
  /** Reads the rows again, for whoever pulls the table down at its top. */
  onRefresh?(): Promise<unknown>
}

/** Where keys work: row -1 is the head, column -1 the titles of the rows. */
interface Spot {
  /**
   * Both count from 0 in the data, two less than the aria indices, which start at 1 and include
   * the head and the title column.
   */
  row: number
  column: number
}

const narrowest = letters(112)
/** Rows and columns that are drawn beyond the edges, so that a quick finger finds no gap. */
const spare = { rows: 8, columns: 1 }
/**
 * Milliseconds without a scroll event after which the fingers count as resting.
 */
const rest = 150

/**
 * A table of any size: what isn't in sight isn't drawn. Its head and its first column stay. Arrow keys lead from cell to
 * cell, Enter opens one for editing.
 */
export function Grid(props: GridProps) {
  const { columns, rowCount, firstWidth, isReadOnly = false, onSee } = props
  const height = letters(Math.max(46, scaleSize(80)))
  const scroller = useRef<HTMLElement>(null)
  const [frame, setFrame] = useState({ width: 0, height: 0 })
  // The head takes one row's height from the view. Before the first layout the frame is 0 high,
  // and the lower bound of one row keeps the view from going negative.
  const measures = { full: rowCount * height, view: Math.max(height, frame.height - height) }
  // A ref, since it changes with each scroll event; only draw decides whether that needs a render.
  const place = useRef({ top: 0, above: 0 })
  // The columns share what the first one leaves: 1000 wide with a first column of 200 and four
  // others gives 200 each. Where the share falls below the narrowest width, the table scrolls
  // sideways instead.
  const width = Math.max(narrowest, Math.floor((frame.width - firstWidth) / Math.max(1, columns.length)))

  // With rows 50 high, an offset of 1020 and a view of 500, first is 20 and last is 30. An empty
  // table gives 0 for both, so callers must check rowCount themselves.
  function sight() {
    const { top, above } = place.current
    const left = scroller.current?.scrollLeft ?? 0
    const lastRow = Math.max(0, rowCount - 1)
    const lastColumn = columns.length - 1
    return {
      above,
      first: Math.min(lastRow, Math.max(0, Math.floor((top + above) / height))),
      last: Math.min(lastRow, Math.floor((top + above + measures.view) / height)),
      firstColumn: Math.max(0, Math.floor(left / width) - spare.columns),
      lastColumn: Math.min(lastColumn, Math.floor((left + frame.width) / width) + spare.columns),
    }
  }
  const [drawn, setDrawn] = useState(sight)
  function draw() {
    const next = sight()
    // Keeping the old object when nothing differs lets React skip the render while the scroll
    // stays within the same rows and columns.
    setDrawn((last) => (JSON.stringify(last) === JSON.stringify(next) ? last : next))
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: another shape shows other cells
  useEffect(draw, [rowCount, columns.length, frame, width, height])
  const { first, last, above } = drawn
  // biome-ignore lint/correctness/useExhaustiveDependencies: only what is in sight counts
  useEffect(() => {
    // Nothing is reported before the first layout, when the range isn't real yet. A new onSee
    // alone doesn't cause a report either.
    if (rowCount > 0 && frame.height > 0) onSee?.(first, last)
  }, [first, last, rowCount, frame.height])

  const resting = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(resting.current), [])
  function scrolled() {
    const { scrollTop } = scroller.current!
    place.current = scrolledTo(scrollTop, place.current, measures)
    draw()
    // Each event starts the wait again, so the place is never corrected in the middle of a scroll.
    clearTimeout(resting.current)
    // In a very tall table the bar shows the true share again once the fingers rest.
    resting.current = setTimeout(() => moveTo(place.current.top + place.current.above), rest)
  }
  // Takes an offset in the whole table, not a scrollTop. When the place comes out the same it does
  // nothing, which also ends the round of scroll event, timer and move.
  function moveTo(offset: number) {
    const next = placeFor(offset, measures)
    if (!scroller.current || (next.top === place.current.top && next.above === place.current.above)) return
    // Has to come before scrollTop is written: the scroll event that follows is worked out in
    // scrolled from this place.
    place.current = next
    scroller.current.scrollTop = next.top
    draw()
  }
  // Without a dependency list the handle is made anew after each render, so it works with the
  // present height and measures. For the bottom edge, row 30 at 50 high in a view of 500 moves to
  // 1500 - 450 = 1050.
  useImperativeHandle(props.ref, () => ({
    scrollToLocation: ({ itemIndex, viewPosition = 0 }) =>
      moveTo(itemIndex * height - (viewPosition === 1 ? measures.view - height : 0)),
    horizontalScrollToStart() {
      if (scroller.current) scroller.current.scrollLeft = 0
    },
  }))

  // Kept as it was set and limited only for use below, so the old spot holds again if the rows
  // come back. With no rows the limit makes it -1, the head.
  const [lastSpot, setSpot] = useState<Spot>({ row: 0, column: -1 })
  // Rows and columns may have gone, and the keyboard would find no cell.
  const spot = {
    row: Math.min(lastSpot.row, rowCount - 1),
    column: Math.min(lastSpot.column, columns.length - 1),
  }
  const [editing, setEditing] = useState<Spot>()
  const wantsFocus = useRef(false)
  // Runs after every render, because the cell to focus may only have been drawn by that render;
  // the flag makes it act once per wish. preventScroll keeps the browser from scrolling on its
  // own, as focus has already moved the view.
  useEffect(() => {
    if (!wantsFocus.current) return
    wantsFocus.current = false
    scroller.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true })
  })

  // Moves the view only as far as needed. At offset 1000 with a view of 500 and rows 50 high, row
  // 30 ends at 1550, so the offset becomes 1050. The view is at least one row high, so at most one
  // of the two moves applies.
  function focus(next: Spot) {
    wantsFocus.current = true
    setSpot(next)
    const { top, above } = place.current
    const y = next.row * height
    if (next.row >= 0 && y < top + above) moveTo(y)
    if (next.row >= 0 && y + height > top + above + measures.view) moveTo(y + height - measures.view)
    const view = scroller.current
    // The titles stay in sight, so they need no sideways scroll.
    if (!view || next.column < 0) return
    const x = next.column * width
    if (x < view.scrollLeft) view.scrollLeft = x
    // The first column covers part of the frame. With a frame of 1000, a first column of 200 and
    // columns of 200, column 5 ends at 1200, past the 800 that show, and scrollLeft becomes 400.
    if (x + width > view.scrollLeft + frame.width - firstWidth)
      view.scrollLeft = x + width - frame.width + firstWidth
  }

  // The order of the tests matters: head and titles have no entry in columns or cells at index -1,
  // and media opens in a read-only table too, before editing is considered.
  function act({ row, column }: Spot, cell: Element) {
    setSpot({ row, column })
    const at = cell.getBoundingClientRect()
    if (row < 0) return column < 0 ? undefined : props.onPressHeader?.(column, at)
    if (column < 0) return props.onPressTitle?.(row, at)
    const { cells } = props.lineAt(row)
    // The place in the row's cells comes from the column's at, not from its position in the grid.
    const touched = cells?.[columns[column]!.at]
    if (cells && isMedia(touched)) return props.onPressMedia?.(cells)
    if (!isReadOnly && isEditable(touched)) setEditing({ row, column })
  }
  function press({ target }: { target: EventTarget }) {
    const cell = target instanceof Element && target.closest('[aria-colindex]')
    // A tap inside the open field belongs to the text being typed.
    if (!cell || target instanceof HTMLInputElement) return
    const column = Number(cell.getAttribute('aria-colindex')) - 2
    const row = Number(cell.parentElement?.getAttribute('aria-rowindex')) - 2
    act({ row, column }, cell)
  }
  function key(event: KeyboardEvent) {
    if (event.target instanceof HTMLInputElement) return
    // One row less than the view holds, so a row of the old page stays in sight: 500 / 50 - 1 = 9.
    const page = Math.max(1, Math.floor(measures.view / height) - 1)
    const steps: Record<string, [down: number, right: number]> = {
      ArrowDown: [1, 0],
      ArrowUp: [-1, 0],
      ArrowRight: [0, 1],
      ArrowLeft: [0, -1],
      PageDown: [page, 0],
      PageUp: [-page, 0],
      Home: [0, -columns.length],
      End: [0, columns.length],
    }
    const step = steps[event.key]
    if (step) {
      const row = Math.max(-1, Math.min(rowCount - 1, spot.row + step[0]))
      // In the head the corner is passed over: ArrowUp from the title of the first row leads to
      // the first column's header. Home and End step by the full column count and rely on this
      // limit.
      const column = Math.max(row < 0 ? 0 : -1, Math.min(columns.length - 1, spot.column + step[1]))
      focus({ row, column })
    } else if (event.key === 'Enter' || event.key === ' ' || event.key === 'F2')
      act(spot, event.target as Element)
    else return
    // Keeps the browser from scrolling for a key handled here; other keys have returned before.
    event.preventDefault()
  }
  function close(withKey: boolean) {
    setEditing(undefined)
    // Focus goes back to the cell only after a key. When a tap elsewhere ended the edit, taking it
    // back would steal it from what was tapped.
    wantsFocus.current = withKey
  }
  const latest = useRef({ close, onEdited: props.onEdited })
  latest.current = { close, onEdited: props.onEdited }
  // Made once, so the rows get the same two functions on every render, while the calls still reach
  // the newest close and onEdited through the ref.
  const [stable] = useState(() => ({
    onClose: (withKey: boolean) => latest.current.close(withKey),
    onEdited: (...edit: Parameters<GridRowProps['onEdited']>) => latest.current.onEdited?.(...edit),
  }))

  const { firstColumn, lastColumn } = drawn
  // Stays the same object during vertical scrolling. A columns array made anew on each render
  // would undo that.
  const span = useMemo(
    () => ({ columns, first: firstColumn, last: lastColumn, firstWidth, width, isReadOnly }),
    [columns, firstColumn, lastColumn, firstWidth, width, isReadOnly],
  )
  // With 20 to 30 in sight and rows enough, 12 to 38 are drawn. Without rows, to is -1 and the
  // list is empty.
  const from = Math.max(0, first - spare.rows)
  const to = Math.min(rowCount - 1, last + spare.rows)
  const rows = Array.from({ length: Math.max(0, to - from + 1) }, (_, step) => from + step)
  // The row with the focus stays drawn, or the keyboard would lose its place.
  if (spot.row >= 0 && spot.row < rowCount && (spot.row < from || spot.row > to)) rows.push(spot.row)

  // No row is drawn before the layout has given a height. Each row sits at its offset less above:
  // row 210 at 50 high with above 10000 is drawn at 500. The key is the place, so a row's
  // component stays when another object moves there.
  return (
    <View
      ref={scroller as never}
      role="grid"
      aria-label={props['aria-label']}
      aria-rowcount={rowCount + 1}
      aria-colcount={columns.length + 1}
      onLayout={({ nativeEvent: { layout } }) => setFrame({ width: layout.width, height: layout.height })}
      onScroll={scrolled}
      onClick={press}
      onKeyDown={key}
      style={styles.scroller}
    >
      <GridHead
        title={props.title}
        height={height}
        span={span}
        active={spot.row < 0 ? spot.column : undefined}
      />
      {props.onRefresh && <RefreshControl onRefresh={props.onRefresh} />}
      <View
        role="rowgroup"
        style={{ height: contentHeight(measures.full), width: firstWidth + columns.length * width }}
      >
        {frame.height > 0 &&
          rows.map((index) => {
            const { title, cells, isChosen } = props.lineAt(index)
            return (
              <GridRow
                key={index}
                index={index}
                top={index * height - above}
                height={height}
                title={title}
                cells={cells}
                isChosen={isChosen}
                span={span}
                active={spot.row === index ? spot.column : undefined}
                editing={editing?.row === index ? editing.column : undefined}
                {...stable}
              />
            )
          })}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  scroller: {
    flex: 1,
    overflow: 'scroll',
    overscrollBehavior: 'contain',
    scrollbarWidth: 'thin',
    backgroundColor: look.surface,
  },
})
