import type { Box } from './Box'
import type { Tensor } from './readTflite'

/** How likely each label is. */
export interface Likely {
  label: number
  score: number
}

const least = 0.4

const sizeOf = ({ shape }: Tensor) => shape.reduce((size, side) => size * side, 1)
const isBoxes = ({ shape }: Tensor) => shape.length === 3 && shape[2] === 4

/** Models that find things answer boxes, classes, scores and how many of them count. */
export const findsThings = (outputs: readonly Tensor[]): boolean =>
  outputs.length === 4 && outputs.some(isBoxes)

/** Models that tell what a picture shows answer one number for each label. */
export const tellsClasses = (outputs: readonly Tensor[]): boolean =>
  outputs.length === 1 && sizeOf(outputs[0]!) > 1

export function readBoxes(outputs: readonly Tensor[], answers: readonly Float32Array[]): Box[] {
  const boxes = outputs.findIndex(isBoxes)
  const count = outputs.findIndex((output) => sizeOf(output) === 1)
  const others = answers.filter((_, place) => place !== boxes && place !== count)
  // Older tools write the boxes first and the classes next, newer ones begin with the scores.
  const [classes, scores] = boxes === 0 ? others : others.toReversed()
  // Beyond the count stands whatever was there before.
  return Array.from({ length: answers[count]?.[0] ?? 0 }, (_, place): Box => {
    const [top, left, bottom, right] = answers[boxes]!.subarray(place * 4, place * 4 + 4)
    return {
      ...{ label: classes![place]!, score: scores![place]! },
      ...{ left: left!, top: top!, right: right!, bottom: bottom! },
    }
  }).filter(({ score }) => score >= least)
}

/** The best three. Models that answer no shares get them. */
export function readClasses([values]: readonly Float32Array[]): Likely[] {
  const isShare = values!.every((value) => value >= 0 && value <= 1)
  const highest = Math.max(...values!)
  const weights = isShare ? values! : values!.map((value) => Math.exp(value - highest))
  const sum = isShare ? 1 : weights.reduce((total, weight) => total + weight)
  return bestThree(Array.from(weights, (weight, label) => ({ label, score: weight / sum })))
}

export const bestThree = (all: readonly Likely[]): Likely[] =>
  all.toSorted((a, b) => b.score - a.score).slice(0, 3)
