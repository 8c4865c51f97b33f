import { cloneElement, type ReactElement, useEffect, useState } from 'react'
import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import type { LayerManagerItemProps } from '@/components'
import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'
import { isGroup } from './layerMenus'
import type { LayerRow } from './sections'

export interface LayerGroupProps {
  layer: LayerRow
  depth?: number
  /** Changes whenever the layers were read anew. */
  version: unknown
  renderRow(layer: LayerRow, depth: number): ReactElement<LayerManagerItemProps>
}

/** A layer; one that holds others shows them below itself once it is opened. */
export function LayerGroup({ layer, depth = 0, version, renderRow }: LayerGroupProps) {
  const [isOpen, setOpen] = useState(false)
  const [children, setChildren] = useState<readonly LayerRecord[]>([])
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was read anew may have changed inside, too
  useEffect(() => {
    if (!isOpen) return
    let isWanted = true
    OMap.getLayersByGroupPath(layer.path).then(
      (found) => isWanted && setChildren(found),
      (error: unknown) => isWanted && tellFailure(words().Prompt.GET_LAYER_GROUP_FAILD, error),
    )
    return () => {
      isWanted = false
    }
  }, [isOpen, layer.path, version])

  const row = renderRow(layer, depth)
  if (!isGroup(layer)) return row
  return (
    <>
      {cloneElement(row, { isOpen, onArrowPress: () => setOpen(!isOpen) })}
      {isOpen &&
        children.map((child) => (
          <LayerGroup
            key={child.name}
            layer={child}
            depth={depth + 1}
            version={version}
            renderRow={renderRow}
          />
        ))}
    </>
  )
}
