/** A row to tick. */
export interface CheckItem {
  name: string
  checked: boolean
}

/** Rows below a title that folds them up. */
export interface CheckGroup {
  title: string
  visible: boolean
  data: readonly CheckItem[]
}

export interface CheckSection {
  title: string
  visible: boolean
  /**
   * Rows and groups may be mixed. A group holds rows alone, so nesting ends there.
   */
  data: readonly (CheckItem | CheckGroup)[]
}

/**
 * Goes by the mere presence of data, so a CheckItem must not get a field of that name.
 */
export const isGroup = (row: CheckItem | CheckGroup): row is CheckGroup => 'data' in row

const fold = <Part extends { visible: boolean }>(part: Part): Part => ({ ...part, visible: !part.visible })

/**
 * Flips the row at the index in a copy of the part. A group at that place, or an index beyond the
 * end, leaves the rows as they are.
 */
const tick =
  (index: number) =>
  <Part extends CheckSection | CheckGroup>(part: Part): Part => ({
    ...part,
    data: part.data.map((row, place) =>
      place === index && !isGroup(row) ? { ...row, checked: !row.checked } : row,
    ),
  })

/** Changes the section of a title or, where there is none, the first group that has it. */
function changed<Section extends CheckSection>(
  sections: readonly Section[],
  title: string,
  change: <Part extends CheckSection | CheckGroup>(part: Part) => Part,
): Section[] {
  const found = sections.findIndex((section) => section.title === title)
  const isWanted = (row: CheckItem | CheckGroup) => isGroup(row) && row.title === title
  // For 'Town' as a group in the second section, found is -1 and holder is 1. If nothing matches,
  // holder is -1 too; no place equals that, so the sections come back as they were in a new array.
  const holder = found < 0 ? sections.findIndex(({ data }) => data.some(isWanted)) : found
  return sections.map((section, place) => {
    if (place !== holder) return section
    if (found >= 0) return change(section)
    const group = section.data.findIndex(isWanted)
    // The cast holds because isWanted accepts groups only, and holder was picked for having one,
    // so the index isn't -1 here.
    return { ...section, data: section.data.with(group, change(section.data[group] as CheckGroup)) }
  })
}

export const folded = <Section extends CheckSection>(sections: readonly Section[], title: string) =>
  changed(sections, title, fold)

export const ticked = <Section extends CheckSection>(
  sections: readonly Section[],
  title: string,
  index: number,
) => changed(sections, title, tick(index))
