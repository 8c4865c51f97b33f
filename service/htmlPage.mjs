import { langOf } from './language.mjs'

/** @type {Record<string, string>} */
const signs = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
export const escaped = (/** @type {string} */ text) => text.replace(/[&<>"]/g, (sign) => signs[sign] ?? sign)

/**
 * A small page of our own. It shows itself alone or within the application.
 * @param {import('node:http').ServerResponse} response
 * @param {{ title: string, language: import('./language.mjs').Language, style: string, body: string }} page
 * @param {string} [scripts] where its scripts come from
 */
export function givePage(response, { title, language, style, body }, scripts = "'none'", headers = {}) {
  response.writeHead(200, {
    'Content-Type': 'text/html; charset=utf-8',
    'Cache-Control': 'no-store',
    'X-Content-Type-Options': 'nosniff',
    'Content-Security-Policy': [
      `default-src 'none'; script-src ${scripts}; style-src 'self' 'unsafe-inline'; img-src 'self' data:`,
      "form-action 'self'; frame-ancestors 'self'; base-uri 'none'",
    ].join('; '),
    ...headers,
  })
  response.end(
    `<!doctype html><html lang="${langOf(language)}" dir="${language === 'AR' ? 'rtl' : 'ltr'}"><meta charset="utf-8">` +
      '<meta name="viewport" content="width=device-width, initial-scale=1">' +
      `<title>${escaped(title)}</title><style>${style}</style>${body}</html>`,
  )
}
