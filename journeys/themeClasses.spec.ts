/*
 * Draws a unique-value theme on regions and a range theme on a grid, then reads back the colours
 * at the middles of four regions and four cells. One open page serves all steps, so each check
 * builds on the layers and themes the steps before it left on the map.
 */
import { expect, type Page, test } from '@playwright/test'
import { colorsAt } from './fixtures/colorsAt'
import { openScript } from './fixtures/openScript'
import type { ThemesPage } from './pages/themeClasses'

declare const themes: ThemesPage

const white = '255 255 255'
const red = '255 0 0'
const blue = '0 0 255'
const Colors = [
  { r: 255, g: 0, b: 0 },
  { r: 0, g: 0, b: 255 },
]

test('classes of regions and grids are seen in their colours, and what has no class is still there', async ({
  context,
}) => {
  const page = await openScript(context, 'themeClasses.ts')
  await page.evaluate(() => themes.open())
  const seen = async (page: Page, row: 'regions' | 'cells') =>
    colorsAt(page, await page.evaluate((which) => themes.middles(which), row))

  await page.evaluate(async (colors) => {
    const field = { DatasourceAlias: 'Field', DatasetName: 'Fields' }
    const grid = { DatasourceAlias: 'Field', DatasetName: 'Height' }
    await themes.OThemeCartography.createThemeUniqueMap({
      ...field,
      UniqueExpression: 'soil',
      Colors: colors,
    })
    // Gives the layer a green fill of its own, which a region without a class must go on showing:
    // the fourth one reads 0 255 0 in all three checks.
    await themes.OCartography.setFillOpaqueRate(0, 'Fields@Field')
    await themes.OCartography.setFillForeColor('#00FF00', 'Fields@Field')
    const ranges = { RangeParameter: 2, Colors: colors.map((color) => ({ ...color })) }
    await themes.OThemeCartography.createThemeGridRangeMap({ ...grid, ...ranges })
  }, Colors)
  expect(await seen(page, 'regions')).toEqual([blue, red, blue, '0 255 0'])
  // A running scheme gives each class the middle of its part.
  expect(await seen(page, 'cells')).toEqual(['191 0 64', '191 0 64', '64 0 191', white])

  await page.evaluate(async () => {
    const LayerName = 'Fields@Field'
    const items = await themes.OThemeCartography.getUniqueList({ LayerName })
    // Hiding a class must not uncover the layer's green fill: the blue regions turn white, and
    // only Clay keeps its red.
    const RangeList = items.map((item) => ({ ...item, visible: item.title === 'Clay' }))
    await themes.OThemeCartography.setCustomThemeUnique({ LayerName, RangeList })
  })
  expect(await seen(page, 'regions')).toEqual([white, red, white, '0 255 0'])

  await page.evaluate(() => themes.OMap.removeRecordsetFieldInfo('Fields@Field', false, 'Soil'))
  expect(await seen(page, 'regions')).toEqual(Array(4).fill('0 255 0'))
})
