import * as Cesium from '@cesium/engine'

/** How pictures are drawn. */
interface Look {
  /** Of the finest picture's pixels, on each side. */
  share: number
  /** For each pixel; several make edges smooth. */
  samples: number
}

/** From the finest to what a device without a graphics card can draw while the camera moves. */
const looks: Look[] = [
  { share: 1, samples: 4 },
  { share: 1, samples: 1 },
  { share: 0.7, samples: 1 },
  { share: 0.5, samples: 1 },
]
const coarsest = looks.length - 1
/** Pixels that one layout unit gets at most: all that the finest screens have would be slow. */
const finest = 1.5
/** Ms from one picture to the next: with more a movement is jerky, with fewer there is time for a finer look. */
const [jerky, fluent] = [40, 20]
/** Ms after which a camera that no longer moves is at rest. */
const rest = 200

export interface Pace {
  /** The camera rests, and the picture is as fine as this device draws it. */
  readonly isFine: boolean
  /** Draws as coarsely as possible until it is taken back. Who has to hurry is slow: the next movements begin like that too. */
  hurry(isOn: boolean): void
}

/** Learns from the time that pictures take how fine they may be while the camera moves. */
export function keepPace(widget: Cesium.CesiumWidget): Pace {
  const { scene, camera } = widget
  const seen = new Cesium.Matrix4()
  let isHurried = false
  let moving = 1
  let movedAt: number | undefined
  let times: number[] = []
  let usual = jerky

  const put = (look: number) => {
    const { share, samples } = looks[look]
    widget.resolutionScale = Math.min(window.devicePixelRatio, finest) * share
    scene.msaaSamples = samples
    // At once: this is asked just before a picture is drawn.
    widget.resize()
  }
  const learn = (time: number) => {
    times.push(time)
    if (times.length < 4) return
    usual = times.sort((a, b) => a - b)[2]
    times = []
    if (usual > jerky) moving = usual > 3 * jerky ? coarsest : Math.min(coarsest, moving + 1)
  }

  put(0)
  scene.preUpdate.addEventListener(() => {
    const now = performance.now()
    // Near the ground, the library goes on correcting a camera by less than anybody sees.
    if (!Cesium.Matrix4.equalsEpsilon(camera.viewMatrix, seen, 1e-5)) {
      Cesium.Matrix4.clone(camera.viewMatrix, seen)
      if (movedAt !== undefined) learn(now - movedAt)
      movedAt = now
      put(isHurried ? coarsest : moving)
    } else if (movedAt !== undefined && now - movedAt > rest && !isHurried) {
      movedAt = undefined
      // Smooth edges double the work of a device that is slow already.
      put(moving === coarsest ? 1 : 0)
      // The next movement tries whether there is time for more.
      if (usual < fluent && moving > 0) moving--
      scene.requestRender()
    }
  })

  return {
    get isFine() {
      return !isHurried && movedAt === undefined
    },
    hurry(isOn) {
      isHurried = isOn
      moving = coarsest
      put(moving)
      movedAt = performance.now()
    },
  }
}
