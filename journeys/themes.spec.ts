/*
 * Walks through the making of thematic maps as a user does, by taps on menus, toolbars and fields,
 * and compares pictures of the map before and after each step. A picture taken with painted serves
 * as the mark, and drawn is polled until it equals that mark or differs from it. The helpers open
 * the tools of the current layer, choose an entry and type a value; the tests chain them, and each
 * ends on what is left after saving or reopening.
 */
import type { App } from './fixtures/app'
import { openTable } from './fixtures/attributeTable'
import { cutOff } from './fixtures/cutOff'
import { expect, test } from './fixtures/siteMap'

const site = { module: 'MAP_THEME', wells: 50, withBaseMap: false, withHeights: true } as const

/**
 * The same button can exist on several screens at once, so the locator is narrowed to those in
 * reach.
 */
const tool = (app: App, name: string) =>
  app.page.getByRole('toolbar').getByRole('button', { name, exact: true }).and(app.inReach)
const menu = (app: App) => app.page.getByRole('listbox')

/** Opens the tools of the current layer. */
async function change(app: App): Promise<void> {
  await app.tap('Styles')
  await expect(menu(app)).toBeVisible()
}

/** Opens an entry of their menu. */
async function open(app: App, entry: string): Promise<void> {
  // The menu may be open already, and pressing its button then could close it instead.
  if (!(await menu(app).isVisible())) await app.press(tool(app, 'Menu'))
  await app.tap(entry)
}

/** Types into a field and goes on. */
async function enter(app: App, field: string, text: string): Promise<void> {
  await app.field(field).fill(text)
  // Leaving the field is what makes the application take the value, so a check right after fill
  // alone would come too early.
  await app.field(field).blur()
}

/**
 * Takes the texts as arguments because one test runs in French and the others in English. Waiting
 * for the closing message keeps a caller from reopening the map before it is saved.
 */
async function save(app: App, ...[start, entry, done]: [string, string, string]): Promise<void> {
  await app.tap(start)
  await app.tap(entry)
  await app.says(done)
}

// In French, where a menu that knew its entries by their texts would go astray.
test('ranges are made, tried out and given back, changed one by one and kept', async ({ app, map }) => {
  await map.make({ ...site, language: 'FR' }, 'Carte thématique')
  const back = app.page.getByRole('banner').getByRole('button', { name: 'Retour' }).and(app.inReach)
  const plain = await map.painted()
  for (const step of ['Créer', 'Carte par classes', 'Tracks']) await app.tap(step)
  // The Tracks dataset offers no numeric field to build ranges on, so the test must be told so and
  // go back to choose another.
  await expect(app.page.getByText('Aucun de vos champs ne contient de nombres')).toBeVisible()
  await app.press(tool(app, 'Retour'))
  await app.tap('Blocks')
  await expect(app.control('POP')).toBeVisible()
  // Only fields with numbers are offered for ranges, so the text field NAME must be missing while
  // POP is there.
  await expect(app.control('NAME')).toHaveCount(0)
  await app.tap('POP')
  await app.says('Création réussie')
  await expect.poll(() => map.drawn()).not.toBe(plain)
  // The picture of the theme as first made, with eleven classes. Every way of giving up a change
  // below has to lead back to exactly this.
  const eleven = await map.painted()

  await change(app)
  await open(app, 'Méthode')
  await app.tap('Logarithmique')
  // A method that does not fit the values is refused with a reason, and the count read next is
  // still 11.
  await app.says("n'ont pas de logarithme")
  await open(app, 'Nombre de classes')
  const count = app.page.getByRole('slider', { name: 'Nombre de classes' })
  await expect(count).toHaveAttribute('aria-valuenow', '11')
  // Numbers outside the range are drawn to its nearer end, 1 to 2 and 40 to 32, while 12 is taken
  // as it is.
  for (const [typed, taken] of [
    ['1', '2'],
    ['40', '32'],
    ['12', '12'],
  ] as const) {
    await enter(app, 'Nombre de classes', typed)
    await expect(count).toHaveAttribute('aria-valuenow', taken)
  }
  await open(app, 'Méthode')
  await app.tap('Quantiles')
  await open(app, 'Nombre de classes')
  // End asks for the largest count, but quantiles need enough different values. The refusal must
  // leave the slider at 12, not at the 32 that was tried.
  await count.press('End')
  await app.says('moins de valeurs différentes')
  await expect(count).toHaveAttribute('aria-valuenow', '12')
  await open(app, 'Méthode')
  await app.tap('Écart-type')
  await open(app, 'Nombre de classes')
  await enter(app, 'Nombre de classes', '14')
  // Here the count does not stay where it was but falls to 5, which the message accounts for.
  await app.says('pas plus de classes')
  await expect(count).toHaveAttribute('aria-valuenow', '5')
  await expect.poll(() => map.drawn()).not.toBe(eleven)
  // Giving up discards all changes of method and count together, not just the last one.
  await app.press(tool(app, 'Annuler'))
  await expect.poll(() => map.drawn()).toBe(eleven)

  await change(app)
  await open(app, 'Manuel')
  // Starts from the eleven classes of the restored theme and not from anything tried before giving
  // up.
  await expect(app.field('Classes')).toHaveValue('11')
  await enter(app, 'Classes', '2')
  // In this form a 2 is answered with a message, unlike in the slider's field, which accepts it;
  // 40 is again cut to 32.
  await app.says('supérieurs à 2')
  await enter(app, 'Classes', '40')
  await expect(app.field('Classes')).toHaveValue('32')
  await enter(app, 'Classes', '4')
  await app.tap('Aperçu')
  await expect.poll(() => map.drawn()).not.toBe(eleven)
  // The first step back leaves the preview and finds the form as it was filled in. The second
  // leaves the form, and only then does the map return to its eleven classes.
  await app.press(back)
  await expect(app.field('Classes')).toHaveValue('4')
  await app.press(back)
  await expect.poll(() => map.drawn()).toBe(eleven)

  await change(app)
  await open(app, 'Manuel')
  const second = app.control('Couleur 10 <= X < 20')
  await app.press(second)
  // Home moves the blue channel to its lowest value, which the other tab must then show too, as
  // both edit one colour.
  await app.page.getByRole('slider', { name: 'B' }).press('Home')
  await app.press(app.page.getByRole('tab', { name: 'Sélecteur de couleur' }))
  await expect(app.page.getByText('B: 0', { exact: true })).toBeVisible()
  // Giving up the second tab's work keeps what was already set, so the colour still ends in a blue
  // of 0.
  await app.press(tool(app, 'Annuler'))
  await expect(second).toHaveCSS('background-color', /, 0\)$/)
  await app.tap('Confirmer')
  await expect(tool(app, 'Créer')).toBeVisible()
  const own = await map.painted()
  expect(own).not.toBe(eleven)
  await save(app, 'Démarrer', 'Enregistrer la carte', 'Enregistré avec succès')
  await map.reopen('Carte thématique')
  await expect.poll(() => map.drawn()).toBe(own)
  await app.tap('Paramètres')
  // The legend is checked after reopening, so its classes come from the saved map and not from the
  // screen before.
  await app.tap('Paramètres de la légende')
  const legend = app.page.getByRole('region', { name: 'Légende thématique' })
  await expect(legend).toHaveText(/^Légende thématique *POP *min~10.00 *10.00~20.00.*100.00~max *\S/)
  // All eleven are seen at once, on dark colours, too.
  const last = legend.getByText('100.00~max')
  await expect(last).toBeInViewport({ ratio: 0.9 })
  await app.tap('#1E477C')
  // The letters have to turn white on the dark ground just chosen, or the last class could not be
  // read.
  await expect(last).toHaveCSS('color', 'rgb(255, 255, 255)')
  await app.picture('legend')
})

test('every kind is in reach with large letters @both', async ({ app, map }) => {
  await map.make(site, 'Thematic Map')
  // The larger default letters are set over Chromium's debugging protocol, which other browsers do
  // not offer. The page is reloaded so that it is laid out with them from the start.
  const browser = await app.context.newCDPSession(app.page)
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 24 } })
  await app.page.reload()
  await map.open('Thematic Map')
  await app.tap('Create')
  await expect(app.control('HeatMap')).toBeAttached()
  await app.settled()
  expect(await cutOff(app.page)).toEqual([])
})

test('every other kind is made of what it suits, changed and kept', async ({ app, map }) => {
  await map.make({ ...site, withPicture: true }, 'Thematic Map')
  // Every picture seen so far, the plain map first. A step counts as done only when the map equals
  // none of them, so a change that falls back to an older look is caught.
  const drawn: string[] = [await map.painted()]
  /** The map has changed, and looks as it never did before. */
  async function isNew(what: string): Promise<void> {
    await expect.poll(async () => drawn.includes(await map.drawn()), what).toBe(false)
    drawn.push(await map.painted())
  }
  async function create(kind: string, ...steps: string[]): Promise<void> {
    for (const step of ['Create', kind, ...steps]) await app.tap(step)
  }
  async function choose(entry: string, choice: string): Promise<void> {
    await open(app, entry)
    // The same choice may be found more than once on the screen, and the first one is pressed.
    await app.press(app.control(choice).first())
    await isNew(`${entry}: ${choice}`)
  }
  async function slide(entry: string, from: string, to: string): Promise<void> {
    await open(app, entry)
    // Checks the starting value before typing, so that the change is known to begin from the
    // expected setting.
    await expect(app.page.getByRole('slider', { name: entry })).toHaveAttribute('aria-valuenow', from)
    await enter(app, entry, to)
    await isNew(entry)
  }
  const keep = () => app.press(tool(app, 'Commit'))

  await app.tap('Layer')
  // The user's marks come last, and push the rows of all others down.
  await expect(app.control('Menu My Marks')).toBeVisible()
  await app.tap('Menu Wells')
  for (const step of ['Create Thematic Map', 'Dot Density Map', 'DEPTH']) await app.tap(step)
  // Dots are spread over areas, so a theme of points has to be refused. The same way through the
  // layer's own menu then succeeds for Blocks.
  await app.says('Only region datasets')
  await app.tap('Cancel')
  await app.tap('Layer')
  await app.tap('Menu Blocks')
  for (const step of ['Create Thematic Map', 'Unique Values Map', 'POP']) await app.tap(step)
  await isNew('each value')
  await change(app)
  await choose('Color Scheme', 'BC_Orange')
  await open(app, 'Color Scheme')
  await app.tap('User Defined')
  await app.tap('60')
  await app.tap('Confirm')
  await isNew('one value is hidden')

  await create('Uniform Label', 'Blocks', 'NAME')
  await isNew('labels')
  await change(app)
  await choose('Back Shape', 'Ellipse')
  await choose('Font', 'Bold')
  await choose('Rotation', 'Rotate Left')
  await keep()

  await create('Graduated Symbols Map', 'Blocks', 'F')
  await isNew('symbols')
  await change(app)
  await choose('Marker Symbol', 'Benchmark')
  await slide('Symbol Size', '5', '8')
  await keep()

  await create('Pie', 'Blocks', 'M', 'F')
  // Kept before the picture is compared, unlike the other kinds, so that the pies are seen to
  // outlast the commit.
  await keep()
  await isNew('pies')
  await change(app)
  await open(app, 'Expression')
  // Both fields chosen while making the pie must still be ticked when its expression is opened.
  await expect(app.page.getByRole('checkbox', { checked: true })).toHaveCount(2)
  await app.press(tool(app, 'Form of the graph'))
  await app.tap('Ring')
  await isNew('rings')
  await keep()

  await create('HeatMap', 'Tracks')
  // The refusal leaves the list of datasets open, so a fitting one can be tapped right away.
  await app.says('Only point dataset can be created')
  await app.tap('Wells')
  await isNew('heat')
  await change(app)
  await slide('Nuclear Radius', '40', '20')
  await keep()

  // These kinds are only made, not changed; each has to give a look of its own among all the
  // pictures before it.
  for (const [kind, ...steps] of [
    ['Dot Density Map', 'Blocks', 'POP'],
    ['Unique Value Label Map', 'Blocks', 'POP'],
    ['Ranges Label Map', 'Blocks', 'Q'],
    ['Grid Unique', 'Dem'],
  ] as const) {
    await create(kind, ...steps)
    await isNew(kind)
  }

  await create('Grid Range', 'Photo')
  await isNew('a picture')
  await change(app)
  await choose('Color Scheme', 'CD_Cyans')
  await keep()

  // Made without naming a dataset, to look at the list itself: it holds the grid and leaves out
  // the regions.
  await create('Grid Range')
  await expect(app.control('Dem')).toBeVisible()
  await expect(app.control('Blocks')).toHaveCount(0)
  await app.tap('Dem')
  await isNew('heights')

  await save(app, 'Start', 'Save Map', 'Saved Successfully')
  await map.reopen('Thematic Map')
  // The last picture was taken before saving, so the reopened map has to show all themes together
  // as they stood then.
  await expect.poll(() => map.drawn()).toBe(drawn.at(-1))
})

test('a label whose field is deleted is named when the map opens, and tells of another one', async ({
  app,
  map,
}) => {
  await map.make(site, 'Thematic Map')
  for (const step of ['Create', 'Uniform Label', 'Wells', 'NAME']) await app.tap(step)
  await app.says('Created Successfully')
  // The field is deleted behind the label's back, while the map still has a theme that reads from
  // it.
  const table = await openTable(app, 'Wells')
  await table.choose('NAME', 'Delete')
  await app.tap('Confirm')
  await app.says('Delete Succeed')
  await map.return()
  await save(app, 'Start', 'Save Map', 'Saved Successfully')
  await map.reopen('Thematic Map')
  await expect(app.page.getByText(/^NAME \(Wells/)).toBeVisible()
  // Taken while the label has nothing to read, so any difference later comes from the newly chosen
  // field.
  const without = await map.painted()
  await app.tap('Layer')
  // The label layer is still listed under its dataset and the lost field, and can be made current
  // to be given another.
  await app.tap('Menu Wells, NAME')
  await app.tap('Set as Current Layer')
  await map.return()
  await change(app)
  await open(app, 'Expression')
  await app.tap('DEPTH')
  await expect.poll(() => map.drawn()).not.toBe(without)
})
