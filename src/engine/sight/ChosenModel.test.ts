import { expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { memoryKeyValueStore } from '@/platform/storage/keyValueStore'
import { ChosenModel } from './ChosenModel'

test('the built-in model takes the place of a chosen one that was deleted; another fault is none of that', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const files = new DeviceFiles(memoryStore())
  await files.write('/Birds/birds.tflite', '.')
  await files.write('/Birds/birds.txt', 'Wren')
  const model = new ChosenModel(
    'photoModel',
    files as unknown as FileService,
    async () => {},
    memoryKeyValueStore(),
  )
  const ModelType = 'ABSOLUTE_FILE_PATH'
  await model.use({ ModelType, ModelPath: '/Birds/birds.tflite', LabelPath: '/Birds/birds.txt' })
  const look = () =>
    model.look(async (own) => {
      if (own) throw new Error('It can’t be read')
      return 'seen'
    })
  await expect(look()).rejects.toThrow('read')
  await files.remove('/Birds')
  expect(await look()).toBe('seen')
  expect([model.info.ModelPath, model.own]).toEqual(['', undefined])
})
