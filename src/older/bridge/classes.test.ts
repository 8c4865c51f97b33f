/*
 * Runs the calls of a table against freshly made classes and checks both sides of the bridge:
 * which engine method is called with what, and what the caller gets back. Each row becomes one
 * test case, in which a fake "Objects" service knows only the method that the row expects and
 * replies with the row's canned answer. The object under test holds nothing but the id "own", so
 * that id shows up in what is sent wherever an operation sends its own.
 */
import { expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { GeoStyle } from '@/bridge/GeoStyle'
import { makeClasses } from './makeClasses'
import { tables } from './tables'

/**
 * Indexed by plain strings, as the rows name their classes. These are other classes than those
 * that classes.ts exports, since every run of makeClasses builds new ones.
 */
const classes = makeClasses(tables)

/**
 * `sent` starts with the engine's full method name, and its arguments follow. Null means that the
 * engine must not be called at all. A row without `answer` expects undefined, which is also what
 * callers get after a failure.
 */
type Call = [name: string, args: unknown[], sent: unknown[] | null, native?: unknown, answer?: unknown]

/**
 * Serves as argument and as expected answer alike. A plain object will do as an argument, because
 * makeClasses only reads the named field: held('_OVSize2DId', 's') arrives at the engine as 's'.
 */
const held = (field: string, id: string) => ({ [field]: id })
const shape = held('_OVGeometryId', 'g')

/** Of each class: what is called on an object with the id "own", what the engine hears and what it answers. */
const calls: Record<string, [field: string, ...calls: Call[]]> = {
  Point2D: [
    '_OVPoint2DId',
    ['createObj', [3, 4], ['JSPoint2D.createObjByXY', 3, 4], { point2DId: 'p' }, held('_OVPoint2DId', 'p')],
    ['createObj', ['3', 4], ['JSPoint2D.createObj'], { point2DId: 'p' }, held('_OVPoint2DId', 'p')],
    ['getX', [], ['JSPoint2D.getX', 'own'], 3, 3],
  ],
  GeoPoint: [
    '_OVGeoPointId',
    ['getX', [], ['JSGeoPoint.getX', 'own'], { coordsX: 3 }, 3],
    ['getID', [], ['JSGeometry.getID', 'own'], 7, 7],
    ['getInnerPoint', [], ['JSGeometry.getInnerPoint', 'own'], { point2DId: 'p' }, held('_OVPoint2DId', 'p')],
    ['setStyle', [new GeoStyle()], ['JSGeometry.setStyle', 'own', undefined]],
  ],
  Dataset: [
    '_OVDatasetId',
    ['getName', [], ['JSDataset.DSgetName', 'own'], { name: 'Wells' }, 'Wells'],
    ['getEncodeType', [], ['JSDataset.getEncodeType', 'own'], { type: 11 }, 'LZW'],
    ['getEncodeType', [], ['JSDataset.getEncodeType', 'own'], { type: 5 }],
    ['isReadOnly', [], ['JSDataset.isReadOnly', 'own'], false, false],
  ],
  Selection: [
    '_OVSelectionId',
    [
      'fromQueryResult',
      [held('_OVRecordsetId', 'r')],
      ['JSSelection.fromRecordset', 'own', 'r'],
      { fromRecordset: true },
      true,
    ],
    ['getDataset', [], ['JSSelection.getDataset', 'own'], 'd', held('_OVDatasetVectorId', 'd')],
  ],
  TrackingLayer: [
    '_OVTrackingLayerId',
    ['add', [shape, 'result'], ['JSTrackingLayer.add', 'own', 'g', 'result'], true],
    ['add', [undefined, ''], null],
  ],
  LayerGroup: [
    '_OVLayerId',
    ['getCaption', [], ['JSLayer.getCaption', 'own'], 'Works', 'Works'],
    ['getLayer', [0], ['JSLayerGroup.get', 'own', 0], null, null],
  ],
  Size2D: [
    '_OVSize2DId',
    ['ceiling', [held('_OVSize2DId', 's')], ['JSSize2D.ceiling', 's'], 't', held('_OVSize2DId', 't')],
  ],
  Callout: ['_OVCalloutId', ['createObj', [{ _OVMapViewId: 1 }, 2], null]],
  QueryParameter: ['_OVQueryParameterId', ['setAttributeFilter', [42], null], ['setGroupBy', [[]], null]],
  SymbolGroups: [
    '_OVSymbolGroupsId',
    ['get', ['0'], ['JSSymbolGroups.getByName', 'own', '0'], 'g', held('_OVSymbolGroupId', 'g')],
    ['get', [0], ['JSSymbolGroups.getByIndex', 'own', 0], 'g', held('_OVSymbolGroupId', 'g')],
    ['get', [], null],
  ],
  SupplyCenters: ['_OVSupplyCentersId', ['addRange', [], ['JSSupplyCenters.addRange', 'own', []], 0, 0]],
  ElementLine: [
    '_ElementLineId',
    ['getName', [], ['JSCollectorElement.getName', 'own'], 'Fence', 'Fence'],
    ['fromGeometry', [shape], ['JSElementLine.fromGeometry', 'own', 'g'], true, true],
  ],
  Layer3D: [
    '_OVLayer3DId',
    ['releaseWhenInvisible', [false], ['JSLayer3D.setRelease', 'own', false], {}, false],
    ['releaseWhenInvisible', [], ['JSLayer3D.getRelease', 'own'], { isRelease: true }, true],
  ],
  PointM: ['OVPointMId', ['createObj', [1, 2], ['JSPointM.createObj'], 'm', held('OVPointMId', 'm')]],
  BufferAnalystParameter: [
    '_OVBufferAnalystParameterId',
    ['setLeftDistance', [10], ['JSBufferAnalystParameter.setLeftDistance', 'own', 10]],
    ['setLeftDistance', ['10'], ['JSBufferAnalystParameter.setLeftDistanceByStr', 'own', '10']],
    [
      'getRadiusUnit',
      [],
      ['JSBufferAnalystParameter.getRadiusUnit', 'own'],
      { radiusUnit: 16090000 },
      'Mile',
    ],
    ['getEndType', [], ['JSBufferAnalystParameter.getEndType', 'own'], { EndType: 0 }],
  ],
  OverlayAnalyst: [
    '_OVOverlayAnalystId',
    [
      'xOR',
      [{}, {}, {}, {}],
      ['JSOverlayAnalyst.xOR', undefined, undefined, undefined, undefined],
      { finished: true },
      true,
    ],
    ['clip', [{}, {}], null],
  ],
  BarChartData: [
    'barChartDataId',
    ['setLabel', ['Wells'], ['JSChartData.setLabel', 'own', 'Wells']],
    [
      'createObj',
      ['Wells', ['4', '2'].map((id) => held('_OVBarChartDataItemId', id))],
      ['JSBarChartData.createObj', 'Wells', ['4', '2']],
      { _barchartdataId: 'b' },
      held('chartDataId', 'b'),
    ],
    [
      'getValues',
      [],
      ['JSBarChartData.getValues', 'own'],
      { values: ['4', '2'] },
      ['4', '2'].map((id) => held('_OVBarChartDataItemId', id)),
    ],
  ],
  GridHotChart: [
    'gridHotChartId',
    [
      'createObj',
      [held('_OVMapControlId', 'm')],
      ['JSGridHotChart.createObj', 'm'],
      { gridHotChartId: 'g' },
      held('chartviewId', 'g'),
    ],
    ['addChartData', [shape], ['JSChartView.addChartData', 'own', shape]],
    ['addChartData', [shape, 5], ['JSChartView.addChartDataWithTime', 'own', shape, 5]],
    ['addChartData', [shape, 5, 6], ['JSChartView.addChartData', 'own', shape]],
    ['removeChartData', [5], ['JSChartView.removeChartDataWithTimeTag', 'own', 5]],
    ['removeChartData', [5, 6], ['JSChartView.removeAllData', 'own']],
  ],
  RelationalChartPoint: [
    '_OVRelationalChartPointId',
    [
      'createObj',
      [7, held('point2DId', 'p')],
      ['JSRelationalChartPoint.createObjByPoint', 7, 'p'],
      { _chartpointId: 'c' },
      held('chartPointId', 'c'),
    ],
    ['createObj', [7], null],
  ],
  LayerSettingVector: [
    '_OVLayerSettingVectorId',
    ['getType', [], ['JSLayerSettingVector.getType', 'own'], { type: 2 }, 'GRID'],
    [
      'getStyle',
      [],
      ['JSLayerSettingVector.getStyle', 'own'],
      { geoStyleId: 's' },
      held('_OVGeoStyleId', 's'),
    ],
  ],
}

/**
 * The field of the id stands once for each class and is repeated for each of its rows, so the
 * three rows of Point2D become three cases with '_OVPoint2DId'. Class and operation come first
 * because the title of the test takes its two names from there.
 */
const cases = Object.entries(calls).flatMap(([name, [field, ...all]]) =>
  all.map((call) => [name, call[0], field, call] as const),
)

test.each(cases)('%s.%s', async (name, operation, field, [, args, sent, native, answer]) => {
  // The classes catch what goes wrong and write it to the log. The row with EndType 0 relies on
  // this: no name has the code 0, so nameOf throws, and the caller gets undefined.
  for (const kind of ['error', 'info', 'log'] as const) vi.spyOn(console, kind).mockReturnValue()
  // The reply doesn't depend on the arguments, so wrong ones are noticed only where `heard` is
  // compared.
  const heard = fakeService('Objects', sent ? { [sent[0] as string]: () => native } : {})
  // Object.assign runs setters, so in a derived class the id lands in the field of the base, from
  // where the operations read it.
  const object = Object.assign(new classes[name]!(), { [field]: 'own' })
  // The method has to be called on the object itself: taken out into a variable it would lose
  // `this`, and with it the id. Awaiting also suits operations that answer at once.
  const given = await (
    (object as Record<string, unknown>)[operation] as (...args: unknown[]) => Promise<unknown>
  )(...args)
  // The whole list is compared, so one call too many fails just as a missing one does.
  expect(heard).toEqual(sent ? [sent] : [])
  // Made objects may carry more than their id, so of objects and arrays only the named fields are
  // compared. Null is of type "object" too; the first check sends it to the exact comparison, as
  // LayerGroup.getLayer needs.
  if (answer && typeof answer === 'object') expect(given).toMatchObject(answer)
  else expect(given).toEqual(answer)
})
