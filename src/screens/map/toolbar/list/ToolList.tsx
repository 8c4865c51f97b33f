import { useState } from 'react'
import { EmptyView } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import type { ToolBarShell, ToolbarState } from '../ToolBarShell'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import type { ToolbarListSection } from './section'
import { TaggingInputs } from './TaggingInputs'
import { ToolBarSectionList } from './ToolBarSectionList'

type Sections = readonly ToolbarListSection[]

const hooks = () => ToolbarDispatcher.getData().actions ?? {}

/** A list of fields in which the one with this expression is the chosen one. */
function withChosen([first]: Sections, expression: string): Sections {
  if (!first) return []
  const data = first.data.map((row) => ({ ...row, isSelected: row.expression === expression }))
  const { title, datasetName, datasetType } = first
  return [{ title: title || String(datasetName ?? ''), datasetType, expressionType: true, data }]
}

/** The list of a tool. Its taps go to the tool's hooks; a row without one does what it is there for. */
export function ToolList({ shell, state }: { shell: ToolBarShell; state: ToolbarState }) {
  const { type, containerType } = state
  const data = state.data as Sections
  const [given, setGiven] = useState(data)
  const [sections, setSections] = useState(data)
  if (given !== data) {
    setGiven(data)
    setSections(data)
  }
  const refreshList = (expression: string) =>
    setSections((last) => hooks().refreshModels?.(expression) ?? withChosen(last, expression))

  if (sections.length === 0) return <EmptyView />
  if (type === ConstToolType.MAP_TOOL_TAGGING_SETTING) return <TaggingInputs section={sections[0]!} />
  return (
    <ToolBarSectionList
      // The next list begins at its top, however far the last one was scrolled.
      key={type}
      sections={sections}
      listSelectable={containerType === 'selectableList'}
      itemAction={({ item, index, section, selectList }) => {
        if (type === ConstToolType.MAP3D_BASE) return
        const { listAction } = hooks()
        // In a list of many choices each tap counts: the next one gives up what the last one chose.
        const key = selectList ? `${section.title} ${index} ${item.isSelected}` : 'row'
        void shell.tap(key, () =>
          listAction ? listAction(type, { item, index, section, selectList, refreshList }) : item.action?.(),
        )
      }}
      listSelectableAction={(change) => void hooks().listSelectableAction?.(change)}
      headerAction={({ section }) =>
        void shell.tap(`header ${section.title}`, () => hooks().headerAction?.(type, section))
      }
    />
  )
}
