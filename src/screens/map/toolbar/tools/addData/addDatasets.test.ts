/*
 * Checks that addDatasets hands the layers gained from one datasource on to the next call of
 * addLayers: Parcels comes from Town, then goes along with Photo from Air.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { addDatasets } from './addDatasets'
import { notes } from './notes'

test('a picture of one datasource comes in with the data of another, which it must not hide', async () => {
  // 'NULL' is no valid JSON, so these layers count as having no style and setLayerStyle isn't
  // called.
  const added = (names: string[]) => names.map((layerName) => ({ layerName, description: 'NULL' }))
  const calls = fakeService('OMap', { addLayers: added, getLayersByType: () => [] })
  fakeService('OProcess', { hasPrjCoordSys: () => true })
  notes.choose({ Town: ['Parcels'], Air: ['Photo'] })
  await addDatasets()
  expect(calls).toContainEqual(['addLayers', ['Photo'], 'Air', ['Parcels']])
})
