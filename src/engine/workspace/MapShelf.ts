import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, parentFolder } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { documentOf, mapPlace } from '../session/place'
import { bringDataHome } from './bringDataHome'
import { copyAnimations, copySymbols, leaveNoAnimations, makeRoom, symbolsOf } from './copyBelongings'
import type { MissingData } from './missingData'
import { openSavedMap } from './openSavedMap'
import {
  belowUsers,
  type MapSidecar,
  mapFile,
  readSavedMap,
  readSidecar,
  users,
  writeSavedMap,
} from './savedMap'
import { type Workspace, workspaceFromXml } from './workspaceFile'

interface ShelvedMap {
  document: MapDocument
  /** Empty for a map that is part of the open workspace's file. */
  path: string
}

/** The maps at hand: those of the open workspace and the saved ones that were looked up since. */
export class MapShelf {
  readonly #session: Session
  readonly #files: FileService
  readonly #maps = new Map<string, ShelvedMap>()
  #workspace = ''
  /** What the open map has to do without. */
  missing: MissingData[] = []
  /** Name of the map that was opened last from here. */
  lastShown: string | undefined

  constructor(session: Session, files: FileService) {
    this.#session = session
    this.#files = files
  }

  get workspace(): string {
    return this.#workspace
  }

  get names(): string[] {
    return [...this.#maps.keys()]
  }

  /** Maps that aren't as the workspace's file has them any more. */
  get changed(): string[] {
    const { document, mapPath, modified } = this.#session
    const isOpen = (name: string) => modified && !mapPath && document?.name === name
    return [...this.#maps].flatMap(([name, { path }]) => (path || isOpen(name) ? [name] : []))
  }

  async readWorkspace(server: string): Promise<Workspace> {
    const path = cleanPath(server)
    return workspaceFromXml(await this.#files.readText(path), parentFolder(path))
  }

  async openWorkspace(server: string): Promise<void> {
    const { maps } = await this.readWorkspace(server)
    this.closeWorkspace()
    this.#workspace = cleanPath(server)
    for (const { document } of maps) this.#maps.set(document.name, { document, path: '' })
  }

  closeWorkspace(): void {
    this.#workspace = ''
    this.#maps.clear()
  }

  /** Looks a saved map up; the guest's maps when it isn't private. */
  async find(name: string, isPrivate = true): Promise<boolean> {
    const path = mapFile(this.accountFor(isPrivate), fileNameOf(name))
    if (!(await this.#files.exists(path))) return false
    const document = await readSavedMap(this.#files, path)
    this.#maps.set(name, { document: { ...document, name }, path })
    return true
  }

  async show(name: string): Promise<boolean> {
    if (!this.#maps.has(name) && !(await this.find(name))) return false
    const { document, path } = this.#maps.get(name)!
    const northUp = { ...document, view: { ...document.view, angle: 0, slant: 0 } }
    this.missing = await openSavedMap(this.#session, northUp, path)
    this.lastShown = name
    return true
  }

  remove(name: string): boolean {
    return this.#maps.delete(name)
  }

  /** Saves the open map under its own name; false while it has no file. */
  async saveInPlace(): Promise<boolean> {
    const { mapPath, account } = this.#session
    if (!mapPath) return false
    const name = fileNameOf(documentOf(this.#session).name)
    await this.#write(mapPath === mapFile(account, name) ? name : await this.#freeName(name), {}, false)
    return true
  }

  /** Saves the open map under a new name; false when a map has it already. */
  async saveAs(wanted: string): Promise<boolean> {
    const name = fileNameOf(wanted.trim())
    if ((await this.#freeName(name)) !== name) return false
    await this.#write(name, {}, false)
    return true
  }

  /**
   * Saves the open map and answers the name it got: the wanted one, unless another map has it. Of a copy the open
   * map knows nothing.
   */
  async save(wanted: string, addition: object, isCopy: boolean): Promise<string> {
    const name = fileNameOf(wanted.trim() || documentOf(this.#session).name || 'Map')
    const isOwn = !isCopy && this.#session.mapPath === mapFile(this.#session.account, name)
    return this.#write(isOwn ? name : await this.#freeName(name), addition, isCopy)
  }

  /** The named maps as they are now: the open one as it looks, the others as they were saved. */
  async contents(
    names: string[],
    isPrivate?: boolean,
  ): Promise<{ document: MapDocument; sidecar: Partial<MapSidecar> }[]> {
    const session = this.#session
    const content = async (name: string) => {
      if (session.document?.name === name) {
        const document = { ...session.document, view: mapPlace(session) }
        const sidecar = session.mapPath ? await readSidecar(this.#files, session.mapPath) : {}
        return { document, sidecar: { Resources: belowUsers(symbolsOf(session.account, name)), ...sidecar } }
      }
      if (!(await this.find(name, isPrivate)) && !this.#maps.has(name))
        throw new Error(`There is no map "${name}"`)
      const { document, path } = this.#maps.get(name)!
      return { document, sidecar: path ? await readSidecar(this.#files, path) : {} }
    }
    return Promise.all(names.map(content))
  }

  /** Whose maps are meant: the guest's when they aren't private. */
  accountFor(isPrivate: boolean): string {
    return isPrivate ? this.#session.account : `${users}/Customer`
  }

  async #freeName(name: string): Promise<string> {
    const folder = parentFolder(mapFile(this.#session.account, name))
    const there = (await this.#files.exists(folder)) ? await this.#files.list(folder) : []
    return freeName(
      name,
      // What stands beside a map that was half deleted keeps no name.
      there.flatMap((file) => (/\.xml$/i.test(file.name) ? file.name.slice(0, -'.xml'.length) : [])),
    )
  }

  async #write(name: string, addition: object, isCopy: boolean): Promise<string> {
    const session = this.#session
    await bringDataHome(session, this.#files)
    // On a full device the map itself may still find room.
    const hasBelongings = await this.#takeBelongings(name).then(
      () => true,
      (error) => console.warn(`${name} goes without what lies beside its map: ${error}`),
    )
    const before = session.mapPath ? await readSidecar(this.#files, session.mapPath) : {}
    // What changes from here on, because data get another name, changes in the file, too.
    const shown = documentOf(session)
    const document = { ...shown, name, view: mapPlace(session) }
    const path = await writeSavedMap(this.#files, session.account, document, { ...before, ...addition })
    // A map of the open workspace stays one of its maps, as it is now.
    if (this.#maps.has(name)) this.#maps.set(name, { document: await readSavedMap(this.#files, path), path })
    if (isCopy) return name
    if (!shown.name && hasBelongings)
      await leaveNoAnimations(this.#files, session.account, name).catch((error) =>
        console.warn(`The next map without a name sees animations of ${name}: ${error}`),
      )
    session.markSaved(path, shown)
    session.change((each) => (each.name === name ? each : { ...each, name }), { silent: true })
    return name
  }

  /** They are there before the map is, so that a device that dies in between leaves none without them. */
  async #takeBelongings(name: string): Promise<void> {
    const { account } = this.#session
    const before = documentOf(this.#session).name
    if (before === name) return
    await makeRoom(this.#files, account, before, name)
    await copyAnimations(this.#files, account, before, name)
    await copySymbols(this.#files, account, before, name)
  }
}
