import { DataError } from '../../data/DataError'
import { defaults } from './newNode'
import type { AnimationNode, Common } from './types'

const common: Common = { name: '', geoId: 1, layerName: '', startMode: 1, startTime: 0, durationTime: 0 }

const choices: Record<string, readonly unknown[]> = {
  startMode: [1, 2, 3],
  blinkStyle: [0, 1],
  rotateDirection: [0, 1],
}

/**
 * A node out of a file, or as its editor hands it back, where numbers that were typed are text. What is no node is
 * refused.
 */
export function soundNode(value: unknown): AnimationNode {
  const given = isRecord(value) ? value : {}
  const own = defaults[given.animationType as AnimationNode['animationType']]
  if (!own) throw damaged('animationType')
  const node = Object.entries({ ...common, ...own }).map(([key, usual]) => {
    const sound = alike(given[key], usual)
    if (sound === undefined || choices[key]?.includes(sound) === false) throw damaged(key)
    return [key, sound]
  })
  return Object.fromEntries(node)
}

/** The value in the form of the usual one; undefined when it can't have that. */
function alike(value: unknown, usual: unknown): unknown {
  if (typeof usual === 'number') {
    const number = typeof value === 'string' ? Number(value) || 0 : value
    return Number.isFinite(number) ? number : undefined
  }
  if (Array.isArray(usual)) return Array.isArray(value) && value.every(isPosition) ? value : undefined
  if (!isRecord(usual)) return typeof value === typeof usual ? value : undefined
  const [x, y] = isRecord(value) ? [alike(value.x, 0), alike(value.y, 0)] : []
  return x === undefined || y === undefined ? undefined : { x, y }
}

const isPosition = (value: unknown): boolean =>
  Array.isArray(value) && value.length === 2 && value.every(Number.isFinite)

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const damaged = (key: string) => new DataError('Damaged', `"${key}" of an animation can't be read`)
