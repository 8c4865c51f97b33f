/*
 * Keeps the charts of a session and draws each as a named overlay group on the view. Drawing a
 * chart also registers it, and from then on it is drawn again when the view is replaced or the
 * scale has changed enough. Charts that move get a second group, which one shared timer refreshes.
 * Removing a chart empties both groups, and a replaced map removes all of them.
 */
import { EventConst } from '@/engine/codes/EventConst'
import type { Session } from '@/engine/session'
import { rangeTitle } from '@/engine/theme/classLegend'
import type { RangeClasses } from '@/engine/theme/types'
import { type ChartKind, chartKinds, runners } from './chartKinds'
import type { ChartLook, ChartPlace } from './types'

export interface MapChart {
  readonly kind: ChartKind
  title: string
  /** What came together, and the name under which it can be taken away again. */
  data: { places: readonly ChartPlace[]; tag?: unknown }[]
  look: ChartLook
  legend: { isAcross: boolean; alignment: ChartAlignment }
  isMoving: boolean
}

export const chartAlignments = ['start', 'center', 'end'] as const
export type ChartAlignment = (typeof chartAlignments)[number]

/** What a chart on the map shows, for legends. */
export interface ChartLegendRecord {
  title: string
  isAcross: boolean
  alignment: ChartAlignment
  items: { title: string; color: string }[]
}

/** Milliseconds between two pictures of what moves, and of one way along a line. */
const frame = 60
const way = 2500

/** The charts above the open map, which go with it. Tells of changes by the event "chartsChanged". */
class MapCharts {
  /**
   * The overlay name of each chart drawn so far, and the classes of its last drawing, from which
   * the legend is made.
   */
  readonly #charts = new Map<MapChart, { name: string; classes?: RangeClasses }>()
  #count = 0
  #timer: ReturnType<typeof setInterval> | undefined

  constructor(readonly session: Session) {
    const drawAll = () => {
      for (const chart of this.#charts.keys()) this.draw(chart)
    }
    session.events.on('mapReplaced', () => {
      // Walks a copy, because `remove` takes entries out of the map.
      for (const chart of [...this.#charts.keys()]) this.remove(chart)
    })
    session.events.on('viewReplaced', drawAll)
    let drawnAt = 0
    session.events.on(EventConst.MAP_SCALEVIEW_CHANGE, ({ scale }) => {
      // Cells and cluster distances change by powers of two, so smaller changes of scale need no
      // new drawing. Scales 3 and 5 both round to 2; 6 rounds to 3 and draws again.
      const octave = Math.round(Math.log2(scale))
      if (octave !== drawnAt) drawAll()
      drawnAt = octave
    })
  }

  draw(chart: MapChart): void {
    // A chart keeps its name, so drawing it again replaces its group instead of adding another.
    const name = this.#charts.get(chart)?.name ?? `chart ${++this.#count}`
    const { view } = this.session
    const places = placesOf(chart)
    // Without a view or places the group is emptied and the chart has no classes, but it stays
    // registered for a later drawing.
    const { items, classes } =
      view && places.length ? chartKinds[chart.kind](places, chart.look, view.pixel()) : { items: [] }
    view?.setOverlay(name, items)
    // Has to come before `#move`, which looks for moving charts among the registered ones.
    this.#charts.set(chart, { name, classes })
    this.#move()
    this.session.events.emit('chartsChanged', undefined)
  }

  remove(chart: MapChart): void {
    const name = this.#charts.get(chart)?.name
    if (!name) return
    this.#charts.delete(chart)
    for (const group of [name, `${name} moving`]) this.session.view?.setOverlay(group, [])
    this.#move()
    this.session.events.emit('chartsChanged', undefined)
  }

  legends(): ChartLegendRecord[] {
    return [...this.#charts].map(([{ title, legend, look }, { classes }]) => ({
      title,
      ...legend,
      // A single colour tells nothing apart.
      items: (classes?.breaks.length ? classes.items : []).map(({ color }, place) => ({
        title: look.colors.labels[place] ?? rangeTitle(classes!.breaks, place),
        color,
      })),
    }))
  }

  #move(): void {
    const show = (share: number) => {
      for (const [chart, { name }] of this.#charts)
        this.session.view?.setOverlay(
          `${name} moving`,
          chart.isMoving ? runners(placesOf(chart), chart.look, share) : [],
        )
    }
    const isMoving = [...this.#charts.keys()].some((chart) => chart.isMoving)
    // `??=` keeps a running timer, however many charts move. The share comes from the clock: at
    // 6000 ms it is 1000 / 2500 = 0.4.
    if (isMoving) this.#timer ??= setInterval(() => show((performance.now() % way) / way), frame)
    else if (this.#timer) {
      clearInterval(this.#timer)
      this.#timer = undefined
      // Nothing moves any more, so this last call empties the groups of runners.
      show(0)
    }
  }
}

const placesOf = ({ data }: MapChart) => data.flatMap(({ places }) => places)

/**
 * Held weakly, so that this table alone keeps no session alive.
 */
const known = new WeakMap<Session, MapCharts>()

export function chartsOf(session: Session): MapCharts {
  const charts = known.get(session) ?? new MapCharts(session)
  known.set(session, charts)
  return charts
}
