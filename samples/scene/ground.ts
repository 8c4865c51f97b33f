import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Bounds, Position } from '@/engine/geometry/types'
import { corner } from './plan'

/** Metres of the plan that the ground covers, and the side of one cell. */
export const reach: Bounds = { left: -1650, right: 4650, bottom: -1500, top: 4000 }
export const cell = 5

export interface Ground {
  width: number
  height: number
  heights: Float32Array
  /** Between four cells, it rises evenly. */
  at(place: Position): number
}

/** The river beyond the town, from west to east. */
export const upstream: Position[] = [
  [-6500, 1500],
  [-5200, 1250],
  [-4000, 1420],
  [-2900, 1150],
  [-1900, 1260],
  [-1000, 1120],
  [-100, 1000],
]
export const downstream: Position[] = [
  [3100, 930],
  [3900, 880],
  [4800, 1060],
  [5900, 950],
  [7200, 1200],
  [9500, 1050],
]

/** The water lies so high, and falls to the east. */
export const waterAt = (x: number) => 212 - 0.0006 * x

/** The town's own heights, and around them hills that come down to the plain where the grid ends. */
export function makeGround(tif: string, river: Position[]): Ground {
  const town = readTown(tif)
  const [width, height] = [(reach.right - reach.left) / cell, (reach.top - reach.bottom) / cell]
  const heights = new Float32Array(width * height)
  for (let n = 0; n < heights.length; n++) {
    const x = reach.left + ((n % width) + 0.5) * cell
    const y = reach.top - (Math.floor(n / width) + 0.5) * cell
    // Eighths of a metre pack well.
    heights[n] = Math.round(banked([x, y], town(x, y) ?? around(x, y, town), river) * 8) / 8
  }
  return { width, height, heights, at: ([x, y]) => between(heights, width, height, x!, y!, reach) }
}

/** Banks rise evenly from the shore: in the survey, they follow the cells of its grid. */
function banked([x, y]: Position, height: number, river: Position[]): number {
  if (x! < -40 || x! > 3040 || Math.abs(y! - 960) > 180) return height
  const away = distance([x!, y!], river)
  if (away > 16) return height
  const shore = waterAt(x!) + (isWithin([x!, y!], river) ? Math.max(-2.4, away * -0.3) : away * 0.22)
  return shore + (height - shore) * ramp((away - 6) / 10)
}

/** The least of the plain: outside the grid, the scene's ground lies as low as the lowest place in it. */
const plain = 209

function around(x: number, y: number, town: (x: number, y: number) => number | undefined): number {
  const border = [clamp(x, -45, 3045), clamp(y, -45, 2545)] as const
  const away = Math.hypot(x - border[0], y - border[1])
  // Streets and banks have changed the town's border a little: that fades.
  const change = town(...border)! - hills(...border)
  const high = hills(x, y) + change * (1 - ramp(away / 160))
  const shore = Math.min(...[upstream, downstream].map((line) => distance([x, y], line)))
  const bank = ramp((shore - 15) / 16)
  const level = high * bank + (waterAt(x) - 2.4) * (1 - bank)
  return levelOf([x, y], level)
}

/** Towards the edge of the grid, everything comes down to the plain. */
export function levelOf([x, y]: Position, level: number): number {
  const edge = Math.min(x! - reach.left, reach.right - x!, y! - reach.bottom, reach.top - y!)
  return plain + (level - plain) * ramp(edge / 900)
}

function hills(x: number, y: number): number {
  const rise = ramp((y - 1540 + 90 * Math.sin(x / 330)) / 1250)
  const waves = 0.86 + 0.2 * Math.sin(x / 430 + y / 900 + 0.6) + 0.13 * Math.sin(x / 170 - y / 260) * rise
  const south = 14 * ramp((620 - y) / 800) * (1 + 0.5 * Math.sin(x / 610))
  return waterAt(x) + 3.4 + 0.008 * clamp(Math.abs(y - 980) - 20, 0, 900) + 104 * rise * waves + south
}

export const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))

export function isWithin([x, y]: Position, ring: Position[]): boolean {
  let within = false
  ring.forEach(([ax, ay], n) => {
    const [bx, by] = ring[(n + 1) % ring.length]!
    if (ay! > y! !== by! > y! && x! < ((bx! - ax!) * (y! - ay!)) / (by! - ay!) + ax!) within = !within
  })
  return within
}

export function ramp(value: number): number {
  const share = clamp(value, 0, 1)
  return share * share * (3 - 2 * share)
}

export function distance([x, y]: Position, line: Position[]): number {
  return line.slice(1).reduce((least, [toX, toY], n) => {
    const [fromX, fromY] = line[n]!
    const [dx, dy] = [toX! - fromX!, toY! - fromY!]
    const share = clamp(((x! - fromX!) * dx + (y! - fromY!) * dy) / (dx * dx + dy * dy || 1), 0, 1)
    return Math.min(least, Math.hypot(x! - fromX! - share * dx, y! - fromY! - share * dy))
  }, Number.POSITIVE_INFINITY)
}

function readTown(tif: string): (x: number, y: number) => number | undefined {
  const [width, height, left, top] = [620, 520, 570_470 - corner[0], 5_540_410 - corner[1]]
  const side = mkdtempSync(join(tmpdir(), 'scene-'))
  const raw = join(side, 'terrain.raw')
  execFileSync('gdal_translate', ['-q', '-of', 'ENVI', '-ot', 'Float32', tif, raw])
  const heights = new Float32Array(new Uint8Array(readFileSync(raw)).buffer)
  rmSync(side, { recursive: true })
  const bounds = { left, top, right: left + width * cell, bottom: top - height * cell }
  return (x, y) =>
    x > bounds.left && x < bounds.right && y > bounds.bottom && y < bounds.top
      ? between(heights, width, height, x, y, bounds)
      : undefined
}

function between(
  heights: Float32Array,
  width: number,
  height: number,
  x: number,
  y: number,
  { left, top }: Bounds,
) {
  const [across, down] = [(x - left) / cell - 0.5, (top - y) / cell - 0.5]
  const [column, row] = [Math.floor(across), Math.floor(down)]
  const at = (c: number, r: number) => heights[clamp(r, 0, height - 1) * width + clamp(c, 0, width - 1)]!
  const upper = at(column, row) * (1 - across + column) + at(column + 1, row) * (across - column)
  const lower = at(column, row + 1) * (1 - across + column) + at(column + 1, row + 1) * (across - column)
  return upper * (1 - down + row) + lower * (down - row)
}
