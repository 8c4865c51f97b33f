/*
 * Translates a template node into the three sections of its form, and the edited sections back
 * into a node. Nothing but position links the two directions: sections and rows are found by
 * index, so a change of order in `sectionsOf` needs the same change in `nodeOf`.
 */
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { presetOf, type TemplateNode } from './TemplateNode'
import type { TemplateRow, TemplateSection } from './TemplatePopView'

/** A node as its form shows it. */
export function sectionsOf(node: TemplateNode): TemplateSection[] {
  const { Template, Map_Settings } = words()
  return [
    {
      title: Template.ELEMENT_SETTINGS,
      data: [
        { name: Template.ELEMENT_NAME, value: node.name, rightType: 'input' },
        { name: Template.ELEMENT_CODE, value: node.code, rightType: 'input' },
      ],
    },
    {
      title: Template.ELEMENT_STORAGE,
      data: [
        { name: Map_Settings.DATASOURCES, value: node.datasourceAlias, rightType: 'text' },
        { name: Map_Settings.DATASETS, value: node.datasetName, type: node.type, rightType: 'text' },
      ],
    },
    {
      title: Template.ATTRIBUTE_SETTINGS,
      data: node.fields.map((field) => ({ ...field, rightType: 'input' })),
    },
  ]
}

/** The node as its form leaves it. */
export function nodeOf(node: TemplateNode, [element, storage, attributes]: TemplateSection[]): TemplateNode {
  // A missing section or row is treated as an empty record, so a shortened form doesn't throw.
  const text = (section: TemplateSection | undefined, row: number) => presetOf(section?.data[row] ?? {})
  // The dataset's kind has no row of its own; it travels on the dataset row, the second one of the
  // storage section.
  const { type } = storage?.data[1] ?? {}
  // The spread keeps what the form doesn't show, above all `childGroups`.
  return {
    ...node,
    name: withoutBlanks(text(element, 0)),
    code: text(element, 1),
    datasourceAlias: text(storage, 0),
    datasetName: text(storage, 1),
    type: typeof type === 'number' ? type : String(type ?? ''),
    fields: (attributes?.data ?? []).map(({ rightType: _, ...field }: TemplateRow) => field),
  }
}
