import type { GraphForm } from './types'

const ofShares: ReadonlySet<GraphForm> = new Set(['pie', 'pie3d', 'ring', 'stackBar', 'stackBar3d'])

/** Whether a form shows the fields as shares of a whole, not each by itself. */
export const hasShares = (form: GraphForm) => ofShares.has(form)

/** What a form measures of an object: all its values together, or the one that reaches farthest. */
export const measured = (form: GraphForm, values: readonly number[]): number =>
  hasShares(form)
    ? values.reduce((sum, value) => sum + Math.max(value || 0, 0), 0)
    : values.reduce((most, value) => Math.max(most, Math.abs(value) || 0), 0)

/** What the greatest graph of a dataset has to show: one array for each field, with a number for each object or NaN. */
export function greatestOf(form: GraphForm, fields: readonly Float64Array[]): number {
  let greatest = 0
  for (let i = 0; i < (fields[0]?.length ?? 0); i++)
    greatest = Math.max(
      greatest,
      measured(
        form,
        fields.map((values) => values[i]!),
      ),
    )
  return greatest
}
