import drawings from './drawings.json'
import { type OwnDrawing, ownDrawings } from './ownDrawings'
import { scenes } from './scenes'

/** What an `Image` takes as its source. */
export interface Picture {
  uri: string
}

const INK = '#2d2d2f'

/** One colour each. `rim` and `halo` add an edge, for pictures that lie on a map or a camera image. */
const looks: Record<string, { colour: string; edge?: string }> = {
  ink: { colour: INK },
  white: { colour: '#ffffff' },
  grey: { colour: '#a0a0a0' },
  blue: { colour: '#2f6fde' },
  green: { colour: '#2e9e4f' },
  red: { colour: '#e0452f' },
  gold: { colour: '#f5a300' },
  rim: { colour: INK, edge: '#ffffff' },
  halo: { colour: '#ffffff', edge: '#00000099' },
}

/** Grounds of the white pictures named "white-on-…". */
const grounds: Record<string, string> = {
  blue: '#2f6fde',
  green: '#2e9e4f',
  teal: '#12897c',
  red: '#d9452f',
  orange: '#e8740c',
  gold: '#c98a00',
  purple: '#7a55d6',
  pink: '#d6468a',
  slate: '#5b6b80',
}

function ownMarkup({ line, solid, soft, letters }: OwnDrawing, colour: string) {
  return [
    soft && `<path d="${soft}" fill-opacity=".35" fill-rule="evenodd"/>`,
    solid && `<path d="${solid}" fill-rule="evenodd"/>`,
    line &&
      `<path d="${line}" fill="none" stroke="${colour}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`,
    letters &&
      // Letters of other fonts are wider.
      `<text x="12" y="21.5" ${letters.length > 3 ? 'textLength="23" lengthAdjust="spacingAndGlyphs" ' : ''}font-family="Arial,Helvetica,sans-serif" font-weight="700" font-size="9" text-anchor="middle">${letters}</text>`,
  ]
    .filter(Boolean)
    .join('')
}

/** On a grid of 24 × 24. */
function markupOf(name: string, colour: string) {
  if (name.startsWith('own:'))
    return ownMarkup(ownDrawings[name.slice(4) as keyof typeof ownDrawings], colour)
  const path = `<path d="${drawings[name as keyof typeof drawings]}"/>`
  // Letters of a font stand on a line and count upwards.
  return name.startsWith('gis:') ? `<g transform="matrix(.022 0 0 -.022 1 18.6)">${path}</g>` : path
}

const svg = (width: number, height: number, viewBox: string, markup: string, fit = ''): Picture => ({
  uri: `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${viewBox}"${fit}>${markup}</svg>`,
  )}`,
})

function iconPicture(name: string, look: string): Picture {
  const ground = look.startsWith('white-on-') && grounds[look.slice('white-on-'.length)]
  if (ground) {
    const inside = `<g fill="#fff" transform="translate(4.2 4.2) scale(.65)">${markupOf(name, '#fff')}</g>`
    return svg(
      96,
      96,
      '0 0 24 24',
      `<rect fill="${ground}" x="1" y="1" width="22" height="22" rx="6"/>${inside}`,
    )
  }
  const { colour, edge } = looks[look]!
  const drawing = markupOf(name, colour)
  const edged = edge
    ? `<g fill="${edge}" stroke="${edge}" stroke-width="2.5" stroke-linejoin="round">${markupOf(name, edge)}</g>`
    : ''
  return svg(96, 96, edge ? '-1 -1 26 26' : '0 0 24 24', `${edged}<g fill="${colour}">${drawing}</g>`)
}

function scenePicture(name: string): Picture {
  const { width, height, markup } = scenes[name as keyof typeof scenes]
  return svg(width, height, `0 0 ${width} ${height}`, markup)
}

const drawn = new Map<string, Picture>()

/**
 * A drawing and its look ("magnify grey"); `ink` is the look of those that name none.
 * The same text answers the same record, so that a view sees that its picture hasn't changed.
 */
export function picture(text: string, ink = 'ink'): Picture {
  const description = text.includes(' ') ? text : `${text} ${ink}`
  const known = drawn.get(description)
  if (known) return known
  const [name = '', look = ''] = description.split(' ')
  const made = name.startsWith('scene:') ? scenePicture(name.slice('scene:'.length)) : iconPicture(name, look)
  drawn.set(description, made)
  return made
}

/** The preview of a colour scheme: a running ramp, or one band for each colour. */
export function rampPicture(colours: readonly string[], isSmooth: boolean): Picture {
  const width = 240
  const step = width / colours.length
  const stops = colours.map(
    (colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`,
  )
  const bands = colours.map(
    (colour, i) => `<path fill="${colour}" d="M${i * step} 0h${step + 0.5}v24h${-step - 0.5}z"/>`,
  )
  const smooth = `<linearGradient id="r">${stops.join('')}</linearGradient><path fill="url(#r)" d="M0 0h${width}v24H0z"/>`
  const stretched = ' preserveAspectRatio="none"'
  return svg(width, 24, `0 0 ${width} 24`, isSmooth ? smooth : bands.join(''), stretched)
}
