import { expect, test } from 'vitest'
import { DeviceFiles } from './DeviceFiles'
import { memoryStore } from './memoryStore'

const text = (content: string) => new TextEncoder().encode(content)

test('a tree is copied, moved, zipped and unzipped with all it holds', async () => {
  const files = new DeviceFiles(memoryStore())
  await files.write('/Quorvi/User/安娜/Data/Map/Hafen.xml', '<map/>')
  await files.write('/Quorvi/User/安娜/Data/photo.jpg', text('x'.repeat(200_000)))
  await files.createFolder('/Quorvi/User/安娜/Empty/')
  const tree = async (folder: string) =>
    (await files.listDeep(folder)).map(({ path, size }) => [path.slice(folder.length), size])
  const before = await tree('/Quorvi/User/安娜')
  expect(before).toHaveLength(5)

  await files.copy('/Quorvi/User/安娜', '/Quorvi/Copy')
  expect(await tree('/Quorvi/Copy')).toEqual(before)
  await files.zip(['/Quorvi/Copy', '/Quorvi/User/安娜/Data/photo.jpg'], '/Quorvi/all.zip')
  await files.move('/Quorvi/Copy', '/Quorvi/Moved')
  expect(await files.exists('/Quorvi/Copy')).toBe(false)
  expect(await tree('/Quorvi/Moved')).toEqual(before)
  await files.unzip('/Quorvi/all.zip', '/Quorvi/Import')
  expect(await tree('/Quorvi/Import/Copy')).toEqual(before)
  expect(await files.readText('/Quorvi/Import/Copy/Data/Map/Hafen.xml')).toBe('<map/>')
  expect((await files.list('/')).map(({ name }) => name)).toEqual(['Quorvi'])
})
