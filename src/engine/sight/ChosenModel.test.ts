/*
 * Runs `ChosenModel` on files and records in memory, with a check that accepts each model it is
 * given. `setUp` puts one model into anna's folder and one where it belongs to no account. Tests
 * switch accounts by writing to the shared `session`, and a further `start` on the same records
 * acts as a restart.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { type AiModelInfo, ChosenModel } from './ChosenModel'

const anna = '/Quorvi/User/anna'
const ben = '/Quorvi/User/ben'
const birds = `${anna}/Data/AIModel/birds`
const roads = '/Quorvi/Common/AI/ClassifyModel/roads'
const infoOf = (place: string): AiModelInfo => ({
  ModelType: 'ABSOLUTE_FILE_PATH',
  ...{ ModelPath: `${place}/a.tflite`, LabelPath: `${place}/a.txt` },
})

async function setUp(account = anna) {
  const files = new DeviceFiles(memoryStore())
  for (const place of [birds, roads]) {
    await files.write(`${place}/a.tflite`, '.')
    await files.write(`${place}/a.txt`, 'Wren')
  }
  const session = { account }
  const records = memoryKeyValueStore()
  const start = () =>
    new ChosenModel('photoModel', session, files as unknown as FileService, async () => {}, records)
  return { files, session, records, start }
}

beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue())

test('the built-in model takes the place of a chosen one that was deleted; another fault is none of that', async () => {
  const { files, start } = await setUp()
  const model = start()
  await model.use(infoOf(birds))
  const look = () =>
    model.look(async (own) => {
      // Fails only with a chosen model, so that the second call, which gets none, can succeed.
      if (own) throw new Error('It can’t be read')
      return 'seen'
    })
  // The model's file still exists here, so the error goes through and the choice stays.
  await expect(look()).rejects.toThrow('read')
  await files.remove(birds)
  expect(await look()).toBe('seen')
  expect([(await model.inUse()).ModelPath, model.own]).toEqual(['', undefined])
})

test('each account looks with the model that it has chosen itself, also after a restart', async () => {
  const { session, start } = await setUp()
  const model = start()
  const seenWith = (chosen: ChosenModel) => chosen.look(async (own) => [own?.path, chosen.nameOf(0)])
  await model.use(infoOf(birds))
  session.account = ben
  // Ben has chosen nothing: he gets no model of his own, and label 0 is named by the built-in
  // list.
  expect(await seenWith(model)).toEqual([undefined, 'Person'])
  await model.use(infoOf(roads))
  session.account = anna
  // The running model must change back to anna's choice; the new one knows it from the records
  // alone.
  for (const each of [model, start()]) expect(await seenWith(each)).toEqual([`${birds}/a.tflite`, 'Wren'])
})

// Paths are ben's, then anna's. Ben may not take a model from anna's folder, so the old record
// waits for her. The common one he takes, which removes the old record and leaves anna the
// built-in model.
test.each([
  ['in a folder of an account is its own', birds, ['', `${birds}/a.tflite`]],
  ['that lies there for everybody is theirs who come first', roads, [`${roads}/a.tflite`, '']],
])('a choice of an earlier version %s', async (_, place, paths) => {
  const { session, records, start } = await setUp(ben)
  await records.set('photoModel', infoOf(place))
  const model = start()
  const ofBen = (await model.inUse()).ModelPath
  session.account = anna
  expect([ofBen, (await model.inUse()).ModelPath]).toEqual(paths)
})
