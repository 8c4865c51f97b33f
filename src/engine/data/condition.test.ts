/*
 * Runs texts through `parseClause` with a handful of columns and compares the SQL, the bound
 * values and the sort order, then tries refusals and renaming. Fields are found in any letter
 * case, and the SQL takes the spelling of the column, not that of the text.
 */
import { expect, test } from 'vitest'
import { fieldsIn, parseClause, renameInClause } from './condition'

const columns = ['OvID', 'POP', 'NAME', 'Höhe "m"', 'in']
const parse = (text: string) =>
  parseClause(text, (name) => columns.find((column) => column.toLowerCase() === name.toLowerCase()))

test.each<[string, string, unknown[]]>([
  ['OvID=5', '"OvID" = ?', [5]],
  ["POP > 10 and name like 'a%'", '"POP" > ? AND "NAME" LIKE ?', [10, 'a%']],
  [
    'NOT (pop <= -1.5e3 OR POP is not null) AND POP != 2',
    'NOT ("POP" <= ? OR "POP" IS NOT NULL) AND "POP" <> ?',
    [-1500, 2],
  ],
  [
    "NAME in ('a', 'it''s') or POP not between 1 and 2",
    '"NAME" IN (?, ?) OR "POP" NOT BETWEEN ? AND ?',
    ['a', "it's", 1, 2],
  ],
  ['OvID = 9007199254740993', '"OvID" = ?', [9007199254740993n]],
  ['[Höhe "m"] >= POP', '"Höhe ""m""" >= "POP"', []],
  ['"in" = true', '"in" = ?', [1]],
  ['', '', []],
])('condition %s', (text, where, values) => {
  expect(parse(text)).toMatchObject({ where, values, order: '' })
})

test.each([
  ['POP DESC', '"POP" COLLATE NOCASE DESC'],
  ['name', '"NAME" COLLATE NOCASE'],
  ['NAME asc, pop desc', '"NAME" COLLATE NOCASE, "POP" COLLATE NOCASE DESC'],
])('sort clause %s', (text, order) => {
  expect(parse(text)).toMatchObject({ where: '', order })
})

// These fail at different steps: `;` and an open quote match no token, `abs` is no column, and
// `--` or a name behind DESC is left over once the clause has ended.
test.each([
  'POP = 1; DROP TABLE x',
  'POP = 1 --',
  'POP = (SELECT 1)',
  "POP = 'open",
  'AREA = 1',
  'abs(POP) = 1',
  'POP DESC NAME',
  'POP =',
  '1',
  'POP IN ()',
])('refuses %s', (text) => {
  expect(() => parse(text)).toThrow(expect.objectContaining({ name: 'BadCondition' }))
})

test.each([
  [
    `pop > 10 and NAME like 'pop' and "POP"=1`,
    `"Number ""of""" > 10 and NAME like 'pop' and "Number ""of"""=1`,
  ],
  ['[POP] is not null or POPULATION < pop ', '"Number ""of""" is not null or POPULATION < "Number ""of""" '],
  ['NAME in (1, true)', 'NAME in (1, true)'],
])('a field that is renamed is renamed in %s', (text, after) => {
  expect(renameInClause(text, 'POP', 'Number "of"')).toBe(after)
  // Reading the fields back shows that the renamed clause still parses.
  expect(fieldsIn(after)).toEqual(fieldsIn(text).map((name) => (/^pop$/i.test(name) ? 'Number "of"' : name)))
})
