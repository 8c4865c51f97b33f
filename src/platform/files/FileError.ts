/**
 * What went wrong with a file, in a word that the interface can say in the user's language.
 * `busy`: another tab or an open data file holds it. `no-answer`: the browser forgot the call.
 */
export type FileErrorCode =
  | 'no-room'
  | 'no-storage'
  | 'bad-name'
  | 'not-found'
  | 'exists'
  | 'busy'
  | 'no-answer'
  | 'damaged'
  | 'unsafe-archive'
  | 'locked-archive'
  | 'unknown-archive'
  | 'too-large'

export class FileError extends Error {
  override name = 'FileError'
  constructor(
    readonly code: FileErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options)
  }
}

/** The code of a failure of the file service, on either side of the thread; undefined for any other failure. */
export function fileErrorCode(error: unknown): FileErrorCode | undefined {
  if (!(error instanceof Error) || error.name !== 'FileError') return undefined
  return (error as FileError).code
}
