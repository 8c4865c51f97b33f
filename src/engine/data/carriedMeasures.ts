import type { Position } from '../geometry/types'

/**
 * The measures of a shape that was edited: positions that stayed keep theirs, and so do moved ones where none came or went
 * between their neighbours. NaN where nobody knows any.
 */
export function carriedMeasures(before: Position[], measures: number[], after: Position[]): number[] {
  const known = (found: number[]) => found.filter((measure) => !Number.isNaN(measure)).length
  const carried = carriedAlong(before, measures, after)
  if (known(carried) >= Math.min(known(measures), after.length)) return carried
  // The line may have been turned round.
  const turned = carriedAlong(before.toReversed(), measures.toReversed(), after)
  return known(turned) > known(carried) ? turned : carried
}

function carriedAlong(before: Position[], measures: number[], after: Position[]): number[] {
  const carried = after.map(() => Number.NaN)
  const places = new Map<string, number[]>()
  const nameOf = ([x, y]: Position) => `${x} ${y}`
  before.forEach((position, place) => {
    const same = places.get(nameOf(position))
    if (same) same.push(place)
    else places.set(nameOf(position), [place])
  })
  let [lastOld, lastNew] = [-1, -1]
  const carryBetween = (nextOld: number, nextNew: number) => {
    if (nextOld - lastOld === nextNew - lastNew)
      for (let i = 1; i < nextNew - lastNew; i++) carried[lastNew + i] = measures[lastOld + i]!
    ;[lastOld, lastNew] = [nextOld, nextNew]
  }
  after.forEach((position, place) => {
    const stayed = places.get(nameOf(position))?.find((old) => old > lastOld)
    if (stayed === undefined) return
    carryBetween(stayed, place)
    carried[place] = measures[stayed]!
  })
  carryBetween(before.length, after.length)
  return carried
}
