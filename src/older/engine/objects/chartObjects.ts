/*
 * Lets callers build charts above the map from points, colour schemes and looks that they hold by
 * id. A chart object is made and drawn empty, then each setter merges its part into that same
 * object and draws it again through the session's charts. Points and schemes only store what they
 * are given, and charts refer to them directly, so a change to one shows at the chart's next
 * drawing. All ids lapse when the map is replaced.
 */
import { DataError } from '@/engine/data/DataError'
import type { Position } from '@/engine/geometry/types'
import { colorSchemes } from '@/engine/theme/colorSchemes'
import { type Channels, chartColor } from '../charts/chartColor'
import type { ChartKind } from '../charts/chartKinds'
import { chartAlignments, chartsOf, type MapChart } from '../charts/MapCharts'
import type { ChartColors, ChartLook, ChartPlace } from '../charts/types'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'

type Color = Channels | string
/**
 * Keeps two forms of the colours: the converted ones for drawing, and the given ones so that
 * callers read back exactly what they set.
 */
interface Scheme extends ChartColors {
  /** The colours as they were given. */
  given: readonly Color[]
}

/** What a chart is given to show: objects that callers hold. */
interface PlaceHandle {
  chartPointId?: string
}

/**
 * Charts start out sharing this object, so it must not be changed in place: setters put a changed
 * copy into the chart instead.
 */
const looks: ChartLook = {
  colors: { colors: colorSchemes.heatMap.ZE_Warm.colors, bounds: [], labels: [] },
  says: 'count',
  foldColor: '#1F5FD0',
  unfoldColor: '#C2410C',
  childColor: '#1F5FD0',
  endColor: '#C2410C',
  childSize: 3,
  lineWidth: 0.6,
  runner: 0,
}

/** Charts above the map: what is crowded, what belongs together, what leads where. */
export function createChartObjects(held: HeldObjects) {
  const { session } = held
  const shown = chartsOf(session)
  const charts = new Handles<MapChart>('chart')
  const places = new Handles<ChartPlace>('chart point')
  const schemes = new Handles<Scheme>('colour scheme')
  session.events.on('mapReplaced', () => {
    // The cast is needed because the three families hold different types, and `letGo` cannot be
    // called on their union as it stands.
    for (const family of [charts, places, schemes]) (family as Handles<unknown>).letGo()
  })

  // Every change to a held chart goes through here, so none is left undrawn. The held object is
  // altered, not replaced, because drawing and removal are given that same object. An unknown id
  // fails before anything is drawn.
  const change = (id: string, more: Partial<MapChart>): void => {
    const chart = Object.assign(charts.of(id), more)
    shown.draw(chart)
  }
  // Makes a setter for one part of the look. `read` converts the given value and may refuse it, in
  // which case the chart keeps its old look. The copy keeps the defaults and other charts
  // untouched.
  const setLook =
    <Key extends keyof ChartLook, Given>(key: Key, read: (value: Given) => ChartLook[Key]) =>
    async (id: string, value: Given) =>
      change(id, { look: { ...charts.of(id).look, [key]: read(value) } })
  // The test is for being above 0 and not for being 0 or less, since NaN would slip through the
  // latter.
  const size = (value: number): number => {
    if (value > 0) return value
    throw new DataError('BadValue', `${value} is no size`)
  }
  // The control is checked first, so that no chart is drawn for an id that is not the map's. The
  // id handed out is what all later calls need.
  const create = (kind: ChartKind, mapControl: string): string => {
    held.check(mapControl, 'mapControl')
    const legend = { isAcross: false, alignment: 'start' } as const
    // Lines lead somewhere; only a scheme of their own says more.
    const look = kind === 'relations' ? { ...looks, colors: { ...looks.colors, colors: ['#5B6770'] } } : looks
    const chart: MapChart = { kind, title: '', data: [], look, legend, isMoving: false }
    shown.draw(chart)
    return charts.hold(chart)
  }
  // The scheme itself goes into the look, not a copy. Colours set on it later belong to the chart
  // too, but setting them draws nothing: the chart shows them at its next change or `update`.
  const setColorScheme = setLook('colors', (id: string) => schemes.of(id))

  // Takes one point or a list and adds them as a single entry under one tag, so they can be
  // removed together. Points are resolved first: one unknown id and nothing is added.
  const add = (id: string, given: PlaceHandle | readonly PlaceHandle[], tag?: unknown) => {
    const all = [given].flat().map(({ chartPointId }) => places.of(chartPointId))
    change(id, { data: [...charts.of(id).data, { places: all, tag }] })
  }
  const place = (value: number, at: Position): { _chartpointId: string } => {
    // `Number.isFinite` converts nothing, so a number given as text is refused along with NaN and
    // Infinity.
    if (![value, ...at].every(Number.isFinite)) throw new DataError('BadValue', 'A place has numbers')
    return { _chartpointId: places.hold({ value, at, related: [] }) }
  }
  const pointOperations = {
    createObj: async (value: number, x: number, y: number) => place(value, [x, y]),
    createObjByPoint: async (value: number, point: string) => place(value, held.points.of(point)),
  }
  // Replaces the whole list, which also keeps the empty default lists, shared by new schemes, from
  // being filled.
  const setScheme =
    <Key extends 'bounds' | 'labels'>(key: Key) =>
    async (id: string, value: Scheme[Key]) => {
      schemes.of(id)[key] = value
    }

  return {
    JSChartView: {
      setTitle: async (id: string, title: string) => change(id, { title }),
      getTitle: async (id: string) => ({ title: charts.of(id).title }),
      /** A chart's legend is known by the chart. */
      getLegend: async (id: string) => {
        // Called for its error alone, so that a chart that is gone has no legend either.
        charts.of(id)
        return { chartLegendId: id }
      },
      addChartData: async (id: string, data: PlaceHandle | readonly PlaceHandle[]) => add(id, data),
      addChartDataWithTime: async (id: string, data: PlaceHandle | readonly PlaceHandle[], time: unknown) =>
        add(id, data, time),
      // Takes away every entry with this tag, compared strictly: 5 does not match "5". Data added
      // without a time have the tag undefined and stay when a time is named.
      removeChartDataWithTimeTag: async (id: string, time: unknown) =>
        change(id, { data: charts.of(id).data.filter(({ tag }) => tag !== time) }),
      removeAllData: async (id: string) => change(id, { data: [] }),
      // Changes nothing and only draws again, which brings in what was altered on points or
      // schemes since.
      update: async (id: string) => change(id, {}),
      async dispose(id: string) {
        // The chart is fetched before its id is let go, because afterwards the id could no longer
        // lead to it for the removal from the map.
        const chart = charts.of(id)
        charts.letGo((each) => each === chart)
        shown.remove(chart)
      },
    },
    JSGridHotChart: {
      createObj: async (control: string) => ({ gridHotChartId: create('grid', control) }),
      setColorScheme,
    },
    JSPointDensityChart: {
      createObj: async (control: string) => ({ pointDensityChartId: create('density', control) }),
      setColorScheme,
    },
    JSPolymerChart: {
      createObj: async (control: string) => ({ polymerChartId: create('clusters', control) }),
      setColorScheme,
      /** 0: a cluster says how many places it stands for; 1: what these come to. */
      setPolymerizationType: setLook('says', (type: number) => (type === 1 ? 'sum' : 'count')),
      // Turns the word back into the code that the setter takes, so 1 is read back as 1; any other
      // code is read back as 0.
      getPolymerizationType: async (id: string) => ({ type: charts.of(id).look.says === 'sum' ? 1 : 0 }),
      setUnfoldColor: setLook('unfoldColor', chartColor),
      setFoldColor: setLook('foldColor', chartColor),
    },
    JSRelationalPointChart: {
      createObj: async (control: string) => ({ relationalPointChartId: create('relations', control) }),
      setColorScheme,
      setAnimation: async (id: string, isMoving: boolean) => change(id, { isMoving }),
      isAnimation: async (id: string) => ({ isAnimation: charts.of(id).isMoving }),
      /** The number of a marker symbol. */
      setAnimationImage: setLook('runner', Number),
      setChildRelationalPointColor: setLook('childColor', chartColor),
      setEndPointColor: setLook('endColor', chartColor),
      setChildPointSize: setLook('childSize', size),
      setLineWidth: setLook('lineWidth', size),
    },
    JSChartLegend: {
      /** True: its colours stand beside each other. */
      setOrient: async (id: string, isAcross: boolean) =>
        change(id, { legend: { ...charts.of(id).legend, isAcross } }),
      isOrient: async (id: string) => ({ orient: charts.of(id).legend.isAcross }),
      /** 0: at the start of the line; 1: in the middle; 2: at its end. */
      async setAlignment(id: string, code: number) {
        // The code is a place in the list, so one outside it finds nothing and is refused before
        // the legend changes. `getAlignment` goes the other way by searching for the word.
        const alignment = chartAlignments[code]
        if (!alignment) throw new DataError('BadValue', `There is no alignment ${code}`)
        change(id, { legend: { ...charts.of(id).legend, alignment } })
      },
      getAlignment: async (id: string) => ({
        alignment: chartAlignments.indexOf(charts.of(id).legend.alignment),
      }),
    },
    JSChartPoint: pointOperations,
    JSRelationalChartPoint: {
      ...pointOperations,
      getRelationalName: async (id: string) => ({ name: places.of(id).name ?? '' }),
      setRelationalName: async (id: string, name: string) => {
        places.of(id).name = name
      },
      // All ids are resolved before the old list is replaced, so an unknown one leaves the
      // relations as they were. Relations go one way: the other points do not learn of it.
      setRelationalPoints: async (id: string, others: readonly string[]) => {
        places.of(id).related = others.map((each) => places.of(each))
      },
      // Adds to the end without looking for duplicates: the same point added twice is listed
      // twice.
      addRelationalPoint: async (id: string, other: string) => {
        places.of(id).related.push(places.of(other))
      },
    },
    JSColorScheme: {
      // A new scheme can be used at once, with the default colours. `getColors` still answers with
      // an empty list, because nothing was given yet.
      createObj: async () => ({ colorSchemeId: schemes.hold({ ...looks.colors, given: [] }) }),
      // Colours are converted and counted before the scheme is touched, then both forms are set
      // together, so they cannot come to differ. Bounds and labels stay as they were.
      async setColors(id: string, given: readonly Color[]) {
        const colors = given.map(chartColor)
        if (!colors.length) throw new DataError('Empty', 'A colour scheme has colours')
        Object.assign(schemes.of(id), { given, colors })
      },
      getColors: async (id: string) => ({ colors: schemes.of(id).given }),
      /** Where the second colour begins and each one after it. */
      setSegmentValue: setScheme('bounds'),
      getSegmentValue: async (id: string) => ({ segmentValue: schemes.of(id).bounds }),
      setSegmentLable: setScheme('labels'),
      getSegmentLable: async (id: string) => ({ segmentLable: schemes.of(id).labels }),
    },
  }
}
