import type { ViewBlock } from '../data/types'
import type { ObjectStyle } from '../document/style'
import { unseen } from './ThemeKind'
import type { ClassLook, ThemeClass } from './types'

/** By kind of shape. Lines lend regions their borders, which stay the layer's where a class has none of its own. */
const looks: ((color: string, own?: ClassLook) => ObjectStyle)[] = [
  (color, own) => ({ marker: { color, ...own?.marker }, text: { color, ...own?.text } }),
  (color, own) => ({ line: { color, ...own?.line } }),
  (color, own) => ({ fill: { color, ...own?.fill }, ...(own?.line && { line: own.line }) }),
]

/** For each object the look of its class, which is known by its place among `items`, or −1. */
export function objectLooks(
  { shapes }: ViewBlock,
  classes: Int16Array,
  items: readonly ThemeClass[],
): (ObjectStyle | null)[] {
  const made = items.map(({ visible, color, look: own }) =>
    looks.map((look) => (visible ? look(color, own) : unseen)),
  )
  const found: (ObjectStyle | null)[] = []
  for (let i = 0; i < classes.length; i++) found.push(made[classes[i]!]?.[shapes[i]!] ?? null)
  return found
}
