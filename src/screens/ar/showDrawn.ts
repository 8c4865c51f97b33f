import { OMap } from '@/bridge/EngineBridge'
import type { Coordinate } from '../navigation/CoordinateInputView'

/** N of "1:N". From farther away nobody sees what fits into a camera's picture. */
const farthest = 10_000

/** Brings the map to where something was drawn or found just now, and nearer if it is too far away. */
export async function showDrawn({ x, y }: Coordinate): Promise<void> {
  // On a plan nobody finds it.
  if (!(await OMap.isOnEarth())) return
  const isFar = (await OMap.getMapScale()) > farthest
  await Promise.all([OMap.moveToPoint({ x, y }), isFar && OMap.setScale(1 / (farthest / 10))])
}
