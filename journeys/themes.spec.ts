import type { App } from './fixtures/app'
import { expect, type SiteMap, test } from './fixtures/siteMap'

const site = { module: 'MAP_THEME', wells: 50, withBaseMap: false, withHeights: true } as const
const tile = 'Thematic Map'

/** Makes a thematic map as a user does: its kind, its dataset, its field. */
async function create(app: App, kind: string, ...steps: string[]): Promise<void> {
  await app.tap('Create')
  await app.tap(kind)
  for (const step of steps) await app.tap(step)
}

const tool = (app: App, name: string) =>
  app.page.getByRole('toolbar').getByRole('button', { name, exact: true }).and(app.inReach)
const menu = (app: App) => app.page.getByRole('listbox')

/** Opens the tools of the current layer. */
async function change(app: App, styles = 'Styles'): Promise<void> {
  await app.tap(styles)
  await expect(menu(app)).toBeVisible()
}

/** Opens an entry of their menu. */
async function open(app: App, entry: string): Promise<void> {
  if (!(await menu(app).isVisible())) await app.press(tool(app, 'Menu'))
  await app.tap(entry)
}

/** Types into a field and goes on. */
async function enter(app: App, field: string, text: string): Promise<void> {
  await app.field(field).fill(text)
  await app.field(field).blur()
}

async function saveAndReopen(app: App, map: SiteMap): Promise<void> {
  await app.tap('Start')
  await app.tap('Save Map')
  await app.says('Saved Successfully')
  await map.reopen(tile)
}

test('ranges are made, tried out and given back, changed one by one and kept', async ({ app, map }) => {
  await map.make(site, tile)
  const plain = await map.painted()
  await create(app, 'Ranges Map', 'Blocks')
  await expect(app.control('POP')).toBeVisible()
  await expect(app.control('NAME')).toHaveCount(0)
  await app.tap('POP')
  await app.says('Created Successfully')
  await expect.poll(() => map.drawn()).not.toBe(plain)
  const eleven = await map.painted()

  await change(app)
  await open(app, 'Range Count')
  const count = app.page.getByRole('slider', { name: 'Range Count' })
  await expect(count).toHaveAttribute('aria-valuenow', '11')
  for (const [typed, taken] of [
    ['1', '2'],
    ['40', '32'],
  ] as const) {
    await enter(app, 'Range Count', typed)
    await expect(count).toHaveAttribute('aria-valuenow', taken)
  }
  await expect.poll(() => map.drawn()).not.toBe(eleven)
  await app.press(tool(app, 'Cancel'))
  await expect.poll(() => map.drawn()).toBe(eleven)

  await change(app)
  await open(app, 'Manual')
  await expect(app.field('Ranges')).toHaveValue('11')
  await enter(app, 'Ranges', '2')
  await app.says('greater than 2')
  await enter(app, 'Ranges', '4')
  await app.tap('Preview')
  await expect.poll(() => map.drawn()).not.toBe(eleven)
  await map.back()
  await expect(app.field('Ranges')).toHaveValue('4')
  await map.back()
  await expect.poll(() => map.drawn()).toBe(eleven)

  await change(app)
  await open(app, 'Manual')
  const second = app.control('Color 10 <= X < 20')
  await app.press(second)
  await app.page.getByRole('slider', { name: 'B' }).press('Home')
  await app.press(tool(app, 'Cancel'))
  await expect(second).toHaveCSS('background-color', /, 0\)$/)
  await app.tap('Confirm')
  await expect(tool(app, 'Create')).toBeVisible()
  const own = await map.painted()
  expect(own).not.toBe(eleven)
  await saveAndReopen(app, map)
  await expect.poll(() => map.drawn()).toBe(own)
})
