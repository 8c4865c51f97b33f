import { useEffect, useState } from 'react'
import type { Workspace } from '@/bridge/EngineBridge'
import { DatasourceList, folded } from '../DatasourceList'
import { type DatasetRow, type DatasourceSection, readDatasources } from '../datasources'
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
  const [sections, setSections] = useState<DatasourceSection[]>([])
  useEffect(() => {
    async function read() {
      const all = await readDatasources(workspace)
      setSections(
        all
          .map((section) => ({ ...section, data: section.data.filter((row) => row.type === type) }))
          .filter(({ data }) => data.length > 0),
      )
    }
    read().catch((error) => console.warn(`The datasets can't be read: ${error}`))
  }, [workspace, type])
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
