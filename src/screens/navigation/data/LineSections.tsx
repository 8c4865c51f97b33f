/*
 * Draws the state of useLineSources as one LineSection per datasource and sends folding, ticks and
 * picked fields back to it under the section's title.
 */
import { EmptyView } from '@/components'
import { LineSection } from './LineSection'
import type { useLineSources } from './useLineSources'

/** All datasources with lines, and their datasets to choose from. */
export function LineSections({ lines }: { lines: ReturnType<typeof useLineSources> }) {
  const { role, sections, hasNone, change } = lines
  // True only after a read that found nothing; until then the list is simply empty.
  if (hasNone) return <EmptyView />
  return sections.map(({ title, visible, data }) => (
    <LineSection
      key={title}
      role={role}
      title={title}
      isOpen={visible}
      sources={data}
      toggle={() => change(title, { visible: !visible })}
      change={(source, next) => change(title, next, source)}
    />
  ))
}
