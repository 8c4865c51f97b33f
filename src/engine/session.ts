import type { Remote } from '@/platform/worker/channel'
import type { DataService } from './data/types'
import type { DatasourceLink, MapDocument } from './document/types'
import type { EventName, EventTable } from './session/eventTable'
import type { DrawnMap } from './view/types'

/** What the engine and its services tell whoever listens. The answer of `on` ends it. */
export interface Events {
  emit<Name extends EventName>(event: Name, payload: EventTable[Name]): void
  on<Name extends EventName>(event: Name, listener: (payload: EventTable[Name]) => void): () => void
}

export interface History {
  readonly count: number
  /** −1 when nothing can be undone. */
  readonly index: number
  /** One step back, or to the given index; false when there is no such step. */
  undo(index?: number): Promise<boolean>
  redo(index?: number): Promise<boolean>
  clear(): void
}

/** A change of data that is already done, and the way back and forth. */
export interface DataStep {
  undo(): Promise<void>
  redo(): Promise<void>
}

/** What is open on the device, whether or not a map is. */
export interface DeviceSession {
  readonly data: Remote<DataService>
  readonly events: Events

  /** Folder of the account whose maps and data are in use: "/Quorvi/User/Customer". */
  readonly account: string
  setAccount(folder: string): void

  /** File path of an open datasource by its alias in the workspace, or undefined. */
  path(alias: string): string | undefined
  /** Open file datasources of the workspace, by alias. */
  readonly datasources: ReadonlyMap<string, string>
  /**
   * Opens a file datasource under an alias. Without a path it is the one that the open map means, else the account's
   * "Data/Datasource/<alias>.pqb". One that is open stays open. A new one is the last, or stands before another.
   */
  openDatasource(alias: string, path?: string, before?: string): Promise<void>
  /** The empty alias stands for all that only closed maps, or removed layers, have used. */
  closeDatasource(alias: string): Promise<void>
  /** Online sources opened in this run, by alias. Nothing has to be closed. */
  readonly onlineSources: Map<string, DatasourceLink>
  /** Called by whoever wrote to a dataset, so that views, tables and legends follow the event "dataChanged". */
  dataChanged(path: string, dataset: string): void
}

/** The open map with its history, and the view that shows it. */
export interface MapSession {
  /** The open map, or null. */
  readonly document: MapDocument | null
  /** The document as it was opened or last saved. */
  readonly saved: MapDocument | null
  /**
   * The open map says something else than the saved one. Where it is looked at doesn't count. While it has no file, marks
   * and other objects that were drawn on it count, too: they are on the device, but the map that they were made on isn't.
   */
  readonly modified: boolean
  /** Path of the open map's file; empty while it has none. */
  readonly mapPath: string
  /**
   * Makes the next document out of the present one. A step of the history unless `silent`: then it is nothing
   * that the user did, so it is neither undone nor a reason to save. What the user's work brings along is "unasked": a
   * reason to save that no undo takes back. A `trial` is a step that the next change replaces: the map follows a finger,
   * and only what it ends at can be undone.
   */
  change(
    next: (document: MapDocument) => MapDocument,
    options?: { silent?: boolean | 'unasked'; trial?: boolean },
  ): void
  /**
   * Gives back a document of before, when a tool is cancelled. `from` is the one that the tool began with: the steps
   * since then are gone, for undo and redo alike.
   */
  restore(document: MapDocument, from?: MapDocument): void
  /** Shows another map, or none, with an empty history. Tells it by the event "mapReplaced". */
  replace(document: MapDocument | null, mapPath?: string): void
  /** `document` is what was written; the user may have changed the map since. Tells it by the event "mapSaved". */
  markSaved(mapPath: string, document?: MapDocument): void
  readonly history: History & {
    /** Makes a change of data a step that undo takes back. */
    add(step: DataStep): void
    /** Makes what was only tried out a step of its own; false when it is one already. */
    settle(): boolean
    /** Forgets steps at the beginning or at the end, the map stays as it is; false for steps in between. */
    remove(first: number, last?: number): boolean
    /** While a tool draws or measures, undo and redo are the tool's own; null gives them back. */
    lend(history: History | null): void
  }
  onDocument(listener: (document: MapDocument | null) => void): () => void

  readonly view: DrawnMap | null
  /**
   * Called by the hosting component when the map is on the screen, and with null when it has gone. Tells it by
   * the event "viewReplaced".
   */
  setView(view: DrawnMap | null): void
}

/**
 * The one engine behind all services. Services are thin: they turn arguments into calls on this, and ask for no more
 * than the half that they need.
 */
export type Session = DeviceSession & MapSession
