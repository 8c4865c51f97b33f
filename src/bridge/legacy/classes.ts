/*
 * Offers the classes of the older object interface, made from `tables` when this module loads, and
 * types for their instances. `heldStyle` has the `Objects` service create a style and answers a
 * copy that carries the id.
 */
import { native } from '../registry'
import { GeoStyle } from './GeoStyle'
import { makeClasses } from './makeClasses'
import { tables } from './tables'
import type { LegacyClass, LegacyClassName, LegacyObject } from './types'

/**
 * The cast goes unchecked: a class that `makeClasses` doesn't make shows only at run time.
 */
const classes = makeClasses(tables) as unknown as { [Name in LegacyClassName]: LegacyClass<Name> }

/**
 * Under its own name, `Map` would hide JavaScript's `Map` in this module.
 */
export const {
  BufferAnalyst,
  BufferAnalystGeometry,
  BufferAnalystParameter,
  CoordSysTranslator,
  CoordSysTransParameter,
  OverlayAnalyst,
  OverlayAnalystParameter,
  PointM,
  Rectangle2D,
  Size2D,
  TransportationAnalyst,
  TransportationAnalystParameter,
  TransportationAnalystSetting,
  Dataset,
  DatasetVector,
  DatasetVectorInfo,
  Datasource,
  DatasourceConnectionInfo,
  GeoLine,
  GeoLineM,
  Geometry,
  GeoPoint,
  GeoRegion,
  Layer,
  LayerGroup,
  LayerSetting,
  LayerSettingVector,
  Map: LegacyMap,
  MapControl,
  MapView,
  Point: LegacyPoint,
  Point2D,
  PrjCoordSys,
  Selection: LegacySelection,
  TrackingLayer,
  Workspace,
  WorkspaceConnectionInfo,
} = classes

/**
 * Types may share a name with the classes above. `Recordset` is exported as a type alone.
 */
export type Dataset = LegacyObject<'Dataset'>
export type DatasetVector = LegacyObject<'DatasetVector'>
export type Datasource = LegacyObject<'Datasource'>
export type Geometry = LegacyObject<'Geometry'>
export type GeoPoint = LegacyObject<'GeoPoint'>
export type Layer = LegacyObject<'Layer'>
export type LayerGroup = LegacyObject<'LayerGroup'>
export type LegacyMap = LegacyObject<'Map'>
export type LegacySelection = LegacyObject<'Selection'>
export type MapControl = LegacyObject<'MapControl'>
export type Recordset = LegacyObject<'Recordset'>
export type TrackingLayer = LegacyObject<'TrackingLayer'>
export type TransportationAnalyst = LegacyObject<'TransportationAnalyst'>
export type Workspace = LegacyObject<'Workspace'>

/** The same style with an id: operations of objects take no style without one. */
export async function heldStyle(style: GeoStyle): Promise<GeoStyle> {
  const answer = await native('Objects')['JSGeoStyle.createObj']!(JSON.stringify(style))
  const { geoStyleId: _OVGeoStyleId } = answer as { geoStyleId: string }
  // The caller's style stays unchanged. The id is assigned last, so it replaces one that the style
  // already had.
  return Object.assign(new GeoStyle(), style, { _OVGeoStyleId })
}
