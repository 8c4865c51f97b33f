export interface Joint {
  /** Parts of the picture. */
  x: number
  y: number
  score: number
}

const side = 48
const joints = 17

const sigmoid = (x: number) => 1 / (1 + Math.exp(-x))

/**
 * The joints of the person nearest to the middle. `heat`: how likely each joint is in each cell; `centre`: the same of whole
 * bodies; `reach`: from a body's centre to its joints; `shift`: from a cell to the joint in it.
 */
export function readBody([heat, centre, reach, shift]: readonly Float32Array[]): Joint[] {
  const best = (score: (cell: number) => number) => {
    let top = 0
    for (let cell = 1; cell < side * side; cell++) if (score(cell) > score(top)) top = cell
    return top
  }
  const away = (cell: number, x: number, y: number) =>
    Math.hypot((cell % side) - x, Math.floor(cell / side) - y) + 1.8
  const person = best((cell) => sigmoid(centre![cell]!) / away(cell, side / 2, side / 2))
  return Array.from({ length: joints }, (_, joint) => {
    const spot = (cell: number, by: Float32Array): [number, number] => {
      const at = (cell * joints + joint) * 2
      return [(cell % side) + by[at + 1]!, Math.floor(cell / side) + by[at]!]
    }
    const [x, y] = spot(person, reach!)
    const cell = best((each) => sigmoid(heat![each * joints + joint]!) / away(each, x, y))
    const [right, down] = spot(cell, shift!)
    return { x: right / side, y: down / side, score: sigmoid(heat![cell * joints + joint]!) }
  })
}
