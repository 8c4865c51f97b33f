/*
 * Describes the map view, its control, the map with its layers and groups, selections and the
 * tracking layer. Calls go out with ids in place of objects, and answers about layers come back as
 * records that the helpers turn into a Layer or a LayerGroup. The one piece of state is the long
 * press subscription, which is shared by all map controls: setting a detector replaces it and
 * deleting the detector ends it.
 */
import { type Subscription, subscribe } from '@/bridge/subscribe'
import { EventConst } from '@/engine/codes/EventConst'
import type { HeldLayer } from '@/older/engine/objects/HeldObjects'
import { listOf } from '../lists'
import type { ClassTable, Held, Wrap } from '../makeClasses'
import { nameOf } from '../nameOf'

interface GestureDetector {
  longPressHandler?(event: { x: number; y: number }): void
}

/**
 * Undefined as long as no detector is set; it belongs to the module and not to one control.
 */
let longPresses: Subscription | undefined

/**
 * The type of the record decides the class: 'layerGroup' gives a LayerGroup, whatever else a
 * Layer. Index and caption are written onto the wrapped object itself, so they show the state at
 * the time of the answer and do not follow later moves or renames.
 */
const layerOf = (wrap: Wrap, { id, index, caption, type }: HeldLayer): Held =>
  Object.assign(wrap(type === 'layerGroup' ? 'LayerGroup' : 'Layer', id), { index, caption })
/**
 * A null answer is handed on as null; without the test, layerOf would throw while taking the
 * record apart.
 */
const readLayer = (answer: HeldLayer | null, wrap: Wrap) => answer && layerOf(wrap, answer)

/**
 * The first id that is neither null nor undefined wins, so the order matters for a theme that
 * carries more than one. A theme with none of them gives undefined.
 */
const themeId = (theme: Record<string, unknown>) =>
  theme._OVThemeUniqueId ?? theme._OVThemeRangeId ?? theme._OVThemeLabelId

export const map = {
  MapView: {
    constants: { NAVIGATION_STARTPOINT: 'startpoint', NAVIGATION_DESTPOINT: 'destpoint' },
    operations: {
      getMapControl: { makes: 'MapControl', answers: 'mapControlId' },
      refresh: {},
      addPoint: { takes: ['_OVPoint2DId', ''], makes: 'Point2D', answers: 'eth_point2DId' },
      showCallOut: {},
      addCallOut: { free: true },
      openWorkspace: { free: true },
      openMap: {
        free: true,
        // The type chooses the method, so index 0 is a valid map and not taken for a missing one:
        // openMap(0) gives 'openMapByIndex', 0 and true, followed by the extra. The defaults stand
        // in for undefined only; a null is sent as null.
        plan: (map: number | string, flag = true, extra: unknown = '') => [
          typeof map === 'number' ? 'openMapByIndex' : 'openMapByName',
          ...[map, flag, extra],
        ],
      },
      openDatasource: {
        free: true,
        // Numbers below -1 are raised to -1: -5 becomes -1, while 0 and 2 stay as they are.
        // Without a number the name form is taken, also when the second argument is left out.
        plan: (connection: object, which?: number | string) =>
          typeof which === 'number'
            ? ['openDatasourceWithIndex', connection, Math.max(-1, which)]
            : ['openDatasourceWithName', connection, which || ''],
      },
    },
  },
  MapControl: {
    operations: {
      getMap: { makes: 'Map', answers: 'mapId' },
      setAction: { answers: '*' },
      undo: { answers: '*' },
      redo: { answers: '*' },
      cancel: {},
      submit: { answers: '*' },
      setPlotSymbol: { answers: '*' },
      /** One at a time: a further one takes the place of the first. */
      setGestureDetector: {
        // The handler is taken from the detector now, so swapping it on that object later has no
        // effect, and it is called without the detector as this.
        does({ longPressHandler }: GestureDetector) {
          // Has to come before the new subscription: once the variable is overwritten, the old one
          // can no longer be reached and would keep firing.
          longPresses?.remove()
          // The handler gets the screen point alone, not the whole event. A detector without a
          // handler still subscribes, and its presses do nothing.
          longPresses = subscribe(EventConst.MAP_LONG_PRESS, ({ screenPoint }) =>
            longPressHandler?.(screenPoint),
          )
        },
      },
      deleteGestureDetector: {
        // May be called with no detector set; then nothing happens.
        does() {
          longPresses?.remove()
          // Forgets the ended subscription, so that a later set or delete does not remove it a
          // second time.
          longPresses = undefined
        },
      },
    },
  },
  Map: {
    operations: {
      getName: { answers: '*' },
      open: { answers: '*' },
      close: { answers: '*' },
      refresh: {},
      viewEntire: { answers: '*' },
      addLayer: {
        /** Vector datasets are taken, too. */
        plan: (dataset: { _OVDatasetId?: string; _OVDatasetVectorId?: string }, onTop?: boolean) =>
          ['addLayer', dataset._OVDatasetId ?? dataset._OVDatasetVectorId, onTop] as const,
        reads: readLayer,
      },
      addThemeLayer: {
        // Both objects are swapped for their ids, and the flag stays undefined if it is left out.
        plan: (dataset: { _OVDatasetId?: string }, theme: Record<string, unknown>, onTop?: boolean) =>
          ['addThemeLayer', dataset._OVDatasetId, themeId(theme), onTop] as const,
        reads: readLayer,
      },
      addLayerGroup: {
        // The ids keep the order of the layers given; a layer without an id leaves undefined in
        // its place.
        plan: (name: string, layers: readonly { _OVLayerId?: string }[]) =>
          ['addLayerGroup', name, layers.map((layer) => layer._OVLayerId)] as const,
        answers: '*',
      },
      removeLayer: { answers: '*' },
      getLayer: { reads: readLayer },
      getLayersCount: { answers: '*' },
      getLayers: {
        // Records become layer objects before they go into the list, so callers get objects and
        // not ids.
        reads: (layers: HeldLayer[], wrap: Wrap) => listOf(layers.map((layer) => layerOf(wrap, layer))),
      },
      getLayersByType: {
        // Gives a plain array of records, not a list as getLayers does. Each record keeps its own
        // fields and gains the object under layer.
        reads: (layers: HeldLayer[], wrap: Wrap) =>
          layers.map((layer) => ({ ...layer, layer: layerOf(wrap, layer) })),
      },
      moveTo: { answers: '*' },
      getTrackingLayer: { makes: 'TrackingLayer', answers: 'trackingLayerId' },
      pixelToMap: { takes: ['_OVPointId'], answers: '*' },
      getPrjCoordSys: { makes: 'PrjCoordSys', answers: 'prjCoordSysId' },
    },
  },
  Layer: {
    operations: {
      getName: { answers: '*' },
      getCaption: { answers: '*' },
      setCaption: {},
      getDataset: { makes: 'Dataset', answers: 'datasetId' },
      getTheme: {
        // The type in the answer is used directly as the class name, so it has to match a key of
        // the tables exactly.
        reads: ({ type, id }: { type: string; id: string }, wrap: Wrap) => wrap(type, id),
      },
      getSelection: { makes: 'Selection', answers: 'selectionId' },
      getAdditionalSetting: { makes: 'LayerSettingVector', answers: 'layerSettingVectorId' },
      setSelectable: {},
      setVisible: {},
      setEditable: {},
      getEditable: { answers: '*' },
      hitTestEx: {
        takes: ['_OVPointId', ''],
        // The two fields of the answer become a count to be awaited and a recordset ready for use.
        reads: ({ count, recordsetId }: { count: number; recordsetId: string }, wrap: Wrap) => ({
          getCount: async () => count,
          recordset: wrap('Recordset', recordsetId),
        }),
      },
    },
  },
  LayerGroup: {
    base: 'Layer',
    operations: {
      add: { takes: ['_OVLayerId'] },
      addGroup: { makes: 'LayerGroup', answers: '*' },
      getLayer: {
        calls: 'get',
        // A null answer stays null. Otherwise the record is copied and the object put under layer,
        // while getLayer of Map returns the object itself; callers of the two cannot be swapped.
        reads: (answer: HeldLayer | null, wrap: Wrap) =>
          answer && {
            ...answer,
            layer: wrap(answer.type === 'layerGroup' ? 'LayerGroup' : 'Layer', answer.id),
          },
      },
      getCount: { answers: '*' },
      indexOf: { takes: ['_OVLayerId'], answers: '*' },
      insert: { takes: ['_OVLayerId', ''] },
      insertGroup: { makes: 'LayerGroup', answers: '*' },
      remove: { takes: ['_OVLayerId'], answers: '*' },
      removeGroup: { takes: ['_OVLayerId'], answers: '*' },
      ungroup: { answers: '*' },
    },
  },
  LayerSetting: { operations: { getType: { answers: '*' } } },
  LayerSettingVector: {
    base: 'LayerSetting',
    constants: { TYPE: { VECTOR: 0, RASTER: 1, GRID: 2 } },
    operations: {
      createObj: { free: true, makes: 'LayerSettingVector', answers: '_layerSettingVectorId_' },
      getStyle: { makes: 'GeoStyle', answers: 'geoStyleId' },
      setStyle: { takes: ['_OVGeoStyleId'] },
      getType: {
        // The numbers repeat the TYPE constant of this class, so a change to one has to be made in
        // the other.
        reads: ({ type }: { type: number }) =>
          nameOf({ VECTOR: 0, RASTER: 1, GRID: 2 }, type, 'Unknown LayerSetting Type'),
      },
    },
  },
  Selection: {
    isCalm: true,
    operations: {
      fromRecordset: { takes: ['_OVRecordsetId'], answers: 'fromRecordset' },
      fromQueryResult: { calls: 'fromRecordset', takes: ['_OVRecordsetId'], answers: 'fromRecordset' },
      setStyle: { takes: ['_OVGeoStyleId'] },
      clear: {},
      toRecordset: { makes: 'Recordset', answers: 'recordsetId' },
      getCount: { answers: 'count' },
      add: { answers: '*' },
      remove: { answers: '*' },
      removeRange: { answers: '*' },
      getDataset: { makes: 'DatasetVector', answers: '*' },
    },
  },
  TrackingLayer: {
    operations: { add: { takes: ['_OVGeometryId', ''] }, clear: {} },
  },
} as const satisfies Record<string, ClassTable>
