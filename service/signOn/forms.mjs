/**
 * One field of a form. Codes are typed on the keypad of a phone.
 * @typedef {{
 *   name: string, label: Word, kind: 'text' | 'email' | 'tel' | 'password' | 'code', fill: string, hint?: Word,
 *   isOptional?: boolean,
 * }} Field `fill`: what the browser knows it as
 * @typedef {keyof import('./words.mjs').Words} Word
 * @typedef {{ title: Word, done: Word, event: string, fields: Field[], links?: [Word, string][] }} Form
 */

/** @type {Record<'login' | 'phoneregister' | 'password', Form>} */
export const forms = {
  login: {
    ...{ title: 'logIn', done: 'loggedIn', event: '_eventId' },
    fields: [
      { name: 'username', label: 'anyName', kind: 'text', fill: 'username' },
      { name: 'password', label: 'password', kind: 'password', fill: 'current-password' },
    ],
    links: [
      ['forgotten', 'password'],
      ['register', 'phoneregister'],
    ],
  },
  phoneregister: {
    ...{ title: 'register', done: 'registered', event: '_eventId_register' },
    fields: [
      { name: 'nickname', label: 'username', kind: 'text', fill: 'username' },
      { name: 'password', label: 'password', kind: 'password', fill: 'new-password', hint: 'shortPassword' },
      { name: 'email', label: 'email', kind: 'email', fill: 'email', isOptional: true },
      { name: 'phoneNumber', label: 'phone', kind: 'tel', fill: 'tel', isOptional: true },
      { name: 'SMSVerifyCode', label: 'teamCode', kind: 'code', fill: 'off', hint: 'teamCodeHint' },
    ],
  },
  password: {
    ...{ title: 'resetPassword', done: 'passwordChanged', event: '_eventId' },
    fields: [
      { name: 'username', label: 'anyName', kind: 'text', fill: 'username' },
      { name: 'code', label: 'oneTimeCode', kind: 'code', fill: 'one-time-code', hint: 'oneTimeCodeHint' },
      {
        name: 'password',
        label: 'newPassword',
        kind: 'password',
        fill: 'new-password',
        hint: 'shortPassword',
      },
    ],
  },
}
