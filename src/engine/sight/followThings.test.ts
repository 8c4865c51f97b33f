/*
 * Hand-made boxes in one row and invented times check the numbering, the joining and the thinning
 * out without a model.
 */
import { expect, test } from 'vitest'
import { surest } from './Box'
import { followThings } from './followThings'
import { gatherThings } from './gatherThings'

const box = (left: number, label = 2) => ({
  label,
  score: 0.8,
  left,
  top: 0.4,
  right: left + 0.2,
  bottom: 0.8,
})

test('a thing keeps its number while it moves or is hidden, and is new only once', () => {
  const heard: number[] = []
  const follow = followThings(({ id }) => heard.push(id))
  // Thing 1 is last seen at 500 ms and returns at 1500, within the 1500 ms it is remembered; a
  // step of 0.05 leaves a share of 0.15 / 0.25 = 0.6.
  const numbers = [[box(0.1), box(0.6)], [box(0.65), box(0.15)], [box(0.7)], [box(0.75), box(0.2)]].map(
    (boxes, turn) => follow(boxes, turn * 500).map(({ id }) => id),
  )
  expect(numbers).toEqual([[1, 2], [2, 1], [2], [2, 1]])
  expect(heard).toEqual([2, 1])
  // What was seen in a single picture may have been an error.
  follow([box(0.4, 7)], 2000)
  expect(heard).toHaveLength(2)
})

test('neighbours of one class share a frame, also when a third one joins them', () => {
  // The third box lies 0.03 from both neighbours; the last is 0.04 further on, but its label
  // differs.
  const things = [box(0), box(0.46), box(0.23), box(0.7, 0)].map((each, id) => ({ ...each, id }))
  const gap = { across: 0.05, down: 0.05 }
  const framed = (across: number) =>
    gatherThings(things, gap, { across, down: 1 }).map((group) => [group.count, group.right.toFixed(2)])
  expect(framed(1)).toEqual([
    [3, '0.66'],
    [1, '0.90'],
  ])
  // No frame grows larger than wanted.
  expect(framed(0.5)).toEqual([
    [1, '0.66'],
    [2, '0.43'],
    [1, '0.90'],
  ])
})

test('of things that cover each other the surest is left', () => {
  const [front, behind, beside] = [box(0.1), { ...box(0.2), score: 0.7 }, { ...box(0.35), score: 0.5 }]
  // Behind overlaps both others, yet front drops it first, so it can't take beside with it.
  expect(surest([beside, behind, front], 0)).toEqual([front, beside])
})
