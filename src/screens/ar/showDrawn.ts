import { OMap } from '@/bridge/EngineBridge'
import type { Coordinate } from '../navigation/CoordinateInputView'

/** N of "1:N". From farther away nobody sees what fits into a camera's picture. */
const farthest = 10_000

/** Brings a map that is too far away to where something was drawn just now. */
export async function showDrawn({ x, y }: Coordinate): Promise<void> {
  if ((await OMap.getMapScale()) <= farthest) return
  await OMap.moveToPoint({ x, y })
  await OMap.setScale(1 / (farthest / 10))
}
