import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { FetchUtils } from '@/utils/FetchUtils'
import { GLOBAL } from '@/utils/GLOBAL'
import { setRouteEnd } from './plannedRoute'

/** The address of an end of the route; where nobody knows one, its coordinates. */
export async function nameOfEnd(isStart: boolean, x: number, y: number): Promise<string> {
  const { START_POINT, END_POINT } = words().Map_Main_Menu
  const address = await FetchUtils.getPointName(x, y)
  return address || `${isStart ? START_POINT : END_POINT}(${x.toFixed(6)},${y.toFixed(6)})`
}

/** The point that was tapped gets its name, and the floor that the map shows. False when none was tapped. */
export async function takeTappedEnd(isStart: boolean): Promise<boolean> {
  const [x, y] = isStart ? [GLOBAL.STARTX, GLOBAL.STARTY] : [GLOBAL.ENDX, GLOBAL.ENDY]
  if (x === undefined || y === undefined) return false
  const name = await nameOfEnd(isStart, x, y)
  const floor = (await OMap.getCurrentFloorID()) || undefined
  setRouteEnd(isStart, { x, y, name, floor })
  return true
}
