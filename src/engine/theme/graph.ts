/*
 * Ties together how a theme that draws graphs of several fields is stored, read, painted and
 * explained in the legend.
 */
import { ThemeType } from '../codes/ThemeType'
import { number, texts, word } from '../document/shape'
import { plainSample } from './classLegend'
import { schemeKind } from './classShapes'
import { colorsOf } from './colorSchemes'
import { paintGraphs } from './paintGraphs'
import type { ThemeKind } from './ThemeKind'
import { type GraphTheme, graphForms, growths } from './types'

export const graph: ThemeKind<GraphTheme> = {
  code: ThemeType.GRAPH,
  shape: {
    fields: texts,
    form: word(graphForms),
    growth: word(growths),
    size: number,
    greatest: number,
    scheme: schemeKind,
  },
  fields: ({ fields }) => fields,
  needs: 'foremost',
  paint: paintGraphs,
  legend({ fields, scheme }) {
    // Colours go to fields by place, so reordering the fields changes which colour each one has in
    // the legend.
    const colors = colorsOf(scheme, fields.length)
    return fields.map((title, place) => plainSample(title, colors[place]))
  },
}
