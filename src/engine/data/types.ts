import type { DatasetKind } from '../codes/DatasetType'
import type { FieldKind } from '../codes/FieldType'
import type { Color, ObjectStyle } from '../document/style'
import type { Bounds, CoordinateSystem, Geometry, Position } from '../geometry/types'

/** What a cell can hold. Whole numbers beyond 2^53 travel as bigint; dates as ISO 8601 text. */
export type Value = string | number | bigint | boolean | Uint8Array | null

export interface Field {
  name: string
  caption: string
  type: FieldKind
  /** Greatest length of a text; 0: no limit. */
  length: number
  required: boolean
  defaultValue: Value
  /** Kept by the engine itself: `OvID` and other names that begin with "ov" in any case. */
  system: boolean
}

/** What can become of a field that has values already. */
export type FieldChanges = Pick<Field, 'name' | 'caption' | 'required'>

/** Values of one field for many objects: numbers as they are, or places in `texts`. NaN: no value. */
export interface Column {
  numbers: Float64Array
  texts?: string[]
}

/** One object of a dataset. */
export interface Feature {
  /** `OvID`: its key in the dataset, never used again after a deletion. */
  id: number
  geometry: Geometry | null
  /** The shape as another program stored it, where `geometry` says less: a curve, a collection of several kinds, moments. */
  original?: Uint8Array
  /** The words of a text object. */
  text?: string
  style?: ObjectStyle
  values: Record<string, Value>
}

export interface DatasourceInfo {
  /** Path of the ".pqb" file in the device tree. */
  path: string
  description: string
  readOnly: boolean
  datasets: DatasetInfo[]
}

export interface DatasetInfo {
  name: string
  type: DatasetKind
  description: string
  crs: CoordinateSystem
  /** null while the dataset is empty. */
  bounds: Bounds | null
  count: number
  /** Nobody can write into it now: it is locked, or open for reading alone, or only shows what other tables hold. */
  readOnly?: true
  /** One object of a point dataset can have several positions. */
  multiPoint?: boolean
  /** Cells and bands of a picture or grid. */
  raster?: { width: number; height: number; bands: number; classes?: RasterClass[] }
}

/** What a cell value of a classified grid stands for. */
export interface RasterClass {
  value: number
  /** null: cells of this class aren't drawn. Two more digits say how much is seen of those that hide only a part. */
  color: Color
  /** Empty when the class has none. */
  name: string
}

export interface DatasetSpec {
  name: string
  type: DatasetKind
  crs: CoordinateSystem
  fields?: Field[]
  description?: string
  /** One object of a point dataset can have several positions. */
  multiPoint?: boolean
}

/**
 * A new picture (IMAGE: one or three bands of whole numbers from 0 to 255) or grid (any number of bands with real
 * values). Its cells are empty until they are written.
 */
export interface RasterSpec {
  name: string
  type: DatasetKind
  crs: CoordinateSystem
  bounds: Bounds
  width: number
  height: number
  bands: number
  description?: string
  classes?: RasterClass[]
  /** Cells to a side of the tiles that it is kept in; 256 unless it comes in tiles of its own. */
  tileSide?: number
}

/** Values of cells, rows from the top. They have 64 bits only where 32 would lose something. */
export type CellValues = Float32Array | Float64Array

/** Cells are counted from the upper left corner. */
export interface CellWindow {
  column: number
  row: number
  width: number
  height: number
}

/** A dataset of an open datasource. */
export interface DatasetRef {
  path: string
  dataset: string
}

/** Fields go to those of the same name, and these besides: by the field that takes it, the one that it comes from. */
export interface AppendedDataset extends DatasetRef {
  fields?: Record<string, string>
}

/** What the map needs for one picture. Bounds are in `crs`, and the answer's coordinates too. */
export interface ViewQuery {
  bounds: Bounds
  crs: CoordinateSystem
  /** Map units of one screen pixel: what is smaller may be left out or simplified. */
  pixel: number
  /** How many pixels the device has in one of these, to a side; 1 where nobody says. */
  ratio?: number
  /** Width of markers or lines in screen pixels: the less it is, the closer together objects are still told apart. */
  width?: number
  /** Fields whose values are wanted beside the geometry, for labels and themes. */
  fields?: string[]
  /** A condition; only objects that meet it are answered. */
  filter?: string
  /**
   * Where objects lie too close to be told apart, any of them stands for the others. Else the one whose fields hold the most
   * does (`foremost`), or all come, each with its stored box (`none`).
   */
  thinning?: 'foremost' | 'none'
}

/**
 * Objects as one block of numbers. Object i has the parts `objects[i]` to `objects[i + 1]`, part p the
 * positions `parts[p]` to `parts[p + 1]`, position n the numbers 2n and 2n + 1 of `coordinates`.
 */
export interface ViewBlock {
  ids: Float64Array
  objects: Uint32Array
  parts: Uint32Array
  coordinates: Float64Array
  /** For each object 0 point, 1 line, 2 region, whose rings are filled even-odd. */
  shapes: Uint8Array
  /**
   * Two numbers for each region too small to be told apart, 0 for others; absent where there are no such. The first is its width
   * as a square. The second is 0 where two corners are its shape, and else tells of those that it stands for: the positions of its
   * shape are their middles, and so much ground there is to each; or, below 0, so many lie evenly between two corners.
   */
  grains?: Float32Array
  /** The asked fields that there are, by the names that they were asked by. */
  values: Record<string, Column>
  /** Left, bottom, right and top of each object as it is stored, whatever the scale; only where none was left out. */
  boxes?: Float64Array
  /** Own words and looks of CAD and text objects, by place in `ids`; absent for plain datasets. */
  texts?: (string | null)[]
  styles?: (ObjectStyle | null)[]
  /** True when objects were left out because they would fall on each other at this scale. */
  thinned: boolean
  /** True when others will stand for those left out once the dataset's index is `renewed`. */
  provisional?: boolean
}

/** A window of a picture or grid, resampled to `width` × `height` pixels over the asked bounds. */
export interface RasterQuery {
  bounds: Bounds
  crs: CoordinateSystem
  width: number
  height: number
}
/** A grid over the bounds in which points are counted; a condition limits which. */
export interface CountQuery extends RasterQuery {
  filter?: string
}

export interface RasterBlock {
  width: number
  height: number
  /** One array for each band; cells without a value are NaN. */
  bands: CellValues[]
  /** How much is seen of each cell, up to 255; absent where all are seen whole. */
  opacity?: Uint8Array
  /** Least and greatest value of each whole band, for stretching. */
  ranges: [least: number, greatest: number][]
  /** Of a classified grid: how its values look. */
  classes?: RasterClass[]
}

export interface RecordQuery {
  /** From 0. */
  page: number
  /** In place of `page`: the one that has this object, if any has. */
  pageWith?: number
  /** May be huge: never allocate by it. */
  size: number
  /** A condition ("OvID=5", "POP > 10 and NAME like 'a%'") or a sort clause ("POP DESC"). */
  filter?: string
  /** A condition that limits all of this to a part of the dataset, such as what a layer shows. */
  within?: string
  /** Free text, looked for in every field. */
  search?: string
  /** Answers one row for each distinct value of this field. */
  groupBy?: string
  /** Only these objects. */
  ids?: number[]
}
export interface RecordPage {
  fields: Field[]
  /** Cells in the order of `fields`; `OvID` comes first. */
  rows: Value[][]
  total: number
  page: number
  /** Number of the first row within all rows, from 0. */
  start: number
}

/** What somebody looks for among the places of a dataset: by words, or by category. */
export interface PlaceQuery {
  /** Each of its words stands in the name, category or address, in any letter case. */
  text?: string
  /** The place's category is one of these. */
  categories?: readonly string[]
  /** Longitude and latitude from which distances count. */
  near: Position
  /** Metres; without it places may be anywhere. */
  radius?: number
  limit: number
}

export interface FoundPlace {
  name: string
  address: string
  /** Longitude and latitude. */
  location: { x: number; y: number }
  /** Inside a building. */
  floor?: string
  /** Metres, on the ellipsoid. */
  distance: number
}

export type Statistic = 'max' | 'min' | 'average' | 'sum' | 'variance' | 'deviation'

/** One step of an edit. An addition has no `before`, a deletion no `after`. */
export interface FeatureChange {
  dataset: string
  id: number
  before: Feature | null
  after: Feature | null
}

/**
 * The data side of the engine, as it runs in the data worker. Every function answers what it says or
 * rejects with an Error whose `name` is one of: 'NotFound', 'Exists', 'BadName', 'Damaged', 'WrongKind',
 * 'BadValue', 'BadCondition', 'NoRoom', 'ReadOnly', 'Stopped', 'TooManyValues', 'Outdated', 'Unplaced'.
 */
export interface DataService {
  createDatasource(path: string, description?: string): Promise<void>
  /** Opening an open file answers the same datasource; every opening wants its own closing. */
  openDatasource(path: string, readOnly?: boolean): Promise<DatasourceInfo>
  closeDatasource(path: string): Promise<void>
  datasource(path: string): Promise<DatasourceInfo>
  /** Renames a closed datasource. */
  renameDatasource(path: string, newPath: string): Promise<void>
  /** Removes the file and its companion; the datasource must be closed. A missing one is fine. */
  deleteDatasource(path: string): Promise<void>

  /** With its first objects, or not at all. */
  createDataset(path: string, spec: DatasetSpec, features?: Omit<Feature, 'id'>[]): Promise<DatasetInfo>
  deleteDataset(path: string, dataset: string): Promise<void>
  /**
   * Both datasources are open. Answers the names in the target: a name that is taken there gets a number. A single dataset can
   * go by another name from then on.
   */
  copyDatasets(from: string, datasets: string[], to: string, name?: string): Promise<string[]>
  /** Refused when the name is taken. */
  renameDataset(ref: DatasetRef, name: string): Promise<void>
  /** Takes in all objects of other datasets, of any open datasource, in one transaction or not at all. */
  appendDatasets(ref: DatasetRef, sources: AppendedDataset[]): Promise<void>
  /** Grows with every change of a dataset. */
  revision(ref: DatasetRef): Promise<number>
  /**
   * Gives a dataset the shapes and the system of a copy that was made at a revision. Refused when objects have come, gone
   * or moved since.
   */
  takeShapes(ref: DatasetRef, copy: DatasetRef, since: number, movedBy?: string): Promise<void>
  /** What `takeShapes` was last told of this dataset; empty when nothing. */
  movedBy(ref: DatasetRef): Promise<string>
  dataset(ref: DatasetRef): Promise<DatasetInfo>
  /** Locks a dataset, or unlocks it. It stays so as long as its datasource is open. */
  setReadOnly(ref: DatasetRef, isReadOnly: boolean): Promise<void>
  /** Says in which system a dataset is. Its numbers stay. */
  setSystem(ref: DatasetRef, crs: CoordinateSystem): Promise<void>

  fields(ref: DatasetRef): Promise<Field[]>
  addField(ref: DatasetRef, field: Field): Promise<void>
  changeField(ref: DatasetRef, name: string, changes: FieldChanges): Promise<void>
  removeField(ref: DatasetRef, name: string): Promise<void>

  view(ref: DatasetRef, query: ViewQuery): Promise<ViewBlock>
  /** Resolves when an index that an older version has made, and that still serves, is made anew. */
  renewed(ref: DatasetRef): Promise<void>
  raster(ref: DatasetRef, query: RasterQuery): Promise<RasterBlock>
  /** How many points of a dataset lie in each cell, rows from the top: every single one, however far away the map is. */
  countPoints(ref: DatasetRef, query: CountQuery): Promise<Float32Array>
  createRaster(path: string, spec: RasterSpec): Promise<DatasetInfo>
  /**
   * Writes a window of cells, one array for each band, rows from the top. Empty cells are NaN. For a picture that is seen through
   * one more may say how much is seen of each cell, up to 255.
   */
  writeRaster(ref: DatasetRef, window: CellWindow, bands: CellValues[]): Promise<void>
  /** Makes the smaller copies and the value ranges anew; otherwise the first picture does. */
  prepareRaster(ref: DatasetRef, onProgress?: (share: number) => void, signal?: AbortSignal): Promise<void>
  /** A field's values of all objects, in the order of their ids. */
  column(ref: DatasetRef, field: string): Promise<Column>
  records(ref: DatasetRef, query: RecordQuery): Promise<RecordPage>
  /** `within` is a condition that limits it to a part of the dataset. */
  statistic(ref: DatasetRef, field: string, kind: Statistic, within?: string): Promise<number>
  features(ref: DatasetRef, ids: number[]): Promise<Feature[]>
  /** Objects whose shape meets the bounds, topmost (last stored) first. `filter` is a condition that they meet. */
  featuresIn(
    ref: DatasetRef,
    bounds: Bounds,
    crs: CoordinateSystem,
    limit: number,
    filter?: string,
  ): Promise<Feature[]>
  /** The nearest first. A dataset without names, or of which nobody knows where it lies, has no places. */
  findPlaces(ref: DatasetRef, query: PlaceQuery): Promise<FoundPlace[]>

  /**
   * Writes all changes in one transaction, or none. Additions get their ids, answered in order; one whose `id` is
   * above 0 comes back under that id, as when a deletion is undone. Fields without a value in `after.values` stay
   * as they are, or get their defaults in a new object.
   */
  apply(path: string, changes: FeatureChange[]): Promise<number[]>
  /** Of one object or of many, all or none. */
  setValues(ref: DatasetRef, ids: number | number[], values: Record<string, Value>): Promise<void>
  /** Takes many objects quickly (imports, analysis results). */
  append(ref: DatasetRef, features: Omit<Feature, 'id'>[]): Promise<number[]>
}
