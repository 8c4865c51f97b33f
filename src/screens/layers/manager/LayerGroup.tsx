import { cloneElement, type ReactElement, useState } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import type { LayerManagerItemProps } from '@/components'
import { useRead } from '@/components/useRead'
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was read anew may have changed inside, too
  const [children = []] = useRead(
    async () => (isOpen ? OMap.getLayersByGroupPath(layer.path) : []),
    [isOpen, layer.path, version],
    (error) => tellFailure(words().Prompt.GET_LAYER_GROUP_FAILD, error),
  )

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
