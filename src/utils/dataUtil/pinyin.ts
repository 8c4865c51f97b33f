const { compare } = new Intl.Collator('zh')

/** The first character of each initial's stretch when Chinese texts are sorted by sound. */
const FIRST_OF_LETTER = [
  ['a', '阿'],
  ['b', '八'],
  ['c', '嚓'],
  ['d', '哒'],
  ['e', '妸'],
  ['f', '发'],
  ['g', '旮'],
  ['h', '哈'],
  ['j', '讥'],
  ['k', '咔'],
  ['l', '垃'],
  ['m', '麻'],
  ['n', '拏'],
  ['o', '噢'],
  ['p', '妑'],
  ['q', '七'],
  ['r', '呥'],
  ['s', '扨'],
  ['t', '它'],
  ['w', '穵'],
  ['x', '夕'],
  ['y', '丫'],
  ['z', '帀'],
]

/** Sorts texts in place by their Chinese sound. */
export const sortByPinYin = (list: string[]) => list.sort(compare)

/** Texts under the first letter of their Chinese sound, "*" for all that don't begin with a Chinese character. */
export function pySegSort(list: string[]): { letter: string; data: string[] }[] {
  const letters = ['*', ...FIRST_OF_LETTER.map(([letter]) => letter)]
  const groups = new Map(letters.map((letter) => [letter, [] as string[]]))
  for (const text of [...list].sort(compare)) groups.get(letterOf(text))?.push(text)
  return [...groups].filter(([, data]) => data.length > 0).map(([letter, data]) => ({ letter, data }))
}

function letterOf(text: string): string {
  if (!/^\p{Script=Han}/u.test(text)) return '*'
  return FIRST_OF_LETTER.findLast(([, first]) => compare(first, text) <= 0)?.[0] ?? '*'
}

/** The letter under which a list shows a name: that of its sound in Chinese, else its first one without accents. */
export function initialOf(name: string): string {
  const letter = letterOf(name.trim())
  const [first = '#'] = letter === '*' ? name.trim().normalize('NFD') : letter
  return first.toUpperCase()
}
