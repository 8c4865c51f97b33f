/*
 * Drives the plot animation from outside, as its screen would: nodes are added for a stored
 * symbol, the play is started, and pictures are taken at chosen seconds. Time passes only when a
 * test calls `seenAt`, which sets the clock and then runs the drawing step that the player handed
 * over last. What is seen comes from the map's animation overlay, while `hidden` tells which
 * stored objects are left out meanwhile. Files live in a Map, so a test can look at what was
 * written or damage it.
 */
import { expect, test } from 'vitest'
import { EventConst } from '../codes/EventConst'
import { allLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import { DatasetType, openTestMap } from '../edit/testMap'
import { webMercator } from '../geometry/crs'
import type { PlotLook } from '../plot/PlotLook'
import { createPlotAnimationOperations } from './plotAnimation'

const folder = '/Quorvi/User/Customer/Data/Animation/Field'
const plot: PlotLook = { library: 'Markers', code: 101, points: [1, 1] }
/**
 * Only this object has a plot in its style, which is what makes it a symbol that can be animated;
 * the tree below has none. Their ids are 1 and 2, in the order in which they are stored.
 */
const engine = { geometry: { type: 'Point' as const, coordinates: [0, 0] }, style: { plot }, values: {} }
const tree = { geometry: { type: 'Point' as const, coordinates: [0.01, 0] }, values: {} }

/** A fire engine and a tree, a clock that the test moves, and files in memory. */
async function openPlan() {
  const map = await openTestMap([{ name: 'Plan', type: DatasetType.CAD, objects: [engine, tree] }])
  const kept = new Map<string, string>()
  const files = {
    write: async (path: string, text: unknown) => void kept.set(path, String(text)),
    // A file that is not there reads as empty text here instead of failing.
    readText: async (path: string) => kept.get(path) ?? '',
    exists: async (path: string) => kept.has(path),
    remove: async (path: string) => void kept.delete(path),
  }
  let now = 0
  let draw = () => {}
  const clock = {
    now: () => now,
    next(work: () => void) {
      // Only the latest step is held, and nothing runs it until `seenAt` does.
      draw = work
    },
  }
  const layerName = 'Plan@Field'
  const plan = createPlotAnimationOperations(map.session, { files, clock })
  return {
    ...map,
    plan,
    kept,
    // Without `more`, a node is for the engine, lasts two seconds and starts with the play. Its
    // name is left out, so it gets its number in the list: the first is 1, the second 2.
    add: (animationMode: number, more: object = {}) =>
      plan.createAnimationGo({
        animationMode,
        startTime: 0,
        durationTime: 2,
        startMode: 1,
        wayPoints: [],
        geoId: 1,
        layerName,
        ...more,
      }),
    /** What is seen of the objects at a second of the play. */
    seenAt(second: number) {
      // The clock counts milliseconds. It has to be set before the drawing step runs, as that step
      // reads it. Without an overlay the answer is undefined.
      now = 1000 * second
      draw()
      return map.overlays.get('animation')?.map(({ geometry, style }) => [geometry.coordinates, style.marker])
    },
  }
}

/**
 * The engine stands at 0, so with two seconds for the way it is at 0.01 after one second.
 */
const moves = { wayPoints: [[0.02, 0]] }

test('an object plays above the map, not where it is stored, and comes back whatever ends the play', async () => {
  const { plan, add, seenAt, hidden, overlays, session } = await openPlan()
  await add(0, moves)
  const ends = {
    reset: plan.animationReset,
    close: plan.animationClose,
    'another plan': () => plan.deleteAnimationNode('2'),
    'another map': async () => session.replace(null),
  }
  // This second node gets the name 2, which is the one deleted in the third round. The round that
  // replaces the map has to be the last, since no map is open after it.
  await add(3, { startMode: 2 })
  for (const [name, end] of Object.entries(ends)) {
    await plan.animationPlay()
    expect(hidden.get('Plan@Field'), name).toEqual([1])
    await end()
    // Lets work that is still pending finish, and then one more frame is drawn: a late step must
    // not bring the overlay back.
    await new Promise((resolve) => setTimeout(resolve))
    seenAt(1)
    expect([hidden.size, overlays.size], name).toEqual([0, 0])
  }
})

test('a pause holds the picture, and the play goes on from there to its end', async () => {
  const { plan, add, seenAt } = await openPlan()
  await add(0, moves)
  await plan.animationPlay()
  expect(seenAt(1)).toEqual([[[0.01, 0], expect.anything()]])
  await plan.animationPause()
  // The clock runs on to 100 during the pause, but the play stands at second 1. Resumed there, it
  // is at second 1.5 when the clock shows 100.5, and 0.02 × 1.5 / 2 is 0.015.
  seenAt(100)
  await plan.initAnimation()
  await plan.animationPlay()
  expect(seenAt(100.5)).toEqual([[[0.015, 0], expect.anything()]])
  // Far beyond the end the play's second stays at 2, the length of the only node.
  seenAt(200)
  expect(await plan.getAnimationState()).toMatchObject({ state: 'over', second: 2 })
})

test('a way stays where it was tapped when the map gets another coordinate system in the middle of a play', async () => {
  const { plan, add, seenAt, session } = await openPlan()
  // The way point is given as a place on the screen, so the map's coordinates of it are worked out
  // from the view of that moment.
  await plan.addAnimationWayPoint(session.view!.toScreen([0.02, 0]), true)
  await add(0, { wayPoints: await plan.endAnimationWayPoint(true) })
  await plan.animationPlay()
  expect(seenAt(1)).toEqual([[[expect.closeTo(0.01, 9), expect.closeTo(0, 9)], expect.anything()]])
  // In Web Mercator 0.01 degrees of longitude are about 1113.195 metres, so the same second of the
  // play must show the same place in other numbers. The wait gives the player time to take up the
  // new system.
  session.change((document) => ({ ...document, crs: webMercator }))
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(seenAt(1)).toEqual([[[expect.closeTo(1113.195, 3), expect.closeTo(0, 3)], expect.anything()]])
})

test('a tap on the map starts the node that waits for it; the second tap of a pair starts nothing', async () => {
  const { plan, add, seenAt, session } = await openPlan()
  // Start mode 2 makes a node wait for a tap. The first may start at once, the second only when
  // the first is over.
  await add(3, { startMode: 2 })
  await add(5, { startMode: 2 })
  await plan.animationPlay()
  expect(seenAt(3)).toBeUndefined()
  expect(await plan.getAnimationState()).toMatchObject({ state: 'playing', waits: true })
  const tap = { screenPoint: { x: 0, y: 0 }, LLPoint: { x: 0, y: 0 } }
  session.events.emit(EventConst.MAP_SINGLE_TAP, tap)
  // The second tap comes 0.2 seconds after the first, while the first node still plays. The next
  // node's start therefore stays the earliest possible one, 3 + 2 = 5, and at second 4 the first
  // is half done, with opacity 0.5.
  seenAt(3.2)
  session.events.emit(EventConst.MAP_SINGLE_TAP, tap)
  expect(seenAt(4)).toMatchObject([[[0, 0], { opacity: 0.5, size: expect.any(Number) }]])
  expect(await plan.getAnimationState()).toMatchObject({ waits: false, starts: [3, 5] })
  // At second 4 no node waits, so this press starts nothing; the one at second 6 starts the second
  // node, whose start moves from 5 to 6.
  await plan.animationPlay()
  seenAt(6)
  // Who can't touch the map goes on with the button.
  await plan.animationPlay()
  expect(await plan.getAnimationState()).toMatchObject({ waits: false, starts: [3, 6] })
})

test('what was typed into a node comes back as numbers, and of nodes with one name the one goes that was meant', async () => {
  const { plan, add } = await openPlan()
  for (const kind of [5, 6, 3]) await add(kind, { name: 'Twin' })
  // The index picks the third of the three, kind 3. Node 0 is then renamed and node 1 moved above
  // it, so the next delete by name takes kind 6 and leaves kind 5, the single 1 at place 5 of the
  // counts.
  await plan.deleteAnimationNode('Twin', 2)
  // Input fields give text: times and scales have to become numbers, while a name that looks like
  // one stays text.
  await plan.modifyAnimationNode(0, { startTime: '1.5', endScale: '3', name: '12' })
  expect(await plan.getAnimationGoInfo(0)).toMatchObject({ startTime: 1.5, endScale: 3, name: '12' })
  await plan.moveAnimationNode(1, true)
  await plan.deleteAnimationNode('Twin')
  await expect(plan.deleteAnimationNode('Twin')).rejects.toThrow('no node')
  expect(await plan.getAnimationNodeList()).toMatchObject([{ name: '12', start: 1.5, isGone: false }])
  expect(await plan.getGeoAnimationTypes(1)).toEqual([0, 0, 0, 0, 0, 1, 0])
})

test('only plot symbols are animated, and a node whose object was deleted is told', async () => {
  const { plan, add, session } = await openPlan()
  // Object 2 is the tree and object 9 does not exist; both get the same answer.
  expect(await Promise.all([1, 2, 9].map((id) => plan.getGeometryTypeById('Plan@Field', id)))).toEqual([
    1, -1, -1,
  ])
  await expect(add(3, { geoId: 2 })).rejects.toThrow('plot symbol')
  await add(3, { name: 'Arrives' })
  const before = await session.data.features({ path: session.path('Field')!, dataset: 'Plan' }, [1])
  // With null after it the edit deletes the engine straight in the data, so the animation isn't
  // told and has to find out when it looks for its objects.
  await session.data.apply(session.path('Field')!, [
    { dataset: 'Plan', id: 1, before: before[0], after: null },
  ])
  expect(await plan.initAnimation()).toEqual(['Arrives'])
  await plan.animationPlay()
  expect(await plan.getAnimationNodeList()).toMatchObject([{ isGone: true }])
})

test('an animation is saved and read again; no name leads out of its folder, and damage is told', async () => {
  const { plan, add, kept } = await openPlan()
  await add(0, { ...moves, name: 'Way' })
  await plan.animationSave(folder, '../../drill')
  const [path] = kept.keys()
  // The slashes of the name are encoded, so it is one file name inside the folder and no path.
  expect(path).toBe(`${folder}/..%2F..%2Fdrill.json`)
  expect(await plan.animationIsModified()).toBe(false)
  const node = await plan.getAnimationGoInfo(0)
  await plan.deleteAnimationNode('Way')
  await plan.readAnimationXmlFile(path)
  expect(await plan.getAnimationGoInfo(0)).toEqual(node)

  await expect(plan.animationSave('/Quorvi/User/Customer/Data/Map', 'x')).rejects.toThrow('folder')
  // Without its last 20 characters the text can't be parsed. Reading fails before the nodes are
  // exchanged, so the earlier ones are still there.
  kept.set(path, kept.get(path)!.slice(0, -20))
  await expect(plan.readAnimationXmlFile(path)).rejects.toThrow('damaged')
  expect(await plan.getAnimationGoInfo(0)).toEqual(node)
})

test('an animation that nobody has saved is there when its map is opened again, and only then', async () => {
  const { plan, add, kept, session } = await openPlan()
  const { document } = session
  const open = async (name: string) => {
    // Replacing the document makes the operations drop their nodes and read what was kept for the
    // map of this path. The list waits for that reading, so its answer is complete.
    session.replace(document, `/Quorvi/User/Customer/Data/Map/${name}.xml`)
    return (await plan.getAnimationNodeList()).map((node) => node.name)
  }
  await open('Drill')
  await add(3, { name: 'Arrives' })
  expect(await open('Other')).toEqual([])
  expect(await open('Drill')).toEqual(['Arrives'])
  expect(await plan.animationIsModified()).toBe(true)
  await plan.animationSave(folder, 'drill')
  await open('Other')
  expect(await open('Drill')).toEqual([])
  // Saving also removes what was kept for the unsaved animation, so the saved file is the only one
  // left.
  expect([...kept.keys()]).toEqual([`${folder}/drill.json`])
})

test('hidden symbols are seen while somebody makes them move, and the map is then as it was', async () => {
  const { plan, session } = await openPlan()
  // Layer and group are both hidden, and the symbols are seen only when both are shown.
  session.change(({ layers: [plots], ...document }) => {
    const drill = { ...plots!, dataset: 'PlotEdit_Drill', visible: false }
    const group = { ...drill, kind: 'group', name: 'Drill', caption: 'Drill', layers: [drill] }
    return { ...document, layers: [group] } as MapDocument
  })
  session.markSaved('')
  // Showing and hiding again must leave no step to undo, so the count has to be the same at the
  // end.
  const { count } = session.history
  const seen = () => allLayers(session.document!.layers).map(({ layer }) => layer.visible)
  await plan.animationOpen()
  expect(seen()).toEqual([true, true])
  await plan.animationClose()
  expect([seen(), session.modified, session.history.count]).toEqual([[false, false], false, count])
})
