/*
 * Runs the media collector against a test map, with device files in memory and a position that a
 * test can switch off. Before each test a fresh session gets the dataset "Marks", and the tagging
 * operations have to open the account's datasource before they can add datasets to it. The tests
 * write pictures with or without tags into the media folder, hand their paths to the collector,
 * and then compare objects, callouts and file names. Callouts, tour lines and the removal of files
 * follow a change asynchronously, so these are polled, while results of awaited calls are compared
 * at once.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { PositionError } from '@/platform/position'
import { EventConst } from '../codes/EventConst'
import { changeLayer } from '../document/layerTree'
import { editorOf } from '../edit/Editor'
import { openTestMap, type TestMap } from '../edit/testMap'
import { ThingShelf } from '../media/ThingShelf'
import { taggedPicture } from '../media/testPicture'
import type { Callout } from '../view/types'
import { giveName } from '../workspace/newNames'
import { removeDataset } from '../workspace/removeDataset'
import { createOMediaCollector } from './OMediaCollector'
import { createTaggingOperations } from './tagging'

const marks = '/Quorvi/User/Customer/Data/Label/Label_anna#.pqb'
/**
 * The folder the collector builds from the session's account. A file that already lies here keeps
 * its name and isn't copied, which is why tests can expect exact paths.
 */
const folder = '/Quorvi/User/Customer/Data/Media'
const photo = (place: [number, number], time: string) => taggedPicture(place, `2027:01:31 ${time}`)
/**
 * Carries no tags, so its place has to come from the record, the device, the map or a mark that
 * names the same file.
 */
const plain = Uint8Array.of(0xff, 0xd8, 0xff, 0xd9)

let map: TestMap
let files: DeviceFiles
let media: ReturnType<typeof createOMediaCollector>
/**
 * Read at each call for a position, so a test can switch it after the collector was made.
 */
let hasSignal: boolean
let tagging: ReturnType<typeof createTaggingOperations>

beforeEach(async () => {
  map = await openTestMap([])
  files = new DeviceFiles(memoryStore())
  hasSignal = true
  const current = async () => {
    if (!hasSignal) throw new PositionError('unavailable', '')
    return { longitude: 0.004, latitude: 0.003, accuracy: 5, time: 0 }
  }
  const position = { current, watch: () => () => {} }
  media = createOMediaCollector(map.session, { files: files as unknown as FileService, position })
  tagging = createTaggingOperations(map.session)
  await tagging.openTaggingDataset('anna')
  await tagging.newTaggingDataset('Marks', 'anna')
  // The data live in a memory of their own; here stands that there is such a file.
  await files.write(marks, '')
})

const take = async (pictures: Record<string, Uint8Array>) => {
  for (const [name, content] of Object.entries(pictures)) await files.write(`${folder}/${name}`, content)
  return Object.keys(pictures).map((name) => `${folder}/${name}`)
}
const add = async (pictures: Record<string, Uint8Array>) =>
  media.addMedia({ datasourceName: 'Label_anna#', datasetName: 'Marks', mediaPaths: await take(pictures) })
/**
 * Reads the data directly, past the collector. Ids that don't exist are left out of the answer, so
 * its length also shows what is gone.
 */
const objects = (dataset: string, ...ids: number[]) =>
  map.session.data.features({ path: marks, dataset }, ids)
const names = async () => (await files.list(folder)).map(({ name }) => name)

// Oak and bark are 0.0001 degrees apart, about 11 m and so within the 20 m of one spot, while far
// is about 1 km away. Three pictures make two objects, and the picture without tags becomes the
// third.
test('pictures stand where they were taken, others where the device is, unless nobody wants that', async () => {
  await add({
    'oak.jpg': photo([0.001, 0.002], '09:00:00'),
    'far.jpg': photo([0.01, 0.002], '09:10:00'),
    'bark.jpg': photo([0.0011, 0.002], '09:01:00'),
  })
  const unplaced = { mediaPaths: await take({ 'now.jpg': plain }), place: 'own' as const }
  const record = { datasourceName: 'Label_anna#', datasetName: 'Marks', ...unplaced }
  // The refusal comes before anything is stored, so the next picture still gets id 3.
  await expect(media.addMedia(record)).rejects.toMatchObject({ name: 'Unplaced' })
  await add({ 'now.jpg': plain })
  expect((await objects('Marks', 1, 2, 3)).map(({ geometry }) => geometry?.coordinates)).toEqual([
    [expect.closeTo(0.001, 6), expect.closeTo(0.002, 6)],
    [expect.closeTo(0.01, 6), expect.closeTo(0.002, 6)],
    [0.004, 0.003],
  ])
  // The group's first picture gives the object its time and its place, here oak with 09:00:00 and
  // not bark with 09:01:00.
  expect(await media.getMediaInfo('Marks@Label_anna#', 1)).toMatchObject({
    geoID: 1,
    mediaFilePaths: [`${folder}/oak.jpg`, `${folder}/bark.jpg`],
    modifiedDate: '2027-01-31 09:00:00',
  })
})

test('photos are seen as long as their layer is, and go with their objects', async () => {
  const shown = new Map<string, readonly Callout[]>()
  // Catches the callouts on their way to the view, by the name of their set; each call replaces
  // what that set held.
  map.session.view!.setCallouts = (name, callouts) => void shown.set(name, callouts)
  const titles = () => (shown.get('media') ?? []).map(({ title }) => title)
  const show = (visible: boolean) =>
    map.session.change((document) =>
      changeLayer(document, 'Marks@Label_anna#', (layer) => ({ ...layer, visible })),
    )
  await add({ 'oak.jpg': photo([0.001, 0.002], '09:00:00') })
  await expect.poll(titles).toEqual(['2027-01-31 09:00:00'])
  const tapped: unknown[] = []
  map.session.events.on(EventConst.MEDIA_CAPTURE_TAP_ACTION, (info) => tapped.push(info))
  const [oak] = shown.get('media')!
  oak!.press!()
  // A press looks up the object first and sends the event afterwards, hence the poll.
  await expect.poll(() => tapped).toMatchObject([{ geoID: 1 }])
  // Together with those of other layers: what stands at the same place would be out of reach behind them.
  await tagging.newTaggingDataset('Trees', 'anna')
  const mediaPaths = await take({ 'elm.jpg': photo([0.001, 0.002], '10:00:00') })
  await media.addMedia({ datasourceName: 'Label_anna#', datasetName: 'Trees', mediaPaths })
  await expect.poll(titles).toEqual(['2027-01-31 10:00:00', '2027-01-31 09:00:00'])
  await media.hideMedia('Trees@Label_anna#')
  show(false)
  await media.hideMedia('Marks@Label_anna#')
  expect(titles()).toEqual([])
  // Undo knows nothing of photos.
  await map.session.history.undo()
  await expect.poll(titles).toHaveLength(1)
  // Of these, one has no photo.
  const bare = { geometry: { type: 'Point' as const, coordinates: [0, 0] }, values: {} }
  await editorOf(map.session).add('Marks@Label_anna#', bare)
  // Object 2 names no files and 9 doesn't exist, so only 1 is removed. The second call below finds
  // nothing left to remove and still answers true.
  expect(await media.removeByIds([1, 2, 9], 'Marks@Label_anna#')).toBe(true)
  await expect.poll(titles).toEqual([])
  expect(await objects('Marks', 1, 2)).toMatchObject([{ id: 2 }])
  expect(await media.removeByIds([1], 'Marks@Label_anna#')).toBe(true)
  // A tap may come just before its photo goes.
  oak!.press!()
  // Waits for the same lookup that the press has just started, so that an event sent by mistake
  // would be counted below.
  expect(await media.getMediaInfo('Marks@Label_anna#', 1)).toBeUndefined()
  expect(tapped).toHaveLength(1)
})

test('without a position a picture stands nowhere until somebody says so, and is copied once', async () => {
  hasSignal = false
  // Lies outside the media folder, so storing it makes a copy under a new name. A copy left behind
  // by the failed first try would show up as a second name.
  const dark = '/Quorvi/Common/Images/dark.jpg'
  await files.write(dark, plain)
  const record = { datasourceName: 'Label_anna#', datasetName: 'Marks', mediaPaths: [dark] }
  await expect(media.addMedia(record)).rejects.toThrow(PositionError)
  expect(await media.addMedia({ ...record, place: 'map' })).toBe(true)
  expect(await objects('Marks', 1, 2)).toMatchObject([{ geometry: { coordinates: [0, 0] } }])
  expect(await names()).toHaveLength(1)
})

test('a tour finds where our own camera was by the marks that show its photos', async () => {
  const record = { datasourceName: 'Label_anna#', datasetName: 'Marks' }
  const paths = await take({ 'oak.jpg': plain, 'beech.webm': plain })
  // One call for each file, because `place` holds for a whole record and pictures without a place
  // of their own would all join one object. The places become 0.001 and 0.002.
  for (const [turn, path] of paths.entries())
    await media.addMedia({ ...record, mediaPaths: [path], place: [0.001 * (turn + 1), 0] })
  const { layerName } = await tagging.newTaggingDataset('Visit', 'anna', false, 'tour')
  const items = paths.map((uri) => ({ uri }))
  expect(await media.addTour(layerName, items)).toEqual({ result: true, unplaced: 0 })
  expect((await objects('Visit', 1, 2)).map(({ geometry }) => geometry?.coordinates)).toEqual([
    [0.001, 0],
    [0.002, 0],
  ])
})

test('a tour joins its pictures in order of time, and follows when one goes', async () => {
  const { layerName } = await tagging.newTaggingDataset('Visit', 'anna', false, 'tour')
  // Not in order of time, so that ids and the line differ: noon is object 1, night 2 and dawn 3.
  // The scan has no place and gets no object, which makes the line object 4.
  const paths = await take({
    'noon.jpg': photo([0.002, 0], '12:00:00'),
    'night.jpg': photo([0.003, 0.001], '22:00:00'),
    'dawn.jpg': photo([0.001, 0], '06:00:00'),
    'scan.jpg': plain,
  })
  const items = paths.map((uri) => ({ uri }))
  expect(await media.addTour(layerName, items)).toEqual({ result: true, unplaced: 1 })
  // Whoever leaves a map without a file now is asked about it.
  expect(map.session.modified).toBe(true)
  const line = async () => {
    const [{ geometry }] = await objects('Visit', 4)
    return (geometry!.coordinates as number[][]).map(([x]) => Math.round(x! * 1000))
  }
  expect(await line()).toEqual([1, 2, 3])
  // Takes noon out of the middle. The line is drawn again because the data changed, not by a call
  // from here, and the same happens after undo.
  await editorOf(map.session).remove(layerName, [1])
  await expect.poll(line).toEqual([1, 3])
  await map.session.history.undo()
  await expect.poll(line).toEqual([1, 2, 3])
  expect(await media.isTourLayer('Marks@Label_anna#')).toBe(false)
})

test('files of deleted objects go when nothing shows them and nothing can be undone', async () => {
  await add({ 'gone.jpg': plain })
  await add({ 'back.jpg': plain })
  // The same file twice gives objects 3 and 4 with one name between them, so deleting 3 must leave
  // the file for 4.
  await add({ 'twice.jpg': plain })
  await add({ 'twice.jpg': plain })
  await editorOf(map.session).remove('Marks@Label_anna#', [1, 3])
  // A step of its own, so that the undo brings back only object 2 and the removal of 1 and 3
  // stands.
  await editorOf(map.session).remove('Marks@Label_anna#', [2])
  await map.session.history.undo()
  expect(await names()).toContain('gone.jpg')
  const place = { lon: 0, lat: 0, height: 1, heading: 0 }
  await add({ 'placed.jpg': plain })
  await new ThingShelf('/Quorvi/User/Customer', files as unknown as FileService).put({
    ...{ id: '1', kind: 'image', content: `${folder}/placed.jpg`, ...place },
  })
  await editorOf(map.session).remove('Marks@Label_anna#', [5])
  // Once the map is gone no undo can bring objects back. Only gone.jpg is then without a use:
  // back.jpg has its object again, twice.jpg still has object 4, and placed.jpg is on the shelf.
  map.session.replace(null)
  await expect.poll(names).toEqual(['back.jpg', 'placed.jpg', 'twice.jpg'])
})

test('what was changed is kept in the dataset of the record, files come and go, and data name no other files', async () => {
  await tagging.newTaggingDataset('Other', 'anna')
  await add({ 'pump.jpg': plain })
  const [more] = await take({ 'more.jpg': plain })
  const change = [
    { name: 'MediaName' as const, value: 'Pump 7' },
    { name: 'MediaFilePaths' as const, value: [more!] },
  ]
  // Both fields are written as one step, so a single undo restores the name and the files
  // together.
  expect(await media.saveMediaByDataset('Marks@Label_anna#', 1, '', change)).toBe(true)
  expect(await media.getMediaInfo('Marks', 1)).toMatchObject({ mediaName: 'Pump 7', mediaFilePaths: [more] })
  await map.session.history.undo()
  expect(await media.getMediaInfo('Marks', 1)).toMatchObject({ mediaFilePaths: [`${folder}/pump.jpg`] })

  // Written straight into the data, since saving through the collector stores bare file names. On
  // reading, the entry that leads out of the folder is dropped and the other one stays.
  const stored = JSON.stringify(['../../Label/x.pqb', 'pump.jpg'])
  await map.session.data.setValues({ path: marks, dataset: 'Marks' }, 1, { MediaFilePaths: stored })
  expect(await media.getMediaInfo('Marks', 1)).toMatchObject({ mediaFilePaths: [`${folder}/pump.jpg`] })
})

test('a photo that was renamed gets its name back, whatever became of its object and its dataset meanwhile', async () => {
  const { session } = map
  await add({ 'oak.jpg': photo([0.001, 0.002], '09:00:00') })
  const layer = 'Marks@Label_anna#'
  await media.saveMediaByDataset(layer, 1, '', [{ name: 'MediaName', value: 'Oak' }])
  await editorOf(session).remove(layer, [1])
  const move = { from: { path: marks, dataset: 'Marks' }, to: { dataset: 'Trees' } }
  await giveName(session, files as unknown as FileService, { move }, () =>
    session.data.renameDataset(move.from, 'Trees'),
  )
  // The first undo brings the object back, the second its earlier name. Both steps were recorded
  // under "Marks" and have to reach the data that are now called "Trees", while the layer is still
  // found by its old name.
  await session.history.undo()
  await session.history.undo()
  expect(await media.getMediaInfo(layer, 1)).toMatchObject({ mediaName: '2027-01-31 09:00:00' })
  await session.history.redo()
  expect(await media.getMediaInfo(layer, 1)).toMatchObject({ mediaName: 'Oak' })
  await removeDataset(session, files as unknown as FileService, { path: marks, dataset: 'Trees' })
  // With the dataset gone, the step has nothing to write to and is passed over without an error.
  expect(await session.history.undo()).toBe(true)
})
