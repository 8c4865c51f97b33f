/** What we use of the compiled library's own module. */
export interface LibraryModule {
  readonly FS: LibraryFileSystem
  /**
   * Emscripten puts another view here when the memory grows, so take it afresh after a call that
   * may allocate.
   */
  readonly HEAPU8: Uint8Array
  ccall(name: string, answer: 'number' | 'string' | null, types: string[], values: unknown[]): unknown
  /**
   * The place stays taken until `_free` gets it.
   */
  _malloc(size: number): number
  _free(place: number): void
  setValue(place: number, value: number, type: string): void
  /**
   * Counts no closing zero: "é" gives 2, but `stringToUTF8` needs a room of 3 for it, or it cuts
   * the text.
   */
  lengthBytesUTF8(text: string): number
  stringToUTF8(text: string, place: number, room: number): void
}

export interface LibraryFileSystem {
  mkdir(path: string): void
  rmdir(path: string): void
  mount(type: { mount(): LibraryNode }, options: object, path: string): void
  unmount(path: string): void
  unlink(path: string): void
  writeFile(path: string, bytes: Uint8Array): void
  readFile(path: string): Uint8Array
  createNode(parent: LibraryNode | null, name: string, mode: number, device: number): LibraryNode
  isDir(mode: number): boolean
  ErrnoError: new (code: number) => Error
}

/** A file or folder as the library's file system knows it. */
export interface LibraryNode {
  id: number
  name: string
  mode: number
  parent: LibraryNode
  node_ops: object
  stream_ops: object
}
