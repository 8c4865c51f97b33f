import { DataError } from '@/engine/data/DataError'
import type { DatasetRef, Feature } from '@/engine/data/types'
import { layerRecord } from '@/engine/document/layerRecord'
import { layerSystem } from '@/engine/document/layerSystem'
import { allLayers, findLayer, type PlacedLayer } from '@/engine/document/layerTree'
import type { MapDocument } from '@/engine/document/types'
import { unknownSystem } from '@/engine/geometry/crs'
import type { Bounds, CoordinateSystem, Geometry, Position } from '@/engine/geometry/types'
import type { Session } from '@/engine/session'
import { documentOf } from '@/engine/session/place'
import { laidIn } from '../laidIn'
import { Handles } from './Handles'
import type { RecordWalk } from './RecordWalk'

/** A shape that callers hold. It is nobody's copy of a stored object any more. */
export interface HeldShape extends Pick<Feature, 'id' | 'geometry' | 'text' | 'style'> {
  /** null: in the map's own numbers. */
  crs: CoordinateSystem | null
  /** A style record as text. */
  look?: string
}

/** An object apart from its record. */
type HeldFeature = Pick<HeldShape, 'geometry' | 'crs'> & Pick<Feature, 'values'>

/** Of each of these there is one. */
export type Standing = 'workspace' | 'mapControl' | 'map' | 'trackingLayer'

/** What callers are told of a layer with its id. */
export interface HeldLayer {
  id: string
  /** Its place among the map's layers, from the top. */
  index: number
  name: string
  caption: string
  type: number | string
  themeType: number
  datasetName: string
}

/** A dataset, and for the nodes of a network the dataset that holds its edges. */
export interface HeldDataset extends DatasetRef {
  edges?: string
}

/**
 * All that callers of the object interface hold. Map, workspace, datasources, datasets and layers are those of the
 * session; the rest goes when its map closes.
 */
export class HeldObjects {
  readonly session: Session
  readonly standing = new Handles<Standing>('map or workspace')
  readonly datasources = new Handles<{ path: string }>('datasource')
  readonly datasets = new Handles<HeldDataset>('dataset')
  readonly layers = new Handles<{ name: string }>('layer')
  readonly points = new Handles<Position>('point')
  readonly shapes = new Handles<HeldShape>('shape')
  /** Style records as texts. */
  readonly looks = new Handles<string>('style')
  readonly recordsets = new Handles<RecordWalk>('recordset')
  readonly rectangles = new Handles<Bounds>('rectangle')
  readonly features = new Handles<HeldFeature>('feature')
  readonly systems = new Handles<{ crs: CoordinateSystem }>('system')
  /** Settings that callers fill before they hand them to an operation. */
  readonly settings = new Handles<Record<string, unknown>>('settings')

  constructor(session: Session) {
    this.session = session
    let shown: MapDocument | null = session.document
    session.onDocument((document) => {
      const names = new Set(allLayers(document?.layers ?? []).map(({ layer }) => layer.name))
      this.layers.letGo(({ name }) => !names.has(name))
    })
    session.events.on('mapReplaced', () => {
      // The first map of all takes nothing away from those who are about to fill it.
      if (shown) this.#mapClosed()
      shown = session.document
    })
  }

  #mapClosed(): void {
    const { points, shapes, looks, recordsets, rectangles, features, systems, settings } = this
    for (const family of [points, shapes, looks, recordsets, rectangles, features, systems, settings])
      (family as Handles<unknown>).letGo()
  }

  workspaceClosed(): void {
    this.#mapClosed()
    this.datasources.letGo()
    this.datasets.letGo()
  }

  /** A shape that callers hold, in the numbers of a system. */
  laidIn({ geometry, crs }: Pick<HeldShape, 'geometry' | 'crs'>, to = this.mapSystem): Geometry | null {
    return geometry && laidIn(geometry, crs ?? this.mapSystem, to)
  }

  get mapSystem(): CoordinateSystem {
    const { document } = this.session
    return document ? layerSystem(document) : unknownSystem
  }

  the(kind: Standing): string {
    return this.standing.hold(kind, kind)
  }

  /** Refuses an id that stands for something else. */
  check(id: string, kind: Standing): void {
    if (this.standing.of(id) !== kind) throw new DataError('WrongKind', `${id} is no ${kind}`)
  }

  datasource(path: string): string {
    return this.datasources.hold({ path }, path)
  }

  /** The datasource as the workspace has it open now, whatever it is called. */
  openDatasource(id: string): { path: string; alias: string } {
    const { path } = this.datasources.of(id)
    return { path, alias: this.aliasOf(path) }
  }

  aliasOf(path: string): string {
    const open = [...this.session.datasources].find(([, file]) => file === path)
    if (open) return open[0]
    throw new DataError('NotFound', `${path} isn't open any more`)
  }

  dataset({ path, dataset, edges }: HeldDataset): string {
    return this.datasets.hold({ path, dataset, edges }, datasetKey({ path, dataset }))
  }

  renamed(id: string, names: Pick<HeldDataset, 'dataset' | 'edges'>): void {
    const held = { ...this.datasets.of(id), ...names }
    this.datasets.rekey(id, held, datasetKey(held))
  }

  layer(name: string): string {
    return this.layers.hold({ name }, name)
  }

  tellLayer(name: string): HeldLayer {
    const document = documentOf(this.session)
    const { caption, type, themeType, datasetName } = layerRecord(findLayer(document, name))
    const index = document.layers.findIndex((layer) => layer.name === name)
    return { id: this.layer(name), index, name, caption, type, themeType, datasetName }
  }

  placedLayer(id: string): PlacedLayer {
    return findLayer(documentOf(this.session), this.layers.of(id).name)
  }
}

const datasetKey = ({ path, dataset }: DatasetRef) => JSON.stringify([path, dataset])
