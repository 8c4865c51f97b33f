/*
 * Runs the measuring and mark-drawing operations on a real scene session, with taps handed
 * straight to the handlers that they register on one shared SceneTools. The hands are faked so
 * that a pixel has a known place, and the device session is an empty object. Each test starts a
 * tool, taps, takes steps back, then looks at the points told or at the marks in the scene's
 * document.
 */
import { expect, test } from 'vitest'
import type { Hands } from '../scene/createHands'
import type { SceneDocument } from '../scene/types'
import type { DeviceSession } from '../session'
import { createSceneSession } from '../session/createSceneSession'
import { SceneTools } from './SceneTools'
import { createSceneMarkOperations } from './sceneMarks'
import { createSceneMeasuringOperations, type MeasuredPoint } from './sceneMeasuring'

const document: SceneDocument = {
  name: 'Campus',
  camera: { x: 0, y: 0, z: 0, heading: 0, pitch: 0 },
  base: 0,
  layers: [],
  marks: [{ kind: 'text', text: 'Gate 3', positions: [[116, 39.9, 0]] }],
  routes: [],
}

/** A finger on a flat scene whose pixels are hundredths of a degree. */
const hands = {
  // A tap at x 1 lands at 116.01°, and a hundredth of a degree of longitude at latitude 39.9 is
  // about 855 m, on which the expected lengths rest.
  placeAt: ({ x, y }) => [116 + x / 100, 39.9 + y / 100, 0],
  groundAt: () => 0,
} as Partial<Hands> as Hands

function openScene() {
  const scene = createSceneSession()
  const tools = new SceneTools(scene)
  const marks = createSceneMarkOperations(scene, tools)
  const measuring = createSceneMeasuringOperations({} as DeviceSession, scene, tools)
  scene.replace(document)
  // Hands back what the handler returns, so a test can wait for the tap to be worked through.
  const tap = (mode: 'startMeasure' | 'startLabelOperate', x: number, y = 0) =>
    tools.onTap[mode]!(hands, { x, y })
  return { scene, tap, marks, measuring }
}

test('measuring tells every point, and after undo the new total once', async () => {
  const { scene, tap, measuring } = openScene()
  const told: MeasuredPoint[] = []
  await measuring.setMeasureLineAnalyst({ callback: (point) => told.push(point) })
  // The taps don't wait for one another, yet their lengths must come in the order of tapping: 0,
  // 855 and 1710.
  await Promise.all([tap('startMeasure', 0), tap('startMeasure', 1), tap('startMeasure', 2)])
  expect(told.map(({ length }) => Math.round(length!))).toEqual([0, 855, 1710])

  // Emptying the list here leaves only what is told after the undo for the later check.
  const texts = told.splice(0).map((point) => JSON.stringify(point))
  // What was tapped while a step is taken back isn't part of the list, so it isn't told either.
  await Promise.all([tap('startMeasure', 9), measuring.displayDistanceOrArea(texts.slice(0, 2))])
  // With no point left, a total of 0 is still told.
  await measuring.displayDistanceOrArea([])
  expect(told).toEqual([
    { x: 0, y: 0, z: 0, length: expect.closeTo(855.18, 1) },
    { x: 0, y: 0, z: 0, length: 0 },
  ])

  // No tool goes on in another scene.
  scene.replace({ ...document, name: 'Harbour' })
  await tap('startMeasure', 1)
  expect(told).toHaveLength(2)
})

test('marks grow by taps and are taken back; whoever ends the tool loses none of them', async () => {
  const { scene, tap, marks } = openScene()
  // Skips the text "Gate 3", with which the document begins.
  const drawn = () => scene.document!.marks.slice(1).map(({ kind, positions }) => [kind, positions.length])
  await marks.startDrawLine()
  // Three taps less one step back leave the line with two positions.
  for (const x of [1, 2, 3]) tap('startLabelOperate', x)
  await marks.symbolback()
  await marks.clearAllLabel()
  expect(drawn()).toEqual([['line', 2]])
  expect(scene.modified).toBe(true)

  // From here the scene with the two-point line counts as saved, so dropping the later region
  // makes it unmodified again.
  scene.markSaved(scene.document!)
  await marks.startDrawArea()
  // What was saved is no longer being drawn.
  await marks.symbolback()
  for (const x of [4, 5]) tap('startLabelOperate', x)
  expect(drawn()).toEqual([
    ['line', 2],
    ['region', 2],
  ])
  await marks.clearAllLabel()
  expect(drawn()).toEqual([['line', 2]])
  // Nothing is left to save, so nobody is asked.
  expect(scene.modified).toBe(false)

  // Here each tap places a mark of its own: two of them and the line make three.
  await marks.startDrawFavorite('POI')
  for (const x of [1, 2]) tap('startLabelOperate', x)
  expect(drawn()).toHaveLength(3)
  await marks.clearcurrentLabel()
  expect(drawn()).toHaveLength(1)
  // Unlike the clearing before, this takes even the mark that came with the document.
  await marks.closeAllLabel()
  expect(scene.document!.marks).toEqual([])
})
