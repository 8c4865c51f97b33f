import type { ViewBlock } from '../data/types'
import type { ObjectStyle } from '../document/style'
import { unseen } from './ThemeKind'
import type { ThemeClass } from './types'

/** By kind of shape. Lines lend regions their borders, which stay the layer's. */
const looks: ((color: string) => ObjectStyle)[] = [
  (color) => ({ marker: { color }, text: { color } }),
  (color) => ({ line: { color } }),
  (color) => ({ fill: { color } }),
]

/** For each object the look of its class, which is known by its place among `items`, or −1. */
export function objectLooks(
  { shapes }: ViewBlock,
  classes: Int16Array,
  items: readonly ThemeClass[],
): (ObjectStyle | null)[] {
  const made = items.map(({ visible, color }) => looks.map((look) => (visible ? look(color) : unseen)))
  const found: (ObjectStyle | null)[] = []
  for (let i = 0; i < classes.length; i++) found.push(made[classes[i]!]?.[shapes[i]!] ?? null)
  return found
}
