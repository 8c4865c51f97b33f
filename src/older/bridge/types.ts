/*
 * Derives the TypeScript shape of each older class from its row in the tables and from the engine
 * method behind it. A row first finds its engine method, then `Arguments` and `Result` work out
 * what callers pass and get, and `OperationOf` joins the two into a signature. `LegacyObject`
 * gathers these for instances and `LegacyClass` adds statics and constants. Entries in
 * `Signatures` override what would be derived. Nothing here exists at run time, so a changed table
 * row changes the types at once.
 */
import type { GeoStyle } from '@/bridge/GeoStyle'
import type { TextStyle } from '@/bridge/TextStyle'
import type { EngineObjects } from '@/older/engine/objects/createObjects'
import type { HeldLayer } from '@/older/engine/objects/HeldObjects'
import type { FoundRoutes } from '@/older/engine/objects/networkObjects'
import type { LegacyList } from './lists'
import type { tables } from './tables'

type Tables = typeof tables
export type LegacyClassName = keyof Tables

/**
 * The loose shape used when no engine method is found: the answer is then unknown, and no compile
 * error points to the missing name.
 */
type Method = (...args: never[]) => Promise<unknown>

/** The engine's side of an operation; `Method` where a plan chooses one by the arguments. */
type EngineMethod<Name extends LegacyClassName, Called, Row> = Row extends { calls: infer Other }
  ? MethodOf<ModuleOf<Name>, Other>
  : MethodOf<ModuleOf<Name>, Called>
/**
 * The module is `JS` and the class name unless the table names another: `Size2D` gives `JSSize2D`,
 * but `Callout` gives `JSCallOut`.
 */
type ModuleOf<Name extends LegacyClassName> = Tables[Name] extends { module: infer Module }
  ? Module
  : `JS${Name}`
type MethodOf<Module, Called> = Module extends keyof EngineObjects
  ? Called extends keyof EngineObjects[Module]
    ? EngineObjects[Module][Called]
    : Method
  : Method

type Answer<M> = M extends (...args: never[]) => infer Promised ? Awaited<Promised> : never
/**
 * What is left for the caller to pass. A method called on an object gets that object's id as its
 * first parameter, so that one is cut off; `free` rows have no such object and keep all. The
 * second pattern covers a first parameter that is optional.
 */
type Sent<M, Row> = M extends (...args: infer All) => unknown
  ? Row extends { free: true }
    ? All
    : All extends [unknown, ...infer Others]
      ? Others
      : All extends [unknown?, ...infer Others]
        ? Others
        : never
  : never
/**
 * Rebuilds the arguments place by place from `takes`. An empty string keeps the engine's own type
 * at that place, and a field name asks for an object with that field: ['', 'datasetId'] gives the
 * engine's first type and then an object holding `datasetId`.
 */
type Given<Takes extends readonly string[], All extends readonly unknown[]> = {
  [Place in keyof Takes]: Takes[Place] extends ''
    ? Place extends keyof All
      ? All[Place]
      : unknown
    : { [Field in Takes[Place]]?: unknown }
}

/**
 * A plan's own parameters win over `takes`, and without either the engine's parameters are used as
 * they are.
 */
type Arguments<M, Row> = Row extends { plan: (...args: infer Own) => unknown }
  ? Own
  : Row extends { takes: infer Takes extends readonly string[] }
    ? Given<Takes, Sent<M, Row>>
    : Sent<M, Row>
/**
 * The order of the cases matters: `makes` is looked at before `answers`, so a row with both gives
 * an object of the class, not the raw answer. '*' stands for the whole answer, another string for
 * one field of it, and a row with none of these gives undefined.
 */
type Result<M, Row> = Row extends { reads: (...args: never[]) => infer Read }
  ? Read | undefined
  : Row extends { makes: infer Class }
    ? Made<Class> | undefined
    : Row extends { answers: '*' }
      ? Answer<M> | undefined
      : Row extends { answers: infer Field }
        ? Field extends keyof NonNullable<Answer<M>>
          ? NonNullable<Answer<M>>[Field] | undefined
          : unknown
        : undefined
/**
 * The two styles have classes of their own outside the tables and are matched first. A name that
 * is in no table ends as never.
 */
type Made<Class> = Class extends 'GeoStyle'
  ? GeoStyle
  : Class extends 'TextStyle'
    ? TextStyle
    : Class extends LegacyClassName
      ? LegacyObject<Class>
      : never

/**
 * A written signature comes first, then `now`, which answers without a promise, then `does`, whose
 * result is awaited. Only the remaining rows are derived from the engine method.
 */
type OperationOf<
  Name extends LegacyClassName,
  Called,
  Row,
> = `${Name}.${Called & string}` extends keyof Signatures
  ? Signatures[`${Name}.${Called & string}`]
  : Row extends { now: (wrap: never, ...args: infer Own) => infer Done }
    ? (...args: Own) => Done
    : Row extends { does: (...args: infer Own) => infer Done }
      ? (...args: Own) => Promise<Awaited<Done> | undefined>
      : (
          ...args: Arguments<EngineMethod<Name, Called, Row>, Row>
        ) => Promise<Result<EngineMethod<Name, Called, Row>, Row>>

type Operations<Name extends LegacyClassName> = {
  [Called in keyof Tables[Name]['operations']]: OperationOf<Name, Called, Tables[Name]['operations'][Called]>
}
/**
 * The field that holds an object's id, for example `_OVSize2DId`, unless the table sets `handle`,
 * as `PointM` does with `OVPointMId`.
 */
type HandleOf<Name extends LegacyClassName> = Tables[Name] extends { handle: infer Field extends string }
  ? Field
  : `_OV${Name}Id`

/** An object of a class, as `new` and the operations of others make it. */
export type LegacyObject<Name extends LegacyClassName> = {
  /**
   * Optional, so an object without an id still fits the type. Through its base an object also has
   * the base's id field, which is how a `QueryService` comes to have `_OVServiceBaseId`.
   */
  [Field in HandleOf<Name>]?: string
} & Operations<Name> &
  (Tables[Name] extends { base: infer Base extends LegacyClassName }
    ? Omit<LegacyObject<Base>, keyof Operations<Name>>
    : unknown)

/**
 * `new` takes no arguments; objects with content come from operations such as `createObj`.
 */
export type LegacyClass<Name extends LegacyClassName> = (new () => LegacyObject<Name>) &
  (Tables[Name] extends { statics: infer Statics }
    ? { [Called in keyof Statics]: OperationOf<Name, Called, Statics[Called]> }
    : unknown) &
  (Tables[Name] extends { constants: infer Constants } ? Constants : unknown)

/** A layer as lists of layers tell of it. */
export interface LayerEntry extends HeldLayer {
  layer: LegacyObject<'LayerGroup'>
}
type MapLayer = LegacyObject<'LayerGroup'> & { index: number; caption: string }

type AnyTheme = LegacyObject<'ThemeUnique'> | LegacyObject<'ThemeRange'> | LegacyObject<'ThemeLabel'>
/**
 * Accepts anything that may carry the given id field, so callers need not hold the full class.
 */
type Identified<Field extends string> = { [Each in Field]?: string }
/** Ways as shapes that can be put on the map, in the map's numbers. */
export type Routes = Omit<FoundRoutes, 'routes'> & { routes: LegacyObject<'Geometry'>[] }

/** What objects inside of an answer are, which a table can't say. */
interface Signatures {
  'DataDownloadService.createObj': (
    address: string,
  ) => Promise<LegacyObject<'DataDownloadService'> | undefined>
  'Map.addLayer': (
    dataset: { _OVDatasetId?: string } | { _OVDatasetVectorId?: string },
    onTop?: boolean,
  ) => Promise<MapLayer | undefined>
  'Map.addThemeLayer': (
    dataset: { _OVDatasetId?: string },
    theme: AnyTheme,
    onTop?: boolean,
  ) => Promise<MapLayer | undefined>
  'Layer.getTheme': () => Promise<AnyTheme | undefined>
  'Map.getLayer': (which: number | string) => Promise<MapLayer | null | undefined>
  'Map.getLayers': () => Promise<LegacyList<MapLayer> | undefined>
  'Map.getLayersByType': (type?: number) => Promise<LayerEntry[] | undefined>
  'LayerGroup.getLayer': (which: number | string) => Promise<LayerEntry | null | undefined>
  'Rectangle2D.returnObj': (id: string) => LegacyObject<'Rectangle2D'>
  'TransportationAnalyst.findPath': (
    parameter: Identified<'_OVTransportationAnalystParameterId'>,
    flag?: boolean,
  ) => Promise<Routes | undefined>
  'TransportationAnalyst.findMTSPPathByPoint2Ds': (
    parameter: Identified<'_OVTransportationAnalystParameterId'>,
    centres: readonly { x: number; y: number }[],
    flag?: boolean,
  ) => Promise<Routes | undefined>
  'Layer.hitTestEx': (
    point: { _OVPointId?: string },
    reach?: number,
  ) => Promise<{ getCount(): Promise<number>; recordset: LegacyObject<'Recordset'> } | undefined>
}
