import type { SelectList } from '../FunctionModule'
import type { ToolbarListSection, ToolbarRow } from './section'

type Sections = readonly ToolbarListSection[]

/** What a row is called in the list of what is chosen. Datasets may be shown under a title. */
const nameOfRow = ({ title, name, expression, datasetName }: ToolbarRow) =>
  datasetName || title || name || expression || ''

export const isAllSelected = ({ data }: ToolbarListSection) =>
  data.length > 0 && data.every(({ isSelected }) => isSelected)

/** Title of each section → names of its chosen rows. */
export const selectListOf = (sections: Sections): SelectList =>
  Object.fromEntries(
    sections.map(({ title, data }) => [
      title,
      [...new Set(data.filter(({ isSelected }) => isSelected).map(nameOfRow))],
    ]),
  )

/** Chooses a row or gives it up. Only the first section can be chosen from. */
export function toggleRow(sections: Sections, section: ToolbarListSection, index: number): Sections {
  if (section !== sections[0]) return sections
  const data = section.data.with(index, {
    ...section.data[index]!,
    isSelected: !section.data[index]!.isSelected,
  })
  return sections.with(0, { ...section, data })
}

/** Chooses all rows of the first section or, when all are chosen, none. */
export function toggleAll(sections: Sections, section: ToolbarListSection): Sections {
  if (section !== sections[0]) return sections
  const isSelected = !isAllSelected(section)
  return sections.with(0, { ...section, data: section.data.map((row) => ({ ...row, isSelected })) })
}
