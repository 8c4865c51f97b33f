/**
 * Conditions and sort clauses as the attribute tables write them ("POP > 10 and NAME like 'a%'", "POP DESC").
 * What comes out is SQL in which every name is quoted and every value bound.
 */
import { DataError } from './DataError'
import { quoteName } from './quoteName'
import type { Value } from './types'

/**
 * Each `?` in `where` belongs to the entry of `values` at the same place, so the two must be used
 * together and in this order.
 */
export interface Clause {
  where: string
  values: Value[]
  /** What follows "order by"; empty for a condition. */
  order: string
  /** Columns that the clause looks at. */
  columns: string[]
}

/**
 * A 'name' stood in quotes or brackets and a 'word' did not; only a word can act as a keyword.
 */
type Token = { kind: 'name' | 'word' | 'value' | 'sign'; text: string; value?: Value }

/**
 * The groups are, in order, quoted name, text, number, word and sign; `tokensOf` and
 * `renameInClause` both rely on that order. Being sticky, the pattern must match right where the
 * last token ended, so an unknown character is noticed instead of skipped.
 */
const pattern =
  /\s*(?:("(?:[^"]|"")*"|\[[^\]]*\])|'((?:[^']|'')*)'|(\d+\.?\d*(?:e[+-]?\d+)?|\.\d+(?:e[+-]?\d+)?)|([\p{L}_][\p{L}\p{M}\p{N}_]*)|(<>|<=|>=|!=|==|[=<>(),\-+]))/iuy

const comparisons: Record<string, string> = {
  '=': '=',
  '==': '=',
  '<>': '<>',
  '!=': '<>',
  '<': '<',
  '<=': '<=',
  '>': '>',
  '>=': '>=',
}

/** `columnOf` answers the column of a field name, in any letter case, or undefined. */
export function parseClause(text: string, columnOf: (name: string) => string | undefined): Clause {
  const tokens = tokensOf(text)
  const values: Value[] = []
  const columns: string[] = []
  let at = 0

  const fail = (): never => {
    throw new DataError('BadCondition', `This is no condition: ${text}`)
  }
  const isWord = (word: string, offset = 0) => {
    const token = tokens[at + offset]
    return token?.kind === 'word' && token.text.toLowerCase() === word
  }
  const isSign = (sign: string) => tokens[at]?.kind === 'sign' && tokens[at]?.text === sign
  // Moves on only if the test held, so an optional word can be tried without losing the token.
  const taken = (found: boolean) => {
    if (found) at++
    return found
  }
  const need = (found: boolean) => taken(found) || fail()

  const column = () => {
    const token = tokens[at++]
    if (token?.kind !== 'word' && token?.kind !== 'name') return fail()
    const found = columnOf(token.text)
    if (found === undefined) throw new DataError('BadCondition', `There is no field ${token.text}`)
    columns.push(found)
    return quoteName(found)
  }
  // Must be called in the order in which the placeholders appear in the SQL, as they are bound by
  // place.
  const bound = (value: Value) => {
    values.push(value)
    return '?'
  }
  const operand = (): string => {
    // A minus needs a number right behind it: -1.5e3 is bound as -1500, while -POP is refused.
    if (taken(isSign('-'))) {
      const token = tokens[at++]
      const { value } = token ?? fail()
      if (typeof value !== 'number' && typeof value !== 'bigint') return fail()
      return bound(-value)
    }
    if (taken(isSign('+'))) return operand()
    const token = tokens[at]
    if (token?.kind === 'value') {
      at++
      return bound(token.value!)
    }
    // A column that is really called "true" goes before the truth value, which is bound as 1 or 0.
    if (token?.kind === 'word' && truth.test(token.text) && !columnOf(token.text)) {
      at++
      return bound(token.text.toLowerCase() === 'true' ? 1 : 0)
    }
    return column()
  }
  const comparison = (): string => {
    const left = operand()
    if (taken(isWord('is'))) {
      const not = taken(isWord('not')) ? 'NOT ' : ''
      need(isWord('null'))
      return `${left} IS ${not}NULL`
    }
    const not = taken(isWord('not')) ? 'NOT ' : ''
    if (taken(isWord('like'))) return `${left} ${not}LIKE ${operand()}`
    if (taken(isWord('between'))) {
      // This AND is used up here, so `all` doesn't take it for the one that joins two conditions.
      const least = operand()
      need(isWord('and'))
      return `${left} ${not}BETWEEN ${least} AND ${operand()}`
    }
    if (taken(isWord('in'))) {
      need(isSign('('))
      const list = [operand()]
      while (taken(isSign(','))) list.push(operand())
      need(isSign(')'))
      return `${left} ${not}IN (${list.join(', ')})`
    }
    const token = tokens[at++]
    const sign = token?.kind === 'sign' ? comparisons[token.text] : undefined
    // NOT may stand before LIKE, BETWEEN and IN, but not before a sign: "POP not = 1" fails.
    if (not || !sign) return fail()
    return `${left} ${sign} ${operand()}`
  }
  // NOT covers just the next factor, and AND binds closer than OR because `either` is built from
  // `all`, and `all` from factors. Brackets are kept, so SQLite groups the conditions in the same
  // way.
  const factor = (): string => {
    if (taken(isWord('not'))) return `NOT ${factor()}`
    if (!taken(isSign('('))) return comparison()
    const inner = either()
    need(isSign(')'))
    return `(${inner})`
  }
  const all = () => {
    let sql = factor()
    while (taken(isWord('and'))) sql += ` AND ${factor()}`
    return sql
  }
  function either(): string {
    let sql = all()
    while (taken(isWord('or'))) sql += ` OR ${all()}`
    return sql
  }
  const sorting = () => {
    const parts: string[] = []
    do {
      const name = column()
      const descending = isWord('desc')
      taken(descending || isWord('asc'))
      parts.push(`${name} COLLATE NOCASE${descending ? ' DESC' : ''}`)
    } while (taken(isSign(',')))
    return parts.join(', ')
  }

  const clause: Clause = { where: '', values, order: '', columns }
  // One token alone, or a first one followed by ASC, DESC or a comma, is a sort clause. So "POP"
  // sorts, "POP > 1" is a condition, and "1" fails as it names no column. An empty text leaves
  // both parts empty.
  const sorts = tokens.length === 1 || isWord('asc', 1) || isWord('desc', 1) || tokens[1]?.text === ','
  if (sorts) clause.order = sorting()
  else if (tokens.length > 0) clause.where = either()
  // Whatever is left behind a complete clause makes the whole text invalid.
  if (at < tokens.length) fail()
  return clause
}

/** The fields that a condition asks for; none where it is no condition. */
export function fieldsIn(text: string): string[] {
  try {
    // Each name counts as a column here, known or not, except true and false, which have to stay
    // values. A name used twice is listed twice.
    return parseClause(text, (name) => (truth.test(name) ? undefined : name)).columns
  } catch {
    return []
  }
}

const truth = /^(true|false)$/i
const keyword = /^(and|or|not|is|null|like|between|in|true|false)$/i

/** The same clause once a field has another name. */
export function renameInClause(text: string, from: string, to: string): string {
  // The parameters follow the groups of `pattern`. A match includes the blanks before it, so only
  // the name is cut from its end and the blanks stay.
  const change = (part: string, quoted?: string, _text?: string, _number?: string, word = '') => {
    const name = quoted ? unquoted(quoted) : keyword.test(word) ? '' : word
    if (name.toLowerCase() !== from.toLowerCase()) return part
    return part.slice(0, -(quoted ?? word).length) + quoteName(to)
  }
  // With "g" added, the sticky copy goes on from token to token; texts in quotes are matched
  // whole, so a field name inside one isn't changed.
  return text.replace(new RegExp(pattern, `g${pattern.flags}`), change)
}

/** A name without the marks around it, which are doubled where they are part of it. */
const unquoted = (name: string) =>
  name.startsWith('"') ? name.slice(1, -1).replaceAll('""', '"') : name.slice(1, -1)

function tokensOf(text: string): Token[] {
  const tokens: Token[] = []
  // Blanks at the end hold no token and would otherwise count as an error.
  const end = text.trimEnd().length
  // The pattern is shared and keeps its place between calls, also after one that threw.
  pattern.lastIndex = 0
  while (pattern.lastIndex < end) {
    const found = pattern.exec(text)
    if (!found) throw new DataError('BadCondition', `This is no condition: ${text}`)
    const [, name, string, number, word, sign] = found
    if (name !== undefined) tokens.push({ kind: 'name', text: unquoted(name) })
    else if (string !== undefined) {
      tokens.push({ kind: 'value', text: string, value: string.replaceAll("''", "'") })
    } else if (number !== undefined) {
      // Whole numbers beyond 2^53 - 1 become a BigInt: as a plain number, 9007199254740993 would
      // turn into 9007199254740992 and find another record.
      const exact = /^\d+$/.test(number) && !Number.isSafeInteger(Number(number))
      tokens.push({ kind: 'value', text: number, value: exact ? BigInt(number) : Number(number) })
    } else if (word !== undefined) tokens.push({ kind: 'word', text: word })
    else tokens.push({ kind: 'sign', text: sign! })
  }
  return tokens
}
