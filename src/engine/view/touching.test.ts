/*
 * Checks that `createTouching` holds back the steps of a drag until a tool chosen just before is
 * ready, then plays them to that tool in order.
 */
import { expect, test, vi } from 'vitest'
import { inTurn } from '@/platform/inTurn'
import type { Snapping } from './snapping'
import type { Stage } from './stage'
import { createTouching } from './touching'
import type { ScreenPoint, Touch, TouchTool } from './types'

test('a stroke waits for the tool that was chosen for it', async () => {
  const drawn: number[][] = []
  const note = ({ map }: Touch) => void drawn.push(map)
  const pen: TouchTool = { dragStart: () => true, drag: note, dragEnd: note }
  let tool: TouchTool | null = null
  const carry = vi.fn()
  const stage = {
    carry,
    camera: () => ({ resolution: 1 }),
    toMap: ({ x, y }: ScreenPoint) => [x, -y],
    toScreen: ([x, y]: number[]) => ({ x, y: -y! }),
  } as unknown as Stage
  const fingers = createTouching({
    stage,
    snapping: {} as Snapping,
    tool: () => tool,
    pressCallout: () => false,
    options: () => ({ turn: true, slant: true }),
    magnify: () => {},
    scale: () => 1,
    report: () => {},
  })

  // The tool is still null when the drag begins and appears about 20 ms later, within the turn
  // that the drag has to wait for.
  const ready = inTurn.press(async () => {
    await new Promise((resolve) => setTimeout(resolve, 20))
    tool = pen
  })
  fingers.dragStart({ x: 1, y: 1 })
  // While steps are held, `drag` returns before it draws the map, which this stage doesn't have.
  fingers.drag({ x: 5, y: 1 })
  fingers.dragEnd({ x: 9, y: 1 }, false)
  await ready
  // A further turn in the queue ends after the drag's own, so the held steps have run by then.
  await inTurn.press(() => {})
  expect(drawn).toEqual([
    [5, -1],
    [9, -1],
  ])
  // Without the wait the drag would have found no tool and gone to moving the map.
  expect(carry).not.toHaveBeenCalled()
})
