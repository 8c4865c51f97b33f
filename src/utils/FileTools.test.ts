/*
 * Exercises FileTools and NativeMethod against a DeviceFiles that lives in memory, so no browser
 * storage is touched. The setup attaches that device, replaces fetch with canned packaged data and
 * writes a small account folder. The tests share this one store and run in order: files left by
 * one still take up room and show up in listings for the next. The last test leaves the memory
 * store aside and compares the real defaults folder with its list.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { beforeAll, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { FileTools, NativeMethod } from './FileTools'

const user = '/Quorvi/User/安娜'

beforeAll(async () => {
  const device = new DeviceFiles(memoryStore(100_000))
  // The cast is needed because this object offers just the two members given here, with `end`
  // doing nothing.
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The address ending in files.json yields the list of packaged paths; every other address yields
  // the text "packaged", which later tells an untouched copy from a changed one.
  vi.stubGlobal('fetch', async (address: string) => {
    const packed = address.endsWith('files.json')
      ? JSON.stringify([
          'Data/Template/Trees.xml',
          'DefaultData/Workspace_EN/Workspace.oxwu',
          'Data/Plotting/Fire/Symbol/Markers.plot',
        ])
      : 'packaged'
    return new Response(packed)
  })
  await FileTools.writeFile(`${user}/Data/Map/Hafen.xml`, '<map/>')
  // The companion shares the map's name and its Template entry is what makes Hafen.xml a template
  // map. Wege.XML gets no companion, so it counts as an ordinary map.
  await FileTools.writeFile(`${user}/Data/Map/Hafen.exp`, '{"Template":"安娜/Data/Template/Bäume.xml"}')
  await FileTools.writeFile(`${user}/Data/Map/Wege.XML`, '<map/>')
  await FileTools.writeFile(`${user}/Data/Template/Collection/Trees/Trees.oxwu`, '')
  await FileTools.createDirectory(`${user}/Data/Map/Sub`)
})

// Endings match whatever their case, so "xml" finds Wege.XML. The second row gives no type, so the
// folder Sub passes although it has no ending, while Hafen.exp drops out.
test.each([
  [{ extension: 'xml, exp', type: 'file' }, ['Hafen.exp', 'Hafen.xml', 'Wege.XML']],
  [{ extension: 'xml', exclued: 'Hafen.xml' }, ['Sub', 'Wege.XML']],
  [{ type: 'Directory' }, ['Sub']],
] as const)('lists by %j', async (filter, names) => {
  const found = await FileTools.getPathListByFilter(`${user}/Data/Map/`, filter)
  expect(found.map(({ name }) => name)).toEqual(names)
  // The folder is given with a trailing slash, yet the path must hold a single one before the
  // name.
  expect(found[0]!.path).toBe(`${user}/Data/Map/${names[0]}`)
})

test('knows maps, template maps, templates and free map names', async () => {
  const maps = await FileTools.getMaps(`${user}/Data/Map/`)
  expect(maps.map(({ name, isTemplate }) => [name, isTemplate])).toEqual([
    ['Hafen.xml', true],
    ['Wege.XML', false],
  ])
  expect(maps[0]!.mtime).toMatch(/^\d{4}年\d\d月\d\d日 {2}\d\d:\d\d:\d\d$/)
  // Names are compared without ending or case: "wege" collides with Wege.XML and becomes "wege_1".
  // A folder that doesn't exist has no maps, so the wanted name stays as it is.
  expect(await FileTools.getAvailableMapName(`${user}/Data/Map/`, 'wege')).toBe('wege_1')
  expect(await FileTools.getAvailableMapName(`${user}/None/`, 'DefaultMap')).toBe('DefaultMap')
  expect(await NativeMethod.getTemplates('安娜', 'Collection')).toEqual([
    { name: 'Trees', path: `${user}/Data/Template/Collection/Trees/Trees.oxwu` },
  ])
})

test('answers true only for what happened', async () => {
  // Without the third argument an existing target is not replaced. With it, a missing source still
  // answers false.
  expect(await FileTools.copyFile(`${user}/Data/Map/Hafen.xml`, `${user}/Data/Map/Wege.XML`)).toBe(false)
  expect(await FileTools.copyFile(`${user}/none`, `${user}/other`, true)).toBe(false)
  // Deleting what isn't there counts as success, since afterwards the file is absent either way.
  expect(await FileTools.deleteFile(`${user}/none`)).toBe(true)
  // 200,000 characters exceed the store made with 100,000. The failed write must leave no partial
  // file behind.
  expect(await FileTools.writeFile(`${user}/big.txt`, 'x'.repeat(200_000))).toBe(false)
  expect(await FileTools.fileIsExist(`${user}/big.txt`)).toBe(false)
  expect(await FileTools.unZipFile(`${user}/Data/Map/Hafen.xml`, `${user}/out`)).toBe(false)
  expect(await FileTools.unZipFile(`${user}/none.zip`, `${user}/out`)).toBe(false)
  // An account named ".." gets a folder of its own, spelled %2E%2E, instead of climbing to the
  // parent. Its two entries are Data and DefaultData, and nothing may land directly below /Quorvi.
  expect(await FileTools.initUserDefaultData('..')).toBe(true)
  expect(await FileTools.getPathList('/Quorvi/User/%2E%2E')).toHaveLength(2)
  expect(await FileTools.fileIsExist('/Quorvi/DefaultData')).toBe(false)
  expect(await FileTools.fileIsExist(`/Quorvi/User/../User`)).toBe(false)
})

test('a good archive that finds no room now is not called damaged', async () => {
  // The repeated letter packs into a tiny archive, but unpacking needs another 60,000 beside the
  // 60,000 already stored, more than the 100,000 there are. This rejects, whereas a file that is
  // no archive answers false.
  await FileTools.writeFile(`${user}/long.txt`, 'x'.repeat(60_000))
  expect(await FileTools.zipFile(`${user}/long.txt`, `${user}/long.zip`)).toBe(true)
  await expect(FileTools.unZipFile(`${user}/long.zip`, `${user}/out`)).rejects.toMatchObject({
    code: 'no-room',
  })
})

test('an account gets the packaged data, and keeps what it has changed', async () => {
  const account = '/Quorvi/User/Customer'
  const workspace = `${account}/DefaultData/Workspace_EN/Workspace.oxwu`
  expect(await FileTools.initUserDefaultData('')).toBe(true)
  expect(await FileTools.readFile(workspace)).toBe('packaged')
  await FileTools.writeFile(workspace, 'my own')
  const template = `${account}/Data/Template/Trees.xml`
  // A deletion counts as a change too: the second call must not bring the template back.
  expect(await FileTools.deleteFile(template)).toBe(true)
  expect(await FileTools.initUserDefaultData('Customer')).toBe(true)
  expect(await FileTools.readFile(workspace)).toBe('my own')
  expect(await FileTools.fileIsExist(template)).toBe(false)

  // An account from before there were plot libraries gets these, and nothing else.
  await FileTools.deleteFile(`${account}/DefaultData/given.json`)
  const library = `${account}/Data/Plotting/Fire/Symbol/Markers.plot`
  expect(await FileTools.initPlotLibraries('Customer')).toBe(true)
  expect(await FileTools.initUserDefaultData('Customer')).toBe(true)
  expect(await FileTools.fileIsExist(library)).toBe(true)
  // The template deleted earlier stays away even though given.json was removed and both
  // initialisers have run since.
  expect(await FileTools.fileIsExist(template)).toBe(false)
})

test('the list of packaged data names every file that is there', () => {
  const folder = 'public/defaults'
  // Cutting off the folder and its slash leaves paths such as Data/Template/Trees.xml, the form
  // used in files.json.
  const present = readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => `${entry.parentPath}/${entry.name}`.slice(folder.length + 1))
  const listed: string[] = JSON.parse(readFileSync(`${folder}/files.json`, 'utf8'))
  // The list doesn't name itself, so it is added before comparing. Both a file that isn't listed
  // and an entry without a file fail here.
  expect([...listed, 'files.json'].sort()).toEqual(present.sort())
})
