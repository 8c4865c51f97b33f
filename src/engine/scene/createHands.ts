import * as Cesium from '@cesium/engine'
import type { Position } from '../geometry/types'
import type { ScreenPoint } from '../view/types'
import { boxFrom } from './boxFrom'
import { clip } from './clipBox'
import { createPainter } from './createPainter'
import type { Drawing, DrawingGroup } from './Drawing'
import { type Touched, touchedAt } from './touchedAt'
import type { ClipBox, SceneLayer, SceneStage } from './types'

/** Metres round a single place that are shown with it. */
const surroundings = 100

export interface Cut {
  box: ClipBox
  /** Keeps what is inside. */
  inner: boolean
  isWanted(layer: SceneLayer): boolean
}

/** What tools do to the scene on the screen. */
export interface Hands {
  /** The object under a finger; null where there is none, or none that can be selected. */
  touch(point: ScreenPoint): Touched | null
  /** What a finger points at: longitude, latitude and height. Null: only sky. */
  placeAt(point: ScreenPoint): [x: number, y: number, z: number] | null
  /** The height of the ground as it is drawn now. */
  groundAt(place: Position): number
  /** Flies until all these places are in view. */
  show(places: readonly Position[]): void
  /** In place of what the group had drawn before. */
  paint(group: DrawingGroup, drawings: readonly Drawing[]): void
  /** The box round what a rectangle of the screen encloses. Null: only sky. */
  boxOf(from: ScreenPoint, to: ScreenPoint): ClipBox | null
  /** Cuts the wanted layers and hides marks where it does; other layers are whole. */
  cut(cut: Cut | null): void
}

export async function createHands(stage: SceneStage, layers: () => readonly SceneLayer[]): Promise<Hands> {
  const { scene } = stage.widget
  const { paint, hidden, hideMarks } = await createPainter(stage)
  const degrees = (place: Cesium.Cartesian3): [number, number, number] => {
    const { longitude, latitude, height } = Cesium.Cartographic.fromCartesian(place)
    return [Cesium.Math.toDegrees(longitude), Cesium.Math.toDegrees(latitude), height]
  }
  return {
    paint,
    touch: (point) => hidden(() => touchedAt(stage, point)),
    placeAt({ x, y }) {
      const point = new Cesium.Cartesian2(x, y)
      const isCovered = hidden(() => scene.pick(point)) !== undefined
      // A picture's depth is that of the middle of its pixels. The ground itself is met exactly.
      const place = isCovered
        ? scene.pickPosition(new Cesium.Cartesian2(Math.floor(x) + 0.5, Math.floor(y) + 0.5))
        : scene.globe.pick(scene.camera.getPickRay(point)!, scene)
      return place ? degrees(place) : null
    },
    groundAt: ([x, y]) => scene.globe.getHeight(Cesium.Cartographic.fromDegrees(x, y)) ?? 0,
    show(places) {
      const reach = Cesium.BoundingSphere.fromPoints(
        places.map(([x, y, z]) => Cesium.Cartesian3.fromDegrees(x, y, z)),
      )
      reach.radius = Math.max(reach.radius * 1.4, surroundings)
      const offset = new Cesium.HeadingPitchRange(0, Cesium.Math.toRadians(-40), 0)
      scene.camera.flyToBoundingSphere(reach, { offset, duration: 1.5 })
      stage.draw()
    },
    boxOf(from, to) {
      const houses = [...stage.things.values()].flatMap(({ layer, houses }) =>
        houses && layer.visible ? Array.from(houses.ids, (_, feature) => houses.corners(feature)) : [],
      )
      return boxFrom(scene, [from.x, from.y], [to.x, to.y], houses)
    },
    cut(cut) {
      const boxFor = (isWanted = false) => (cut && isWanted ? cut.box : null)
      const inner = cut?.inner ?? true
      for (const { layer, body } of stage.things.values()) clip(body, boxFor(cut?.isWanted(layer)), inner)
      const wanted = layers().filter((layer) => cut?.isWanted(layer))
      // There is nothing below the ground: where a house is cut away, one would look through the earth.
      const isGround = inner && wanted.some(({ kind }) => kind === 'terrain' || kind === 'image')
      clip(scene.globe, boxFor(isGround), inner)
      hideMarks(cut && wanted.length ? cut : null)
      stage.draw()
    },
  }
}
