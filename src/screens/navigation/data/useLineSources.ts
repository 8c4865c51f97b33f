import { OMap, type RoadDataset } from '@/bridge/EngineBridge'
import { useRead } from '@/components/useRead'
import type { LineRole, LineSource } from './LineSection'

interface LineSources {
  /** The datasource. */
  title: string
  visible: boolean
  data: readonly LineSource[]
}

/** All datasets of lines but one, and which of them are chosen. With "radio" it is one at a time. */
export function useLineSources(role: LineRole, but?: RoadDataset) {
  const { datasetName, datasourceName } = but ?? {}

  const [read, , setSections] = useRead<readonly LineSources[]>(async () => {
    const isOther = (row: RoadDataset) =>
      row.datasetName !== datasetName || row.datasourceName !== datasourceName
    return (await OMap.getAllLineDatasets())
      .map((section) => ({ ...section, data: section.data.filter(isOther) }))
      .filter(({ data }) => data.length > 0)
  }, [datasetName, datasourceName])

  const sections = read ?? []

  /** Changes a section, or one of its datasets. */
  function change(title: string, next: Partial<LineSources & LineSource>, source?: LineSource): void {
    const isAlone = role === 'radio' && next.selected
    setSections((present) =>
      present?.map((section) => {
        const isMeant = section.title === title
        if (!source) return isMeant ? { ...section, ...next } : section
        const data = section.data.map((each) => {
          if (isMeant && each.datasetName === source.datasetName) return { ...each, ...next }
          return isAlone ? { ...each, selected: false } : each
        })
        return { ...section, data }
      }),
    )
  }
  const chosen = sections.flatMap(({ data }) => data.filter(({ selected }) => selected))
  /** Nobody has said yet in which field the names of some chosen roads stand. */
  const lacksNames = chosen.some(
    ({ fieldInfo, selectedFieldInfo }) => fieldInfo?.length && !selectedFieldInfo,
  )
  return { role, sections, hasNone: read?.length === 0, chosen, lacksNames, change }
}
