import { createHmac } from 'node:crypto'
import { formOf } from './answers.mjs'

const hour = 3_600_000

/**
 * The forms with which people register and log in. Registration wants the team's code, which stands in for a text message.
 * @param {ReturnType<typeof import('./accounts.mjs').accountDesk>} desk
 * @param {string} key
 * @param {string} code
 */
export function signOnDesk(desk, key, code) {
  /** A form is good for an hour. */
  const ticket = (at = Date.now()) => `${at}.${createHmac('sha256', key).update(`form ${at}`).digest('hex')}`
  const isGood = (/** @type {string} */ given = '') => {
    const at = Number(given.split('.')[0])
    return given === ticket(at) && Date.now() - at < hour
  }

  /** @param {import('node:http').ServerResponse} response */
  const page = (response, tip = '', headers = {}) =>
    response
      .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store', ...headers })
      .end(
        `<!doctype html><form method="post"><input name="lt" value=""><input name="execution" value="${ticket()}">` +
          '<input name="_eventId" value="submit"><input name="_eventId_send" value="send">' +
          `<input name="_eventId_register" value="register"></form><div class="sso_tip_block">${tip}</div>`,
      )

  /**
   * @param {import('node:http').IncomingMessage} request
   * @param {import('node:http').ServerResponse} response
   */
  return async (request, response) => {
    if (request.method === 'GET') return page(response)
    const form = await formOf(request)
    if (!isGood(form.execution)) return page(response, 'Please try again')
    if (new URL(request.url ?? '', 'http://localhost').pathname.endsWith('/login')) {
      const who = await desk.logIn(form.username ?? '', form.password ?? '', request)
      if (typeof who === 'string')
        return page(response, who === 'wait' ? 'Please wait a moment' : '用户名或用户密码错误')
      return page(response, '', { 'Set-Cookie': desk.session(who.id) })
    }
    if (form._eventId_send) return page(response, 'Ask whoever runs this service for the code of your team')
    if (form.SMSVerifyCode !== code) return page(response, 'This is not the code of the team')
    const { nickname = '', email = '', phoneNumber = '', password = '' } = form
    const isNew = nickname && password && (await desk.register({ nickname, email, phoneNumber, password }))
    return page(response, isNew ? '' : 'This name is taken')
  }
}
