import type { Fix, Position } from '@/platform/position'
import type { ArStage } from '../ar/ArStage'
import { dispose } from '../ar/dispose'
import { drawWay } from '../ar/guidance/drawWay'
import { guidanceEvents } from '../ar/guidance/guidanceEvents'
import { pictureReceiver } from '../ar/guidance/pictureReceiver'
import type { ArSession } from '../ar/types'
import { floorsOf } from '../roads/Floors'
import { courseOf, progressAt } from '../roads/guidance/course'
import { Guide, type GuideDevices } from '../roads/guidance/Guide'
import type { FoundWays, Way } from '../roads/types'
import type { Session } from '../session'

/** By the kinds that callers give: 0 outdoors, from where the device is; 1 on a floor, from a datum. */
const kinds = ['outdoor', 'indoor'] as const

/** Metres before somebody's feet where they are to look. */
const lookout = 10

/** Leads along the way that was found last, by a line on the ground of the camera's picture. */
export function createOARNavigationView(
  session: Session,
  stage: ArStage,
  found: FoundWays,
  devices: Omit<GuideDevices, 'showFloor'>,
) {
  let place: { lon: number; lat: number } | undefined
  let wanted: { kind: keyof FoundWays; floor?: string } | undefined
  let drawn: { way: Way; floor?: string; line: ReturnType<typeof drawWay> } | undefined
  let leave = () => {}
  let isAstray = false

  const hear = ({ longitude, latitude }: Fix) => {
    place = { lon: longitude, lat: latitude }
    return place
  }

  /** Inside, a device that follows the room knows better where it is. */
  const receiver = (): Position =>
    wanted?.kind === 'indoor' && stage.session?.kind === 'tracked'
      ? pictureReceiver(stage.session)
      : devices.position
  const position: Position = {
    current: (timeLimit) => receiver().current(timeLimit),
    watch(listener, onError) {
      const follow = (fix: Fix) => {
        hear(fix)
        listener(fix)
      }
      return receiver().watch(follow, onError)
    },
  }
  const guide = new Guide(session, found, {
    ...devices,
    position,
    showFloor: (floor) => floorsOf(session).show(floor),
  })
  guide.listeners.arrived = () => session.events.emit(guidanceEvents.arrived, undefined)
  guide.listeners.report = (report) => {
    if (!report || !wanted) return
    draw(report.floor)
    stage.ahead = ahead(found[wanted.kind], report.rest)
    const wasAstray = isAstray
    isAstray = report.trouble === 'astray'
    if (isAstray && !wasAstray) session.events.emit(guidanceEvents.astray, undefined)
  }

  function draw(floor = wanted?.floor): void {
    const way = wanted && found[wanted.kind]
    if (!way || !stage.session || (drawn?.way === way && drawn.floor === floor)) return
    dispose(drawn?.line)
    const line = drawWay(way, stage.session.fromMap, floor)
    stage.session.world.add(line)
    drawn = { way, floor, line }
  }
  /** A session that comes later, or anew, begins where the device is. */
  const enter = (picture: ArSession | null) => {
    dispose(drawn?.line)
    drawn = undefined
    if (!picture || !place || !wanted) return
    picture.fix(place)
    guide.start(wanted.kind, false)
    draw()
  }
  return {
    async setPosition(x: number, y: number) {
      place = { lon: x, lat: y }
    },
    getPosition: async () => hear(await devices.position.current()),
    /** Rejects where no way was found. */
    async getNavPath(kind: number, floor = '') {
      const name = kinds[kind === 1 ? 1 : 0]
      if (!found[name]) throw new Error('No way was found to be led along')
      wanted = { kind: name, floor: floor || undefined }
      isAstray = false
      leave()
      leave = stage.follow(enter)
    },
    async clearNavPath() {
      leave()
      leave = () => {}
      wanted = stage.ahead = undefined
      guide.stop()
      dispose(drawn?.line)
      drawn = undefined
    },
  }
}

function ahead(way: Way | null, rest: number): ArStage['ahead'] {
  if (!way) return undefined
  const course = courseOf(way)
  const [lon, lat] = progressAt(course, Math.min(course.length, course.length - rest + lookout)).position
  return { lon: lon!, lat: lat! }
}
