import { type RefObject, useState } from 'react'
import type { PopViewHandle } from '@/components'
import { words } from '@/language'
import { CutPanel, TickedRow } from './CutPanel'
import type { CutLayer } from './cutLayers'

interface MapCutAddLayerProps {
  panel: RefObject<PopViewHandle | null>
  /** Those that were taken out of the list. */
  layers: readonly CutLayer[]
  configAction(names: readonly string[]): void
}

/** Brings layers back into the list. */
export function MapCutAddLayer({ panel, layers, configAction }: MapCutAddLayerProps) {
  const [ticked, setTicked] = useState<readonly string[]>([])
  function confirm() {
    configAction(ticked)
    setTicked([])
  }
  return (
    <CutPanel panel={panel} title={words().Analyst_Labels.ADD} onConfirm={confirm}>
      {layers.map(({ name, caption }) => (
        <TickedRow
          key={name}
          title={caption}
          isTicked={ticked.includes(name)}
          onTick={(isTicked) =>
            setTicked((last) => [...last.filter((each) => each !== name), ...(isTicked ? [name] : [])])
          }
        />
      ))}
    </CutPanel>
  )
}
