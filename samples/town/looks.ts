/*
 * Describes how the town's map looks: a tree of groups and layers, the uppermost first, and the
 * settings that go with it. Each layer is made by one function, which lays a short Look over the
 * usual style and fills in the rest. Helpers build on it for datasets that are split by the value
 * of a field, and for roads, which need two layers each. The tree is built when the module loads,
 * and the order of the calls matters, since layer names are numbered as they are given out.
 */
import { type DatasetKind, DatasetType } from '@/engine/codes/DatasetType'
import { defaultStyle } from '@/engine/document/defaultStyle'
import { newMap } from '@/engine/document/newMap'
import type { FillStyle, LineStyle, MarkerStyle, TextStyle } from '@/engine/document/style'
import type { LayerGroup, MapLayer, MapSettings, VectorLayer } from '@/engine/document/types'

/**
 * Says only how a layer differs from the usual one; what is left out falls back to defaults in the
 * function below.
 */
interface Look {
  /** Fill of regions, colour of lines and points. */
  color?: string
  /**
   * Read for regions only. A region without it gets null as the colour of its line.
   */
  border?: string
  /**
   * These parts are laid on last, so a colour or width given in them wins over the general one.
   */
  marker?: Partial<MarkerStyle>
  line?: Partial<LineStyle>
  fill?: Partial<FillStyle>
  text?: Partial<TextStyle>
  /** Greatest and least N of "1:N". */
  until?: number
  /**
   * Used together with the limit above, this bounds a layer on both sides: lanes, from 3500 until
   * 25,000, show between 1:3500 and 1:25,000. A limit left out becomes 0.
   */
  from?: number
  /**
   * A condition on the dataset's fields, such as class = 'main'. Left out, it becomes an empty
   * text.
   */
  filter?: string
  visible?: boolean
}

const { POINT, LINE, REGION, TEXT } = DatasetType
/**
 * What layers and groups have in common. Both spread it first and then set their own values over
 * it.
 */
const shown = { visible: true, minScale: 0, maxScale: 0, opacity: 1 }
/**
 * How many layers each dataset has so far. It lives as long as the module, so every call of layer
 * counts on from the ones before.
 */
const names = new Map<string, number>()

/**
 * Each part of the style is put together in the same order: the usual style, then the look's
 * colour, then the look's own part. Changing that order would let the defaults win.
 */
export function layer(dataset: string, type: DatasetKind, caption: string, look: Look): VectorLayer {
  const usual = defaultStyle(0)
  const { color = '#5B6770', border = null } = look
  // The first layer of a dataset has a plain name, Roads@Tovela, and the next ones are
  // Roads#1@Tovela, Roads#2@Tovela and so on. This keeps names apart where one dataset is shown
  // several times.
  const number = names.get(dataset) ?? 0
  // The space belongs to the test. The two aliases must be the same as those of the map's
  // datasources, or a layer would point to none.
  const alias = dataset.startsWith('Indoor ') ? 'Mola Centro' : 'Tovela'
  names.set(dataset, number + 1)
  return {
    ...shown,
    kind: 'vector',
    name: `${dataset}${number ? `#${number}` : ''}@${alias}`,
    caption,
    alias,
    dataset,
    type,
    visible: look.visible ?? true,
    minScale: look.until ?? 0,
    maxScale: look.from ?? 0,
    editable: false,
    // A tap on a name means what bears it.
    selectable: type !== TEXT,
    snapable: true,
    filter: look.filter ?? '',
    style: {
      marker: { ...usual.marker, color, ...look.marker },
      line: { ...usual.line, color: type === REGION ? border : color, width: 0.12, ...look.line },
      fill: { ...usual.fill, color, opacity: 1, ...look.fill },
      text: { ...usual.text, ...look.text },
    },
  }
}

/**
 * A group is named by its caption, without a number, so captions of groups should differ.
 */
const group = (caption: string, layers: MapLayer[], visible = true): LayerGroup => ({
  ...{ ...shown, visible, kind: 'group', name: caption, caption, layers },
})

/** A part of a dataset for each look. */
const kinds = (
  dataset: string,
  type: DatasetKind,
  field: string,
  looks: Record<string, Look & { of: string[] }>,
) =>
  Object.entries(looks).map(([caption, { of, ...look }]) =>
    layer(dataset, type, caption, {
      ...look,
      filter: `${field} in (${of.map((each) => `'${each}'`).join(', ')})`,
    }),
  )

/** From here on, one looks into the mall. */
const inside = 3000
/** From here on, streets are drawn to their true width. */
const near = 3500

/**
 * Gives a pair, the surface first and its edges second. The edges are the same line drawn 0.35
 * wider, so 0.175 shows on each side of the surface. Both end at the scale where the street areas
 * take over.
 */
const road = (caption: string, of: string, width: number, color: string, until?: number) => [
  layer('Roads', LINE, caption, { color, line: { width }, filter: `class = '${of}'`, until, from: near }),
  layer('Roads', LINE, `${caption}, edges`, {
    ...{ color: '#C9BCA6', line: { width: width + 0.35 }, filter: `class = '${of}'`, until, from: near },
  }),
]
/**
 * The pairs are kept apart so that the group of roads can put all surfaces above all edges. If
 * each pair stayed together, the edges of one road would cut across the surface of another where
 * they meet.
 */
const [mainRoads, streets, lanes] = [
  road('Main roads', 'main', 1.5, '#FBD58A'),
  road('Streets', 'street', 1.1, '#FFFFFF'),
  road('Lanes', 'lane', 0.8, '#FFFFFF', 25_000),
]

/** What lies on the town's map, the uppermost first. */
export const layers: MapLayer[] = [
  group('Names', [
    layer('Town names', TEXT, 'Town', {
      ...{ from: 25_000, text: { size: 6, bold: true, color: '#39424A' } },
    }),
    layer('Place names', TEXT, 'Places', {
      until: 18_000,
      text: { size: 2.8, bold: true, color: '#8A2F44' },
    }),
    layer('Water names', TEXT, 'Water', { text: { size: 3.2, italic: true, color: '#2C6E9B' } }),
    layer('Street names', TEXT, 'Streets', { until: 9_000, text: { size: 2.5, color: '#4A4238' } }),
    layer('House numbers', TEXT, 'House numbers', { until: 2_000, text: { size: 2.2, color: '#6E4A3A' } }),
  ]),
  group(
    'Water supply',
    [
      layer('Hydrants', POINT, 'Hydrants', { color: '#C8371E', marker: { symbol: 53, size: 4 } }),
      layer('Water pipes', LINE, 'Water pipes', { color: '#1F6FB5', line: { symbol: 25, width: 0.5 } }),
    ],
    false,
  ),
  group(
    'Sewerage',
    [
      layer('Manholes', POINT, 'Manholes', { color: '#6B4A2B', marker: { symbol: 42, size: 3.2 } }),
      layer('Sewers', LINE, 'Sewers', { color: '#8A5A2B', line: { symbol: 26, width: 0.5 } }),
    ],
    false,
  ),
  group(
    'Measurements',
    [
      layer('Wells', POINT, 'Ground water', { color: '#1F6FB5', marker: { symbol: 34, size: 4 } }),
      layer('Noise', POINT, 'Noise', { color: '#8A5AA5', marker: { size: 2.6 } }),
      layer('Traffic counts', POINT, 'Traffic counts', { color: '#B7411F', marker: { size: 2.6 } }),
    ],
    false,
  ),
  group(
    'Mola Centro, inside',
    [
      layer('Indoor names', TEXT, 'Names of rooms', { text: { size: 2.4, color: '#5A4632' } }),
      layer('Indoor points', POINT, 'Doors, lifts, stairs', {
        color: '#3B4A57',
        marker: { size: 1.8 },
        filter: "kind in ('street door', 'lift', 'stairs')",
      }),
      layer('Indoor rooms', REGION, 'Rooms', { color: '#F3E3C3', border: '#8A6A4A' }),
      layer('Indoor floors', REGION, 'Floor', { color: '#FBF7EF', border: '#7E3346' }),
    ].map((each) => ({ ...each, minScale: inside })),
  ),
  layer('Places', POINT, 'Places', { color: '#2A62B0', marker: { size: 1.8 }, until: 12_000 }),
  layer('Trees', POINT, 'Trees', { color: '#6FAE68', marker: { size: 1.5, opacity: 0.9 }, until: 9_000 }),
  group(
    'Buildings',
    kinds('Buildings', REGION, 'use', {
      Dwellings: { of: ['house', 'flats', 'farm'], color: '#D3A58C', border: '#A87A62', until: 30_000 },
      'Shops and offices': { of: ['shop', 'office'], color: '#C98A6C', border: '#9C6449', until: 30_000 },
      'Works and barns': {
        ...{ of: ['warehouse', 'workshop', 'barn'], color: '#B3AEBB', border: '#8A8496', until: 30_000 },
      },
      'Public buildings': {
        of: ['church', 'town hall', 'mall', 'school', 'hospital', 'station', 'museum', 'theatre'],
        ...{ color: '#B0566A', border: '#7E3346' },
      },
    }),
  ),
  layer('Railway', LINE, 'Railway', { color: '#6B6F73', line: { symbol: 17, width: 0.55 } }),
  group('Roads', [
    ...[mainRoads, streets, lanes].map(([surface]) => surface!),
    ...[mainRoads, streets, lanes].map(([, edges]) => edges!),
    ...kinds('Street areas', REGION, 'class', {
      'Main roads, area': { of: ['main'], color: '#FCEBC4', until: near },
      'Streets, area': { of: ['street', 'lane'], color: '#FFFFFF', until: near },
    }),
  ]),
  layer('Paths', LINE, 'Paths', { color: '#A8805A', line: { symbol: 3, width: 0.35 }, until: 20_000 }),
  layer('River', REGION, 'River', { color: '#9CC5E3', border: '#6FA3C7' }),
  layer('Parcels', REGION, 'Parcels', { fill: { opacity: 0 }, border: '#B8AC98', until: 6_000 }),
  group(
    'Quarters',
    kinds('Blocks', REGION, 'zone', {
      'Old town': { of: ['old', 'square'], color: '#F1E3D5' },
      Town: { of: ['town', 'row'], color: '#EDE9E3' },
      Villas: { of: ['villa'], color: '#E6ECDC' },
      Industry: { of: ['industry', 'harbour'], color: '#E1DFE7' },
      Park: { of: ['park'], color: '#C2E0AF' },
    }),
  ),
  group(
    'Land',
    kinds('Land', REGION, 'use', {
      Woods: { of: ['wood'], color: '#A9CC9F' },
      Park: { of: ['park'], color: '#C2E0AF' },
      Squares: { of: ['square'], color: '#F7EEDF' },
      Meadows: { of: ['meadow', 'pasture'], color: '#D6E7C2' },
      Green: { of: ['green'], color: '#DFE9D2' },
      Grain: { of: ['wheat'], color: '#F0E6BD' },
      Maize: { of: ['maize', 'beet'], color: '#E6E6B8' },
      Rape: { of: ['rape'], color: '#F2EBA3' },
    }),
  ),
]

/**
 * One object that serves each map made with it: the settings of a new map with another background.
 */
export const looks: MapSettings = { ...newMap().settings, background: '#E3E9D0' }
