/*
 * Checks which layer layerOfKind picks for a dataset, with one list of layers for all cases.
 */
import { expect, test } from 'vitest'
import { type LayerRecord, ThemeType } from '@/bridge/EngineBridge'
import { layerOfKind } from './layerOfKind'

const layer = (name: string, datasetName: string, themeType = 0) =>
  ({ name, datasetName, themeType }) as LayerRecord

test.each([
  ['that shows each feature', 'Kerbs', 'Kerbs#1@Site'],
  ['whose dataset got another name', 'Lamps', 'Lamps@Site'],
  ['of a dataset that has the former name of another one', 'Trees', 'Trees#1@Site'],
  ['of nothing', 'Wells', undefined],
])('a kind is collected into the layer %s', (_, dataset, name) => {
  // Kerbs@Site comes first but is a range theme, so Kerbs#1@Site is taken. Trees@Site would match
  // by name, yet Trees#1@Site wins because datasets are compared before names.
  const layers = [
    layer('Kerbs@Site', 'Kerbs', ThemeType.RANGE),
    layer('Kerbs#1@Site', 'Kerbs'),
    layer('Lamps@Site', 'Lights'),
    layer('Trees@Site', 'Oaks'),
    layer('Trees#1@Site', 'Trees', ThemeType.UNIQUE),
  ]
  expect(layerOfKind(layers, dataset)?.name).toBe(name)
})
