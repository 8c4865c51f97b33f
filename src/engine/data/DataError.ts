export type DataErrorName =
  | 'NotFound'
  | 'Exists'
  | 'BadName'
  | 'Damaged'
  | 'WrongKind'
  | 'BadValue'
  | 'BadCondition'
  | 'NoRoom'
  | 'ReadOnly'
  | 'Stopped'
  /** Nobody knows in which coordinate system it is. */
  | 'Unplaced'
  /** Its content is packed in a way that can't be unpacked here. */
  | 'UnknownPacking'
  /** It needs files that are fetched once, and there is no network. */
  | 'NotFetched'

/** A failure of the data side. Its name is all that callers may rely on; it travels between threads. */
export class DataError extends Error {
  constructor(name: DataErrorName, message: string, options?: ErrorOptions) {
    super(message, options)
    this.name = name
  }
}
