import { type HttpRequest, http } from '../http'
import { FileError, fileErrorCode } from './FileError'
import type { FileStatus, FileStore, FileWriter } from './FileStore'
import { fillFile } from './fillFile'
import { freeName } from './freeName'
import { cleanPath, isInside, lastName, parentFolder } from './path'
import { unfinishedFolder } from './unfinishedFolder'
import { unzipInto } from './unzip'
import { type Progress, zipTo } from './zip'

export interface FileEntry extends FileStatus {
  name: string
  path: string
}

export interface Hold {
  /** Something had been open there. */
  wasOpen: boolean
  release(): void | Promise<void>
}

/**
 * Told before a file or folder is copied, packed, moved, replaced or removed. Whoever holds data files open at
 * or below this path closes them, and opens them again (if they are still there) when it is released.
 * Answers nothing when there was none.
 */
export type Guard = (path: string) => Promise<Hold | undefined>

/**
 * The device's files, for the one worker that writes them. Paths are home-relative or absolute, with or without
 * a closing slash. What is written appears when it is complete; failures are `FileError`s.
 */
export class DeviceFiles {
  readonly #store: FileStore
  readonly #guards: Guard[] = []
  readonly #streams = new Map<number, { path: string; side: string; writer: FileWriter }>()
  #ready: Promise<void> | undefined
  #lastSide = 0

  constructor(store: FileStore) {
    this.#store = store
  }

  guard(guard: Guard): void {
    this.#guards.push(guard)
  }

  async exists(path: string): Promise<boolean> {
    return (await this.entry(path)) !== undefined
  }

  async isDirectory(path: string): Promise<boolean> {
    return (await this.entry(path))?.isDirectory === true
  }

  /** Undefined when nothing is there. */
  async entry(path: string): Promise<FileEntry | undefined> {
    const clean = await this.#at(path)
    const status = await this.#store.status(clean)
    return status && { name: lastName(clean), path: clean, ...status }
  }

  /** What a folder holds, by name. */
  async list(folder: string): Promise<FileEntry[]> {
    const clean = await this.#at(folder)
    const names = await this.#store.names(clean)
    const entries = await Promise.all(
      names
        .sort()
        .map((name) => (clean === '/' ? `/${name}` : `${clean}/${name}`))
        .map((path) => this.entry(path)),
    )
    return entries.filter((entry) => entry !== undefined && entry.path !== unfinishedFolder) as FileEntry[]
  }

  /** Everything below a folder; a folder comes before what it holds. */
  async listDeep(folder: string): Promise<FileEntry[]> {
    const found: FileEntry[] = []
    for (const entry of await this.list(folder)) {
      found.push(entry)
      if (entry.isDirectory) found.push(...(await this.listDeep(entry.path)))
    }
    return found
  }

  async read(path: string): Promise<Uint8Array<ArrayBuffer>> {
    return new Uint8Array(await (await this.content(path)).arrayBuffer())
  }

  async readText(path: string): Promise<string> {
    return (await this.content(path)).text()
  }

  /** The file as it is now, without loading it; reading it fails once the file has changed. */
  async content(path: string): Promise<Blob> {
    return this.#store.content(await this.#at(path))
  }

  /**
   * The file to hand to somebody outside. An open data file is copied first, so that it can be written on; with
   * `giveBack` the copy goes.
   */
  async lend(path: string): Promise<{ content: Blob; loan: number }> {
    const clean = await this.#at(path)
    const side = this.#side()
    const loan = this.#lastSide
    try {
      const content = await this.#guarded([clean], async (held) => {
        if (held) await this.#copyFile(clean, side)
        return this.#store.content(held ? side : clean)
      })
      return { content, loan }
    } catch (error) {
      await this.giveBack(loan)
      throw error
    }
  }

  async giveBack(loan: number): Promise<void> {
    await this.#discard(`${unfinishedFolder}/${loan}`)
  }

  /** Writes a whole file, and the folders above it. The old file stands until the new one is complete. */
  async write(path: string, content: string | Uint8Array | Blob): Promise<void> {
    const blob = content instanceof Blob ? content : new Blob([content as Uint8Array<ArrayBuffer>])
    const id = await this.beginWrite(path)
    try {
      await blob.stream().pipeTo(new WritableStream({ write: (block) => this.writeBlock(id, block) }))
      await this.endWrite(id)
    } catch (error) {
      await this.cancelWrite(id)
      throw error
    }
  }

  /** Begins a file that arrives in blocks. It appears at `endWrite`; until then the old one stands. */
  async beginWrite(path: string): Promise<number> {
    const clean = await this.#at(path)
    if ((await this.#store.status(clean))?.isDirectory) throw new FileError('exists', `${path} is a folder`)
    const side = this.#side()
    const id = this.#lastSide
    this.#streams.set(id, { path: clean, side, writer: await this.#store.write(side, 'start') })
    return id
  }

  async writeBlock(id: number, block: Uint8Array): Promise<void> {
    await this.#stream(id).writer.write(block)
  }

  async endWrite(id: number): Promise<void> {
    const { path, side, writer } = this.#stream(id)
    await writer.close()
    await this.#place(side, path)
    this.#streams.delete(id)
  }

  /** Drops a file that was begun. Doing so after its end changes nothing. */
  async cancelWrite(id: number): Promise<void> {
    const stream = this.#streams.get(id)
    if (!stream) return
    this.#streams.delete(id)
    await stream.writer.close().catch(() => {})
    await this.#discard(stream.side)
  }

  /**
   * Brings a file from the network. It appears when all of it is here; progress tells the bytes so far. False: the server
   * has no such file.
   */
  async download(
    path: string,
    address: string,
    request?: HttpRequest,
    onProgress?: (received: number, total?: number) => void,
    signal?: AbortSignal,
  ): Promise<boolean> {
    const id = await this.beginWrite(path)
    try {
      const answer = await http.send(address, {
        ...{ ...request, signal, onReceived: onProgress },
        onContent: (bytes) => this.writeBlock(id, bytes),
      })
      if (answer.status === 404) return false
      if (!answer.ok) throw new Error(`${new URL(answer.address).host} answers ${answer.status}`)
      await this.endWrite(id)
      return true
    } finally {
      await this.cancelWrite(id)
    }
  }

  /** Adds to the end of a file, which is made when missing. */
  async append(path: string, content: string | Uint8Array): Promise<void> {
    const clean = await this.#at(path)
    await this.#store.createFolder(parentFolder(clean))
    await fillFile(await this.#store.write(clean, 'end'), (writer) =>
      writer.write(typeof content === 'string' ? new TextEncoder().encode(content) : content),
    )
  }

  async createFolder(path: string): Promise<void> {
    await this.#store.createFolder(await this.#at(path))
  }

  /** Removes a file or a whole folder; nothing there is fine. */
  async remove(path: string): Promise<void> {
    const clean = await this.#at(path)
    if (clean === '/') throw new FileError('bad-name', 'The home directory itself stays')
    if (!(await this.#store.status(clean))) return
    await this.#guarded([clean], () => this.#store.remove(clean))
  }

  /**
   * Copies a file or folder. A folder is added to one that is there already. Files in the way stay and the copy
   * is refused, unless `replace`.
   */
  async copy(from: string, to: string, replace = false): Promise<void> {
    const source = await this.#at(from)
    const target = await this.#at(to)
    if (source === target) return
    const side = this.#side()
    try {
      await this.#guarded([source], () => this.#copyAside(source, side))
      await this.#refuseClash(side, target, replace)
      await this.#place(side, target)
    } finally {
      await this.#discard(side)
    }
  }

  /** Moves or renames a file or folder, with the same rules as `copy`. */
  async move(from: string, to: string, replace = false): Promise<void> {
    const source = await this.#at(from)
    const target = await this.#at(to)
    if (source === target) return
    if (isInside(target, source)) throw new FileError('bad-name', `${to} lies inside ${from}`)
    await this.#refuseClash(source, target, replace)
    await this.#guarded([source], () => this.#place(source, target))
  }

  /** Packs files and folders, each under its own name. What packing makes smaller by less than `worth` goes in as it is. */
  async zip(
    paths: string[],
    target: string,
    onProgress?: Progress,
    signal?: AbortSignal,
    worth?: number,
  ): Promise<void> {
    const sources = await Promise.all(paths.map((path) => this.#at(path)))
    const id = await this.beginWrite(target)
    try {
      await this.#guarded(sources, () =>
        zipTo(this, sources, (block) => this.writeBlock(id, block), onProgress, signal, worth),
      )
      await this.endWrite(id)
    } finally {
      await this.cancelWrite(id)
    }
  }

  /**
   * Unpacks an archive into a folder, over older files. A damaged, unsafe or stopped one leaves everything as it
   * was.
   */
  async unzip(archive: string, folder: string, onProgress?: Progress, signal?: AbortSignal): Promise<void> {
    const target = await this.#at(folder)
    const content = await this.content(archive)
    const side = this.#side()
    try {
      const { used, total } = await this.#store.space()
      await this.#store.createFolder(side)
      await unzipInto(content, side, this.#store, total - used, onProgress, signal)
      await this.#refuseClash(side, target, true)
      await this.#place(side, target)
    } finally {
      await this.#discard(side)
    }
  }

  /** Bytes in use and bytes that the device lets us use. */
  async space(): Promise<{ used: number; total: number }> {
    return this.#store.space()
  }

  /** A name that is free in the folder, made from the wanted one. */
  async freeName(folder: string, wanted: string): Promise<string> {
    const clean = await this.#at(folder)
    return freeName(wanted, (await this.#store.status(clean)) ? await this.#store.names(clean) : [])
  }

  /** The clean path, once leftovers of the last run are cleared. */
  async #at(path: string): Promise<string> {
    const clean = cleanPath(path)
    this.#ready ??= this.#recover().catch((error) => {
      this.#ready = undefined
      throw error
    })
    await this.#ready
    return clean
  }

  #side(): string {
    return `${unfinishedFolder}/${++this.#lastSide}`
  }

  #stream(id: number) {
    const stream = this.#streams.get(id)
    if (!stream) throw new FileError('not-found', 'This file is no longer being written')
    return stream
  }

  /** What can't be removed now goes at the next start; it must not hide why something failed. */
  async #discard(side: string): Promise<void> {
    try {
      if (await this.#store.status(side)) await this.#store.remove(side)
    } catch (error) {
      console.warn(`${side} stays for now: ${error}`)
    }
  }

  async #guarded<T>(paths: string[], work: (held: boolean) => Promise<T>): Promise<T> {
    const holds: Hold[] = []
    try {
      for (const path of paths)
        for (const guard of this.#guards) {
          const hold = await guard(path)
          if (hold) holds.push(hold)
        }
      return await work(holds.some(({ wasOpen }) => wasOpen))
    } finally {
      for (const hold of holds.reverse()) await hold.release()
    }
  }

  async #copyAside(source: string, side: string): Promise<void> {
    const status = await this.#store.status(source)
    if (!status) throw new FileError('not-found', `There is no ${source}`)
    if (!status.isDirectory) return this.#copyFile(source, side)
    const entries = await this.listDeep(source)
    await this.#store.createFolder(side)
    for (const { path, isDirectory } of entries) {
      const copy = side + path.slice(source.length)
      await (isDirectory ? this.#store.createFolder(copy) : this.#copyFile(path, copy))
    }
  }

  async #copyFile(from: string, to: string): Promise<void> {
    const content = await this.#store.content(from)
    await fillFile(await this.#store.write(to, 'start'), (writer) =>
      content.stream().pipeTo(new WritableStream({ write: (block) => writer.write(block) })),
    )
  }

  /** A file never takes the place of a folder, nor a folder that of a file; of a file only with `replace`. */
  async #refuseClash(source: string, target: string, replace: boolean): Promise<void> {
    const [from, to] = [await this.#store.status(source), await this.#store.status(target)]
    if (!from || !to || (replace && !from.isDirectory && !to.isDirectory)) return
    if (!from.isDirectory || !to.isDirectory) throw new FileError('exists', `${target} is there already`)
    for (const name of await this.#store.names(source))
      await this.#refuseClash(`${source}/${name}`, `${target}/${name}`, replace)
  }

  /** Moves something complete to its place. */
  async #place(from: string, to: string): Promise<void> {
    const status = await this.#store.status(from)
    if (!status) throw new FileError('not-found', `There is no ${from}`)
    await this.#store.createFolder(parentFolder(to))
    await this.#guarded([to], async () => {
      if (!status.isDirectory) return this.#store.moveFile(from, to)
      // Folders move file by file. The note lets the next start finish what a crash interrupts.
      const note = `${this.#side()}.move`
      try {
        await this.#writeNote(note, JSON.stringify({ from, to }))
        await this.#makeFolders(from, to)
        await this.#moveFolder(from, to)
      } finally {
        await this.#discard(note)
      }
    })
  }

  /** New folders need room, files that only move don't: so a full device refuses before the first file has moved. */
  async #makeFolders(from: string, to: string): Promise<void> {
    const isNew = !(await this.#store.status(to))
    try {
      await this.#store.createFolder(to)
      for (const { path, isDirectory } of await this.listDeep(from))
        if (isDirectory) await this.#store.createFolder(to + path.slice(from.length))
    } catch (error) {
      if (isNew) await this.#discard(to)
      throw error
    }
  }

  async #writeNote(note: string, text: string): Promise<void> {
    await fillFile(await this.#store.write(note, 'start'), (writer) =>
      writer.write(new TextEncoder().encode(text)),
    )
  }

  async #moveFolder(from: string, to: string): Promise<void> {
    await this.#store.createFolder(to)
    for (const name of await this.#store.names(from)) {
      const [source, target] = [`${from}/${name}`, `${to}/${name}`]
      if ((await this.#store.status(source))?.isDirectory) await this.#moveFolder(source, target)
      else await this.#store.moveFile(source, target)
    }
    await this.#store.remove(from)
  }

  /** Finishes moves that a crash interrupted and clears what was never complete. */
  async #recover(): Promise<void> {
    if (!(await this.#store.status(unfinishedFolder))) return this.#store.createFolder(unfinishedFolder)
    for (const name of await this.#store.names(unfinishedFolder)) {
      if (!name.endsWith('.move')) continue
      const move = readMove(await (await this.#store.content(`${unfinishedFolder}/${name}`)).text())
      if (move && (await this.#store.status(move.from))) await this.#moveFolder(move.from, move.to)
    }
    // The folder itself stays: a full device has no room for a new one, and must still give out and remove what it holds.
    for (const name of await this.#store.names(unfinishedFolder))
      await this.#store.remove(`${unfinishedFolder}/${name}`).catch((error) => {
        // Another worker is still at it, and clears up behind itself.
        if (fileErrorCode(error) !== 'busy') throw error
      })
  }
}

/** A note cut short by the crash was written before anything moved. */
function readMove(text: string): { from: string; to: string } | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
