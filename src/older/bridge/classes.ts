/*
 * Builds the classes of the older interface once, when the module is loaded, and hands them out by
 * name together with the types of their objects. Two helpers carry styles across the same
 * "Objects" service: heldStyle gives a style an id before it is passed to an operation, and
 * readStyle fetches the values behind an id that an operation has answered. Both call the engine
 * directly, so a refusal rejects their promise instead of being logged and turned into undefined.
 */
import { GeoStyle } from '@/bridge/GeoStyle'
import { native } from '@/bridge/registry'
import { TextStyle } from '@/bridge/TextStyle'
import { makeClasses } from './makeClasses'
import { tables } from './tables'
import type { LegacyClass, LegacyClassName, LegacyObject } from './types'

/**
 * makeClasses knows its classes only by string, so the types are laid over the result by this
 * cast. The compiler doesn't check that each name of LegacyClassName has a table; one without
 * would be undefined when it is used.
 */
const classes = makeClasses(tables) as unknown as { [Name in LegacyClassName]: LegacyClass<Name> }

/**
 * A class from the tables can be imported by name only if it is listed here. Symbol and Map get
 * other names because they would hide the built-in ones in this module.
 */
export const {
  ChartData,
  ChartView,
  ChartPoint,
  ChartLegend,
  ColorScheme,
  BarChartData,
  BarChartDataItem,
  LineChartData,
  PieChartData,
  GridHotChart,
  PointDensityChart,
  PolymerChart,
  RelationalPointChart,
  RelationalChartPoint,
  Symbol: LegacySymbol,
  QueryParameter,
  Feature,
  FeatureSet,
  Resoures,
  SymbolFill,
  SymbolLine,
  SymbolMarker,
  SymbolLibrary,
  SymbolFillLibrary,
  SymbolLineLibrary,
  SymbolMarkerLibrary,
  SymbolGroup,
  SymbolGroups,
  TextPart,
  GeoText,
  ServiceBase,
  DataDownloadService,
  DataUploadService,
  QueryService,
  ServiceQueryParameter,
  Callout,
  AMQPManager,
  AMQPSender,
  AMQPReceiver,
  LocationManager,
  CollectorElement,
  ElementPoint,
  ElementLine,
  ElementPolygon,
  Collector,
  Track,
  Navigation2,
  SupplyCenter,
  SupplyCenters,
  LocationAnalystParameter,
  Layer3Ds,
  Layer3D,
  Layer3DOSGBFile,
  Feature3Ds,
  Feature3D,
  Geometry3D,
  Point3D,
  Camera,
  ThemeLabel,
  ThemeLabelItem,
  ThemeRange,
  ThemeRangeItem,
  ThemeUnique,
  ThemeUniqueItem,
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
 * A class that comes out of a destructured constant brings no type of its own, so the type is
 * declared beside it. Values and types have separate names, so one import of `Dataset` brings
 * both.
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
/**
 * Only the type is exported: callers get a recordset as the answer of an operation, such as
 * toRecordset of a selection.
 */
export type Recordset = LegacyObject<'Recordset'>
export type TrackingLayer = LegacyObject<'TrackingLayer'>
export type TransportationAnalyst = LegacyObject<'TransportationAnalyst'>
export type Workspace = LegacyObject<'Workspace'>

/** The same style with an id: operations of objects take no style without one. */
export async function heldStyle<Style extends GeoStyle | TextStyle>(style: Style): Promise<Style> {
  // The style travels as JSON text. The id comes back as `geoStyleId` for text styles as well.
  const answer = await native('Objects')['JSGeoStyle.createObj']!(JSON.stringify(style))
  const { geoStyleId: id } = answer as { geoStyleId: string }
  const isText = style instanceof TextStyle
  const made = isText ? new TextStyle() : new GeoStyle()
  // The caller's style stays as it is. The id is assigned last, so it replaces one that the style
  // had before.
  return Object.assign(made, style, isText ? { _OVTextStyleId: id } : { _OVGeoStyleId: id }) as Style
}

/** The same style with all that the engine says of it: what objects answer holds an id alone. */
export async function readStyle<Style extends GeoStyle | TextStyle>(style: Style): Promise<Style> {
  // The style must already have its id, from an operation or from heldStyle.
  const id = style instanceof TextStyle ? style._OVTextStyleId : style._OVGeoStyleId
  const record = (await native('Objects')['JSGeoStyle.read']!(id)) as string
  // Later sources win: what the engine says replaces fields of the same name in the given style,
  // and its other fields, such as the id, are kept.
  return Object.assign(
    style instanceof TextStyle ? new TextStyle() : new GeoStyle(),
    style,
    JSON.parse(record),
  )
}
