import type { FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import type { Flight, Route, SceneSession, SceneStage, Stand } from '../scene/types'
import { writeScene } from '../workspace/sceneShelf'

type Stop = Route['stops'][number]

/** Where one stands in the scene, and how one flies through it. */
export function createSceneCameraOperations(scene: SceneSession, files: FileService) {
  /** What flies, or pauses. */
  let way: Parameters<SceneStage['fly']>[0] | undefined
  let flight: Flight | undefined
  let flown = 0
  let chosen = 0
  let stops: Stop[] = []
  /** The route that the stops have become. */
  let recorded: string | undefined

  const stage = () => {
    if (!scene.stage) throw new Error('No scene is on the screen')
    return scene.stage
  }
  const pause = async () => {
    if (!flight) return false
    flown = flight.seconds
    flight.stop()
    flight = undefined
    return true
  }
  const stop = async () => {
    await pause()
    way = undefined
    return true
  }
  /** Goes on where the same way was paused. */
  const start = (next: typeof way & object) => {
    if (flight && way === next) return true
    const from = way === next ? flown : 0
    flight?.stop()
    way = next
    const begun = stage().fly(next, from)
    flight = begun
    void begun.ended.then((isDone) => {
      if (!isDone || flight !== begun) return
      flight = undefined
      way = undefined
    })
    return true
  }
  const routes = () => {
    if (!scene.document) throw new Error('No scene is open')
    return scene.document.routes
  }
  /** A new flight is kept at once; marks wait until somebody saves them. */
  const keep = async (route: Route) => {
    const isOwn = scene.workspace !== ''
    scene.change(
      (document) => ({
        ...document,
        routes: [...document.routes.filter(({ name }) => name !== route.name), route],
      }),
      { silent: isOwn },
    )
    if (isOwn && scene.saved) await writeScene(files, scene.workspace, scene.saved)
  }

  scene.onDocument((document) => {
    if (!document) void stop()
  })
  scene.onStage((next) => {
    if (!next) flight = undefined
  })

  return {
    zoom: async (step: number) => stage().zoom(step),
    getcompass: async () => scene.stage?.stand().heading ?? 0,
    setHeading: async () => stage().turnTo(0),
    /** Back to where the scene opened. */
    async resetCamera() {
      if (!scene.document) return false
      void stage().goTo(scene.document.camera)
      return true
    },
    async getSceneCenter() {
      const [x, y] = stage().middle()
      return { x, y }
    },
    getSetting: async () => ({
      sceneNmae: scene.document?.name ?? '',
      heading: scene.stage?.stand().heading ?? 0,
    }),
    /** The scene has no control of its own that could lie over those of the screen. */
    setNavigationControlVisible: async (_isVisible: boolean) => true,

    getFlyRouteNames: async () => routes().map(({ name }) => ({ name })),
    async setPosition(index: number) {
      if (!routes()[index]) return false
      await stop()
      chosen = index
      return true
    },
    async flyStart() {
      const route = routes()[chosen]
      return route ? start(route.stops) : false
    },
    flyPause: pause,
    flyStop: stop,

    async saveCurrentRoutStop() {
      const stand = stage().stand()
      stops = [...stops, { ...stand, seconds: secondsFrom(stops.at(-1), stand) }]
      return true
    },
    /** Keeps the stops as a flight and flies it; again, it goes on where it was paused. */
    async saveRoutStop() {
      if (stops.length === 0) throw new Error('No stop was added')
      const { name } = scene.document ?? { name: '' }
      const taken = routes().map((route) => route.name)
      recorded ??= freeName(`${name}_1`, taken)
      const present = routes().find((route) => route.name === recorded)
      if (present?.stops !== stops) await keep({ name: recorded, stops })
      return start(stops)
    },
    async pauseRoutStop() {
      if (!(await pause())) throw new Error('Nothing flies')
      return true
    },
    async clearRoutStops() {
      if (way === stops) await stop()
      stops = []
      recorded = undefined
      return true
    },

    async startCircleFly() {
      const { circle } = stage()
      return circle ? start(circle) : false
    },
    stopCircleFly: stop,
  }
}

/** Metres that a flight covers in a second where it is slow, and seconds that no part of it takes less or more than. */
const [pace, least, most] = [60, 3, 12]

function secondsFrom(before: Stand | undefined, { x, y, z, heading }: Stand): number {
  if (!before) return 0
  const wide = 111_320 * Math.cos((y * Math.PI) / 180)
  const distance = Math.hypot((x - before.x) * wide, (y - before.y) * 111_320, z - before.z)
  const turn = Math.abs(((heading - before.heading + 540) % 360) - 180)
  return Math.max(least, Math.min(most, distance / pace + turn / 30))
}
