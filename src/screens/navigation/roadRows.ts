import { filled, words } from '@/language'
import { isolated } from '@/utils/isolated'
import { turns } from './turns'

/** One road of a route, as the engine or an online service tells it. */
export interface PathSegment {
  /** "PathPoint" is no road: the list leaves it out. */
  routeName?: string
  /** Metres; `length` stands in for it. */
  roadLength?: number
  length?: number
  /** Code of what to do at its end; `dirToSwerve` stands in for it. */
  turnType?: number
  dirToSwerve?: number
}

export interface RoadRow {
  icon?: (typeof turns)[number]['icon'] | 'icon_nav_start' | 'icon_nav_end'
  text: string
}

/** What to do from the start to the destination, line by line. */
export function roadRows(path: readonly PathSegment[]): RoadRow[] {
  const { START_FROM_START_POINT, ARRIVE_AT_THE_DESTINATION, GO_STRAIGHT, KILOMETERS, METERS } =
    words().Map_Main_Menu
  const { Directions } = words()
  const rowOf = ({ routeName, roadLength, length, turnType, dirToSwerve }: PathSegment): RoadRow => {
    const metres = roadLength || length || 1
    const far = metres > 1000 ? `${(metres / 1000).toFixed(1)}${KILOMETERS}` : `${metres.toFixed(2)}${METERS}`
    const turn = turns[turnType ?? dirToSwerve ?? 0]
    const then = turn?.told ? ` ${Directions.AND_THEN} ${Directions[turn.told]}` : ''
    const along = routeName ? filled(Directions.ALONG, { routeName: isolated(routeName) }) : ''
    return { icon: turn?.icon, text: `${along}${GO_STRAIGHT} ${far}${then}` }
  }
  return [
    { icon: 'icon_nav_start', text: START_FROM_START_POINT },
    ...path.filter(({ routeName }) => routeName !== 'PathPoint').map(rowOf),
    { icon: 'icon_nav_end', text: ARRIVE_AT_THE_DESTINATION },
  ]
}
