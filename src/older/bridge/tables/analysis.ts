/*
 * Describes for makeClasses how buffers, overlays, ways through a network and conversions of
 * coordinates are asked of the engine. Most entries are plain data: they name the id fields to
 * send and the field of the reply to hand on, and functions step in where that isn't enough.
 * Parameters and settings live in the engine; their setters fill them there, and the analysts are
 * given only their ids. For ways, a setting with its network goes to the analyst, which is loaded
 * before findPath is called.
 */
import { native } from '@/bridge/registry'
import { RadiusUnit } from '@/engine/codes/RadiusUnit'
import type { FoundRoutes } from '@/older/engine/objects/networkObjects'
import type { ClassTable, Wrap } from '../makeClasses'
import { nameOf } from '../nameOf'

/**
 * Read from the argument by name; an object without this field sends undefined.
 */
const vector = '_OVDatasetVectorId'
/**
 * In order: source, what is laid over it, the dataset for the result, and the parameter. None may
 * be left out: reading the id of a missing argument throws before the engine is called, so clip
 * with two arguments sends nothing and answers undefined.
 */
const overlay = { takes: [vector, vector, vector, '_OVOverlayAnalystParameterId'] } as const
/**
 * Both the constants that callers pass in and the list by which getEndType finds a name, so the
 * two can't drift apart.
 */
const endTypes = { ROUND: 1, FLAT: 2 } as const

/** A number goes one way, whatever else is given the other. */
const planDistance = (method: string) => (distance: unknown) =>
  [typeof distance === 'number' ? method : `${method}ByStr`, distance] as const

/**
 * The engine answers routes as ids. Each becomes a Geometry object that can go straight into a
 * tracking layer, and all other fields, such as `edges`, pass unchanged.
 */
const readRoutes = (answer: FoundRoutes, wrap: Wrap) => ({
  ...answer,
  routes: answer.routes.map((id) => wrap('Geometry', id)),
})

/** Zones, overlays and ways. */
export const analysis = {
  BufferAnalyst: {
    operations: {
      createBuffer: {
        free: true,
        takes: [vector, vector, '_OVBufferAnalystParameterId', '', ''],
        answers: 'isCreate',
      },
      createLineOneSideMultiBuffer: {
        free: true,
        takes: [vector, vector, '', '', '', '', '', '', ''],
        answers: 'isCreate',
      },
      createMultiBuffer: { free: true, takes: [vector, vector, '', '', '', '', '', ''], answers: 'isCreate' },
      /** As `createMultiBuffer`, with the result first. */
      analyst: {
        free: true,
        // Swaps the first two arguments: a result "r", a source "s" and [10, 20] are sent as
        // createMultiBuffer with "s", "r", [10, 20]. The first item of a plan is always the
        // method's name.
        plan: (
          result: { _OVDatasetVectorId?: string },
          source: { _OVDatasetVectorId?: string },
          radiuses: number[],
        ) => ['createMultiBuffer', source._OVDatasetVectorId, result._OVDatasetVectorId, radiuses] as const,
        answers: 'isCreate',
      },
    },
  },
  BufferAnalystGeometry: {
    operations: {},
    statics: {
      createBuffer: {
        free: true,
        takes: ['_OVGeometryId', '_OVBufferAnalystParameterId', '_OVPrjCoordSysId'],
        makes: 'GeoRegion',
        answers: 'geoRegionId',
      },
    },
  },
  BufferAnalystParameter: {
    constants: { ENDTYPE: endTypes, RADIUSUNIT: RadiusUnit },
    operations: {
      createObj: { free: true, makes: 'BufferAnalystParameter', answers: 'bufferAnalystParameterId' },
      setEndType: {},
      getEndType: {
        // The reply spells this field with a capital E. The setter takes a code, but the getter
        // answers a name: 2 gives "FLAT". A code that isn't listed makes nameOf throw, so its
        // message goes to the log and the caller gets undefined.
        reads: ({ EndType }: { EndType: number }) => nameOf(endTypes, EndType, 'Unknown EndType Type'),
      },
      setLeftDistance: { plan: planDistance('setLeftDistance') },
      getLeftDistance: { answers: 'leftDistance' },
      setRightDistance: { plan: planDistance('setRightDistance') },
      getRightDistance: { answers: 'rightDistance' },
      setRadiusUnit: {},
      getRadiusUnit: {
        // Answers the name of the unit as well, not the code that setRadiusUnit was given.
        reads: ({ radiusUnit }: { radiusUnit: number }) =>
          nameOf(RadiusUnit, radiusUnit, 'Unknown RadiusUnit'),
      },
      setSemicircleLineSegment: {},
      getSemicircleLineSegment: { answers: 'segment' },
    },
  },
  OverlayAnalyst: {
    operations: {
      clip: { ...overlay, free: true, answers: 'clipped' },
      erase: { ...overlay, free: true, answers: 'erased' },
      identity: { ...overlay, free: true, answers: 'identified' },
      intersect: { ...overlay, free: true, answers: 'intersected' },
      union: { ...overlay, free: true, answers: 'unioned' },
      update: { ...overlay, free: true, answers: 'updated' },
      xOR: { ...overlay, free: true, answers: 'finished' },
    },
  },
  OverlayAnalystParameter: {
    operations: {
      createObj: { free: true, makes: 'OverlayAnalystParameter', answers: 'overlayAnalystParameterId' },
      setTolerance: {},
      getTolerance: { answers: 'tolerance' },
      setOperationRetainedFields: {},
      getOperationRetainedFields: { answers: 'fields' },
      setSourceRetainedFields: {},
      getSourceRetainedFields: { answers: 'fields' },
    },
  },
  TransportationAnalystSetting: {
    operations: {
      createObj: { free: true, makes: 'TransportationAnalystSetting', answers: '*' },
      setNetworkDataset: { takes: [vector] },
      setNodeIDField: {},
      setEdgeIDField: {},
      setEdgeNameField: {},
      setFNodeIDField: {},
      setTNodeIDField: {},
      setTolerance: {},
    },
  },
  TransportationAnalystParameter: {
    operations: {
      createObj: { free: true, makes: 'TransportationAnalystParameter', answers: '*' },
      setWeightName: {},
      setPoints: {},
      setNodesReturn: {},
      setEdgesReturn: {},
      setPathGuidesReturn: {},
      setRoutesReturn: {},
      setStopIndexesReturn: {},
    },
  },
  TransportationAnalyst: {
    operations: {
      createObj: { free: true, makes: 'TransportationAnalyst', answers: '*' },
      setAnalystSetting: { takes: ['_OVTransportationAnalystSettingId'] },
      load: { answers: '*' },
      findPath: { takes: ['_OVTransportationAnalystParameterId', ''], reads: readRoutes },
      findMTSPPathByPoint2Ds: {
        takes: ['_OVTransportationAnalystParameterId', '', ''],
        reads: readRoutes,
      },
      dispose: {},
    },
  },
  CoordSysTransParameter: {
    operations: { createObj: { free: true, makes: 'CoordSysTransParameter', answers: '*' } },
  },
  CoordSysTranslator: {
    operations: {},
    statics: {
      /** The points themselves are changed. */
      convertByPoint2Ds: {
        // Replaces the usual sending and reading, but still runs inside the catch of makeClasses:
        // a failed conversion answers undefined, never false.
        async does(
          points: { x: number; y: number }[],
          from: { _OVPrjCoordSysId?: string },
          to: { _OVPrjCoordSysId?: string },
          _parameter?: object,
          _method?: number,
        ): Promise<boolean> {
          // Nothing is written to the points until the engine has answered, so a refusal leaves
          // them as they were.
          const converted = await native('Objects')['JSCoordSysTranslator.convertByPoint2Ds']!(
            points,
            from._OVPrjCoordSysId,
            to._OVPrjCoordSysId,
          )
          // The answer is matched to the points by place. The array stays the caller's own, but
          // each place gets a new object with the old one's other fields, so a reference to a
          // single point from before keeps its old coordinates.
          for (const [place, { x, y }] of (converted as typeof points).entries())
            points[place] = { ...points[place], x, y }
          return true
        },
      },
    },
  },
} as const satisfies Record<string, ClassTable>
