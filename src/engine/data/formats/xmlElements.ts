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
const endOfRemark = '-->'

function* pieces(blocks: Iterable<string>, root: string, names: string[], around: string[]) {
  const begin = new RegExp(`<(?:[\\w.-]+:)?${root}[\\s>]`)
  const wanted = [...around, ...names].join('|')
  const opening = new RegExp(
    `<!--|<(?:((?:[\\w.-]+:)?(${wanted}))(?=[\\s/>])[^>]*|/(?:[\\w.-]+:)?(${around.join('|') || '/'})\\s*)>`,
    'g',
  )
  let text = ''
  /** An element whose end is still to come. */
  let open: { name: string; start: number; end: string } | undefined
  let at = 0
  let isKnown = false
  for (const block of blocks) {
    isKnown ||= begin.test(block)
    if (!isKnown) throw new DataError('WrongKind', `This file doesn't begin with <${root}>`)
    text += block
    for (;;) {
      if (open) {
        const end = text.indexOf(open.end, at)
        if (end < 0) {
          at = Math.max(at, text.length - open.end.length)
          break
        }
        at = end + open.end.length
        if (open.end !== endOfRemark) yield { name: open.name, text: text.slice(open.start, at) }
        open = undefined
      }
      opening.lastIndex = at
      const found = opening.exec(text)
      if (!found) break
      const [tag, full, name = '', closed] = found
      at = opening.lastIndex
      if (tag === '<!--') open = { name: tag, start: found.index, end: endOfRemark }
      else if (closed) yield { name: `/${closed}`, text: '' }
      else if (around.includes(name)) {
        yield { name, text: '' }
        if (tag.endsWith('/>')) yield { name: `/${name}`, text: '' }
      } else if (tag.endsWith('/>')) yield { name, text: tag }
      else open = { name, start: found.index, end: `</${full}>` }
    }
    // What lies before the next element is of no use any more; a tag may have been cut in two.
    const kept = open?.start ?? Math.max(at, text.lastIndexOf('<'))
    text = text.slice(kept)
    at = Math.max(0, at - kept)
    if (open) open.start = 0
  }
  if (open) throw new DataError('Damaged', `This file ends in the middle of <${open.name}>`)
}
