/*
 * Checks the orders that serverOrder builds, once with nothing set and once with a choice, typed
 * numbers and pairs.
 */
import { expect, test } from 'vitest'
import { serverAnalyses, serverOrder, usualParameters } from './serverAnalyses'

const [density, aggregate] = serverAnalyses

test('a server gets the codes that it knows, and nothing of what was not set', () => {
  expect(serverOrder(density, 'Trees', usualParameters)).toEqual({
    ...{
      datasetName: 'Trees',
      analystMethod: 0,
      meshType: 0,
      meshSizeUnit: 'Meter',
      bounds: [],
      meshSize: 30,
    },
    ...{ radius: 300, areaUnit: 'SquareMile', rangeMode: 'EQUALINTERVAL', rangeCount: 0 },
    colorGradientType: 'GREENORANGEVIOLET',
  })
  // The typed '50' becomes the number 50, while the empty precision falls back to its usual 1. The
  // pairs become two texts in the same order, fields under `weight` and statistics under
  // `statisticModes`.
  const set = {
    ...usualParameters,
    chosen: { aggregateType: 'SUMMARYREGION' },
    typed: { meshSize: '50', numericPrecision: '' },
    pairs: [
      ['population', 'sum'],
      ['income', 'stdDeviation'],
    ] as const,
  }
  expect(serverOrder(aggregate, 'Homes', set)).toEqual({
    ...{
      datasetName: 'Homes',
      aggregateType: 'SUMMARYREGION',
      meshType: 0,
      meshSizeUnit: 'Meter',
      bounds: [],
    },
    ...{ meshSize: 50, weight: 'population,income', statisticModes: 'sum,stdDeviation', numericPrecision: 1 },
    ...{ rangeMode: 'EQUALINTERVAL', rangeCount: 0, colorGradientType: 'GREENORANGEVIOLET' },
  })
})
