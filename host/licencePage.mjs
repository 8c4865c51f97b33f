import { escaped } from '../service/htmlPage.mjs'

const style = `
:root { color-scheme: light; }
body { margin: 0 auto; max-width: 44rem; padding: 1.25rem 1.25rem 3rem; font: 1.0625rem/1.6 -apple-system, 'Segoe UI', Roboto, Helvetica, Arial, sans-serif; color: #181818; background: #fff; overflow-wrap: anywhere; }
h2 { margin: 1.5rem 0 .3rem; font-size: 1.125rem; color: #1f3b63; }
p { margin: .4rem 0 .8rem; }
details { border-bottom: 1px solid #e4e4e4; }
summary { padding: .55rem 0; cursor: pointer; }
small { color: #505050; }
pre { margin: 0 0 1rem; font: inherit; font-size: .875rem; white-space: pre-line; }
`

/**
 * @typedef {{ name: string, version?: string, license?: string, sources?: string, text: string }} Licence
 * @param {{ packages: Licence[], data: string[], shared: Licence[] }} content `data` holds paragraphs
 */
export function writeLicencePage({ packages, data, shared }) {
  const paragraphs = data.flatMap((text) => text.split(/\n{2,}/)).map((text) => `<p>${escaped(text)}</p>`)
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Licenses</title>
<style>${style}</style>
<h2>Software</h2>
${packages.map(fold).join('\n')}
<h2>Models, pictures and data</h2>
${paragraphs.join('\n')}
<h2>Texts that several of them share</h2>
${shared.map(fold).join('\n')}
</html>
`
}

/** These texts are broken for wide screens: a long line goes on in the next one, unless that is an item or a holder. */
const unwrapped = (/** @type {string} */ text) =>
  text.replace(
    /(?<=[^\n]{50})[ \t]*\r?\n(?=[ \t>]*(?!copyright|\(c\)|https?:|\(?\w{1,2}[.)] )[\w"'“(])[ \t>]*/gi,
    ' ',
  )

function fold(/** @type {Licence} */ { name, version = '', license = '', sources, text }) {
  const address = sources ? `<p><small>Sources: ${escaped(sources)}</small></p>` : ''
  return `<details><summary>${escaped(name)} <small>${escaped(`${version} ${license}`)}</small></summary>${address}<pre>${escaped(unwrapped(text))}</pre></details>`
}
