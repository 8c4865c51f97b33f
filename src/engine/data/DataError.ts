export type DataErrorName =
  | 'NotFound'
  | 'Exists'
  | 'BadName'
  | 'Damaged'
  | 'WrongKind'
  | 'BadValue'
  | 'BadCondition'
  | 'NoRoom'
  /** The device has less room than it would take; `code` says how much that is. */
  | 'NeedsRoom'
  | 'ReadOnly'
  | 'Stopped'
  /** It holds nothing that could be taken. */
  | 'Empty'
  /** What stands against a theme. */
  | 'NoSuchField'
  | 'NoFields'
  | 'NoValues'
  | 'AllEqual'
  | 'TooFewValues'
  | 'TooManyValues'
  | 'NotPositive'
  | 'Negative'
  | 'NoRegions'
  /** What it was worked out from has changed since. */
  | 'Outdated'
  /** Nobody knows in which coordinate system it is. */
  | 'Unplaced'
  /** Its content is packed in a way that can't be unpacked here. */
  | 'UnknownPacking'
  /** It is whole, but can't be taken; `code` says what stands against that. */
  | 'Untaken'
  /** It needs files that are fetched once, and there is no network. */
  | 'NotFetched'
  /** A file that belongs to the given one isn't there; `code` is its name. */
  | 'PartMissing'
  /** The format has no place for what should go into it; `code` says for what. */
  | 'NoPlace'

/** What some formats have no place for. */
export type Misfit = 'mixed-shapes' | 'regions' | 'no-shapes' | 'long-text' | 'this-kind'

/** What stands against taking in a file that is what it says. */
export type Obstacle = 'other-drawing' | 'bodies' | 'broken-places' | 'too-long'

/** A failure of the data side. Its name and code are all that callers may rely on; they travel between threads. */
export class DataError extends Error {
  readonly code?: string

  constructor(name: DataErrorName, message: string, options: ErrorOptions & { code?: string } = {}) {
    super(message, options)
    this.name = name
    this.code = options.code
  }
}
