import { expect, test } from './fixtures/looksMap'

/** For each kind of layer: a number that the slider changes, and something to choose from a panel. */
const kinds = [
  { layer: 'Roads', slider: 'Line Width', panel: 'Color', choice: '#FF0000' },
  { layer: 'Trees', slider: 'Symbol Size', panel: 'Color', choice: '#FF0000' },
  { layer: 'Parcels', slider: 'Transparency', panel: 'Foreground', choice: '#FF0000' },
  { layer: 'Names', slider: 'Font Size', panel: 'Font', choice: 'Bold' },
  { layer: 'Relief', slider: 'Brightness' },
]

test('every kind of layer is restyled by finger; Cancel gives all back, Commit is kept', async ({
  app,
  map,
}) => {
  await map.make()
  const option = (name: string) => app.page.getByRole('option', { name, exact: true })
  async function openMenu() {
    if (!(await app.page.getByRole('listbox').isVisible())) await map.tool('Menu').tap()
  }
  async function restyle({ layer, slider, panel, choice }: (typeof kinds)[number]) {
    await app.tap('Layer')
    await app.tap(`Layer Style ${layer}@Field`)
    await expect(map.tool('Commit')).toBeInViewport()
    await openMenu()
    await option(slider).tap()
    const value = app.page.getByRole('slider', { name: slider })
    const before = await value.getAttribute('aria-valuenow')
    await map.drag(60)
    await expect(value).not.toHaveAttribute('aria-valuenow', before!)
    if (!panel || !choice) return
    await openMenu()
    await option(panel).tap()
    await app.control(choice).first().tap()
  }

  const before = await map.drawn()
  await restyle(kinds[0]!)
  await expect.poll(() => map.drawn()).not.toBe(before)
  await map.tool('Cancel').tap()
  await expect(map.tool('Tools')).toBeInViewport()
  await expect.poll(() => map.drawn()).toBe(before)

  for (const kind of kinds) {
    await restyle(kind)
    await map.tool('Commit').tap()
    await expect(map.tool('Tools')).toBeInViewport()
  }
  const after = await map.drawn()
  await app.tap('Start')
  await app.tap('Save Map')
  await expect(app.page.getByText('Saved Successfully')).toBeVisible()
  await map.reopen('Thematic Map')
  await expect.poll(() => map.drawn()).toBe(after)
})
