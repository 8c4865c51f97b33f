/*
 * Describes query parameters, single features and sets of features. The setters of a query check
 * their argument before anything goes out, in two manners: the list setters throw on a bad value,
 * while those for the filter, the mode and the cursor type give null in place of a plan. The two
 * helpers take the method name once and return the plan for it, so the checks are written in one
 * place.
 */
import { SpatialQueryMode } from '@/engine/codes/SpatialQueryMode'
import type { ClassTable } from '../makeClasses'

/** Only lists with something in them are sent. */
const planList = (method: string) => (list: unknown) => {
  // Has to come before the length check, since null or undefined has no length to read.
  if (!Array.isArray(list)) throw new Error('QueryParameter:only accept a array as the args.')
  // An empty list is an error for the caller and does not clear an earlier setting.
  if (!list.length) throw new Error('QueryParameter:this is an empty array.')
  return [method, list] as const
}

/** A number is sent, anything else only noted. */
const planNumber = (method: string, noted: string) => (value: unknown) => {
  // Runs before the check, so accepted numbers are logged too.
  console.info(noted, value)
  // NaN is of type number as well and would be sent.
  return typeof value === 'number' ? ([method, value] as const) : null
}

/** Queries, and objects apart from their records. */
export const features = {
  QueryParameter: {
    constants: { QUERYMODE: SpatialQueryMode },
    /** How many objects one answer holds, and which answer. */
    starts: { size: 10, batch: 1 },
    operations: {
      createObj: { free: true, makes: 'QueryParameter', answers: 'queryParameterId' },
      setAttributeFilter: {
        // Only the type is checked; the text of the filter is passed on as it stands.
        plan: (filter: unknown) => (typeof filter === 'string' ? ['setAttributeFilter', filter] : null),
      },
      setGroupBy: { plan: planList('setGroupBy') },
      setResultFields: { plan: planList('setResultFields') },
      setOrderBy: { plan: planList('setOrderBy') },
      setHasGeometry: {},
      setSpatialQueryObject: { takes: ['_OVGeometryId'] },
      setSpatialQueryMode: { plan: planNumber('setSpatialQueryMode', 'QueryParameter:') },
      setCursorType: { plan: planNumber('setCursorType', 'cursorType:') },
    },
  },
  Feature: {
    operations: {
      /** Names of fields, their values, and the shape. */
      createObj: { free: true, takes: ['', '', '_OVGeometryId'], makes: 'Feature', answers: '_featureId_' },
      getFieldNames: { isOpen: true, answers: '*' },
      getFieldValues: { isOpen: true, answers: '*' },
      getGeometry: { makes: 'Geometry', answers: 'geometryId' },
      toJson: { reads: (text: string): unknown => JSON.parse(text) },
    },
  },
  FeatureSet: {
    operations: {
      deleteAll: {},
      delete: {},
      getFeatureCount: { answers: '*' },
      getFieldValue: { answers: '*' },
      getGeometry: { makes: 'Geometry', answers: 'geometryId' },
      isReadOnly: { answers: '*' },
      moveFirst: {},
      moveLast: {},
      moveNext: {},
      movePrev: {},
    },
  },
} as const satisfies Record<string, ClassTable>
