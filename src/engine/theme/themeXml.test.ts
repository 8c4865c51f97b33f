/*
 * Writes a layer with a theme of each kind to XML, reads it back and expects an equal layer; then
 * damages such a text in single places and expects reading to fail. The samples hold what is
 * easily lost on the way: markup characters, very small numbers, nulls and optional members.
 */
import { expect, test } from 'vitest'
import { defaultStyle } from '../document/defaultStyle'
import { layerFromXml, layerToXml } from '../document/documentXml'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { DataLayer } from '../document/types'
import { themeKinds } from './themeKinds'
import type { GridTheme, ObjectTheme, Theme, ThemeKindName, ThemeOf } from './types'

const scheme = { kind: 'opposed', colors: ['#112233', '#F0EDE1', '#C03A2B'] } as const
/**
 * The number 7.25 and the text '7.25' stand side by side, so a file that forgot the type of a
 * value would be noticed. Only the first item has a name and a look, so their absence has to
 * survive as well.
 */
const values = {
  scheme,
  items: [
    { value: 7.25, visible: true, color: '#112233', name: 'Peat & clay', look: { line: { width: 0.9 } } },
    { value: '7.25', visible: false, color: '#F0EDE1' },
    { value: '"Élan" <1>', visible: true, color: '#C03A2B' },
  ],
}
/**
 * Ranges are the same classes without a value, and three of them need two breaks.
 */
const ranges = {
  scheme,
  mode: 4,
  breaks: [-1e-7, 12.5],
  items: values.items.map(({ value, ...item }) => item),
} as const
const label = { field: 'Full name', style: defaultStyle(0).text, back: 'ellipse', backColor: null } as const

/**
 * The mapped type asks for a sample of every kind, so a new kind can't be added without one.
 */
const themes: { [Name in ThemeKindName]: Omit<ThemeOf<Name>, 'kind'> } = {
  unique: { field: 'Kind of soil', classes: values },
  range: { field: 'POP', classes: ranges },
  label: { label },
  uniqueLabel: { field: 'POP', classes: values, label },
  rangeLabel: { field: 'POP', classes: ranges, label },
  graph: {
    fields: ['Men & boys', 'WOMEN'],
    form: 'rose3d',
    growth: 'squareRoot',
    size: 7,
    greatest: 4100.5,
    scheme,
  },
  dotDensity: { field: 'POP', value: 20, size: 0.8, symbol: 3, color: '#112233' },
  graduatedSymbol: { field: 'POP', base: 100, growth: 'logarithm', size: 9, symbol: 0, color: null },
  heat: { radius: 40, blur: 0.8, weight: 0.1, scheme },
  gridUnique: { classes: values },
  gridRange: { classes: ranges },
}

const layerWith = (theme: Theme): DataLayer => {
  // `newLayer` makes a raster or a vector layer by this type, and the theme has to suit it.
  const type = theme.kind.startsWith('grid') ? 83 : 5
  const layer = newLayer(newMap(), 'Field', { name: 'Towns', type })
  if (layer.kind === 'raster') return { ...layer, theme: theme as GridTheme }
  return layer.kind === 'vector' ? { ...layer, theme: theme as ObjectTheme } : layer
}

// The names come from the table itself, so each kind in it is tested.
test.each(Object.keys(themeKinds) as ThemeKindName[])(
  'a theme of the kind %s goes into a file and back unchanged',
  (kind) => {
    const layer = layerWith({ kind, ...themes[kind] } as Theme)
    expect(layerFromXml(layerToXml({ layer, datasources: [] })).layer).toEqual(layer)
  },
)

const text = layerToXml({ layer: layerWith({ kind: 'unique', ...themes.unique }), datasources: [] })
// Each row changes one place, the first that matches. "toString" is a name that every object
// inherits, so a lookup that didn't ask for own keys would find something there.
test.each([
  ['a kind that nobody knows', text.replace('kind="unique"', 'kind="toString"')],
  ['a theme of grids on objects', text.replace('kind="unique"', 'kind="gridUnique"')],
  ['a value that is neither text nor number', text.replace('value="7.25"', 'value="[7]"')],
  ['a scheme with something else than colours', text.replace('#112233 #F0EDE1', 'url(x) #F0EDE1')],
])('refuses %s', (_, changed) => {
  // A replacement that found nothing would leave a valid text; this tells that apart from a reader
  // that accepts too much.
  expect(changed).not.toBe(text)
  expect(() => layerFromXml(changed)).toThrow()
})
