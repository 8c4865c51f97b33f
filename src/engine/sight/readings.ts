/** What the outputs of the built-in models mean. Pure functions: unit tests feed them plain arrays. */
export type Box = { label: number; score: number; left: number; top: number; right: number; bottom: number }
export type Joint = { x: number; y: number; score: number }

const sigmoid = (x: number) => 1 / (1 + Math.exp(-x))

/** NanoDet: for each cell 80 class logits, then 4 sides of 11 weights each. Answers boxes in parts of the picture. */
export function readThings(grids: Float32Array[], { least = 0.4, overlap = 0.5 } = {}): Box[] {
  const found: Box[] = []
  const floor = Math.log(least / (1 - least))
  for (const grid of grids) {
    const size = Math.sqrt(grid.length / 124)
    for (let cell = 0; cell < size * size; cell++) {
      const at = cell * 124
      let label = 0
      for (let i = 1; i < 80; i++) if (grid[at + i]! > grid[at + label]!) label = i
      if (grid[at + label]! < floor) continue
      const side = (n: number) => {
        const weights = Array.from(grid.subarray(at + 80 + n * 11, at + 91 + n * 11), Math.exp)
        return weights.reduce((sum, w, i) => sum + w * i, 0) / weights.reduce((sum, w) => sum + w) / size
      }
      const x = ((cell % size) + 0.5) / size
      const y = (Math.floor(cell / size) + 0.5) / size
      found.push({
        label,
        score: sigmoid(grid[at + label]!),
        left: x - side(0),
        top: y - side(1),
        right: x + side(2),
        bottom: y + side(3),
      })
    }
  }
  const kept: Box[] = []
  for (const box of found.sort((a, b) => b.score - a.score))
    if (!kept.some((other) => share(box, other) > overlap)) kept.push(box)
  return kept
}

/** Common area of two boxes as part of their joint area. */
export function share(a: Box, b: Box) {
  const width = Math.min(a.right, b.right) - Math.max(a.left, b.left)
  const height = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top)
  if (width <= 0 || height <= 0) return 0
  const area = (box: Box) => (box.right - box.left) * (box.bottom - box.top)
  return (width * height) / (area(a) + area(b) - width * height)
}

/** MoveNet: the 17 joints of the person nearest to the middle, in parts of the picture. */
export function readBody([heat, centre, reach, shift]: Float32Array[]): Joint[] {
  const best = (score: (cell: number) => number) => {
    let top = 0
    for (let cell = 1; cell < 2304; cell++) if (score(cell) > score(top)) top = cell
    return top
  }
  const away = (cell: number, y: number, x: number) =>
    Math.hypot(Math.floor(cell / 48) - y, (cell % 48) - x) + 1.8
  const person = best((cell) => sigmoid(centre![cell]!) / away(cell, 24, 24))
  return Array.from({ length: 17 }, (_, joint) => {
    const spot = (cell: number, by: Float32Array) =>
      [
        (cell % 48) + by[cell * 34 + joint * 2 + 1]!,
        Math.floor(cell / 48) + by[cell * 34 + joint * 2]!,
      ] as const
    const [x, y] = spot(person, reach!)
    const cell = best((i) => sigmoid(heat![i * 17 + joint]!) / away(i, y, x))
    const [right, down] = spot(cell, shift!)
    return { x: right / 48, y: down / 48, score: sigmoid(heat![cell * 17 + joint]!) }
  })
}

export type Gesture = 'up' | 'down' | 'left' | 'right' | 'shrink' | 'magnify'

/** Arms only, measured in lengths of the upper body: over the head, spread low, one out, both out, both before the chest. */
export function readGesture(joints: Joint[]): Gesture | undefined {
  const pairs = [
    [5, 6],
    [9, 10],
    [11, 12],
  ].map((pair) => pair.map((i) => joints[i]!).sort((a, b) => a.x - b.x))
  const [shoulders, wrists, hips] = pairs as [[Joint, Joint], [Joint, Joint], [Joint, Joint]]
  if (pairs.flat().some((joint) => joint.score < 0.25)) return undefined
  const body = (hips[0].y + hips[1].y - shoulders[0].y - shoulders[1].y) / 2
  const raised = wrists.map((wrist, i) => (shoulders[i]!.y - wrist.y) / body)
  const spread = [shoulders[0].x - wrists[0].x, wrists[1].x - shoulders[1].x].map((length) => length / body)
  const out = spread.map((length, i) => length > 0.6 && Math.abs(raised[i]!) < 0.4)
  if (raised.every((height) => height > 0.5)) return 'up'
  if (out[0] || out[1]) return out[0] && out[1] ? 'magnify' : out[0] ? 'left' : 'right'
  if (spread.every((length) => length > 0.35)) return 'down'
  if (raised.every((height) => Math.abs(height + 0.35) < 0.3)) return 'shrink'
  return undefined
}
