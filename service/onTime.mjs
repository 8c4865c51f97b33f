import { MsgConstant } from '../src/conversation/MsgConstant.js'

/** So far clocks may go wrong, in milliseconds. */
const tolerance = 5 * 60_000

/**
 * These need their sender's time as it is: a device knows its own login by it, and those who work on one map go by the clock
 * that is furthest ahead.
 * @type {number[]}
 */
const counting = [MsgConstant.MSG_LOGOUT, MsgConstant.MSG_COWORK]

/**
 * A letter from a device whose clock lies ahead gets our time: conversations are listed by it, and this one would stay on top
 * of all others for good.
 * @param {string} text
 */
export function onTime(text, now = Date.now()) {
  const envelope = JSON.parse(text)
  if (!(envelope.time > now + tolerance) || counting.includes(envelope.type)) return text
  return JSON.stringify({ ...envelope, time: now - (now % 1000) })
}
