/** What `DeviceFiles` needs of a place that keeps files. All paths are clean (see `cleanPath`). */
export interface FileStore {
  /** Undefined when nothing is there. */
  status(path: string): Promise<FileStatus | undefined>
  /** The names in a folder. */
  names(folder: string): Promise<string[]>
  /** Creates a folder with its parents. */
  createFolder(path: string): Promise<void>
  /** The file's present content; it is read from the device only as it is used. */
  content(path: string): Promise<Blob>
  /** Opens a file of an existing folder: empty, or at its end. */
  write(path: string, at: 'start' | 'end'): Promise<FileWriter>
  /** Moves a file in one step, over an older one if there is one. */
  moveFile(from: string, to: string): Promise<void>
  /** Removes a file, or a folder with everything in it. */
  remove(path: string): Promise<void>
  /** Bytes in use and bytes that the device lets us use. */
  space(): Promise<{ used: number; total: number }>
}

export interface FileStatus {
  isDirectory: boolean
  size: number
  /** Milliseconds since 1970; 0 for a folder. */
  mtime: number
}

export interface FileWriter {
  write(bytes: Uint8Array): Promise<void>
  /** Safe on the device when it resolves. */
  close(): Promise<void>
}
