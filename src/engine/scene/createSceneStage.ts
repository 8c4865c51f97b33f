import * as Cesium from '@cesium/engine'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { BasePictures } from './BasePictures'
import { contextOf, createWidget, hasGraphicsCard } from './createWidget'
import { keepPace } from './keepPace'
import { letRest } from './letRest'
import { moves } from './moves'
import { SceneLayers } from './SceneLayers'
import type { SceneSession, SceneStage, Stand } from './types'

/** Attribute of the scene's element: false when everything is there and the last picture is drawn. */
const busy = 'aria-busy'

/** Ms that houses, and then a fine picture of all, wait for a ground whose pictures come from a server. */
const refineAfter = { houses: 5000, fine: 30_000 }

/** Ms after which a closed scene is drawn empty. Most are closed by somebody who leaves the screen, and sees nothing of it. */
const farewell = 1000

/** Where the camera was when the device stopped drawing. */
let left: Stand | undefined

/** Shows the session's scene in an element, and follows its changes. Throws where the device can't draw it. */
export function createSceneStage(
  element: HTMLElement,
  session: SceneSession,
  data: Remote<DataService>,
  /** Called when the device has stopped drawing: this stage is dead then. */
  onLost: () => void,
): SceneStage {
  const widget = createWidget(element)
  const { scene, camera } = widget
  const layers = new SceneLayers(widget, data, session.fail)
  const base = new BasePictures(widget, session.fail)
  let shown = 0
  const pace = keepPace(widget)
  const endRest = letRest(widget)
  const isSlow = !hasGraphicsCard(widget)
  /** On the way to a new scene there are many pictures: a slow device draws the ground alone in them, and coarsely. */
  let isCoarse = false
  const isThere = () => !isCoarse && pace.isFine && isLoaded(scene, layers)

  const way: Pick<SceneStage, 'stand' | 'goTo'> = {
    stand: () => {
      const { longitude, latitude, height } = camera.positionCartographic
      const [x, y, heading, pitch] = [longitude, latitude, camera.heading, camera.pitch].map(
        Cesium.Math.toDegrees,
      )
      return { x, y, z: height, heading, pitch }
    },
    async goTo(stand, seconds = 1.5) {
      const view = viewOf(stand)
      if (seconds > 0) return flown(scene, (end) => camera.flyTo({ ...view, duration: seconds, ...end }))
      camera.cancelFlight()
      camera.setView(view)
      scene.requestRender()
      return true
    },
  }

  const stage: SceneStage = {
    widget,
    things: layers.things,
    circle: null,
    draw: () => scene.requestRender(),
    built: () => layers.built(),
    renew: (name) => layers.renew(name),
    async still() {
      await layers.built()
      let quiet = 0
      while (quiet < 2 && !widget.isDestroyed()) {
        await nextPicture(scene)
        quiet = isThere() ? quiet + 1 : 0
      }
    },
    ...way,
    ...moves(scene, way),
    see: async (name) => {
      await layers.made(name)
      const reach = layers.reachOf(name)
      if (!reach) return false
      // Pictures of the whole earth are in view wherever one stands.
      if (reach instanceof Cesium.Rectangle && reach.width > Math.PI) return true
      if (reach instanceof Cesium.Rectangle)
        return flown(scene, (end) => camera.flyTo({ destination: reach, duration: 1.5, ...end }))
      const offset = new Cesium.HeadingPitchRange(camera.heading, Cesium.Math.toRadians(-35), 0)
      return flown(scene, (end) => camera.flyToBoundingSphere(reach, { offset, duration: 1.5, ...end }))
    },
    end() {
      for (const stop of listening) stop()
      void layers.end()
      // The library keeps a hand on each canvas that it ever drew on. Without its context that weighs nothing.
      const context = contextOf(widget)
      widget.destroy()
      context?.getExtension('WEBGL_lose_context')?.loseContext()
    },
  }

  let isLost = false
  const lose = () => {
    if (isLost || widget.isDestroyed()) return
    isLost = true
    endRest()
    widget.useDefaultRenderLoop = false
    left = stage.stand()
    session.fail({ kind: 'lost' })
    onLost()
  }
  const { canvas } = widget
  canvas.addEventListener('webglcontextlost', lose)

  const tell = () => {
    const isBusy = String(!isThere())
    if (element.getAttribute(busy) !== isBusy) element.setAttribute(busy, isBusy)
    if (isCoarse && !layers.pending && scene.globe.tilesLoaded) refine(true)
  }
  const refine = (isFine: boolean) => {
    if (widget.isDestroyed() || isCoarse !== isFine) return
    isCoarse = !isFine
    pace.hurry(!isFine)
    layers.showBodies(isFine)
  }
  let refining: ReturnType<typeof setTimeout>[] = []
  const endRefining = () => refining.forEach(clearTimeout)
  /** The ground takes a picture for each step on its way: until it is there, they stay coarse. */
  const refineInSteps = async () => {
    await layers.built()
    if (widget.isDestroyed()) return
    endRefining()
    refining = [
      setTimeout(() => isCoarse && layers.showBodies(true), refineAfter.houses),
      setTimeout(refine, refineAfter.fine, true),
    ]
  }

  const show = () => {
    const { document } = session
    layers.show(document)
    base.show(document?.base ?? 0, !document?.isBaseHidden)
    const { opening } = session
    if (document && opening !== shown) {
      void stage.goTo(left ?? document.camera, 0)
      if (isSlow) {
        refine(false)
        void refineInSteps()
      }
    }
    left = undefined
    shown = opening
    // Told again with the next picture.
    element.setAttribute(busy, 'true')
  }
  let emptying: ReturnType<typeof setTimeout> | undefined
  const follow = () => {
    clearTimeout(emptying)
    if (session.document) show()
    else emptying = setTimeout(show, farewell)
  }
  const listening = [
    endRest,
    endRefining,
    () => clearTimeout(emptying),
    () => canvas.removeEventListener('webglcontextlost', lose),
    scene.renderError.addEventListener((_, error) => {
      console.error('The scene can no longer be drawn', error)
      lose()
    }),
    scene.postRender.addEventListener(tell),
    session.onDocument(follow),
  ]
  // The empty globe comes first.
  if (isSlow) refine(false)
  show()
  return stage
}

/** Whether the camera has arrived; false when something else took it on the way. */
function flown(
  scene: Cesium.Scene,
  fly: (end: { complete(): void; cancel(): void }) => void,
): Promise<boolean> {
  return new Promise((resolve) => {
    fly({ complete: () => resolve(true), cancel: () => resolve(false) })
    scene.requestRender()
  })
}

export function viewOf({ x, y, z, heading, pitch }: Stand) {
  const [h, p] = [heading, pitch].map(Cesium.Math.toRadians)
  return {
    destination: Cesium.Cartesian3.fromDegrees(x, y, z),
    orientation: { heading: h, pitch: p, roll: 0 },
  }
}

function isLoaded({ globe }: Cesium.Scene, { things, pending }: SceneLayers): boolean {
  const bodies = [...things.values()].filter(({ layer }) => layer.visible)
  return (
    !pending &&
    globe.tilesLoaded &&
    bodies.every(({ body }) => (body instanceof Cesium.Model ? body.ready : body.tilesLoaded))
  )
}

function nextPicture(scene: Cesium.Scene): Promise<void> {
  return new Promise((resolve) => {
    const stop = scene.postRender.addEventListener(() => {
      stop()
      resolve()
    })
    scene.requestRender()
  })
}
