/*
 * Derives layer and attribute cell types from what the bridge answers.
 */
import type { OMap } from '@/bridge/EngineBridge'

export type LayerRecord = Awaited<ReturnType<typeof OMap.getLayersByType>>[number]
type Page = Awaited<ReturnType<typeof OMap.getLayerAttribute>>
export type AttributeCell = Page['data'][number][number]
