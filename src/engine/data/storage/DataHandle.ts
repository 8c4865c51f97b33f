/** An open file as the database reads and writes it: the browser's synchronous access handle, or memory. */
export interface DataHandle {
  getSize(): number
  /** Answers how many bytes there were to read. */
  read(into: Uint8Array, options: { at: number }): number
  write(bytes: Uint8Array, options: { at: number }): number
  truncate(size: number): void
  flush(): void
  close(): void
}

/** Opens and removes files of the device. Nobody else can open a file until its handle is closed. */
export interface DataStore {
  exists(path: string): Promise<boolean>
  /** Makes the file when it is missing. */
  open(path: string): Promise<DataHandle>
  /** A missing file is fine. */
  remove(path: string): Promise<void>
  move(from: string, to: string): Promise<void>
  /** Data files at or below a path beside which a journal lies. */
  unfinished(path: string): Promise<string[]>
}
