import type { Position } from '../geometry/types'
import type { DeviceSession } from '../session'
import { controlPointsOf, type Side } from './ControlPoints'
import { createHalfView } from './halfView'

/** Where a half was looked at when both were linked. */
interface Look {
  center: Position
  pixel: number
}

const sides = ['original', 'target'] as const
const touches = ['pointerdown', 'wheel', 'keydown']

/** Shows both halves of a registration, each in its frame. Answers the way to end it. */
export function showTwinMaps(
  session: DeviceSession,
  frames: Record<Side, HTMLElement>,
  titles: Record<Side, string>,
): () => void {
  const points = controlPointsOf(session)
  let chosen = -1
  /** The half that the user moves. */
  let leader: Side = 'original'
  let bond: Record<Side, Look> | null = null

  const viewOf = (side: Side) =>
    createHalfView(
      session,
      frames[side],
      { side, title: titles[side] },
      {
        moved: () => side === leader && carryOn(),
        chosen(index) {
          chosen = index
          draw()
        },
      },
    )
  const lookOf = (side: Side): Look => {
    const { map } = halves[side]
    return { center: map.center(), pixel: map.pixel() }
  }
  /** What one half does, the other one does as well: so far on the screen, and so much nearer. */
  const carryOn = () => {
    if (!bond) return
    const follower = leader === 'original' ? 'target' : 'original'
    const [now, then, other] = [lookOf(leader), bond[leader], bond[follower]]
    const center = other.center.map(
      (value, axis) => value + ((now.center[axis] - then.center[axis]) / then.pixel) * other.pixel,
    )
    halves[follower].look(center, (other.pixel * now.pixel) / then.pixel)
  }
  const draw = () => {
    const { pairs, isLinked } = points.now
    if (chosen >= pairs.length) chosen = -1
    for (const side of sides) halves[side].draw(chosen)
    if (!isLinked) bond = null
    else bond ??= { original: lookOf('original'), target: lookOf('target') }
  }
  const lead = sides.map((side) => () => {
    leader = side
  })
  const halves = { original: viewOf('original'), target: viewOf('target') }
  for (const [place, side] of sides.entries())
    for (const touch of touches) frames[side].addEventListener(touch, lead[place], true)
  draw()
  const ends = [
    points.onChange(draw),
    session.events.on('dataChanged', ({ path, dataset }) => {
      for (const side of sides) halves[side].map.refresh(path, dataset)
    }),
  ]
  return () => {
    for (const end of ends) end()
    for (const [place, side] of sides.entries()) {
      for (const touch of touches) frames[side].removeEventListener(touch, lead[place], true)
      halves[side].end()
    }
  }
}
