import { XMLParser } from 'fast-xml-parser'
import { DataError } from '../DataError'
import { wellFormedElement } from './wellFormedElement'

/** Parts by name, attributes with "@" in front, its own text as "#text". */
export interface XmlElement {
  [name: string]: XmlElement[] | string | undefined
}

export const all = (element: XmlElement | undefined, name: string) => (element?.[name] ?? []) as XmlElement[]
export const first = (element: XmlElement | undefined, name: string) =>
  all(element, name)[0] as XmlElement | undefined
export const textOf = (element: XmlElement | undefined) =>
  ((element?.['#text'] as string | undefined) ?? '').trim()

const parser = new XMLParser({
  removeNSPrefix: true,
  ignoreAttributes: false,
  attributeNamePrefix: '@',
  parseTagValue: false,
  parseAttributeValue: false,
  trimValues: false,
  htmlEntities: true,
  alwaysCreateTextNode: true,
  isArray: (name, _path, _isLeaf, isAttribute) => !isAttribute && name !== '#text',
})

export const anyName = '[\\w.-]+'

/**
 * The outermost elements of these names in a text that comes in blocks, one after another: so a file of any size can
 * be read. `root` is the element that such a file begins with. Of `around` only the beginnings and ends are told, as
 * "Folder" and "/Folder", and what lies between them like all the rest. With `anyName` all others are told.
 */
export function* xmlElements(
  blocks: Iterable<string>,
  root: string,
  names: string[],
  around: string[] = [],
): Generator<{ name: string; element: XmlElement }> {
  for (const { name, text } of pieces(blocks, root, names, around)) {
    if (!text) {
      yield { name, element: {} }
      continue
    }
    const even = text.includes('\r') ? text.replace(/\r\n?/g, '\n') : text
    yield { name, element: wellFormedElement(even, decoded) ?? parsed(even) }
  }
}

function parsed(text: string): XmlElement {
  try {
    const [found] = Object.values(parser.parse(text) as Record<string, XmlElement[]>)
    return found?.[0] ?? {}
  } catch (cause) {
    throw new DataError('Damaged', 'This file holds what no program writes', { cause })
  }
}
const decoded = (words: string) => String(parsed(`<a>${words}</a>`)['#text'])

/** What was taken out of a file may still stand there as a remark. */
const endOfRemark = /-->/g

/** Every block is looked through once, however long an element is. */
function* pieces(blocks: Iterable<string>, root: string, names: string[], around: string[]) {
  const begin = new RegExp(`<(?:[\\w.-]+:)?${root}[\\s>]`)
  const wanted = [...around, ...names].join('|')
  /** Also takes a tag without its end: to look for that from each beginning anew could take for ever. */
  const opening = new RegExp(
    `<!--|<(?:((?:[\\w.-]+:)?(${wanted}))(?=[\\s/>])[^>]*|/(?:[\\w.-]+:)?(${around.join('|') || '/'})\\s*)(>?)`,
    'g',
  )
  let text = ''
  /** An element whose end is still to come, and what earlier blocks hold of it. */
  let open: { name: string; end: RegExp; before: string } | undefined
  const ends = new Map<string, RegExp>()
  const endOf = (name: string) => {
    const end = ends.get(name) ?? new RegExp(`</${name}\\s*>`, 'g')
    ends.set(name, end)
    return end
  }
  let isKnown = false
  for (const block of blocks) {
    isKnown ||= begin.test(block)
    if (!isKnown) throw new DataError('WrongKind', `This file doesn't begin with <${root}>`)
    text += block
    /** Until here everything was told. */
    let at = 0
    /** Where a tag begins that the next block goes on with. */
    let cut: number | undefined
    for (;;) {
      if (open) {
        const isRemark = open.end === endOfRemark
        open.end.lastIndex = at
        const isWhole = open.end.test(text)
        const end = isWhole ? open.end.lastIndex : Math.max(at, beginOfCut(text))
        if (!isRemark) open.before += text.slice(at, end)
        at = end
        if (!isWhole) break
        if (!isRemark) yield { name: open.name, text: open.before }
        open = undefined
      }
      opening.lastIndex = at
      const found = opening.exec(text)
      if (!found) break
      const [tag, full, name = '', closed, isWhole] = found
      at = opening.lastIndex
      if (tag !== '<!--' && !isWhole) {
        if (at === text.length) cut = found.index
      } else if (tag === '<!--') open = { name: tag, end: endOfRemark, before: '' }
      else if (closed) yield { name: `/${closed}`, text: '' }
      else if (around.includes(name)) {
        yield { name, text: '' }
        if (tag.endsWith('/>')) yield { name: `/${name}`, text: '' }
      } else if (tag.endsWith('/>')) yield { name, text: tag }
      else open = { name, end: endOf(full!), before: tag }
    }
    // What lies before the next element is of no use any more.
    text = text.slice(open ? at : (cut ?? Math.max(at, text.lastIndexOf('<'))))
  }
  if (open) throw new DataError('Damaged', `This file ends in the middle of <${open.name}>`)
}

/** Where the tag, or the end of a remark, begins that the next block may go on with. */
function beginOfCut(text: string): number {
  const tag = text.lastIndexOf('<')
  return tag < 0 || text.includes('>', tag) ? text.length - 2 : Math.min(tag, text.length - 2)
}
