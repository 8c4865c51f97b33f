import type { Position } from '../geometry/types'

/**
 * The measures of a shape that was edited: positions that stayed keep theirs, and so do moved ones where none came or went
 * between their neighbours. NaN where nobody knows any.
 */
export function carriedMeasures(before: Position[], measures: number[], after: Position[]): number[] {
  const isSame = ([x, y]: Position, place: number) => x === after[place]![0] && y === after[place]![1]
  if (before.length === after.length && before.every(isSame)) return measures
  const known = (found: number[]) => found.filter((measure) => !Number.isNaN(measure)).length
  const carried = carriedAlong(before, measures, after)
  if (known(carried) >= Math.min(known(measures), after.length)) return carried
  // The line may have been turned round.
  const turned = carriedAlong(before.toReversed(), measures.toReversed(), after)
  return known(turned) > known(carried) ? turned : carried
}

function carriedAlong(before: Position[], measures: number[], after: Position[]): number[] {
  const carried = after.map(() => Number.NaN)
  /** Where each position stood, the first place last: those that were passed are taken off. */
  const places = new Map<string, number[]>()
  const nameOf = ([x, y]: Position) => `${x} ${y}`
  for (let place = before.length - 1; place >= 0; place--) {
    const same = places.get(nameOf(before[place]!))
    if (same) same.push(place)
    else places.set(nameOf(before[place]!), [place])
  }
  let [lastOld, lastNew] = [-1, -1]
  const carryBetween = (nextOld: number, nextNew: number) => {
    if (nextOld - lastOld === nextNew - lastNew)
      for (let i = 1; i < nextNew - lastNew; i++) carried[lastNew + i] = measures[lastOld + i]!
    ;[lastOld, lastNew] = [nextOld, nextNew]
  }
  after.forEach((position, place) => {
    const same = places.get(nameOf(position)) ?? []
    while (same.length > 0 && same.at(-1)! <= lastOld) same.pop()
    const stayed = same.at(-1)
    if (stayed === undefined) return
    carryBetween(stayed, place)
    carried[place] = measures[stayed]!
  })
  carryBetween(before.length, after.length)
  return carried
}
