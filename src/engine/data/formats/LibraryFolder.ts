import type { DataHandle } from '../storage/DataHandle'
import { MemoryHandle } from '../storage/MemoryHandle'
import { type ByteStore, CachedFile } from './CachedFile'
import { deviceBytes } from './deviceBytes'
import type { Library } from './Library'
import type { LibraryFileSystem, LibraryNode } from './libraryModule'

/** An empty file of the device, open for this worker alone. */
export interface FreeFile {
  path: string
  handle: DataHandle
}

const errors = { isMissing: 44, isBroken: 29, isBad: 28, isFull: 51 }
/** Milliseconds between two words on how far the reading is. */
const toldEvery = 100
const folderMode = 0o40777
const fileMode = 0o100666

/**
 * A folder in which the library finds the files that it is given, and in which those that it makes are files of the
 * device. It opens files at a stroke and under names of its own choice, but handles are had only asynchronously:
 * so some empty files are handed in beforehand, and each file that the library begins takes the next. What goes
 * beyond them stays in memory.
 */
export class LibraryFolder {
  readonly path: string
  readonly #library: Pick<Library, 'memory'>
  readonly #system: LibraryFileSystem
  readonly #free: FreeFile[]
  readonly #root: LibraryNode
  readonly #files = new Map<LibraryNode, CachedFile>()
  readonly #names = new Map<string, LibraryNode>()
  readonly #places = new Map<LibraryNode, string>()
  readonly #given: CachedFile[] = []
  /** The device's own failure: the library may not have noticed it. */
  #failure: unknown

  constructor(
    library: Pick<Library, 'files' | 'memory'>,
    path: string,
    given: Record<string, ByteStore>,
    free: FreeFile[] = [],
  ) {
    const system = library.files
    this.#library = library
    this.#system = system
    this.path = path
    this.#free = free
    this.#root = this.#node(null, '/', folderMode)
    for (const [name, store] of Object.entries(given)) {
      const file = new CachedFile(store)
      this.#given.push(file)
      this.#files.set(this.#node(this.#root, name, fileMode), file)
    }
    system.mkdir(path)
    system.mount({ mount: () => this.#root }, {}, path)
  }

  /** Called now and then while the library reads, with the share of the given files that it has seen. */
  onRead: (share: number) => void = () => {}

  /** Files that the library made, by name, with their places in the device's tree. */
  get made(): { name: string; path: string }[] {
    return [...this.#places].flatMap(([node, path]) =>
      this.#names.get(node.name) === node ? [{ name: node.name, path }] : [],
    )
  }

  /** Hands over what the library has written into a file, and forgets the file. */
  take(name: string): Uint8Array<ArrayBuffer> {
    const file = this.#files.get(this.#names.get(name)!)!
    const bytes = new Uint8Array(file.size)
    file.read(bytes, 0)
    this.#system.unlink(`${this.path}/${name}`)
    return bytes
  }

  /** Everything is on the device afterwards. Rejects what the device refused meanwhile. */
  close(): void {
    for (const file of this.#files.values()) this.#attempt(() => file.close())
    for (const { handle } of this.#free.splice(0)) handle.close()
    this.#system.unmount(this.path)
    this.#system.rmdir(this.path)
    if (this.#failure) throw this.#failure
  }

  #attempt<T>(work: () => T): T | undefined {
    try {
      return work()
    } catch (error) {
      this.#failure ??= error
      return undefined
    }
  }

  #fail(code: number): never {
    throw new this.#system.ErrnoError(code)
  }

  #node(parent: LibraryNode | null, name: string, mode: number): LibraryNode {
    const node = this.#system.createNode(parent, name, mode, 0)
    node.node_ops = this.#nodeWork
    node.stream_ops = this.#streamWork
    if (parent) this.#names.set(name, node)
    return node
  }

  readonly #nodeWork = {
    getattr: (node: LibraryNode) => {
      const size = this.#files.get(node)?.size ?? 4096
      const time = new Date(0)
      const times = { atime: time, mtime: time, ctime: time }
      const owner = { dev: 1, ino: node.id, mode: node.mode, nlink: 1, uid: 0, gid: 0, rdev: 0 }
      return { ...owner, ...times, size, blksize: 4096, blocks: Math.ceil(size / 4096) }
    },
    setattr: (node: LibraryNode, { size }: { size?: number }) => {
      if (size !== undefined) this.#attempt(() => this.#files.get(node)?.truncate(size))
    },
    lookup: () => this.#fail(errors.isMissing),
    mknod: (parent: LibraryNode, name: string, mode: number) => {
      const node = this.#node(parent, name, mode)
      if (this.#system.isDir(mode)) return node
      const free = this.#free.shift()
      if (free) this.#places.set(node, free.path)
      this.#files.set(node, new CachedFile(deviceBytes(free?.handle ?? new MemoryHandle())))
      return node
    },
    rename: (node: LibraryNode, parent: LibraryNode, name: string) => {
      this.#names.delete(node.name)
      this.#names.set(name, node)
      node.name = name
      node.parent = parent
    },
    unlink: (_: LibraryNode, name: string) => {
      const node = this.#names.get(name)
      this.#names.delete(name)
      // What is only in memory goes at once; a file of the device is cleared away with its folder.
      if (node && !this.#places.has(node)) this.#files.delete(node)
    },
    rmdir: (_: LibraryNode, name: string) => void this.#names.delete(name),
    readdir: () => ['.', '..', ...this.#names.keys()],
  }

  readonly #streamWork = {
    llseek: ({ node, position }: Stream, offset: number, whence: number) => {
      const start = [0, position, this.#files.get(node)?.size ?? 0][whence] ?? 0
      return start + offset < 0 ? this.#fail(errors.isBad) : start + offset
    },
    read: ({ node }: Stream, _memory: Uint8Array, offset: number, length: number, at: number) => {
      const bytes = this.#attempt(() => this.#files.get(node)!.piece(at, length))
      if (!bytes) return this.#fail(errors.isBroken)
      // The library may have been needed to read its own file, and its memory may have grown meanwhile.
      this.#library.memory.set(bytes, offset)
      this.#tell(length)
      return bytes.length
    },
    write: ({ node }: Stream, memory: Uint8Array, offset: number, length: number, at: number) => {
      // Once the device has refused something the rest is of no use.
      if (!this.#failure)
        this.#attempt(() => this.#files.get(node)!.write(memory.subarray(offset, offset + length), at))
      return this.#failure ? this.#fail(errors.isFull) : length
    },
  }

  #told = 0
  #untold = 0
  #tell(bytes: number): void {
    this.#untold += bytes
    // Even the clock takes long to ask for each small piece.
    if (this.#untold < 2 ** 16) return
    this.#untold = 0
    const now = performance.now()
    if (now - this.#told < toldEvery) return
    this.#told = now
    // What lies beside the file may be of another format.
    const wanted = this.#given.filter(({ reached }) => reached > 0)
    const sum = (part: 'reached' | 'size') => wanted.reduce((total, file) => total + file[part], 0)
    this.onRead(sum('reached') / sum('size'))
  }
}

interface Stream {
  node: LibraryNode
  position: number
}
