import type { AppState } from '@/platform/appState'
import type { FileService } from '@/platform/files/files'
import { parentFolder } from '@/platform/files/path'
import { uniqueName } from '@/platform/files/uniqueName'
import { createQueue } from '@/platform/queue'
import type { KeyValueStore } from '@/platform/storage/keyValueStore'
import { documentFromXml, documentToXml } from '../document/documentXml'
import { newMap } from '../document/newMap'
import type { MapDocument } from '../document/types'
import { viewIn } from '../document/viewIn'
import type { Session } from '../session'
import { sameContent } from '../session/MapHistory'
import { documentOf, mapPlace } from '../session/place'
import type { MissingData } from './missingData'
import { openSavedMap } from './openSavedMap'
import { users } from './usersFolder'

/** Changes of a map that were neither saved nor given up. */
export interface UnfinishedMap {
  /** Their file. */
  id: string
  /** Empty for a map that nobody has named yet. */
  name: string
  /** File of the saved map; empty while it has none. */
  path: string
  /** Milliseconds since 1970. */
  changed: number
}

interface Draft extends Omit<UnfinishedMap, 'id'> {
  /** A map without a file is found again by the module that it was made in. */
  module: string
  document: MapDocument
}

/** How long the map rests before its changes go to the device, in ms: a slider changes it with every move. */
const rest = 1000

/** Data may lie in any folder of the device's tree, not only in the account that has the map open. */
const home = parentFolder(users)

/** Keeps the open map on the device while it differs from the saved one, so that a page that dies takes nothing along. */
export class MapDrafts {
  readonly #session: Session
  readonly #files: FileService
  readonly #app: Pick<AppState, 'onChange'>
  /**
   * Files of changes that nobody wants any more. Removing one waits until the data worker has time for it, and a page that
   * dies before would offer them again. This is on the device at once.
   */
  readonly #givenUp: KeyValueStore
  #isListening = false
  #module = ''
  /** Of the open map; empty while there is nothing to keep. */
  #file = ''
  #timer: ReturnType<typeof setTimeout> | undefined
  readonly #inTurn = createQueue()

  constructor(session: Session, files: FileService, app: Pick<AppState, 'onChange'>, givenUp: KeyValueStore) {
    this.#session = session
    this.#files = files
    this.#app = app
    this.#givenUp = givenUp
    session.events.on('mapsChanged', ({ next, until }) => {
      this.#record()
      until(this.#inTurn(() => changeMapDrafts(files, session.account, next, (id) => id === this.#file)))
    })
  }

  /** Says which module works on maps from now on; without one, nothing is kept. */
  keepFor(module: string): void {
    this.#module = module
    if (this.#isListening) return
    this.#isListening = true
    const { events } = this.#session
    const recordSoon = () => {
      clearTimeout(this.#timer)
      this.#timer = setTimeout(() => this.#record(), rest)
    }
    this.#session.onDocument(recordSoon)
    // A map without a file is kept for them.
    events.on('objectsStored', recordSoon)
    this.#app.onChange((isActive) => {
      if (!isActive && this.#timer !== undefined) this.#record()
    })
    events.on('mapSaved', () => this.#record())
    // The symbol that it is made for is stored next, and no other map shows it.
    events.on('plotLayerMade', () => this.#record())
    events.on('mapReplaced', (next) => {
      this.#stopWaiting()
      // Whoever closes a map has said what becomes of it. One that another map pushes aside is asked about later.
      if (!next && this.#file) this.#giveUp(this.#file)
      this.#file = ''
    })
  }

  /** For whoever closes the map without asking its user: they are asked later. Answers whether there are changes. */
  async leave(): Promise<boolean> {
    this.#record()
    const isThere = this.#file !== ''
    this.#file = ''
    await this.#inTurn(() => {})
    return isThere
  }

  /** What was left of the open map, and of maps without a file in this module, the newest first. */
  async unfinished(): Promise<UnfinishedMap[]> {
    await this.#inTurn(() => {})
    if (!(await this.#files.exists(this.#folder))) return []
    const givenUp = await this.#givenUp.keys()
    for (const id of givenUp) await this.discard(id).catch(stays)
    const maps: UnfinishedMap[] = []
    for (const { path: id } of await this.#files.list(this.#folder)) {
      if (id === this.#file || givenUp.includes(id)) continue
      const draft = readDraft(await this.#files.readText(id))
      if (!draft || this.#isSaved(draft)) {
        await this.#files.remove(id).catch(stays)
        continue
      }
      const { name, path, changed, module } = draft
      if (path ? path === this.#session.mapPath : module === this.#module)
        maps.push({ id, name, path, changed })
    }
    return maps.sort((a, b) => b.changed - a.changed)
  }

  /** Shows such a map again, as one with changes. Answers what it has to do without. */
  async resume(id: string): Promise<MissingData[]> {
    const session = this.#session
    const draft = readDraft(await this.#files.readText(id))
    if (!draft) throw new Error('These changes can no longer be read')
    const saved = draft.path ? session.saved : newMap()
    if (!saved || (draft.path && draft.path !== session.mapPath)) throw new Error('Another map is open')
    // Who has the map before them stays where they are, also when the changes gave it another coordinate system.
    const { view, crs } = draft.document
    const place = draft.path ? viewIn(mapPlace(session), documentOf(session).crs, crs) : null
    const document = { ...draft.document, view: { ...view, ...place } }
    const missing = await openSavedMap(session, document, draft.path)
    this.#file = id
    session.markSaved(draft.path, saved)
    return missing
  }

  async discard(id: string): Promise<void> {
    await this.#files.remove(id)
    await this.#givenUp.remove(id)
  }

  /** For a map whose file has gone. What is on the screen stays. */
  forget(path: string): Promise<void> {
    return this.#inTurn(async () => {
      if (!(await this.#files.exists(this.#folder))) return
      for (const { path: id } of await this.#files.list(this.#folder))
        if (id !== this.#file && readDraft(await this.#files.readText(id))?.path === path)
          await this.discard(id)
    })
  }

  get #folder(): string {
    return folderOf(this.#session.account)
  }

  /** The page may die after the map was saved and before its draft has gone. */
  #isSaved({ path, document }: Draft): boolean {
    const { saved, mapPath } = this.#session
    return (
      saved !== null &&
      path !== '' &&
      path === mapPath &&
      sameContent({ ...document, view: saved.view }, saved)
    )
  }

  #stopWaiting(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
  }

  #record(): void {
    this.#stopWaiting()
    const { document, modified, mapPath: path } = this.#session
    if (document && modified && this.#module) {
      const draft = { name: document.name, path, changed: Date.now(), module: this.#module }
      const text = draftText({ ...draft, document: { ...document, view: mapPlace(this.#session) } })
      this.#file ||= `${this.#folder}/${uniqueName(`${draft.changed}.map`)}`
      const file = this.#file
      this.#inTurn(() => this.#files.write(file, text)).catch((error: unknown) =>
        console.error('Changes of the map are not safe on the device', error),
      )
    } else if (this.#file) {
      const file = this.#file
      this.#inTurn(() => this.#files.remove(file)).catch(stays)
      this.#file = ''
    }
  }

  #giveUp(file: string): void {
    const noted = this.#givenUp
      .set(file, true)
      .catch((error: unknown) => console.warn(`It can't be noted that changes were given up: ${error}`))
    this.#inTurn(async () => {
      await this.#files.remove(file)
      await noted
      await this.#givenUp.remove(file)
    }).catch(stays)
  }
}

const folderOf = (account: string) => `${account}/Data/Drafts`

/** Changes what is left of maps, because something has changed that they show. One that `isOpen` is written anew in any case. */
export async function changeMapDrafts(
  files: FileService,
  account: string,
  next: (document: MapDocument) => MapDocument,
  isOpen: (id: string) => boolean = () => false,
): Promise<void> {
  const folder = folderOf(account)
  if (!(await files.exists(folder))) return
  for (const { path: id } of await files.list(folder)) {
    const draft = isOpen(id) ? null : readDraft(await files.readText(id))
    const document = draft && next(draft.document)
    if (document && document !== draft.document) await files.write(id, draftText({ ...draft, document }))
  }
}

/** Nobody is asked about them: they go with a later look at what is left. */
const stays = (error: unknown) => console.warn(`Changes of a map that nobody needs stay for now: ${error}`)

const draftText = (draft: Draft): string =>
  JSON.stringify({ ...draft, document: documentToXml(draft.document, home) })

function readDraft(text: string): Draft | null {
  try {
    const draft = JSON.parse(text)
    return { ...draft, document: documentFromXml(draft.document, home) }
  } catch (error) {
    console.warn(`Changes of a map can't be read: ${error}`)
    return null
  }
}
