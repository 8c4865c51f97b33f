import type { CesiumWidget } from '@cesium/engine'

/** Ms without a new picture after which a scene rests, and between two looks at whether one is wanted then. */
const [calm, look] = [1000, 250]

/**
 * The library asks sixty times a second whether there is something to draw, which costs nearly as much as drawing. A scene that
 * rests is asked now and then, and wakes up at once for a touch or for whoever asks for a picture. Answers how to end that.
 *
 * While a part of the ground is missing, the library draws all the time. So a picture alone keeps nothing awake: where a server
 * is silent, that would last as long as its silence. What arrives is seen at the next look, and asks for more pictures.
 */
export function letRest(widget: CesiumWidget): () => void {
  const { scene, canvas } = widget
  const { camera } = scene
  let isOver = false
  let drawnAt = performance.now()
  const wake = () => {
    drawnAt = performance.now()
    if (!isOver) widget.useDefaultRenderLoop = true
  }
  const ask = scene.requestRender
  scene.requestRender = () => {
    ask.call(scene)
    wake()
  }
  const touches = ['pointerdown', 'wheel'] as const
  for (const touch of touches) canvas.addEventListener(touch, wake, { passive: true })
  let isMoving = false
  const unheed = [
    camera.moveStart.addEventListener(() => {
      isMoving = true
    }),
    camera.moveEnd.addEventListener(() => {
      isMoving = false
    }),
    scene.postRender.addEventListener(() => {
      if (isMoving || scene.globe.tilesLoaded) wake()
    }),
  ]
  const timer = setInterval(() => {
    if (document.hidden || performance.now() - drawnAt < calm) return
    widget.useDefaultRenderLoop = false
    widget.resize()
    // What has come from a server meanwhile asks for its picture here.
    widget.render()
  }, look)
  return () => {
    isOver = true
    clearInterval(timer)
    for (const stop of unheed) stop()
    for (const touch of touches) canvas.removeEventListener(touch, wake)
    scene.requestRender = ask
  }
}
