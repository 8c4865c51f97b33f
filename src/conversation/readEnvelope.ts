/*
 * Checks a letter from the broker against tables of small predicates before the rest of the
 * program relies on its type. `readEnvelope` tests the sender, the time and then the message by
 * the rule for its type, and throws if one of them fails. What passes loses the sender's file path
 * and progress and is then decoded.
 */
import type { FileContent, MessageEnvelope, Person } from './MessageEnvelope'
import { MsgConstant } from './MsgConstant'
import { decoded } from './wire'

type Check = (value: unknown) => boolean
type Fields = Record<string, Check>

const text: Check = (value) => typeof value === 'string'
/**
 * Nothing is converted: '1' fails, and so do NaN and Infinity.
 */
const number: Check = (value) => Number.isFinite(value)
/**
 * A finite number can still be beyond what a Date holds: 8.64e15 milliseconds pass, 9e15 don't.
 */
const moment: Check = (value) => number(value) && !Number.isNaN(new Date(value as number).getTime())
const maybe =
  (check: Check): Check =>
  (value) =>
    value === undefined || check(value)
/**
 * Fields that aren't listed are let through unchecked; a listed one that is missing reaches its
 * check as undefined, which only `maybe` accepts.
 */
const has =
  (fields: Fields): Check =>
  (value) =>
    typeof value === 'object' &&
    value !== null &&
    Object.entries(fields).every(([name, isGood]) => isGood((value as Record<string, unknown>)[name]))
/**
 * An empty list passes. `satisfies` stops the build when `Person` gets a field that has no check
 * here.
 */
const people: Check = (value) =>
  Array.isArray(value) && value.every(has({ id: text, name: text } satisfies Record<keyof Person, Check>))

const file = has({ message: has({ fileName: text, fileSize: number }) })
const contents: Record<number, Check> = {
  [MsgConstant.MSG_PICTURE]: file,
  [MsgConstant.MSG_FILE]: file,
  [MsgConstant.MSG_MAP]: file,
  [MsgConstant.MSG_DATASET]: file,
  [MsgConstant.MSG_LAYER]: file,
  [MsgConstant.MSG_LOCATION]: has({ message: has({ message: text, longitude: number, latitude: number }) }),
  [MsgConstant.MSG_INVITE_COWORK]: has({ module: text, mapName: text, coworkId: text }),
}
/**
 * A type without a rule gives undefined, which the comparison with true turns into a refusal.
 */
const content: Check = (value) =>
  text(value) || contents[(value as { type: number } | undefined)?.type ?? 0]?.(value) === true

/** What pages and the map show of a cowork; the object itself is checked where it is taken over. */
const news = { type: number, caption: maybe(text), layerName: maybe(text) }
/**
 * Each entry is an earlier message in short, with its own sender and time, so one bad entry spoils
 * the whole list.
 */
const drawn: Check = (value) =>
  Array.isArray(value) &&
  value.every(has({ user: has({ id: text, name: text }), time: moment, message: has(news) }))
const coworkNote = has({
  ...news,
  ...{ members: maybe(people), drawn: maybe(drawn) },
  ...{ longitude: maybe(number), latitude: maybe(number) },
})

const messages: Record<number, Check> = {
  [MsgConstant.MSG_SINGLE]: content,
  [MsgConstant.MSG_GROUP]: content,
  [MsgConstant.MSG_COWORK]: coworkNote,
  [MsgConstant.MSG_ADD_FRIEND]: text,
  [MsgConstant.MSG_DEL_FRIEND]: text,
  [MsgConstant.MSG_ACCEPT_FRIEND]: text,
  [MsgConstant.MSG_REJECT]: text,
  [MsgConstant.MSG_MODIFY_GROUP_NAME]: has({ name: text }),
  [MsgConstant.MSG_CREATE_GROUP]: has({ oldMembers: people, newMembers: people }),
  [MsgConstant.MSG_REMOVE_MEMBER]: has({ members: people }),
  [MsgConstant.MSG_DISBAND_GROUP]: text,
}
const user = has({
  ...{ id: text, name: text, groupID: text },
  groupName: maybe(text),
})

/** What came from the broker, checked once and for all. It throws when that is no message that anybody could show. */
export function readEnvelope(letter: unknown): MessageEnvelope {
  // The cast proves nothing yet; the next line does the checking.
  const envelope = letter as MessageEnvelope
  // A type that isn't in the table yields undefined and is refused like a bad message.
  const isGood = user(envelope.user) && moment(envelope.time) && messages[envelope.type]?.(envelope.message)
  if (!isGood) throw new Error(`A message of the type ${envelope.type} is of no use`)
  return decoded(withoutSenderPath(envelope))
}

/** Where a file lies and how much of it is here, this device finds out by itself. */
function withoutSenderPath(envelope: MessageEnvelope): MessageEnvelope {
  const { message } = envelope as { message: unknown }
  // Goes by shape, not by type: whatever has a file name and a size is treated as a file, and all
  // else is returned untouched.
  if (!file(message)) return envelope
  const content = message as FileContent
  // The spread comes first so that the two resets win over what the sender wrote; the copies leave
  // the letter itself unchanged.
  const record = { ...content.message, filePath: '', progress: 0 }
  return { ...envelope, message: { ...content, message: record } } as MessageEnvelope
}
