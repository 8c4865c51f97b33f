import * as Cesium from '@cesium/engine'
import type { Position } from '../geometry/types'
import { isInBox } from './boxValues'
import type { Cut } from './createHands'
import type { Drawing, DrawingGroup } from './Drawing'
import { mark } from './markPicture'
import type { SceneStage } from './types'

/** Up to so many metres away, no house and no hill hides a text. Farther, the earth does. */
const readable = 50_000
/** Layout units. */
const breadth = 4

interface Group {
  /** Lines and regions, laid on the ground. */
  ground: Cesium.PrimitiveCollection
  pictures: Cesium.BillboardCollection
}

/** Draws on the ground of a stage and above it. */
export async function createPainter({ widget: { scene }, draw }: SceneStage) {
  await Cesium.GroundPrimitive.initializeTerrainHeights()
  const groups = new Map<DrawingGroup, Group>()
  /** Pictures whose successors are still being made ready: without them, marks would blink. */
  const leaving = new Set<Cesium.BillboardCollection>()
  let marks: readonly Drawing[] = []
  let cut: Pick<Cut, 'box' | 'inner'> | null = null

  const isLeft = ({ positions }: Drawing) =>
    !cut || positions.some((place) => isInBox(cut!.box, place) === cut!.inner)

  const replace = (last: Cesium.BillboardCollection, next: Cesium.BillboardCollection) => {
    leaving.add(last)
    const stop = scene.postRender.addEventListener(() => {
      if (!next.isDestroyed() && next.length && !isReady(next)) return
      stop()
      leaving.delete(last)
      scene.primitives.remove(last)
      draw()
    })
  }

  const paint = (name: DrawingGroup, all: readonly Drawing[]): void => {
    if (scene.isDestroyed()) return
    if (name === 'marks') marks = all
    const drawings = name === 'marks' ? all.filter(isLeft) : all
    const last = groups.get(name)
    const ground = new Cesium.PrimitiveCollection()
    const pictures = new Cesium.BillboardCollection({ scene })
    for (const drawing of drawings) {
      for (const shape of shapesOf(drawing)) ground.add(shape)
      const { kind, positions, text = '', color } = drawing
      const isShape = positions.length > 1 && (kind === 'line' || kind === 'region')
      for (const place of isShape ? [] : positions) {
        const { image, below } = mark(kind, text, color)
        pictures.add({
          image,
          position: placed(place),
          verticalOrigin: Cesium.VerticalOrigin.BOTTOM,
          pixelOffset: new Cesium.Cartesian2(0, below),
          disableDepthTestDistance: readable,
        })
      }
    }
    if (last) {
      scene.groundPrimitives.remove(last.ground)
      replace(last.pictures, pictures)
    }
    scene.groundPrimitives.add(ground)
    scene.primitives.add(pictures)
    groups.set(name, { ground, pictures })
    draw()
  }

  return {
    paint,
    /** Planes don't cut what is drawn: marks are hidden where all else was cut away. */
    hideMarks(next: typeof cut) {
      const before = marks.map(isLeft)
      cut = next
      if (marks.some((mark, n) => isLeft(mark) !== before[n])) paint('marks', marks)
    },
    /** Looks into the scene as if nothing were drawn. */
    hidden<Answer>(look: () => Answer): Answer {
      const show = (isShown: boolean) => {
        for (const { ground, pictures } of groups.values()) ground.show = pictures.show = isShown
        for (const pictures of leaving) pictures.show = isShown
      }
      show(false)
      try {
        return look()
      } finally {
        show(true)
      }
    },
  }
}

/** Known to the library alone. */
const isReady = (pictures: Cesium.BillboardCollection) => (pictures as unknown as { ready: boolean }).ready

const placed = ([x, y, z = 0]: Position) => Cesium.Cartesian3.fromDegrees(x, y, z)

function shapesOf({
  kind,
  positions,
  color,
}: Drawing): (Cesium.GroundPrimitive | Cesium.GroundPolylinePrimitive)[] {
  if ((kind !== 'line' && kind !== 'region') || positions.length < 2) return []
  const isRegion = kind === 'region' && positions.length > 2
  const corners = positions.map(placed)
  const colored = (strength: number) => ({
    color: Cesium.ColorGeometryInstanceAttribute.fromColor(
      Cesium.Color.fromCssColorString(color).withAlpha(strength),
    ),
  })
  // Made at once: a finger that draws must not see its line vanish and come again.
  const options = { asynchronous: false, classificationType: Cesium.ClassificationType.BOTH }
  const outline = new Cesium.GroundPolylinePrimitive({
    ...options,
    geometryInstances: new Cesium.GeometryInstance({
      geometry: new Cesium.GroundPolylineGeometry({ positions: corners, width: breadth, loop: isRegion }),
      attributes: colored(1),
    }),
    appearance: new Cesium.PolylineColorAppearance(),
  })
  if (!isRegion) return [outline]
  const hierarchy = new Cesium.PolygonHierarchy(corners)
  const area = new Cesium.GroundPrimitive({
    ...options,
    geometryInstances: new Cesium.GeometryInstance({
      geometry: new Cesium.PolygonGeometry({ polygonHierarchy: hierarchy }),
      attributes: colored(0.35),
    }),
  })
  return [area, outline]
}
