/*
 * Holds the settings of a query, features that exist apart from any dataset, and a second set of
 * methods for record sets. Query settings are filled step by step under their id and read when a
 * query is given that id. Features carry their geometry, coordinate system and values with them,
 * while the methods of a feature set ask the RecordWalk behind the id. Deleting runs through
 * remove, which tells both the walk and the session.
 */
import { DataError } from '@/engine/data/DataError'
import type { Value } from '@/engine/data/types'
import { isLocked } from './datasetObjects'
import type { HeldObjects } from './HeldObjects'
import { settingFields } from './settingFields'

/** Queries, and objects apart from their records. */
export function createFeatureObjects(held: HeldObjects) {
  const { settings, shapes, recordsets, features, session } = held
  const { data } = session
  const { set } = settingFields(held)

  const remove = async (id: string, ids: number[]) => {
    const walk = recordsets.of(id)
    const { path, dataset } = walk.ref
    // The objects are read before they are deleted, because a change is described by its state
    // before and after; null after means that the object goes.
    const gone = await data.features(walk.ref, ids)
    await data.apply(
      path,
      gone.map((before) => ({ dataset, id: before.id, before, after: null })),
    )
    // Reached once the deletion has succeeded, so a failure leaves the walk as it was and
    // announces nothing.
    walk.forget()
    session.dataChanged(path, dataset)
  }

  return {
    JSQueryParameter: {
      createObj: async () => ({ queryParameterId: settings.hold({}) }),
      setAttributeFilter: set('attributeFilter'),
      setGroupBy: set('groupBy'),
      setResultFields: set('resultFields'),
      setOrderBy: set('orderBy'),
      setHasGeometry: set('hasGeometry'),
      setSpatialQueryObject: async (id: string, shape: string) => {
        // The shape itself is stored and not its id, which is why the plain set isn't used here.
        settings.of(id).spatialQueryObject = shapes.of(shape)
      },
      setSpatialQueryMode: set('spatialQueryMode'),
      setCursorType: set('cursorType'),
    },
    JSFeature: {
      createObj: async (names: string[], values: Value[], shape: string) => {
        const { geometry, crs } = shapes.of(shape)
        // Names and values belong together by place. The names A and B with the single value 1
        // give A = 1 and B = null; surplus values are dropped, and a repeated name keeps its last
        // value.
        const all = Object.fromEntries(names.map((name, place) => [name, values[place] ?? null]))
        return { _featureId_: features.hold({ geometry, crs, values: all }) }
      },
      getFieldNames: async (id: string) => Object.keys(features.of(id).values),
      // In the same order as getFieldNames, so callers can pair the two lists by place.
      getFieldValues: async (id: string) => Object.values(features.of(id).values),
      getGeometry: async (id: string) => {
        const { geometry, crs } = features.of(id)
        // The id is 0 because the feature isn't a record of a dataset.
        return { geometryId: shapes.hold({ id: 0, geometry, crs }) }
      },
      toJson: async (id: string) => {
        const { geometry, values } = features.of(id)
        // The coordinates are written as they are held, and the text doesn't say which system they
        // are in.
        return JSON.stringify({ type: 'Feature', geometry, properties: values })
      },
    },
    /** The same objects as in a record set, under the same id. */
    JSFeatureSet: {
      // The ids are collected in full before the first object goes.
      deleteAll: async (id: string) => remove(id, await recordsets.of(id).ids()),
      async delete(id: string) {
        const feature = await recordsets.of(id).feature()
        // Beyond the last record, or in an empty set, there is nothing to delete, and the caller
        // gets an error.
        if (!feature) throw new DataError('NotFound', 'There is no object here')
        await remove(id, [feature.id])
      },
      getFeatureCount: async (id: string) => recordsets.of(id).count(),
      // Undefined both when there is no present record and when no field has this name; the case
      // of letters doesn't matter.
      getFieldValue: async (id: string, name: string) =>
        (await recordsets.of(id).fields())?.find((field) => field.name.toLowerCase() === name.toLowerCase())
          ?.value,
      async getGeometry(id: string) {
        const walk = recordsets.of(id)
        const feature = await walk.feature()
        if (!feature) return null
        return { geometryId: shapes.hold({ ...feature, crs: (await data.dataset(walk.ref)).crs }) }
      },
      isReadOnly: async (id: string) => isLocked(data, recordsets.of(id).ref),
      moveFirst: async (id: string) => recordsets.of(id).move('first'),
      moveLast: async (id: string) => recordsets.of(id).move('last'),
      moveNext: async (id: string) => recordsets.of(id).move('next'),
      movePrev: async (id: string) => recordsets.of(id).move('previous'),
    },
  }
}
