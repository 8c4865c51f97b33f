import { useRef, useState } from 'react'
import type { CoordSysItem } from '@/bridge/EngineBridge'
import { PopModalList, type PopModalListHandle, SwipeTabs } from '@/components'
import { words } from '@/language'
import { askToSelect } from './askToSelect'
import { CopySystem } from './CopySystem'
import { FormFrame } from './FormFrame'
import { SystemCatalogue } from './SystemCatalogue'
import { useOnce } from './useOnce'

interface ProjectionTargetCoordsPageProps {
  title: string
  /** Takes the chosen system and closes the page. One that is refused after all answers false, and the page stays. */
  cb?(system: CoordSysItem): unknown
}

/** Chooses a coordinate system: out of all there are, or that of other data. */
export function ProjectionTargetCoordsPage({ title, cb }: ProjectionTargetCoordsPageProps) {
  const [chosen, choose] = useState<CoordSysItem>()
  const wheel = useRef<PopModalListHandle>(null)
  const once = useOnce()
  const { RESETING, COPY, TARGET_COORDS } = words().Analyst_Labels
  return (
    <FormFrame
      title={title}
      scrollable={false}
      onDone={() => (chosen ? void once(() => cb?.(chosen)) : askToSelect(TARGET_COORDS))}
    >
      <SwipeTabs
        onChange={() => choose(undefined)}
        tabs={[
          { title: RESETING, page: () => <SystemCatalogue chosen={chosen} onChoose={choose} /> },
          { title: COPY, page: () => <CopySystem wheel={() => wheel.current} onChoose={choose} /> },
        ]}
      />
      <PopModalList ref={wheel} />
    </FormFrame>
  )
}
