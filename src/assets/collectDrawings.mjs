/**
 * Copies the drawings that the icon tables name out of the icon sets into `drawings.json`.
 * After naming a new one in a table: `node src/assets/collectDrawings.mjs`
 */
import { readFileSync, writeFileSync } from 'node:fs'

/** @param {string} path */
const read = (path) => readFileSync(new URL(path, import.meta.url), 'utf8')
const modules = '../../node_modules'

const gisFont = read(`${modules}/font-gis/fonts/font-gis.svg`)

/**
 * @param {string} text
 * @param {RegExp} pattern
 */
function outline(text, pattern) {
  const found = text.match(pattern)?.[1]
  if (!found) throw new Error(`No drawing matches ${pattern}`)
  return found
}

/** @type {Record<string, (name: string) => string>} */
const sets = {
  mdi: (name) => outline(read(`${modules}/@mdi/svg/svg/${name}.svg`), / d="([^"]+)"/),
  // A grid of 1,000 units: whole numbers are exact enough.
  gis: (name) =>
    outline(gisFont, new RegExp(`glyph-name="${name}"[^>]*? d="([^"]+)"`)).replace(/-?\d+\.\d+/g, (number) =>
      String(Math.round(Number(number))),
    ),
}

/** @type {Record<string, string>} */
const drawings = {}
for (const table of ['light', 'public', 'tool']) {
  for (const [, set = 'mdi', name = ''] of read(`${table}Icons.json`).matchAll(/": "(?:(\w+):)?([\w-]+)/g)) {
    const draw = sets[set]
    if (draw) drawings[set === 'mdi' ? name : `${set}:${name}`] = draw(name)
  }
}
const sorted = Object.fromEntries(Object.entries(drawings).sort(([a], [b]) => (a < b ? -1 : 1)))
writeFileSync(new URL('drawings.json', import.meta.url), `${JSON.stringify(sorted, null, 2)}\n`)
