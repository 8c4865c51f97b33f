import type { Remote } from '@/platform/worker/channel'
import type { DataService } from './data/types'
import type { MapDocument } from './document/types'
import type { MapView } from './view/types'

/** What the engine tells others, by service and event name; the payloads are fixed by the listeners. */
export interface Events {
  emit(event: string, payload: unknown): void
  on(event: string, listener: (payload: never) => void): () => void
}

/**
 * The one engine behind all services: the data worker, the open map with its history, and the view that
 * shows it. Services are thin: they turn arguments into calls on this.
 */
export interface Session {
  readonly data: Remote<DataService>
  readonly events: Events

  /** The open map, or null. */
  readonly document: MapDocument | null
  /** The document as it was opened or last saved. */
  readonly saved: MapDocument | null
  /** Path of the open map's file; empty while it has none. */
  readonly mapPath: string
  /** Makes the next document out of the present one. A step of the history unless `silent`. */
  change(next: (document: MapDocument) => MapDocument, options?: { silent?: boolean }): void
  /** Shows another map, or none, with an empty history. */
  replace(document: MapDocument | null, mapPath?: string): void
  markSaved(mapPath: string): void
  readonly history: {
    readonly count: number
    /** −1 when nothing can be undone. */
    readonly index: number
    undo(index?: number): boolean
    redo(index?: number): boolean
    clear(): void
  }
  onDocument(listener: (document: MapDocument | null) => void): () => void

  /** File path of an open datasource by its alias in the workspace, or undefined. */
  path(alias: string): string | undefined
  /** Open file datasources of the workspace, by alias. */
  readonly datasources: ReadonlyMap<string, string>
  /** Opens a file datasource under an alias; opens "Data/Datasource/<alias>.pqb" by itself when asked for an unknown one. */
  openDatasource(alias: string, path: string): Promise<void>
  closeDatasource(alias: string): Promise<void>
  /** Called by whoever wrote to a dataset, so that views, tables and legends follow. */
  dataChanged(path: string, dataset: string): void

  readonly view: MapView | null
  /** Called by the hosting component when the map is on the screen, and with null when it has gone. */
  setView(view: MapView | null): void
}
