/*
 * Lists the datasets of one type from all datasources, grouped by datasource, and hands the
 * pressed one to the caller.
 */
import type { Workspace } from '@/bridge/EngineBridge'
import { useRead } from '@/components/useRead'
import { DatasourceList, folded } from '../DatasourceList'
import { type DatasetRow, readDatasources } from '../datasources'
import { SettingFrame } from './SettingFrame'

interface DatasetChoiceProps {
  workspace: Workspace
  title: string
  /** The kind of dataset to choose from. */
  type: number
  cancel(): void
  choose(row: DatasetRow): void
}

/** The datasets of one kind in all datasources. */
export function DatasetChoice({ workspace, title, type, cancel, choose }: DatasetChoiceProps) {
  // Sections are filtered first and dropped when nothing is left, so no empty heading appears.
  // Folding then replaces this same list, which lasts until the workspace or the type changes.
  const [sections = [], , setSections] = useRead(
    async () =>
      (await readDatasources(workspace))
        .map((section) => ({ ...section, data: section.data.filter((row) => row.type === type) }))
        .filter(({ data }) => data.length > 0),
    [workspace, type],
  )
  return (
    <SettingFrame title={title} cancel={cancel}>
      <DatasourceList
        sections={sections}
        onFold={(index) => setSections(folded(sections, index))}
        onPress={choose}
      />
    </SettingFrame>
  )
}
