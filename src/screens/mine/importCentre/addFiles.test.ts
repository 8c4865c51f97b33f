/*
 * Checks with files kept in memory what `addFiles` brings in and leaves out, and what `deleteItem`
 * takes along. The file service is attached as the module loads, before a test touches a file.
 * Both tests use the same store and folder, and the first one ends with that folder empty.
 */
import { expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { FileTools } from '@/utils/FileTools'
import { addFiles } from './addFiles'
import { deleteItem } from './deleteItem'

attachFiles({
  service: () => new DeviceFiles(memoryStore(100_000)),
  end: () => {},
} as unknown as Channel)
// `addFiles` warns of an archive that it can't unpack, which the second test brings about on
// purpose.
vi.spyOn(console, 'warn').mockImplementation(() => {})

const folder = '/Quorvi/ExternalData'
const names = async () => (await FileTools.getPathList(folder)).map(({ name }) => name).sort()

const only = (...useless: string[]) => ({ useless, inside: [], failed: [] })

test('files that say more about another come in with it, also later, and go with it', async () => {
  const add = (...given: string[]) =>
    addFiles(
      given.map((name) => new File(['x'], name)),
      folder,
    )
  // The first two come together with Site.tif. The last two are added in a later call without any
  // main file, so they are kept only because of what already lies in the folder.
  const companions = ['Site.tif.aux.xml', 'Site.tif.ovr', 'Site.tfw', 'Site.prj']
  expect(await add('letter.txt')).toEqual(only('letter.txt'))
  const first = ['Site.tif', 'site.shp', 'site.shp.xml', ...companions.slice(0, 2)]
  expect(await add(...first, 'letter.txt')).toEqual(only('letter.txt'))
  await add(...companions.slice(2))
  expect(await names()).toEqual(['Site.tif', 'site.shp', 'site.shp.xml', ...companions].sort())

  const deleteFirst = async () => deleteItem((await DataImportUtils.getExternalData(folder))[0]!, folder)
  await deleteFirst()
  // What the other one may need as well stays.
  expect(await names()).toEqual(['Site.prj', 'Site.tfw', 'site.shp', 'site.shp.xml'])
  // With the second main file gone, nothing else lays claim to Site.prj and Site.tfw, so they go
  // as well.
  await deleteFirst()
  expect(await names()).toEqual([])
})

test('an archive within another one is named, and so is a damaged one; the rest comes in', async () => {
  await files.write('/in/pipes.geojson', '{}')
  await files.zip(['/in/pipes.geojson'], '/in/inner.zip')
  await files.zip(['/in/pipes.geojson', '/in/inner.zip'], '/in/outer.zip')
  const outer = new File([(await files.read('/in/outer.zip')) as BlobPart], 'outer.zip')
  const damaged = { name: 'damaged.zip', error: expect.objectContaining({ code: 'damaged' }) }
  // The damaged archive is given first, which shows that its failure doesn't keep the next one
  // out.
  expect(await addFiles([new File(['x'], damaged.name), outer], folder)).toEqual({
    ...only(),
    inside: ['inner.zip'],
    failed: [damaged],
  })
  expect((await files.list(`${folder}/outer`)).map(({ name }) => name)).toEqual(['pipes.geojson'])
})
