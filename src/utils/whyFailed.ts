/** What the engine, the device or a server says of something that failed, in the user's words. */
import type { LostData } from '@/bridge/EngineBridge'
import { filled, words } from '@/language'
import { nothingToImport } from './DataImportUtils/kindsTaken'
import { isolated } from './isolated'
import { Toast } from './toast'
import { whyNotOnline } from './whyNotOnline'

type Failure = Error & { code?: string }

/** Milliseconds for a reason that takes some lines, and for each sign of a longer one. */
const readingTime = 8000
const readingTimeOfSign = 40

/** `reason` also tells what is still missing after a success. */
export function showOutcome(title: string, reason: string): void {
  const duration = Math.max(readingTime, reason.length * readingTimeOfSign)
  if (reason) Toast.show(title ? `${title}\n${reason}` : reason, { duration })
  else Toast.show(title)
}

/** After a success: what was to have a taken name got another one, by which it is found. Empty when it has its own. */
export const renamed = (wanted: string, name: string): string =>
  ['', name].includes(wanted.trim()) ? '' : `${words().Application.NAMED_INSTEAD} ${isolated(name)}`

/** Of whatever a button did. Empty when all that is known is that it failed. */
export const whyFailed = (error: unknown): string =>
  error instanceof Object ? whyNotKept(error) || whyNotOnline(error) : ''

/** Says `failure`, and why where that is known. The log has the reason in any case, and whose it is. */
export function tellFailure(failure: string, error: unknown, reason = whyFailed(error)): void {
  console.warn(failure, error)
  showOutcome(failure, reason)
}

/**
 * Whether `work` did what was asked; when not, the user hears `failure`. What answers false by itself gives no reason, so its
 * caller says in `refusal` what that means.
 */
export async function succeeds(work: Promise<unknown>, failure: string, refusal = ''): Promise<boolean> {
  try {
    if (await work) return true
    showOutcome(failure, refusal)
  } catch (error) {
    tellFailure(failure, error)
  }
  return false
}

export function whyNotImported(error: unknown): string {
  const { Application } = words()
  const { name, code = '' } = error as Failure
  const reasons: Record<string, string> = {
    ...usualReasons(),
    UnknownPacking: Application.PACKING_UNKNOWN,
    // The name stands apart from its surroundings in a text that runs the other way.
    PartMissing: `${Application.PART_MISSING} \u2068${code}\u2069`,
    NeedsRoom: `${Application.PICTURE_NEEDS_ROOM} \u2068${code}\u2069`,
    LabelsMissing: `${Application.LABELS_MISSING} \u2068${code}\u2069`,
    Damaged: Application.FILE_UNREADABLE,
    WrongKind: Application.FILE_UNREADABLE,
    Empty: Application.NO_DATA,
    OfNoUse: nothingToImport(),
  }
  const obstacles: Record<string, string> = {
    'other-drawing': Application.DRAWING_UNREADABLE,
    bodies: Application.BODIES_UNREADABLE,
    'broken-places': Application.COORDINATES_BROKEN,
    'too-long': Application.GEOJSON_TOO_LARGE,
    'many-fields': Application.TOO_MANY_FIELDS,
  }
  if (name === 'Untaken') return obstacles[code] ?? ''
  if (code === 'locked-archive') return Application.ARCHIVE_LOCKED
  if (code === 'unknown-archive') return Application.ARCHIVE_UNKNOWN
  if (['too-large', 'damaged', 'unsafe-archive'].includes(code)) return Application.BAD_ARCHIVE
  if (code === 'bad-name') return Application.UNSAFE_NAME
  return reasons[name] ?? whyFailed(error)
}

export function whyNotExported(error: unknown): string {
  const { Application } = words()
  const { name, code = '' } = error as Failure
  const misfits: Record<string, string> = {
    'mixed-shapes': Application.FORMAT_ONE_SHAPE,
    regions: Application.FORMAT_NO_REGIONS,
    'no-shapes': Application.FORMAT_NEEDS_SHAPES,
    'long-text': Application.FORMAT_SHORT_TEXTS,
    'this-kind': Application.FORMAT_OF_OTHERS,
  }
  return (name === 'NoPlace' ? misfits[code] : usualReasons()[name]) ?? ''
}

/** What shapes had that isn't in the file, for want of a place there; empty when all is. */
export function notExported(dimensions: readonly string[]): string {
  const { Application } = words()
  const names: Record<string, string> = {
    heights: Application.SHAPE_HEIGHTS,
    measures: Application.SHAPE_MEASURES,
    moments: Application.SHAPE_MOMENTS,
    media: Application.SHAPE_MEDIA,
    places: Application.SHAPE_PLACES,
  }
  return dimensions.length === 0
    ? ''
    : [Application.FORMAT_LEAVES_OUT, ...dimensions.map((each) => names[each])].join('\n')
}

/** What a file held that an import had to leave out. */
export function notImported({ objects, values }: LostData): string {
  const { PLACES_LEFT_OUT, POINT_VALUES_LEFT_OUT } = words().Application
  return [
    objects > 0 && filled(PLACES_LEFT_OUT, { count: objects }),
    values.length > 0 && filled(POINT_VALUES_LEFT_OUT, { names: values.map(isolated).join(', ') }),
  ]
    .filter(Boolean)
    .join('\n')
}

/** Of what the application writes itself, be it a file or an object. */
export function whyNotKept(error: unknown): string {
  const { DEVICE_FULL, DEVICE_SILENT } = words().Application
  const { name, code = '' } = error as Failure
  const reasons: Record<string, string> = { 'no-room': DEVICE_FULL, 'no-answer': DEVICE_SILENT }
  return reasons[code] ?? usualReasons()[name] ?? ''
}

/** Of a file of the device that is to be opened or taken in. */
export function whyNotRead(error: unknown): string {
  const { FILE_GONE, FILE_UNREADABLE } = words().Application
  const { name, code } = Object(error) as Failure
  if (name === 'Damaged') return FILE_UNREADABLE
  return code === 'not-found' ? FILE_GONE : whyFailed(error)
}

/** Data without a coordinate system lie where their numbers say. */
export const unplaced = () => `${words().Application.UNPLACED} \u2068${words().Profile.SET_PROJECTION}\u2069`

/** A plan may also be drawn in numbers of its own, which no system knows. */
export const unplacedPlan = () => `${unplaced()}, \u2068${words().Analyst_Modules.REGISTRATION_CREATE}\u2069`

/** Of what was drawn on the map, which may be such a plan. Its dataset may have been deleted meanwhile. */
export function whyNotDrawn(error: unknown): string {
  const reasons: Record<string, () => string> = {
    Unplaced: unplacedPlan,
    NotFound: () => words().Application.DATA_DELETED,
  }
  return reasons[(error as Failure).name]?.() ?? whyFailed(error)
}

export const usualReasons = (): Record<string, string> => ({
  NotFetched: words().Prompt.NO_NETWORK,
  BadName: words().Prompt.INVALID_DATASET_NAME,
  NoRoom: words().Application.DEVICE_FULL,
  QuotaExceededError: words().Application.DEVICE_FULL,
  ReadOnly: words().Application.DATA_LOCKED,
  Exists: words().Application.NAME_TAKEN,
  NotFound: words().Application.NEEDED_GONE,
  Unplaced: unplaced(),
})
