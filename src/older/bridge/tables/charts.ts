/*
 * Describes chart data, chart views, legends, chart points and colour schemes as tables rather
 * than as classes with bodies. Where an operation has a plan, it turns the caller's arguments into
 * a list that starts with a method name and goes on with what that method gets; where it has
 * reads, that turns the answer into the caller's result. The small helpers above the table hold
 * the pieces that several entries share. Strings in base and makes refer to keys of this same
 * table, so renaming a key means changing them along with it.
 */
import type { ClassTable, Held, Wrap } from '../makeClasses'

/**
 * The id is optional, so an object without one still passes the type check and ends up as
 * undefined in the list of ids.
 */
type Bars = readonly { _OVBarChartDataItemId?: string }[]
/**
 * Order and length are kept: three bars give three entries, and an empty list gives an empty one.
 */
const idsOf = (bars: Bars) => bars.map((bar) => bar._OVBarChartDataItemId)

/** By how many values are given, whatever they are. */
const pointOf = {
  free: true,
  // The count decides, not the types: (5, 10, 20) gives ['createObj', 5, 10, 20], while (5, point)
  // gives ['createObjByPoint', 5, id of the point]. An undefined written out as third argument
  // still counts as three. One argument, or more than three, throws before a plan is returned.
  plan(...all: [value: number, place: number | { point2DId?: string }, y?: number]) {
    const [value, place] = all
    if (all.length === 3) return ['createObj', ...all]
    if (all.length === 2) return ['createObjByPoint', value, (place as { point2DId?: string }).point2DId]
    throw new Error('arguments number should be 3 or 2')
  },
  answers: '_chartpointId',
} as const

/**
 * Spread into the operations of a chart, where it adds a whole operation; a key of the same name
 * written after the spread would replace it.
 */
const colored = { setColorScheme: { takes: ['colorSchemeId'] } } as const
/**
 * Spread inside a createObj entry, not beside it, because it holds parts of one operation; the
 * chart adds its own makes and answers.
 */
const ofMap = { free: true, takes: ['_OVMapControlId'] } as const

/** Charts on the map and beside it. */
export const charts = {
  ChartData: {
    handle: 'chartDataId',
    operations: {
      createObj: { free: true, makes: 'ChartData', answers: '_chartdataId' },
      setGeometryID: {},
      setLabel: {},
    },
  },
  BarChartData: {
    handle: 'barChartDataId',
    base: 'ChartData',
    operations: {
      createObj: {
        free: true,
        // Only the bars are replaced by their ids, the label goes through as it is: ('Rain', [a,
        // b]) gives ['createObj', 'Rain', [id of a, id of b]].
        plan: (label: string, bars: Bars) => ['createObj', label, idsOf(bars)],
        makes: 'BarChartData',
        answers: '_barchartdataId',
      },
      setValues: { plan: (bars: Bars) => ['setValues', idsOf(bars)] },
      getValues: {
        // The answer carries bare ids, so they are wrapped one by one into items, in the order
        // given. An empty list of values gives an empty array.
        reads: ({ values }: { values: readonly string[] }, wrap: Wrap): Held[] =>
          values.map((id) => wrap('BarChartDataItem', id)),
      },
    },
  },
  LineChartData: {
    handle: 'lineChartDataId',
    base: 'ChartData',
    operations: {
      createObj: { free: true, makes: 'LineChartData', answers: '_linechartdataId' },
      setValues: {},
      getValues: { answers: 'values' },
    },
  },
  PieChartData: {
    handle: 'pieChartDataId',
    base: 'ChartData',
    operations: {
      createObj: { free: true, makes: 'PieChartData', answers: '_piechartdataId' },
      setValue: {},
      getValue: { answers: 'value' },
    },
  },
  BarChartDataItem: {
    operations: {
      createObj: { free: true, makes: 'BarChartDataItem', answers: '_OVBarChartDataItemId' },
      setValue: {},
      getValues: { answers: 'value' },
      setGeometryID: {},
      setLabel: {},
      getLabel: { answers: 'label' },
    },
  },
  ChartView: {
    handle: 'chartviewId',
    operations: {
      setTitle: {},
      getTitle: { answers: 'title' },
      getLegend: { makes: 'ChartLegend', answers: 'chartLegendId' },
      addChartData: {
        // Exactly two arguments choose the form with a time, even if the second is undefined. With
        // any other count only the first argument is passed on.
        plan: (...all: [data: object, time?: unknown, ...more: unknown[]]) =>
          all.length === 2 ? ['addChartDataWithTime', ...all] : ['addChartData', all[0]],
      },
      removeChartData: {
        // Exactly one argument removes by time tag. No argument, and also two or more, removes all
        // data, so a caller must not pass extras; an undefined written out counts as one and stays
        // with the tag form.
        plan: (...all: unknown[]) =>
          all.length === 1 ? ['removeChartDataWithTimeTag', ...all] : ['removeAllData'],
      },
      dispose: {},
      update: {},
    },
  },
  GridHotChart: {
    handle: 'gridHotChartId',
    base: 'ChartView',
    operations: { createObj: { ...ofMap, makes: 'GridHotChart', answers: 'gridHotChartId' }, ...colored },
  },
  PointDensityChart: {
    handle: 'pointDensityChartId',
    base: 'ChartView',
    operations: {
      createObj: { ...ofMap, makes: 'PointDensityChart', answers: 'pointDensityChartId' },
      ...colored,
    },
  },
  PolymerChart: {
    handle: 'polymerChartId',
    base: 'ChartView',
    operations: {
      createObj: { ...ofMap, makes: 'PolymerChart', answers: 'polymerChartId' },
      ...colored,
      setPolymerizationType: {},
      getPolymerizationType: { answers: 'type' },
      setUnfoldColor: {},
      setFoldColor: {},
    },
  },
  RelationalPointChart: {
    handle: 'relationalPointChartId',
    base: 'ChartView',
    operations: {
      createObj: { ...ofMap, makes: 'RelationalPointChart', answers: 'relationalPointChartId' },
      ...colored,
      setAnimation: {},
      isAnimation: { answers: 'isAnimation' },
      setAnimationImage: {},
      setChildRelationalPointColor: {},
      setEndPointColor: {},
      setChildPointSize: {},
      setLineWidth: {},
    },
  },
  ChartLegend: {
    handle: 'chartLegendId',
    operations: {
      setOrient: {},
      isOrient: { answers: 'orient' },
      setAlignment: {},
      getAlignment: { answers: 'alignment' },
    },
  },
  ChartPoint: { handle: 'chartPointId', operations: { createObj: { ...pointOf, makes: 'ChartPoint' } } },
  RelationalChartPoint: {
    base: 'ChartPoint',
    operations: {
      createObj: { ...pointOf, makes: 'RelationalChartPoint' },
      getRelationalName: { answers: 'name' },
      setRelationalName: {},
      setRelationalPoints: {
        // The objects stay on this side and only their ids are sent, in the same order; an empty
        // array is sent as an empty list.
        plan: (points: readonly { _OVRelationalChartPointId?: string }[]) => [
          'setRelationalPoints',
          points.map((point) => point._OVRelationalChartPointId),
        ],
      },
      addRelationalPoint: { takes: ['_OVRelationalChartPointId'] },
    },
  },
  ColorScheme: {
    handle: 'colorSchemeId',
    operations: {
      createObj: { free: true, makes: 'ColorScheme', answers: 'colorSchemeId' },
      setColors: {},
      getColors: { answers: 'colors' },
      setSegmentValue: {},
      getSegmentValue: { answers: 'segmentValue' },
      setSegmentLable: {},
      getSegmentLable: { answers: 'segmentLable' },
    },
  },
} as const satisfies Record<string, ClassTable>
