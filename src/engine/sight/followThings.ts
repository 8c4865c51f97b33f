import { type Box, share } from './Box'

/** A thing that stays the same one from picture to picture. */
export interface Thing extends Box {
  id: number
}

/** Milliseconds for which a thing may be hidden and is still the same one. */
const memory = 1500

/** Gives what is found in one picture after another its numbers. `onNew` hears of every thing once it was seen twice. */
export function followThings(
  onNew: (thing: Thing) => void = () => {},
): (boxes: readonly Box[], now: number) => Thing[] {
  let known: { thing: Thing; seen: number; times: number }[] = []
  let last = 0
  return (boxes, now) => {
    const free = new Set(known)
    const things = boxes.map((box) => {
      const [same] = [...free]
        .filter(({ thing }) => thing.label === box.label && share(thing, box) > 0.2)
        .sort((a, b) => share(b.thing, box) - share(a.thing, box))
      const one = same ?? { thing: { ...box, id: ++last }, seen: now, times: 0 }
      if (same) free.delete(same)
      else known.push(one)
      one.thing = { ...box, id: one.thing.id }
      one.seen = now
      one.times++
      if (one.times === 2) onNew(one.thing)
      return one.thing
    })
    known = known.filter(({ seen }) => now - seen < memory)
    return things
  }
}
