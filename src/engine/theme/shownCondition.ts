import type { RangeClasses, Theme, ValueClasses } from './types'

/**
 * Meets the objects of visible classes and those without a class; empty when all are visible. A far view shows one object
 * for many: one of a hidden class would leave a gap where others are.
 */
export function shownCondition(theme: Theme | undefined): string {
  if (!theme || !('field' in theme) || !('classes' in theme)) return ''
  const { classes } = theme
  const field = `"${theme.field.replaceAll('"', '""')}"`
  const hidden = 'breaks' in classes ? hiddenRanges(field, classes) : hiddenValues(field, classes)
  return hidden && `${field} is null or not (${hidden})`
}

const hiddenValues = (field: string, { items }: ValueClasses): string => {
  const values = items.filter(({ visible }) => !visible).map(({ value }) => written(value))
  return values.length ? `${field} in (${values.join(', ')})` : ''
}

const hiddenRanges = (field: string, { items, breaks }: RangeClasses): string =>
  items
    .flatMap(({ visible }, place) => {
      const [from, to] = [breaks[place - 1], breaks[place]]
      const bounds = [from !== undefined && `${field} >= ${from}`, to !== undefined && `${field} < ${to}`]
      return visible ? [] : [`(${bounds.filter(Boolean).join(' and ')})`]
    })
    .join(' or ')

const written = (value: string | number) =>
  typeof value === 'string' ? `'${value.replaceAll("'", "''")}'` : value
