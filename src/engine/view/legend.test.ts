/*
 * Checks that the heading of a theme's legend follows its data when the layer has no name of its
 * own: the title stays the dataset's, while the alias is the one given by the renaming.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { renameAliasesInUse } from '../document/renameAliases'
import type { RasterLayer } from '../document/types'
import { legendOf } from './legend'

test('a layer that nobody has named is called after its data, also where these got another name', () => {
  const soil = newLayer(newMap(), 'Field', { name: 'Soil', type: DatasetType.GRID }) as RasterLayer
  const scheme = { kind: 'distinct', colors: ['#112233'] } as const
  // One class is enough, and needed: legendOf gives no heading for a theme without legend items.
  const classes = { items: [{ value: 1, visible: true, color: '#112233' }], scheme }
  const renamed = renameAliasesInUse(
    { ...newMap(), layers: [{ ...soil, theme: { kind: 'gridUnique', classes } }] },
    new Map([['Field', 'Field_1']]),
  )
  expect(legendOf(renamed, 1000)[0]).toMatchObject({ title: 'Soil', alias: 'Field_1' })
})
