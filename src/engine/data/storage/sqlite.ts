/*
 * Starts SQLite once and registers a file layer with it that works on `DataHandle`s. When SQLite
 * opens a name, its handle is looked up in `openFiles` and tied to SQLite's file pointer, by which
 * later reads, writes and size requests find it. What handles throw while doing this work is
 * turned into SQLite's result codes.
 */
import initialise, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { DataHandle } from './DataHandle'
import { MemoryHandle } from './MemoryHandle'

/** The name of our file layer within SQLite. */
export const fileLayer = 'quorvi'

/**
 * Files that SQLite may open, by the names it knows them by. Handles are had only asynchronously and SQLite opens synchronously: so
 * the handles of a data file and its journal are put here first.
 */
export const openFiles = new Map<string, DataHandle>()

/** SQLite's C structures name their members with a "$" in front; the package's types don't know. */
type Struct = Record<string, number>

let starting: Promise<Sqlite3Static> | undefined

export function sqlite(): Promise<Sqlite3Static> {
  // Callers share one promise, even while it is pending, and it resolves only after the layer is
  // installed.
  starting ??= initialise().then((sqlite3) => {
    installFileLayer(sqlite3)
    return sqlite3
  })
  return starting
}

function installFileLayer(sqlite3: Sqlite3Static): void {
  const { capi, wasm } = sqlite3
  // By the address of SQLite's file structure; an entry lasts from `xOpen` to `xClose`.
  const opened = new Map<number, DataHandle>()
  // A view, not a copy. It is made for each call because WebAssembly memory that grows detaches
  // earlier views.
  const bytes = (pointer: unknown, length: number) =>
    wasm.heap8u().subarray(Number(pointer), Number(pointer) + length)
  // Work that returns nothing succeeded, and a number is passed on as the result code.
  const attempt = (failure: number, work: () => number | undefined): number => {
    try {
      return work() ?? capi.SQLITE_OK
    } catch (error) {
      return error instanceof Error && error.name === 'QuotaExceededError' ? capi.SQLITE_FULL : failure
    }
  }
  const file = (pointer: unknown) => opened.get(Number(pointer))!

  const methods = new capi.sqlite3_io_methods() as unknown as Struct
  // Version 1 has no methods for shared memory or mapped files, so SQLite doesn't look for them.
  methods.$iVersion = 1
  const io = {
    xClose: (pointer: unknown) => {
      // Only the tie is cut; the handle itself stays open.
      opened.delete(Number(pointer))
      return capi.SQLITE_OK
    },
    xRead: (pointer: unknown, target: unknown, length: number, at: bigint) =>
      attempt(capi.SQLITE_IOERR_READ, () => {
        const into = bytes(target, length)
        const read = file(pointer).read(into, { at: Number(at) })
        if (read === length) return undefined
        // SQLite requires the unread rest to be zeros. If 100 bytes are asked of an empty file,
        // all 100 are cleared and the read is reported as short.
        into.fill(0, read)
        return capi.SQLITE_IOERR_SHORT_READ
      }),
    xWrite: (pointer: unknown, source: unknown, length: number, at: bigint) =>
      attempt(capi.SQLITE_IOERR_WRITE, () =>
        file(pointer).write(bytes(source, length), { at: Number(at) }) < length
          ? capi.SQLITE_FULL
          : undefined,
      ),
    xTruncate: (pointer: unknown, size: bigint) =>
      attempt(capi.SQLITE_IOERR_TRUNCATE, () => void file(pointer).truncate(Number(size))),
    xSync: (pointer: unknown) => attempt(capi.SQLITE_IOERR_FSYNC, () => void file(pointer).flush()),
    xFileSize: (pointer: unknown, answer: unknown) =>
      attempt(capi.SQLITE_IOERR_FSTAT, () => {
        wasm.poke64(answer as number, BigInt(file(pointer).getSize()))
        return undefined
      }),
    // A handle belongs to one connection alone, so there is nothing to lock.
    xLock: () => capi.SQLITE_OK,
    xUnlock: () => capi.SQLITE_OK,
    xCheckReservedLock: (_: unknown, answer: unknown) => {
      wasm.poke32(answer as number, 0)
      return capi.SQLITE_OK
    },
    xFileControl: () => capi.SQLITE_NOTFOUND,
    xSectorSize: () => 4096,
    xDeviceCharacteristics: () => capi.SQLITE_IOCAP_UNDELETABLE_WHEN_OPEN,
  }

  const layer = new capi.sqlite3_vfs() as unknown as Struct
  const standard = new capi.sqlite3_vfs(capi.sqlite3_vfs_find(null as never)) as unknown as Struct
  layer.$iVersion = 2
  // SQLite reserves this much for each open file. The base structure is enough, as the handle is
  // kept in `opened`.
  layer.$szOsFile = (capi.sqlite3_file as unknown as { structInfo: { sizeof: number } }).structInfo.sizeof
  layer.$mxPathname = 4096
  // Never freed, because SQLite keeps the pointer while the layer is registered.
  layer.$zName = wasm.allocCString(fileLayer, false)
  layer.$xRandomness = standard.$xRandomness
  layer.$xSleep = standard.$xSleep
  const files = {
    xOpen: (_: unknown, name: number, pointer: number, flags: number, answer: number) => {
      // SQLite gives no name for temporary files, which therefore live in memory. A name that
      // isn't in `openFiles` can't be opened.
      const handle = name ? openFiles.get(wasm.cstrToJs(name)!) : new MemoryHandle()
      if (!handle) return capi.SQLITE_CANTOPEN
      opened.set(Number(pointer), handle)
      const opening = new capi.sqlite3_file(pointer) as unknown as Struct & { dispose(): void }
      opening.$pMethods = methods.pointer
      // Frees the JavaScript wrapper alone; the structure belongs to SQLite.
      opening.dispose()
      wasm.poke32(answer, flags)
      return capi.SQLITE_OK
    },
    // The journal's handle stays open as long as its data file's: an empty journal counts as none.
    xDelete: (_: unknown, name: number) =>
      attempt(capi.SQLITE_IOERR_DELETE, () => {
        const handle = openFiles.get(wasm.cstrToJs(name)!)
        handle?.truncate(0)
        handle?.flush()
        return undefined
      }),
    xAccess: (_: unknown, name: number, _flags: number, answer: number) => {
      // Only a file with content exists for SQLite, so a journal that still holds something is
      // found and an emptied one isn't.
      wasm.poke32(answer, openFiles.get(wasm.cstrToJs(name)!)?.getSize() ? 1 : 0)
      return capi.SQLITE_OK
    },
    // Names stay as they are and must equal the keys of `openFiles`. A copy that fills the buffer
    // may lack its closing zero, so it is refused.
    xFullPathname: (_: unknown, name: number, size: number, answer: number) =>
      wasm.cstrncpy(answer, name, size) < size ? capi.SQLITE_OK : capi.SQLITE_CANTOPEN,
    xGetLastError: () => 0,
    xCurrentTime: (_: unknown, answer: number) => {
      // SQLite wants Julian days: 2440587.5 is the start of 1970 in UTC, to which the days since
      // are added.
      wasm.poke64f(answer, 2440587.5 + Date.now() / 86_400_000)
      return capi.SQLITE_OK
    },
    xCurrentTimeInt64: (_: unknown, answer: number) => {
      // The same in milliseconds: 2440587.5 × 86400000 = 210866760000000.
      wasm.poke64(answer, BigInt(210866760000000 + Date.now()))
      return capi.SQLITE_OK
    },
  }
  // Not made the default, so a database has to ask for `fileLayer` by name.
  sqlite3.vfs.installVfs({
    io: { struct: methods as never, methods: io as never },
    vfs: { struct: layer as never, methods: files as never },
  })
}
