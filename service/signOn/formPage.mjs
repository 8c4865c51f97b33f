import { escaped } from '../htmlPage.mjs'
import { words as allWords } from './words.mjs'

/**
 * What became of a form that was sent: `tip` says why it wasn't taken, `field` where to mend it.
 * @typedef {{ tip?: import('./forms.mjs').Word, field?: string, isDone?: boolean, cookie?: string }} Outcome
 */

/**
 * A form for people. The application also reads it and fills it in itself: it needs the hidden fields, and takes an empty
 * element of the class `sso_tip_block` for success.
 * @param {import('./forms.mjs').Form} form
 * @param {import('../language.mjs').Language} language
 * @param {string} ticket
 * @param {Record<string, string>} typed
 * @param {Outcome} outcome
 */
export function formPage(form, language, ticket, typed, { tip, field, isDone }) {
  const { title, done, event, fields, links = [] } = form
  const words = allWords[language]
  const hidden = (/** @type {string} */ name, value = '') =>
    `<input type="hidden" name="${name}" value="${value}">`
  const block = (text = '') => `<span class="sso_tip_block">${text}</span>`
  const ours = hidden('lt') + hidden('execution', ticket)
  const heading = `<h1>${words[title]}</h1>`
  if (isDone) return `${heading}<p class="done" role="status">${words[done]}</p>${block()}${ours}`

  // This failure the application knows by its text, and says it in its own words.
  const isKnown = tip === 'wrongLogin'
  const alert =
    tip && `<p id="tip" class="alert" role="alert">${isKnown ? words[tip] : block(words[tip])}</p>`
  const faulty = field ?? (tip && fields[0]?.name)
  const rows = fields.map(({ name, label, kind, fill, hint: usual, isOptional }) => {
    const hint = usual === tip ? undefined : usual
    const isFaulty = name === faulty
    const notes = [isFaulty && 'tip', hint && `${name}-hint`].filter(Boolean).join(' ')
    const value = kind === 'password' || kind === 'code' ? '' : escaped(typed[name] ?? '')
    return [
      `<label for="${name}">${words[label]}${isOptional ? ` <small>(${words.optional})</small>` : ''}</label>`,
      `<input id="${name}" name="${name}" type="${kind === 'code' ? 'text' : kind}" value="${value}" autocomplete="${fill}"`,
      ' autocapitalize="none" spellcheck="false"',
      kind === 'code' ? ' inputmode="numeric"' : '',
      isOptional ? '' : ' required',
      notes && ` aria-describedby="${notes}"`,
      isFaulty ? ' aria-invalid="true" autofocus' : '',
      '>',
      hint ? `<p class="hint" id="${name}-hint">${words[hint]}</p>` : '',
    ].join('')
  })
  const agreement = `<a href="${language === 'CN' ? 'agreement.html' : 'agreement_en.html'}">${words.agreementLink}</a>`
  return [
    heading,
    alert ?? block(),
    isKnown ? `<p hidden>${block('account not exist or password error')}</p>` : '',
    `<form method="post">${ours}${rows.join('')}`,
    event === '_eventId_register' ? `<p class="hint below">${words.agreement} ${agreement}</p>` : '',
    `<input type="submit" name="${event}" value="${words[title]}"></form>`,
    // Outside of the form: only the application asks for a code by itself.
    event === '_eventId_register' ? hidden('_eventId_send', 'send') : '',
    ...links.map(
      ([word, page]) => `<p class="below"><a href="${page}?language=${language}">${words[word]}</a></p>`,
    ),
  ].join('')
}
