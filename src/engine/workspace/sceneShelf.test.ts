/*
 * Runs scenes through their whole life on a file system in memory: they are packed, imported into
 * another account, saved again with references to data, and searched for what they show. Packing
 * and adding copy the data of a scene beside it, whereas `writeScene` only notes where they lie.
 * The tests use that difference to get scenes with copies of their own or with references into the
 * account.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { memoryStore } from '@/platform/files/memoryStore'
import type { SceneDocument } from '../scene/types'
import { addScenes, findScene, importScenes, packScenes, readScene, writeScene } from './sceneShelf'
import { scenesBuiltBy, scenesShowing } from './usesOfData'

const [anna, ben] = ['/Quorvi/User/anna', '/Quorvi/User/ben']

let files: DeviceFiles
beforeEach(() => {
  // A fresh store for each test: names such as "Out_1" depend on what is already there.
  files = new DeviceFiles(memoryStore())
})

const stand = { x: 10.00521, y: 49.9, z: 312.25, heading: 350, pitch: -20 }

/** One layer of every kind. */
async function quarter(): Promise<SceneDocument> {
  // The files are written along with the scene, because packing copies what its layers name. The
  // model names a second file beside it, so its whole folder has to go along.
  const path = `${anna}/Data/Datasource/Field.pqb`
  await files.write(path, 'houses')
  await files.write('/Quorvi/Import/Tower/tower.gltf', '{"buffers":[{"uri":"tower.bin"}]}')
  await files.write('/Quorvi/Import/Tower/tower.bin', 'walls')
  const common = { visible: true, selectable: false }
  // The name holds characters that XML must escape and a slash that can't stand in a file name, so
  // the document, the folder and the pointer each have to cope with it.
  return {
    name: 'Quay <1>/A',
    camera: stand,
    base: 2,
    layers: [
      { kind: 'terrain', name: 'Ground', visible: true, source: { data: { path, dataset: 'Heights' } } },
      {
        kind: 'image',
        name: 'Photo',
        visible: false,
        source: { url: 'https://example.org/{z}/{x}/{y}.png' },
      },
      {
        ...common,
        kind: 'regions',
        name: 'Houses',
        height: 'floors',
        color: '#d8c8b0',
        roof: '#b5654a',
        objects: [
          { id: 3, hidden: true },
          { id: 7, color: '#ff0000' },
        ],
        source: { data: { path, dataset: 'Houses' } },
      },
      {
        ...common,
        kind: 'model',
        name: 'Tower',
        place: stand,
        scale: 2,
        tint: '#0000ff',
        opacity: 0.5,
        source: { path: '/Quorvi/Import/Tower/tower.gltf' },
      },
    ],
    marks: [{ kind: 'text', text: 'بوابة "3" & more', positions: [[10, 50, 12.5]] }],
    routes: [{ name: 'River', stops: [{ ...stand, seconds: 0 }] }],
  }
}

test('a scene given away opens elsewhere with all its files, beside one of the same name', async () => {
  const scene = await quarter()
  await packScenes(files, [scene], `${anna}/Data/Temp/Out/Out.oxwu`)
  // As an archive would carry it to another device.
  await files.move(`${anna}/Data/Temp/Out`, '/Quorvi/Cache/Out')
  // With the originals gone, whatever the imported scenes open can only come from the packed
  // folder.
  await files.remove(anna)
  await files.remove('/Quorvi/Import')

  const [first] = await importScenes(files, '/Quorvi/Cache/Out/Out.oxwu', ben)
  const [second] = await importScenes(files, '/Quorvi/Cache/Out/Out.oxwu', ben)
  // The first import took the folder "Out" and the name in the list, so the second gets "Out_1"
  // and a name ending in "_1".
  expect(second).toBe(`${first}_1`)
  const { document, workspace } = (await findScene(files, ben, second))!
  expect(workspace).toBe(`${ben}/Data/Scene/Out_1/Out.oxwu`)
  // The pointer keeps the scene's real name, though its own file name differs. The type "8" goes
  // with the ending "oxwu".
  expect(JSON.parse(await files.readText(`${ben}/Data/Scene/${second}.pxp`))).toEqual({
    Name: scene.name,
    Workspace: { type: '8', server: 'Out_1/Out.oxwu' },
  })
  // Sources are left out of the comparison, since the paths of copied data change on the way. All
  // else must come back the same.
  const plain = ({ layers, ...others }: SceneDocument) => ({
    ...others,
    layers: layers.map(({ source: _, ...layer }) => layer),
  })
  expect(plain(document)).toEqual(plain(scene))
  const [ground, photo, , tower] = document.layers.map(({ source }) => source)
  // A layer from the web has no file to copy, so its address passes through untouched.
  expect(photo).toEqual(scene.layers[1].source)
  expect(await files.readText((ground as { data: { path: string } }).data.path)).toBe('houses')
  const { path } = tower as { path: string }
  expect(await files.readText(path.replace('gltf', 'bin'))).toBe('walls')
})

test('a saved scene names data elsewhere in its account, but never those of others', async () => {
  // Added without layers, so nothing is copied. The layer written afterwards then refers to the
  // data where they lie.
  const [name] = await addScenes(files, [{ ...(await quarter()), layers: [] }], anna, 'Quay.oxwu')
  const { workspace, document } = (await findScene(files, anna, name))!
  const path = `${anna}/Data/Datasource/Field.pqb`
  const layer = { kind: 'terrain', name: 'Ground', visible: true } as const
  const withData = (file: string) => ({
    ...document,
    layers: [{ ...layer, source: { data: { path: file, dataset: 'Heights' } } }],
  })
  await writeScene(files, workspace, withData(path))
  expect(await readScene(files, workspace, document.name)).toEqual(withData(path))
  await expect(writeScene(files, workspace, withData(`${ben}/Data/Datasource/Secret.pqb`))).rejects.toThrow()

  const [file] = (await files.listDeep(`${anna}/Data/Scene`)).filter((entry) => entry.name === 'scene.xml')
  const text = await files.readText(file.path)
  // The same file in two spellings. From "/Quorvi/User/anna/Data/Scene/Quay" four steps up lead to
  // "/Quorvi/User", and from there into the other account.
  for (const way of ['../../../../ben/Data/Datasource/Secret.pqb', `${ben}/Data/Datasource/Secret.pqb`]) {
    // Starts from the original text each time. If the pattern matched nothing, the scene would
    // open and the test would fail.
    await files.write(file.path, text.replace(/data="[^"]*"/, `data="${way}"`))
    await expect(readScene(files, workspace, document.name)).rejects.toThrow()
  }
  await files.write(`${anna}/Data/Scene/Bad.pxp`, '{"Name":"x","Workspace":{"server":"../../../ben/x.oxwu"}}')
  await expect(findScene(files, anna, 'Bad')).rejects.toThrow()
})

test('whoever deletes data or a field is told which scenes show them where they lie', async () => {
  const home = `${anna}/Data/Datasource`
  const scene = await quarter()
  const [ground, , houses, tower] = scene.layers
  // Here the height is a fixed number and only the roof height names a field, so this scene
  // depends on "Attic" but not on "floors".
  const roofs = { ...houses, height: 9, roofHeight: 'Attic' } as typeof houses
  // Lists an empty scene first and then writes the layers into its document, so they refer to the
  // account's own data instead of copies.
  const save = async (name: string, layers: SceneDocument['layers']) => {
    const [listed] = await addScenes(files, [{ ...scene, name, layers: [] }], anna, `${name}.oxwu`)
    await writeScene(files, (await findScene(files, anna, listed))!.workspace, { ...scene, name, layers })
  }
  await save('Hill', [ground])
  await save('Quay', [ground, houses])
  await save('Barn', [roofs])
  await save('Mast', [{ ...tower, source: { path: `${home}/Tower.glb/tower.glb` } }])
  // It has copies of its own.
  await addScenes(files, [{ ...scene, name: 'Given' }], anna, 'Given.oxwu')
  // A pointer that can't be parsed must not keep the others from being found.
  await files.write(`${anna}/Data/Scene/Torn.pxp`, '{')

  const showing = (name: string, datasets?: string[]) =>
    scenesShowing(files, anna, [`${home}/${name}`], datasets)
  expect(await showing('Field.pqb')).toEqual(['Barn', 'Hill', 'Quay'])
  // "Hill" shows only the heights of that file, so it drops out once the datasets are named.
  expect(await showing('Field.pqb', ['Houses', 'Wells'])).toEqual(['Barn', 'Quay'])
  expect(await showing('Field.pqb', ['Wells'])).toEqual([])
  // The model lies in a folder that bears the name of the data, and a path inside it counts as
  // showing them.
  expect(await showing('Tower.glb')).toEqual(['Mast'])

  const builtBy = (field: string, dataset = 'Houses') =>
    scenesBuiltBy(files, anna, { path: `${home}/Field.pqb`, dataset }, field)
  // Field names match whatever their case: "Floors" finds "floors", and "attic" finds "Attic".
  expect(await Promise.all([builtBy('Floors'), builtBy('attic')])).toEqual([['Quay'], ['Barn']])
  // "color" is a property of the layer, not a field that it is built by, and "floors" of another
  // dataset doesn't count.
  expect(await Promise.all([builtBy('color'), builtBy('floors', 'Wells')])).toEqual([[], []])
})
