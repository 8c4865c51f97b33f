import { createHmac } from 'node:crypto'
import { isLongEnough } from '../accounts.mjs'
import { formOf, Refusal } from '../answers.mjs'
import { isSame } from '../codes.mjs'
import { countGuesses } from '../guesses.mjs'
import { givePage } from '../htmlPage.mjs'
import { isPlainName } from '../isPlainName.mjs'
import { languageOf } from '../language.mjs'
import { looksOf } from '../looksOf.mjs'
import { agreements } from './agreements.mjs'
import { formPage } from './formPage.mjs'
import { forms } from './forms.mjs'
import { styleOf } from './style.mjs'
import { words } from './words.mjs'

const hour = 3_600_000
/** Letters of an e-mail address or a number. Each search for somebody goes through those of all. */
const longestAddress = 254
/** They turn the letters after them around, so a name can look like any other. */
const turnsAround = /[\u202a-\u202e\u2066-\u2069]/

/**
 * The pages with which people register, log in and set a forgotten password anew. The team's code stands in for a text
 * message; whoever runs the service makes the codes for new passwords.
 * @typedef {import('./formPage.mjs').Outcome} Outcome
 * @typedef {import('node:http').IncomingMessage} Request
 * @param {{
 *   desk: ReturnType<typeof import('../accounts.mjs').accountDesk>,
 *   sessions: Awaited<ReturnType<typeof import('../sessions.mjs').sessionDesk>>,
 *   key: string, teamCode: () => string, addressOf: (request: Request) => string,
 * }} service
 */
export function signOnDesk({ desk, sessions, key, teamCode, addressOf }) {
  /** Of one person, and of all who share an address: an office does, and so does whoever guesses under many names. */
  const [mistakes, allMistakes] = [countGuesses(), countGuesses(30)]
  /** A form is good for some hours. */
  const ticket = (at = Date.now()) => `${at}.${createHmac('sha256', key).update(`form ${at}`).digest('hex')}`
  const isGood = (given = '') => {
    const at = Number(given.split('.')[0])
    return given === ticket(at) && Date.now() - at < 12 * hour
  }

  /** @type {Record<keyof typeof forms, (typed: Record<string, string>, request: Request) => Promise<Outcome>>} */
  const take = {
    async login({ username = '', password = '' }, request) {
      const who = await desk.logIn(username, password, request)
      if (who === 'wait') return { tip: 'wait' }
      if (who === 'wrong') return { tip: 'wrongLogin', field: 'password' }
      return { isDone: true, cookie: sessions.begin(who, request) }
    },

    async phoneregister({ nickname = '', email = '', phoneNumber = '', password = '', ...typed }, request) {
      if (typed._eventId_send) return { tip: 'teamCodeHint', field: 'SMSVerifyCode' }
      if (!nickname.trim() || !password)
        return { tip: 'missing', field: nickname.trim() ? 'password' : 'nickname' }
      if (!isPlainName(nickname.trim()) || !looksOf(nickname) || turnsAround.test(nickname))
        return { tip: 'badName', field: 'nickname' }
      if (!isLongEnough(password)) return { tip: 'shortPassword', field: 'password' }
      const address = addressOf(request)
      const person = `${address} ${looksOf(nickname)}`
      if (!mistakes.mayTry(person) || !allMistakes.mayTry(address))
        return { tip: 'wait', field: 'SMSVerifyCode' }
      if (!isSame(typed.SMSVerifyCode?.replace(/\s/g, '') ?? '', teamCode()))
        return { tip: 'wrongTeamCode', field: 'SMSVerifyCode' }
      mistakes.forgive(person)
      allMistakes.forgive(address)
      if ([email, phoneNumber].some(({ length }) => length > longestAddress))
        throw new Refusal(400, 'This is no e-mail address or number')
      const names = { nickname: nickname.trim(), email: email.trim(), phoneNumber: phoneNumber.trim() }
      const outcome = await desk.register({ ...names, password })
      return outcome === 'registered' ? { isDone: true } : { tip: outcome, field: 'nickname' }
    },

    async password({ username = '', code = '', password = '' }, request) {
      if (!password) return { tip: 'missing', field: 'password' }
      if (!isLongEnough(password)) return { tip: 'shortPassword', field: 'password' }
      const outcome = await desk.changePassword(username, code, password, request)
      if (outcome === 'changed') return { isDone: true }
      return { tip: outcome === 'wait' ? 'wait' : 'wrongOneTimeCode', field: 'code' }
    },
  }

  /**
   * @param {Request} request
   * @param {import('node:http').ServerResponse} response
   * @param {string} page
   */
  return async (request, response, page) => {
    const style = styleOf(request)
    const agreement = Object.hasOwn(agreements, page) && agreements[page]
    if (agreement) return givePage(response, { ...agreement, style })
    if (!Object.hasOwn(forms, page)) throw new Refusal(404, 'not found')
    const name = /** @type {keyof typeof forms} */ (page)
    const language = languageOf(request)
    const typed = request.method === 'POST' ? await formOf(request) : {}
    /** @type {Outcome} */
    const untouched = request.method === 'POST' ? { tip: 'tooOld' } : {}
    const outcome = isGood(typed.execution) ? await take[name](typed, request) : untouched
    const body = formPage(forms[name], language, ticket(), typed, outcome)
    const headers = outcome.cookie ? { 'Set-Cookie': outcome.cookie } : {}
    givePage(
      response,
      { title: words[language][forms[name].title], language, style, body },
      undefined,
      headers,
    )
  }
}
