/*
 * Holds the map modes that gestures can steer and puts them into words. The texts are looked up at
 * each call, so they follow the language in use at that moment.
 */
import type { SteeringMode } from '@/bridge/EngineBridge'
import { words } from '@/language'

/** What gestures do with the map. */
export const poseModes = ['MODE_ZOOM', 'MODE_PAN', 'MODE_OVERLOOK'] as const satisfies SteeringMode[]

export function modeTitle(mode: SteeringMode): string {
  const texts = words().Map_Main_Menu
  return {
    MODE_ZOOM: texts.MAP_AI_POSE_ESTIMATION_ZOOM,
    MODE_PAN: texts.MAP_AI_POSE_ESTIMATION_PAN,
    MODE_OVERLOOK: texts.MAP_AI_POSE_ESTIMATION_OVERLOOK,
  }[mode]
}

/** A gesture in words, such as "Pose Pan:Up->92%". Nothing in the mode that lists none. */
export function poseLine(mode: SteeringMode, poseType: string): string | undefined {
  if (mode === 'MODE_OVERLOOK') return undefined
  const texts = words().Map_Main_Menu
  // The engine's text is a direction and a value with a comma between: "left,80%" gives "left" and
  // "80%". Without a comma the value stays empty.
  const [direction = '', value = ''] = poseType.split(',')
  const names: Record<string, string> = {
    up: texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_UP,
    down: texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_DOWN,
    left: texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_LEFT,
    right: texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_RIGHT,
    shrink: texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_SHRINK,
    magnify: texts.MAP_AI_POSE_ESTIMATION_ASSOCIATION_MAGNIFY,
  }
  // A direction that isn't in the table leaves its place empty instead of showing the engine's raw
  // word.
  return `${modeTitle(mode)}:${names[direction] ?? ''}->${value}`
}
