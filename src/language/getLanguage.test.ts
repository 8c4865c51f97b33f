/*
 * Checks the language packs as a user meets them: the right pack for a code, no English left in
 * translations, and menu entries that can be told apart. The packs are loaded once into the
 * module's shared map before any test; without that, each lookup would answer in English. The menu
 * rules come from a JSON list of "Section.KEY" paths.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { findText, getLanguage, loadLanguage } from '.'
import textRules from './textRules.json'

const codes = ['EN', 'CN', 'TR', 'JA', 'FR', 'AR']

beforeAll(async () => {
  await Promise.all(codes.map(loadLanguage))
})

// Codes must match exactly: "cn", "AUTO", an empty code and none at all fall back to English.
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

const ownLetters: Record<string, RegExp> = {
  CN: /\p{Script=Han}/u,
  JA: /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]/u,
  AR: /\p{Script=Arabic}/u,
}
/** Names, and words that both languages share. */
const alikeInBoth = ['FR Baidu Maps', 'FR Google Maps', 'JA No.', 'TR AR Video']

test.each(codes.slice(1))('no sentence in %s is still English', (code) => {
  // Takes only texts with a space between words: "Gas station" is checked, "Hotel" isn't, since
  // single words are often shared between languages.
  const english = Object.entries(getLanguage('EN')).flatMap(([section, texts]) =>
    Object.entries(texts)
      .filter(([, text]) => /\p{L}\S*\s+\S*\p{L}/u.test(text))
      .map(([key, text]) => ({
        path: `${section}.${key}`,
        text,
        own: findText(getLanguage(code)[section as 'Prompt'], key),
      })),
  )
  // French and Turkish have no entry in ownLetters, so there only a text identical to the English
  // counts. The others also fail on a text with letters but none of their own script.
  const left = english.filter(
    ({ text, own = '' }) =>
      (own === text || (/\p{L}/u.test(own) && ownLetters[code]?.test(own) === false)) &&
      !alikeInBoth.includes(`${code} ${own}`),
  )
  expect(left.map(({ path }) => path)).toEqual([])
})

// Screens tell these entries apart by their shown text: two alike, and a tap does the wrong thing.
describe.each(codes)('menus in %s', (code) => {
  const text = (path: string) => {
    const [section, key] = path.split('.')
    const found = findText(getLanguage(code)[section as 'Prompt'], key)
    // Throws because two missing texts would otherwise count as twins.
    if (found === undefined) throw new Error(`No text for ${path}`)
    return found
  }

  test('entries of one menu all differ', () => {
    // A set drops repeats: three paths with two equal texts give 2 < 3, and the menu is reported.
    const menusWithTwins = textRules.differWithinEachLanguage.filter(
      (paths) => new Set(paths.map(text)).size < paths.length,
    )
    expect(menusWithTwins).toEqual([])
  })

  test('entries with an action of their own differ from all others', () => {
    // Collects each clashing pair of paths, so a failure names both. A path listed on both sides
    // would clash with itself.
    const twins = textRules.differFromAllOf.flatMap(({ texts, others }) =>
      texts.flatMap((path) =>
        others.filter((other) => text(other) === text(path)).map((other) => [path, other]),
      ),
    )
    expect(twins).toEqual([])
  })
})
