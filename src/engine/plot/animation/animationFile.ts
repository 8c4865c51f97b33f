import { DataError } from '../../data/DataError'
import { soundNode } from './soundNode'
import type { AnimationNode } from './types'

const format = 'quorvi-animation'

export const animationText = (nodes: readonly AnimationNode[]): string =>
  JSON.stringify({ format, version: 1, nodes }, null, 1)

/** The nodes of a saved animation, or an error that says what is wrong with the file. */
export function nodesFrom(text: string): AnimationNode[] {
  const content = parsed(text)
  if (content?.format !== format || !Array.isArray(content.nodes))
    throw new DataError('Damaged', 'This is no saved animation, or it is damaged')
  return content.nodes.map(soundNode)
}

/** The same animation for a map whose layers have other names. */
export const withLayers = (text: string, names: ReadonlyMap<string, string>): string =>
  animationText(
    nodesFrom(text).map((node) => ({ ...node, layerName: names.get(node.layerName) ?? node.layerName })),
  )

function parsed(text: string): { format?: unknown; nodes?: unknown } | null {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}
