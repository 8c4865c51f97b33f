import { expect, test } from 'vitest'
import { DatasetType } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'
import { layerTitle } from './layerTitle'

test.each([
  ['Default_Tagging@Label_Customer#', undefined, 'My Marks'],
  ['Default_Tagging@Label_Customer#_1', undefined, 'My Marks (1)'],
  ['Default_Tagging@Label_anna#', undefined, 'My Marks (anna)'],
  ['Visit@Label_anna#_12', undefined, 'Visit (anna 12)'],
  ['Visit@Label_anna#_12', 'Harbour', 'Harbour'],
  ['Roads@Field_1', undefined, 'Roads@Field_1'],
])('%s, named %s, is told from others as "%s"', (name, caption, title) => {
  GLOBAL.language = 'EN'
  const [datasetName] = name.split('@')
  expect(layerTitle({ name, caption, datasetName, type: DatasetType.CAD })).toBe(title)
})
