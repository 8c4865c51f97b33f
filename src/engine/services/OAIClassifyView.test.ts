/*
 * Checks createOAIClassifyView with a stubbed image decoder, model and file service: how the width
 * and the quantised flag reach the model, and which object lastItem answers with. Both settings
 * take effect from the next loadImageUri on, and lastItem needs one that has succeeded before it,
 * so the order of calls matters in both tests.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { FileService } from '@/platform/files/files'
import { DatasetType } from '../codes/DatasetType'
import { fieldPath, openTestMap } from '../edit/testMap'
import { addMediaFields, storedNames } from '../media/mediaFields'
import type { SightSession } from '../sight/createSightSession'
import { createOAIClassifyView } from './OAIClassifyView'

/**
 * Calls the function at once without handing it a model. Names of classes aren't needed, as the
 * models here recognise nothing.
 */
const teller = { look: (by: () => unknown) => by() }

afterEach(() => vi.unstubAllGlobals())

test('a photo is as wide as the model wants it, which is told how to read its colours', async () => {
  const { session } = await openTestMap([])
  // Until setInputSize is called the width passed is undefined, so the default of 4000 applies, as
  // if the photo kept its own. The service closes each picture when done, hence close.
  vi.stubGlobal('createImageBitmap', async (_: Blob, { resizeWidth = 4000 }) => ({ resizeWidth, close() {} }))
  const seen: unknown[] = []
  const classes = async ({ resizeWidth }: { resizeWidth: number }, _own: unknown, isQuantised: boolean) => {
    seen.push([resizeWidth, isQuantised])
    return []
  }
  const looking = { sight: () => ({ classes }), teller } as unknown as SightSession
  const files = { content: async () => new Blob() } as unknown as FileService
  const service = createOAIClassifyView(session, looking, files)
  await service.loadImageUri('/oak.jpg')
  await service.setInputSize(224)
  await service.setQuant(true)
  await service.loadImageUri('/oak.jpg')
  expect(seen).toEqual([
    [4000, false],
    [224, true],
  ])
})

test('a photo from the album that belongs to an older object gives its new name to the new one', async () => {
  const { session } = await openTestMap([{ name: 'Marks', type: DatasetType.CAD }])
  const marks = { path: fieldPath, dataset: 'Marks' }
  await addMediaFields(session, marks)
  const object = { geometry: null, values: { MediaFilePaths: storedNames(['oak.jpg']) } }
  // Both objects name the same photo, so the name alone can't tell them apart; the higher id has
  // to win.
  await session.data.append(marks, [object, object])
  vi.stubGlobal('createImageBitmap', async () => ({ close() {} }))
  const looking = { sight: () => ({ classes: async () => [] }), teller } as unknown as SightSession
  const files = { content: async () => new Blob() } as unknown as FileService
  const service = createOAIClassifyView(session, looking, files)
  await service.loadImageUri('/Quorvi/User/Customer/Data/Media/oak.jpg')
  expect(await service.lastItem({ datasourceAlias: 'Field', datasetName: 'Marks' })).toBe(2)
})
