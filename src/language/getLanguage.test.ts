import { beforeAll, describe, expect, test } from 'vitest'
import { findText, getLanguage, loadLanguage } from '.'
import textRules from './textRules.json'

const codes = ['EN', 'CN', 'TR', 'JA', 'FR', 'AR']

beforeAll(async () => {
  await Promise.all(codes.map(loadLanguage))
})

test.each([
  ['CN', '首页'],
  ['TR', 'Anasayfa'],
  ['JA', 'ホーム'],
  ['FR', 'Accueil'],
  ['AR', 'الرئيسية'],
  ['EN', 'Home'],
  ['cn', 'Home'],
  ['AUTO', 'Home'],
  ['', 'Home'],
  [undefined, 'Home'],
])('the code %s calls the first tab %s', (code, home) => {
  expect(getLanguage(code).Navigator_Label.HOME).toBe(home)
})

test('only texts of the section answer a key from outside', () => {
  const { Prompt } = getLanguage('EN')
  expect(findText(Prompt, 'ILLEGAL_COORDSYS')).toBe('Not a supported coordinate system file')
  expect(findText(Prompt, 'toString')).toBeUndefined()
})

// Screens tell these entries apart by their shown text: two alike, and a tap does the wrong thing.
describe.each(codes)('menus in %s', (code) => {
  const text = (path: string) => {
    const [section, key] = path.split('.')
    const found = findText(getLanguage(code)[section as 'Prompt'], key)
    if (found === undefined) throw new Error(`No text for ${path}`)
    return found
  }

  test('entries of one menu all differ', () => {
    const menusWithTwins = textRules.differWithinEachLanguage.filter(
      (paths) => new Set(paths.map(text)).size < paths.length,
    )
    expect(menusWithTwins).toEqual([])
  })

  test('entries with an action of their own differ from all others', () => {
    const twins = textRules.differFromAllOf.flatMap(({ texts, others }) =>
      texts.flatMap((path) =>
        others.filter((other) => text(other) === text(path)).map((other) => [path, other]),
      ),
    )
    expect(twins).toEqual([])
  })
})
