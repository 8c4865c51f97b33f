/*
 * Builds the HTML page that shows one published map and hands out the scripts and style sheet
 * which that page loads. The map's data travel inside the page, as JSON in the `data-map`
 * attribute, and `showMap.js` reads them there in the browser. It needs the global `ol`, so the
 * script `ol.js` has to stand before it. The file names in the page's addresses are the keys of
 * `parts` and must change together with them.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'
import { Refusal } from '../answers.mjs'
import { escaped, givePage } from '../htmlPage.mjs'
import { languageOf } from '../language.mjs'

const find = createRequire(import.meta.url).resolve
/** What the page loads, by its name beside it. */
const parts = new Map([
  ['ol.js', ['text/javascript', find('ol/dist/ol.js')]],
  ['ol.css', ['text/css', find('ol/ol.css')]],
  ['showMap.js', ['text/javascript', fileURLToPath(new URL('showMap.js', import.meta.url))]],
])

/** @type {Record<import('../language.mjs').Language, [closer: string, farther: string]>} */
const buttons = {
  EN: ['Zoom in', 'Zoom out'],
  CN: ['放大', '缩小'],
  TR: ['Yakınlaştır', 'Uzaklaştır'],
  JA: ['拡大', '縮小'],
  FR: ['Zoom avant', 'Zoom arrière'],
  AR: ['تكبير', 'تصغير'],
}

const style = `
html, body, #map { height: 100%; margin: 0; background: #f2f3f5; }
.ol-control button { width: 2.75rem; height: 2.75rem; font-size: 1.5rem; }
.ol-scale-line { font: 12px sans-serif; }
`

/**
 * A published map to look around in.
 * @param {import('../service.mjs').Call} call
 * @param {import('./readMaps.mjs').BroughtMap} map
 * @param {string} picture its address
 */
export function mapPage({ request, response }, { name, bounds }, picture) {
  const language = languageOf(request)
  const [closer, farther] = buttons[language]
  // JSON leaves out `bounds` when it is undefined, and `showMap.js` then shows the picture without
  // a place on earth.
  const told = { name, picture, bounds, closer, farther }
  givePage(
    response,
    {
      ...{ title: name, language, style },
      body: [
        '<link rel="stylesheet" href="/online/web/map/ol.css">',
        `<div id="map" tabindex="0" role="img" aria-label="${escaped(name)}" data-map="${escaped(JSON.stringify(told))}"></div>`,
        '<script src="/online/web/map/ol.js"></script><script src="/online/web/map/showMap.js"></script>',
      ].join(''),
    },
    "'self'",
  )
}

/** @param {import('../service.mjs').Call} call */
export async function mapPagePart({ response, part }) {
  // The name is only looked up, never joined to a path: `ol.css` finds its pair, any other name
  // gives an empty list and so a 404.
  const [type, file] = parts.get(part) ?? []
  if (!file) throw new Refusal(404, 'not found')
  const content = await readFile(file)
  response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'max-age=86400' }).end(content)
}
