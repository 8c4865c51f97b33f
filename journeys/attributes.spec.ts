/*
 * Works through the attribute table of the dataset Wells: scrolling, finding, editing, sorting,
 * adding and deleting a field, and going to the map and back. Each test makes its own map and then
 * opens the table, so none depends on the edits of another. Rows are addressed by their place in
 * the table, counted from 1 in the current order; after sorting, the same number can mean another
 * well.
 */
import { openTable } from './fixtures/attributeTable'
import { expect, test } from './fixtures/siteMap'

test('a long table is scrolled, searched for a row and edited, and its edits go back and forth', async ({
  app,
  map,
}) => {
  await map.make()
  let table = await openTable(app, 'Wells')
  await table.expectCell(1, 'NAME', 'W001')
  for (const share of [0.3, 0.6, 1]) await table.scrollTo(share)
  await table.expectCell(300, 'NAME', 'W300')
  // The table has 300 rows, so 301 is the first number past its end.
  await table.locate('301')
  await app.says('Index out of bounds')
  await table.locate('150')
  await expect(table.row(150)).toHaveAttribute('aria-selected', 'true')
  await expect(table.row(150)).toBeInViewport()

  await table.edit(150, 'DEPTH', '40000')
  // 32767 is the largest signed 16-bit number. A greater input is cut down to it, neither refused
  // nor wrapped round to a negative one.
  await table.expectCell(150, 'DEPTH', '32767')
  await map.reopen()
  table = await openTable(app, 'Wells')
  await table.choose('DEPTH', 'Descending')
  // W150 can only lead the descending order by its edited depth, so the edit has outlasted the
  // reopening and the sorting uses it.
  await table.expectCell(1, 'NAME', 'W150')
  await table.type(2, 'DEPTH', '7')
  // The beginning of a number changes nothing.
  await table.type(2, 'DEPTH', '-')
  await table.edit(2, 'DEPTH', '8')
  // The history runs 300, 7, 8, as the lone minus sign has added no step. Two undos go down to
  // 300, two redos up to 8 again, and a single revert takes back both edits.
  const steps = [
    ['Undo', '7'],
    ['Undo', '300'],
    ['Redo', '7'],
    ['Redo', '8'],
    ['Revert', '300'],
  ] as const
  for (const [step, depth] of steps) {
    await table.step(step)
    await table.expectCell(2, 'DEPTH', depth)
  }
  await table.expectCell(2, 'NAME', 'W300')
  // Whoever takes an edit back sees its row, also where the table is sorted.
  await table.edit(2, 'DEPTH', '9')
  await table.expectCell(2, 'DEPTH', '9')
  await table.scrollTo(1)
  // The row has to be out of sight first, or finding it in view after the undo would prove
  // nothing.
  await expect(table.row(2)).not.toBeInViewport()
  await table.step('Undo')
  await expect(table.row(2)).toBeInViewport()
  await table.expectCell(2, 'DEPTH', '300')
})

test('a field joins every row with its default, is counted and leaves again @both', async ({ app, map }) => {
  await map.make()
  const table = await openTable(app, 'Wells')
  const form = app.page.getByRole('dialog')
  await app.tap('Add')
  // The table has an "Add" of its own, which opened this form, so the button is looked up within
  // the dialog.
  const add = form.getByRole('button', { name: 'Add', exact: true })
  const field = (place: number) => form.getByRole('textbox').nth(place)
  const [name, alias, byDefault] = [0, 1, 2] as const
  await field(name).fill('Status')
  await field(alias).fill('Status')
  await app.tap('Int16')
  await app.tap('Yes')
  await field(byDefault).fill('-5')
  await app.press(add)
  await app.says('Default value input error')
  await app.tap('Text')
  await field(byDefault).fill('new')
  // What the table refuses can be mended in the form.
  await field(name).fill('DEPTH')
  await app.press(add)
  await app.says('This name is taken.')
  await field(name).fill('Status')
  await app.press(add)
  await table.expectCell(2, 'Status', 'new')
  await table.locate('300')
  await table.expectCell(300, 'Status', 'new')

  await table.choose('FLOW', 'Statistic')
  const result = app.page.getByRole('status').filter({ hasText: 'FLOW' })
  // The flows add up to the sum of 1 to 300 in eighths: 45,150 / 8 = 5643.75.
  await expect(result).toContainText(String((300 * 301) / 2 / 8))
  await app.tap('Count')
  await expect(result).toContainText('300')
  await app.tap('Complete')

  // Puts an edit into the history. Undo is disabled all the same once the field is deleted, so the
  // deletion leaves no earlier step to go back to.
  await table.edit(300, 'NAME', 'Last')
  await table.choose('Status', 'Delete')
  await app.tap('Confirm')
  await expect(app.page.getByRole('columnheader', { name: 'Status' })).toHaveCount(0)
  await app.tap('Undo')
  const undo = form.getByRole('button', { name: 'Undo' })
  await expect(undo).toBeDisabled()
  // Without force, Playwright would wait for the disabled button to become enabled until the time
  // is up.
  await undo.tap({ force: true })
  await app.says('There is nothing to undo.')
})

test('an object of the table shows in the middle of the map, and the way leads back to its row', async ({
  app,
  map,
}) => {
  await map.make()
  const table = await openTable(app, 'Wells')
  await table.locate('110')
  await app.tap('Associate')
  await expect(app.page.getByRole('grid')).toHaveCount(0)
  await app.picture('associated')
  await app.tap('Cancel')
  await table.expectCell(1, 'NAME', 'W001')
})
