import { MsgConstant } from './MsgConstant.js'

/** @typedef {{ title: string, text: string }} Notice */

/**
 * What a device shows of a letter outside the application: texts and places, in one line. A team's service reads this
 * here, too.
 * @param {import('./MessageEnvelope').MessageEnvelope} envelope
 * @returns {Notice | undefined}
 */
export function noticeOf({ type, user, message }) {
  if (type !== MsgConstant.MSG_SINGLE && type !== MsgConstant.MSG_GROUP) return undefined
  const said = words(/** @type {import('./MessageEnvelope').ChatContent} */ (message))
  // A service can't be sure of what it is given.
  const text = typeof said === 'string' ? said.replace(/[\r\n]/g, '') : ''
  if (!text) return undefined
  return type === MsgConstant.MSG_GROUP
    ? { title: user.groupName ?? '', text: `${user.name}: ${text}` }
    : { title: user.name, text }
}

/** @param {import('./MessageEnvelope').ChatContent} content */
function words(content) {
  if (typeof content === 'string') return content
  return content?.type === MsgConstant.MSG_LOCATION ? content.message?.message : undefined
}
