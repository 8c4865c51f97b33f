import { OMessageService } from '@/bridge/EngineBridge'
import { longestLetter } from '@/platform/limits'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { MessageQueueAdmin } from '@/utils/MessageQueueAdmin'
import { me, onlineUser } from './currentUser'
import { messageService } from './messageService'
import { type CoworkLetter, sendLetter } from './sendToCowork'

/** Something that the broker has to hear of a cowork, in its turn: a letter or, without one, that the user has left. */
type Owed = { userId: string; coworkId: string } & Partial<CoworkLetter>

/** Characters. */
const roomForSender = 1000
/** Milliseconds until the second try in a dead spot; the next ones come ever more seldom. */
const firstPause = 3000
const longestPause = 30_000

/** It outlives the page, each under a number. */
const records = browserKeyValueStore('owedToCowork')

let last = 0
let reading: Promise<Map<string, Owed>> | undefined
let sending: Promise<boolean> | undefined
let again: ReturnType<typeof setTimeout> | undefined
let pause = firstPause

async function read(): Promise<Map<string, Owed>> {
  const kept = new Map<string, Owed>()
  try {
    for (const key of (await records.keys()).sort()) kept.set(key, (await records.get<Owed>(key))!)
  } catch (error) {
    console.warn(`What was owed to a cowork can't be read: ${error}`)
  }
  last = Number([...kept.keys()].at(-1) ?? 0)
  return kept
}

function allOwed(): Promise<Map<string, Owed>> {
  reading ??= read()
  return reading
}

async function keep(owed: Owed): Promise<void> {
  const all = await allOwed()
  const key = String(++last).padStart(12, '0')
  all.set(key, owed)
  await records
    .set(key, owed)
    .catch((error) => console.warn(`It only goes out while this page lives: ${error}`))
}

async function drop(key: string): Promise<void> {
  ;(await allOwed()).delete(key)
  await records.remove(key).catch((error) => console.warn(`It will go out again: ${error}`))
}

/**
 * Keeps a letter until the broker has it, whatever becomes of the network and of this page. False for one that is too long:
 * it would hold up all others for ever.
 */
export async function oweLetter(letter: CoworkLetter): Promise<boolean> {
  const room = longestLetter - roomForSender
  if (JSON.stringify(letter).length > room) return false
  await keep({ ...letter, userId: me().userId })
  void sendOwed()
  return true
}

/** The user has left a cowork: the broker hears of it after all that was done there. */
export const oweLeaving = (userId: string, coworkId: string): Promise<void> => keep({ userId, coworkId })

/** The user is back before the broker has heard of the leaving. */
export async function forgetLeaving(coworkId: string): Promise<void> {
  for (const [key, owed] of await allOwed()) if (owed.coworkId === coworkId && !owed.message) await drop(key)
}

/** Sends what is owed, in its order. False when something is left: it is tried again soon. */
export function sendOwed(): Promise<boolean> {
  clearTimeout(again)
  sending ??= sendAll().catch((error) => {
    console.warn(`Something is still owed to a cowork: ${error}`)
    return later()
  })
  return sending
}

function later(): boolean {
  sending = undefined
  again = setTimeout(sendOwed, pause)
  pause = Math.min(pause * 1.5, longestPause)
  return false
}

async function sendAll(): Promise<boolean> {
  const all = await allOwed()
  const first = () => [...all].find(([, { userId }]) => userId === onlineUser()?.userId)
  if (first()) await messageService.reach()
  for (let next = first(); next; next = first()) {
    const [key, owed] = next
    if (!(await isSent(owed)) && !(await isOver(owed))) return later()
    await drop(key)
    pause = firstPause
  }
  sending = undefined
  return true
}

async function isSent({ userId, coworkId, message, time = 0, to }: Owed): Promise<boolean> {
  if (message) return sendLetter({ coworkId, message, time, to })
  return (await OMessageService.exitSession(userId, coworkId).catch(() => false)) === true
}

/** Whoever no longer belongs to the cowork can't tell its members anything. */
async function isOver({ userId, coworkId }: Owed): Promise<boolean> {
  const sessions = await MessageQueueAdmin.sessionsOf(userId)
  return sessions !== undefined && !sessions.includes(coworkId)
}
