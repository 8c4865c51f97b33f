import { createListeners } from '@/platform/listeners'
import { DatasetType } from './codes/DatasetType'
import { type GeometryKind, GeometryType } from './codes/GeometryType'
import type { Feature, Value } from './data/types'
import { type LayerRecord, layerRecord } from './document/layerRecord'
import { allLayers, type PlacedLayer } from './document/layerTree'
import type { Session } from './session'

/** The selected objects of the open map: for each layer's path their ids. */
export class Selection {
  #ids: ReadonlyMap<string, readonly number[]> = new Map()
  readonly #listeners = createListeners()
  readonly onChange = this.#listeners.add

  get layers(): ReadonlyMap<string, readonly number[]> {
    return this.#ids
  }

  ids(layerPath: string): readonly number[] {
    return this.#ids.get(layerPath) ?? []
  }

  /** Selects exactly these. */
  set(ids: Iterable<readonly [layerPath: string, ids: readonly number[]]>): void {
    const next = new Map([...ids].filter(([, each]) => each.length > 0))
    if (next.size === 0 && this.#ids.size === 0) return
    this.#ids = next
    this.#listeners.tell()
  }

  clear(): void {
    this.set([])
  }

  /** Lets go of objects that are no more. */
  drop(layerPath: string, gone: readonly number[]): void {
    const left = this.ids(layerPath).filter((id) => !gone.includes(id))
    if (left.length < this.ids(layerPath).length) this.set(new Map(this.#ids).set(layerPath, left))
  }

  /** Lets go of layers that the map no longer has. */
  keep(layers: readonly PlacedLayer[]): void {
    const left = [...this.#ids].filter(([path]) => layers.some((layer) => layer.path === path))
    if (left.length < this.#ids.size) this.set(left)
  }
}

const selections = new WeakMap<Session, Selection>()

export function selectionOf(session: Session): Selection {
  let selection = selections.get(session)
  if (!selection) {
    selection = new Selection()
    selections.set(session, selection)
    session.events.on('mapReplaced', () => selection?.clear())
    session.onDocument((document) => selection?.keep(allLayers(document?.layers ?? [])))
  }
  return selection
}

/** What listeners are told of a layer whose objects are selected. */
export type SelectedLayer = LayerRecord & { editable: boolean; selectable: boolean }

export interface SelectedObject {
  layerInfo: SelectedLayer
  id: number
  /** The object's id comes first. */
  fieldInfo: { name: string; value: Value }[]
  geometryType: GeometryKind
}

/** What one rectangle has selected, by layer. */
export interface SelectedObjects {
  geometries: { layerInfo: SelectedLayer; ids: number[] }[]
}

export function selectedLayer(placed: PlacedLayer): SelectedLayer {
  const record = layerRecord(placed)
  return { ...record, editable: record.isEditable, selectable: record.isSelectable }
}

export function selectedObject(placed: PlacedLayer, feature: Feature): SelectedObject {
  const layerInfo = selectedLayer(placed)
  const geometryType = kindOf(feature, layerInfo.type)
  const kind = layerInfo.type === DatasetType.CAD ? [{ name: 'OvGeoType', value: geometryType }] : []
  // Listeners keep the event as JSON text, which has no words for such numbers.
  const fields = Object.entries(feature.values).map(([name, value]) => ({
    name,
    value: typeof value === 'bigint' ? String(value) : value,
  }))
  return {
    layerInfo,
    id: feature.id,
    fieldInfo: [{ name: 'OvID', value: feature.id }, ...kind, ...fields],
    geometryType,
  }
}

/** An object of a mixed dataset has its own kind. */
export function kindOf(
  { geometry, text, style }: Pick<Feature, 'geometry' | 'text' | 'style'>,
  datasetType: number | string,
): GeometryKind {
  if (style?.plot) return GeometryType.GEOGRAPHICOBJECT
  if (text !== undefined || datasetType === DatasetType.TEXT) return GeometryType.GEOTEXT
  if (geometry?.type.endsWith('Polygon')) return GeometryType.GEOREGION
  return geometry?.type.endsWith('LineString') ? GeometryType.GEOLINE : GeometryType.GEOPOINT
}
