/*
 * Checks the settings operations against a real session, with files in memory and an empty object
 * for the data service. Most tests set a value and read it back through the matching getter;
 * others look at the session to see whether a change counts as modified and leaves an undo step.
 * The later ones cover coordinate systems, how they are read from files, and datum
 * transformations.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { newMap } from '../document/newMap'
import { wgs84 } from '../geometry/crs'
import { localPlane } from '../geometry/localPlane'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createSettingsOperations } from './settings'

let session: Session
let files: DeviceFiles
let map: ReturnType<typeof createSettingsOperations>

// Each test gets its own session and files. The system, centre and scale are fixed here because
// later expectations are worked out from them.
beforeEach(() => {
  session = createSession({} as Remote<DataService>)
  session.replace({
    ...newMap('Berlin'),
    crs: wgs84,
    view: { center: [13.4, 52.5], scale: 50_000, angle: 0, slant: 0 },
  })
  files = new DeviceFiles(memoryStore())
  map = createSettingsOperations(session, files)
})

test('what is set is read back in the form that the settings pages know, and counts as a change', async () => {
  expect(await map.setMapBackgroundColor(30, 71, 124)).toBe(true)
  // 30, 71 and 124 are 1E, 47 and 7C in hexadecimal.
  expect(await map.getMapBackgroundColor()).toBe('#1E477C')
  expect(await map.setMapColorMode(3)).toBe(true)
  expect(await map.getMapColorMode()).toBe('BLACK_WHITE_REVERSE')
  // Modes run from 0 to 4, so 5 is the first one past the end.
  await expect(map.setMapColorMode(5)).rejects.toThrow()
  expect(await map.setMapAngle(-30)).toBe(true)
  expect(await map.getMapAngle()).toBe(-30)
  // Colour, colour mode and angle make one undo step each; the refused mode makes none.
  expect([session.modified, session.history.count]).toEqual([true, 3])
})

test('looking elsewhere is nothing to save or to undo', async () => {
  // The setter takes the fraction and the getter gives its denominator: 1 / 0.00004 is 25 000.
  expect(await map.setMapScale(0.00004)).toBe(true)
  expect(await map.getMapScale()).toBe(25_000)
  expect(await map.setMapCenter(10, 50)).toBe(true)
  expect(await map.getMapCenter()).toEqual({ x: 10, y: 50 })
  // Left and right are equal, so the area has no width.
  expect(await map.setMapViewBounds(9, 49, 9, 51)).toBe(false)
  expect(await map.setMapViewBounds(9, 49, 11, 51)).toBe(true)
  const { left, right, bottom, top } = await map.getMapViewBounds()
  // The map may show more than was asked for, as its screen has a shape of its own, but never
  // less.
  expect([left <= 9, right >= 11, bottom <= 49, top >= 51]).toEqual([true, true, true, true])
  expect([session.modified, session.history.count]).toEqual([false, 0])
})

test('another coordinate system shows the same place as near as before', async () => {
  expect(await map.setPrjCoordSys('Sphere_Mercator')).toBe(true)
  expect(await map.getPrjCoordSys()).toBe('Sphere_Mercator')
  const { x, y } = await map.getMapCenter()
  // The centre is now in metres: 13.4° times about 111 319.49 m per degree gives 1 491 681.
  expect([Math.round(x), Math.round(y)]).toEqual([1491681, 6891042])
  expect(await map.getMapScale()).toBeCloseTo(50_000, 3)
  // One undo brings back the system and, with it, the centre in degrees.
  await session.history.undo()
  expect([await map.getPrjCoordSys(), await map.getMapCenter()]).toEqual(['WGS 84', { x: 13.4, y: 52.5 }])
})

test('whoever went on in another coordinate system stays there through undo and redo', async () => {
  await map.setPrjCoordSys('Sphere_Mercator')
  // These metres are 10° east and 50° north.
  await map.setMapCenter(1_113_194.908, 6_446_275.841)
  const place = async () => Object.values(await map.getMapCenter())
  // Undo takes back the system but not the move made since: the place stays at 10, 50 and is only
  // written in degrees again.
  await session.history.undo()
  expect(await place()).toEqual([expect.closeTo(10, 6), expect.closeTo(50, 6)])
  await map.setMapCenter(20, 0)
  // Redo carries the newer place along too, so 20° east comes out as 2 226 389.816 m rather than
  // the place left before the undo.
  await session.history.redo()
  expect(await place()).toEqual([expect.closeTo(2_226_389.816, 2), expect.closeTo(0, 2)])
})

test('the map of a plan without a system shows the same numbers in the one that it is given', async () => {
  // A local plane has no known position on the earth, so its numbers can't be converted: the new
  // system is put on them and the centre must stay exactly the same.
  const center = [3500000, 5540407]
  session.change((now) => ({ ...now, crs: localPlane(center), view: { ...now.view, center } }))
  await map.setPrjCoordSys(31467)
  expect(session.document).toMatchObject({ crs: { code: 31467 }, view: { center } })
})

// The forms are plain WKT, WKT escaped inside an XML element, a PROJ string in an XML attribute,
// and a text that holds no system. WKT gives its outermost name, while a PROJ string serves as its
// own name.
test.each([
  [
    'a.prj',
    'PROJCS["Own",GEOGCS["W",DATUM["D",SPHEROID["S",6378137,298.257]],PRIMEM["G",0],UNIT["d",0.0174532925]],PROJECTION["Transverse_Mercator"],PARAMETER["central_meridian",9],UNIT["m",1]]',
    { prjCoordSysName: 'Own' },
  ],
  [
    'a.xml',
    '<crs><wkt>GEOGCS[&quot;W&quot;,DATUM[&quot;D&quot;,SPHEROID[&quot;S&quot;,6378137,298.257]],PRIMEM[&quot;G&quot;,0],UNIT[&quot;d&quot;,0.0174532925]]</wkt></crs>',
    { prjCoordSysName: 'W' },
  ],
  [
    'b.xml',
    '<crs proj="+proj=longlat +ellps=GRS80 +no_defs" use="surveys"/>',
    { prjCoordSysName: '+proj=longlat +ellps=GRS80 +no_defs' },
  ],
  ['b.prj', 'no system at all', { error: 'ILLEGAL_COORDSYS' }],
])('reads the coordinate system of %s', async (name, text, answer) => {
  await files.write(`/Quorvi/${name}`, text)
  expect(await map.copyPrjCoordSysFromFile(`/Quorvi/${name}`)).toEqual(answer)
})

test('a datum transformation is kept by its method and seven numbers, which may be typed texts', async () => {
  // Without a transformation the method reads as an empty text.
  expect(await map.getCoordSysTransMethod()).toBe('')
  const numbers = {
    translateX: '1.5',
    translateY: 2,
    translateZ: 3,
    rotateX: 0,
    rotateY: 0,
    rotateZ: '-0.5',
    scaleDifference: 4,
  }
  const record = { coordSysTransMethod: 'Coordinate Frame(7-para)', ...numbers }
  expect(await map.setCoordSysTransMethodAndParams(record)).toBe(true)
  expect(await map.getCoordSysTransMethod()).toBe('Coordinate Frame(7-para)')
  // The method is stored by its code, and the parameters in a fixed order: three shifts, three
  // rotations, then the scale difference.
  expect(session.document?.crs.transformation).toEqual({
    method: 9607,
    parameters: [1.5, 2, 3, 0, 0, -0.5, 4],
  })
  // Numbers that were typed as texts come back as numbers.
  const known = { ...record, translateX: 1.5, rotateZ: -0.5 }
  expect(await map.getCoordSysTransMethodAndParams()).toEqual(known)
  await expect(map.setCoordSysTransMethodAndParams({ ...record, rotateX: 'x' })).rejects.toThrow('no number')
  // An empty method needs no parameters, and it leaves the system equal to the plain one again.
  expect(await map.setCoordSysTransMethodAndParams({ coordSysTransMethod: '' })).toBe(true)
  expect([await map.getCoordSysTransMethod(), session.document?.crs]).toEqual(['', wgs84])
})
