/*
 * Draws zones around objects and lays datasets over each other for callers who know everything by
 * id. Parameters are plain records in the shared settings: setters fill them, and they are read
 * when an analysis is started. Analyses of datasets resolve their inputs, refuse a result that is
 * already filled, hand the job to side work, bring its outcome into the prepared dataset and then
 * announce the change. Zones around a selection or a single shape skip all that: they are computed
 * directly, and are shown or held as a new shape.
 */
import type { BufferOrder } from '@/engine/analysis/bufferDataset'
import { type OverlayName, recipes } from '@/engine/analysis/overlay'
import { BufferEndType } from '@/engine/codes/BufferEndType'
import { RadiusUnit } from '@/engine/codes/RadiusUnit'
import { DataError } from '@/engine/data/DataError'
import { layerSystem } from '@/engine/document/layerSystem'
import { packed } from '@/engine/document/styleRecord'
import { editLayer } from '@/engine/edit/EditLayer'
import type { Geometry } from '@/engine/geometry/types'
import { selectionOf } from '@/engine/selection'
import { documentOf } from '@/engine/session/place'
import { writtenRgb } from '@/engine/theme/chosenScheme'
import type { createSideWork } from '@/engine/worker/sideWork'
import { zoneAround } from '../zoneAround'
import type { HeldObjects } from './HeldObjects'
import { intoPrepared, refuseFilled } from './intoPrepared'
import type { Readable } from './readableDatasets'
import { settingFields } from './settingFields'
import { showShape } from './showShape'

interface BufferSetting {
  endType?: number
  leftDistance?: number
  rightDistance?: number
  radiusUnit?: number
  segment?: number
}

interface Tint {
  r: number
  g: number
  b: number
}

/** How zones around selected objects are asked for: distances are metres, sizes millimetres. */
export interface BufferRequest {
  parameter: { endType: number; leftDistance: number; rightDistance: number }
  geoStyle: {
    lineColor: Tint
    lineWidth: number
    lineSymbolID: number
    markerSymbolID: number
    markerSize: { w: number; h: number }
    fillForeColor: Tint
    fillOpaqueRate: number
  }
}

/**
 * Writes a caller's style under the keys of a style record, as JSON text. Both colours are packed
 * into the form such a record holds, and the marker takes its one size from the width.
 */
const lookOf = (style: BufferRequest['geoStyle']): string =>
  JSON.stringify({
    LineColor: packed(writtenRgb(style.lineColor)),
    LineWidth: style.lineWidth,
    LineStyle: style.lineSymbolID,
    MarkerStyle: style.markerSymbolID,
    MarkerSize: style.markerSize.w,
    FillForeColor: packed(writtenRgb(style.fillForeColor)),
    FillOpaqueRate: style.fillOpaqueRate,
  })

/** Codes say a mile is 1,609 m long; who works in miles means a true one. */
const mile = 1609.344
/**
 * Apart from the mile, a code divided by 10,000 is the unit's length in metres, so 10,000 would
 * come to 1. Unknown codes are refused first, because the division would turn any number into a
 * plausible length. Without a unit, metres are meant.
 */
const metresOf = (unit: number = RadiusUnit.Meter): number => {
  if (!Object.values(RadiusUnit).includes(unit as never))
    throw new DataError('BadValue', `There is no unit ${unit}`)
  return unit === RadiusUnit.Mile ? mile : unit / 10_000
}

/** Zones around objects, and datasets laid over each other. Results go into datasets that callers have prepared. */
export function createAnalysisObjects(
  held: HeldObjects,
  sideWork: ReturnType<typeof createSideWork>,
  readable: Readable,
) {
  const { session, settings } = held
  const { data } = session
  const { set, getIn } = settingFields(held)
  // Takes distances that arrive as text: "12.5" is stored as the number 12.5. What does not
  // convert to a finite number is refused before the setting is touched, so the old distance
  // stays.
  const setNumber = (key: string) => async (id: string, value: unknown) => {
    const number = Number(value)
    if (!Number.isFinite(number)) throw new DataError('BadValue', 'A distance is a number')
    settings.of(id)[key] = number
  }

  // The common end of the dataset buffers: callers differ only in the order they pass. The name is
  // left out of that order because it comes from the result dataset, which is resolved here.
  const buffer = async (source: string, result: string, order: Omit<BufferOrder, 'name'>) => {
    const [from, into] = [await readable(source), held.datasets.of(result)]
    // Checked before the job starts, so that no work is spent on a result that could not be taken
    // in.
    await refuseFilled(data, into)
    await sideWork({
      ...{ job: 'buffer', inputs: [from], order: { ...order, name: into.dataset } },
      takeHome: (path, [dataset]) => intoPrepared(data, into, { path, dataset: dataset! }),
    })
    // Comes after the work is done; announced earlier, listeners would read the dataset while it
    // is still without its zones.
    session.dataChanged(into.path, into.dataset)
    return { isCreate: true }
  }
  // Turns a held parameter into metres and ends. With left 10 and right 20 in metres, flat ends
  // give 10 on the left and 20 on the right, while other ends give 10 on both sides.
  const zoneOf = (id: string) => {
    const {
      endType,
      leftDistance,
      rightDistance,
      radiusUnit,
      segment = 100,
    } = settings.of(id) as BufferSetting
    const size = metresOf(radiusUnit)
    const isFlat = endType === BufferEndType.FLAT
    // Ends that are not flat need one distance for both sides. The left one wins and the right one
    // only fills in when the left is not set; a left distance of 0 counts as set.
    const both = leftDistance ?? rightDistance ?? 0
    // With flat ends a side that was not set is 0, so a zone can lie on one side alone.
    const [left, right] = isFlat ? [leftDistance ?? 0, rightDistance ?? 0] : [both, both]
    return { zone: { left: left * size, right: right * size }, isFlat, segments: segment }
  }
  // Makes one zone for each different radius, the smallest first: 20, 10, 20 become 10 and 20. The
  // sides are in metres, but `radius` stays in the caller's unit, so 1 mile has radius 1 and sides
  // of 1609.344. The comparison is needed because a plain sort orders numbers as text and would
  // put 100 before 20.
  const several = (
    radiuses: readonly number[],
    unit: number | undefined,
    sides: (radius: number) => object,
  ) =>
    [...new Set(radiuses)]
      .sort((one, other) => one - other)
      .map((radius) => ({ radius, ...sides(radius * metresOf(unit)) })) as BufferOrder['zones']

  /** Without lists of fields to be kept, all are. */
  const overlay =
    (kind: OverlayName) =>
    async (source: string, over: string, result: string, parameter?: string): Promise<void> => {
      const [from, other] = [await readable(source), await readable(over)]
      const into = held.datasets.of(result)
      await refuseFilled(data, into)
      // Without a parameter both lists are undefined, which keeps all fields. An empty list is
      // different: it keeps none.
      const { ofSource, ofOther } = (parameter ? settings.of(parameter) : {}) as {
        ofSource?: string[]
        ofOther?: string[]
      }
      // System fields are left out so that the places counted below match the fields that the
      // callback is asked about.
      const [own, theirs] = await Promise.all(
        [from, other].map(async (ref) => (await data.fields(ref)).filter(({ system }) => !system)),
      )
      const { pairs, restOfB, allOfB } = recipes[kind]
      // Names are compared without regard to case, so "Name" in a list keeps the field "NAME".
      const isKept = (names: string[] | undefined, name: string) =>
        !names || names.some((each) => each.toLowerCase() === name.toLowerCase())
      await sideWork({
        ...{ job: 'overlay', inputs: [from, other], order: { name: into.dataset, overlay: kind } },
        // The callback decides for each field of the outcome under which name it goes into the
        // prepared dataset; null stands for a field that is not kept.
        takeHome: (path, [dataset]) =>
          intoPrepared(data, into, { path, dataset: dataset! }, (field, place) => {
            // What replaces an object is described in its fields.
            if (allOfB) return isKept(ofSource, field.name) || isKept(ofOther, field.name) ? field.name : null
            // Relies on the outcome listing the source's fields first and the other dataset's
            // after them. With three fields in the source, places 0 to 2 are its own and place 4
            // is the second field of the other.
            if (place < own!.length) return isKept(ofSource, field.name) ? field.name : null
            const { name } = theirs![place - own!.length]!
            // If the recipe neither pairs objects nor takes the rest of the second dataset,
            // nothing in the outcome carries its values, and its fields are dropped whatever the
            // list says.
            if (!(pairs || restOfB) || !isKept(ofOther, name)) return null
            // A field of the second dataset gets its own name back unless a kept field of the
            // source has it already. If both have "code" and the source's is kept, the name from
            // the outcome stays; if the source's is not kept, "code" is free and is used.
            return isKept(ofSource, name) && own!.some((each) => isKept([name], each.name))
              ? field.name
              : name
          }),
      })
      session.dataChanged(into.path, into.dataset)
    }
  // Wraps an overlay in the answer that callers expect, such as `{ clipped: true }`. The flag is
  // never false: an overlay that fails rejects instead.
  const done =
    <Flag extends string>(kind: OverlayName, flag: Flag) =>
    async (...datasets: Parameters<ReturnType<typeof overlay>>): Promise<Record<Flag, boolean>> => {
      await overlay(kind)(...datasets)
      return { [flag]: true } as Record<Flag, boolean>
    }

  return {
    JSBufferAnalyst: {
      /** Shows the zones around the selected objects of a layer until the tracking layer is cleared. */
      async bufferSelected(layerId: string, { parameter, geoStyle }: BufferRequest) {
        const { path } = held.placedLayer(layerId)
        const layer = await editLayer(session, path)
        const ids = [...selectionOf(session).ids(path)]
        const { endType, leftDistance: left, rightDistance: right } = parameter
        // Distances go on as they were sent, in metres and for each side, without the unit and the
        // evening out that `zoneOf` does for held parameters.
        const ends = { isFlat: endType === BufferEndType.FLAT, segments: 100 }
        const zones: Geometry[] = []
        for (const { geometry } of await data.features(layer.ref, ids)) {
          // Objects without a geometry, and those around which no zone comes about, are passed
          // over, so one of them does not spoil the rest.
          const around = geometry && (await zoneAround(geometry, layer.crs, { left, right }, ends))
          if (around) zones.push(around)
        }
        // Covers an empty selection as well as one whose objects all gave nothing.
        if (!zones.length)
          throw new DataError('Empty', 'Nothing is selected that a zone could be drawn around')
        const look = lookOf(geoStyle)
        // Drawing waits until all zones are there, so a failure on the way leaves no half of them
        // on the map.
        for (const geometry of zones) showShape(session, { geometry, crs: layer.crs, look })
        return true
      },
      createBuffer(
        source: string,
        result: string,
        parameter: string,
        isUnion = false,
        isAttributeRetained = true,
      ) {
        const { zone, isFlat, segments } = zoneOf(parameter)
        const order = { zones: [zone], isFlat, segments, isUnion, isAttributeRetained, isRing: false }
        return buffer(source, result, order)
      },
      createMultiBuffer(
        source: string,
        result: string,
        radiuses: number[],
        unit?: number,
        segments = 100,
        isUnion = false,
        isAttributeRetained = true,
        isRing = false,
      ) {
        // Each radius reaches equally far on both sides, so radius 50 gives 50 and 50.
        const zones = several(radiuses, unit, (far) => ({ left: far, right: far }))
        const order = { zones, isFlat: false, segments, isUnion, isAttributeRetained, isRing }
        return buffer(source, result, order)
      },
      /** Of lines alone: on their left or on their right. */
      createLineOneSideMultiBuffer(
        source: string,
        result: string,
        radiuses: number[],
        unit?: number,
        segments = 100,
        isLeft = true,
        isUnion = false,
        isAttributeRetained = true,
        isRing = false,
      ) {
        // The other side gets 0 and the ends are flat, so that the zone does not reach round the
        // ends of the line to its other side. On the left, radius 50 gives left 50 and right 0.
        const zones = several(radiuses, unit, (far) => ({ left: isLeft ? far : 0, right: isLeft ? 0 : far }))
        const order = { zones, isFlat: true, segments, isUnion, isAttributeRetained, isRing }
        return buffer(source, result, order)
      },
    },
    JSBufferAnalystGeometry: {
      /** Numbers without a system are taken for those of the open map. */
      async createBuffer(shape: string, parameter: string, system?: string) {
        const { geometry, crs } = held.shapes.of(shape)
        if (!geometry) throw new DataError('Empty', 'This shape is empty')
        // The first system found wins: the one named by the caller, then the shape's own, then
        // that of the open map. A named system that has no `crs` falls through to the next.
        const lies = (system && held.systems.of(system).crs) || crs || layerSystem(documentOf(session))
        const { zone, ...ends } = zoneOf(parameter)
        const around = await zoneAround(geometry, lies, zone, ends)
        if (!around) throw new DataError('BadValue', 'Nothing lies within this distance')
        // The zone is held as a new shape in the system it was computed in; the shape it was drawn
        // around stays as it is.
        return { geoRegionId: held.shapes.hold({ id: 0, geometry: around, crs: lies }) }
      },
    },
    JSBufferAnalystParameter: {
      // Only the ends are set at the start. Distances, unit and segments stay unset, and `zoneOf`
      // fills in 0, metres and 100 for them.
      createObj: async () => ({ bufferAnalystParameterId: settings.hold({ endType: BufferEndType.ROUND }) }),
      setEndType: set('endType'),
      getEndType: getIn('EndType', 'endType'),
      setLeftDistance: set('leftDistance'),
      setLeftDistanceByStr: setNumber('leftDistance'),
      getLeftDistance: getIn('leftDistance'),
      setRightDistance: set('rightDistance'),
      setRightDistanceByStr: setNumber('rightDistance'),
      getRightDistance: getIn('rightDistance'),
      setRadiusUnit: set('radiusUnit'),
      // Answers with the unit that `metresOf` falls back to, so that callers read what will really
      // be used.
      getRadiusUnit: async (id: string) => ({ radiusUnit: settings.of(id).radiusUnit ?? RadiusUnit.Meter }),
      setSemicircleLineSegment: set('segment'),
      getSemicircleLineSegment: getIn('segment'),
    },
    JSOverlayAnalyst: {
      clip: done('clip', 'clipped'),
      erase: done('erase', 'erased'),
      identity: done('identity', 'identified'),
      intersect: done('intersect', 'intersected'),
      union: done('union', 'unioned'),
      update: done('update', 'updated'),
      xOR: done('xOR', 'finished'),
    },
    JSOverlayAnalystParameter: {
      // Starts empty, so an overlay given this parameter keeps all fields until a list is set.
      createObj: async () => ({ overlayAnalystParameterId: settings.hold({}) }),
      setTolerance: set('tolerance'),
      getTolerance: getIn('tolerance'),
      setOperationRetainedFields: set('ofOther'),
      getOperationRetainedFields: getIn('fields', 'ofOther'),
      setSourceRetainedFields: set('ofSource'),
      getSourceRetainedFields: getIn('fields', 'ofSource'),
    },
  }
}
