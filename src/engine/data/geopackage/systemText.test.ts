/*
 * Creates a dataset in a system without a code, then reads it back and expects the same name and
 * definition; further fields may come along.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../../codes/DatasetType'
import { DataFiles } from '../DataFiles'
import { memoryStore } from '../storage/memoryStore'

const globe = (word: string) =>
  `${word}["Ours",DATUM["Ours",SPHEROID["GRS 1980",6378137,298.257222101]],PRIMEM["Greenwich",0],UNIT["degree",0.0174532925199433]]`

// None begins with "+", so `systemText` returns each unchanged; `isOwn` accepts both spellings, CS
// and CRS.
test.each([
  globe('GEOGCS'),
  `PROJCS["Ours",${globe('GEOGCS')},PROJECTION["Transverse_Mercator"],PARAMETER["central_meridian",127],UNIT["metre",1]]`,
  globe('GEOGCRS'),
])('data keep the place that only a well-known text gives them: %.9s', async (definition) => {
  // Each case has its own store in memory, so the same path never collides.
  const path = '/Site.pqb'
  const data = new DataFiles(memoryStore())
  await data.createDatasource(path)
  await data.openDatasource(path)
  const crs = { name: 'Ours', definition }
  await data.createDataset(path, { name: 'Wells', type: DatasetType.POINT, crs })
  expect((await data.dataset({ path, dataset: 'Wells' })).crs).toMatchObject(crs)
})
