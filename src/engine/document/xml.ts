/*
 * Turns a tree of elements into XML text and back; texts between tags are dropped on reading.
 * Reading refuses document types, then has the whole text validated, and only then parses it, so
 * that `elements` walks well-formed input. The parser leaves entities alone, which makes
 * `unescaped` the one place that decodes what `escaped` wrote.
 */
import { XMLParser, XMLValidator } from 'fast-xml-parser'

/** One element of a file. Our files keep all their texts in attributes. */
export interface XmlElement {
  name: string
  attributes: Record<string, string>
  children: XmlElement[]
}

export function writeXml(element: XmlElement): string {
  const lines = ['<?xml version="1.0" encoding="UTF-8"?>']
  writeElement(element, '', lines)
  return `${lines.join('\n')}\n`
}

/** Refuses everything that isn't whole, and document types, which could define entities or name other files. */
export function readXml(text: string): XmlElement {
  // The raw text is searched, so a document type is refused even inside a comment. Attributes from
  // `writeXml` can't trip this: their `<` is written as `&#60;`.
  if (/<!(doctype|entity)/i.test(text)) throw damaged('it has a document type')
  const valid = XMLValidator.validate(text)
  if (valid !== true) throw damaged(`${valid.err.msg} (line ${valid.err.line})`)
  const roots = elements(parser.parse(text))
  if (roots.length !== 1) throw damaged('it has no single root element')
  return roots[0]
}

export function damaged(reason: string): Error {
  const error = new Error(`This XML text can't be read: ${reason}`)
  error.name = 'Damaged'
  return error
}

const parser = new XMLParser({
  preserveOrder: true,
  ignoreAttributes: false,
  attributeNamePrefix: '',
  ignoreDeclaration: true,
  ignorePiTags: true,
  processEntities: false,
  parseTagValue: false,
  parseAttributeValue: false,
  trimValues: false,
})

type Parsed = Record<string, unknown>

function elements(parsed: Parsed[]): XmlElement[] {
  return parsed.flatMap((node) => {
    // With `preserveOrder`, a node has one key for its tag, and `:@` beside it when there are
    // attributes.
    const name = Object.keys(node).find((key) => key !== ':@')
    if (!name || name === '#text') return []
    const attributes = Object.entries((node[':@'] ?? {}) as Record<string, string>)
    return {
      name,
      attributes: Object.fromEntries(attributes.map(([key, value]) => [key, unescaped(value)])),
      children: elements(node[name] as Parsed[]),
    }
  })
}

function writeElement({ name, attributes, children }: XmlElement, indent: string, lines: string[]): void {
  const head = Object.entries(attributes).map(([key, value]) => ` ${key}="${escaped(value)}"`)
  const start = `${indent}<${name}${head.join('')}`
  if (children.length === 0) {
    lines.push(`${start}/>`)
    return
  }
  lines.push(`${start}>`)
  for (const child of children) writeElement(child, `${indent}  `, lines)
  lines.push(`${indent}</${name}>`)
}

/** Line breaks and characters that no file can hold as they are survive as numbers. */
function escaped(text: string): string {
  // XML reads a bare line break in an attribute as a space, while `&#10;` stays a line break.
  // Under the `u` flag only lone surrogates match `Cs`, so an emoji passes whole.
  return text.replace(/[&<>"\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu, (char) => `&#${char.charCodeAt(0)};`)
}

const named = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
])

function unescaped(text: string): string {
  // A single pass decodes each reference once: `&#38;lt;` becomes `&lt;`, not `<`. Unknown names
  // stay as they stand.
  return text.replace(/&(?:#x([0-9a-f]+)|#(\d+)|(\w+));/gi, (whole, hex, decimal, name) => {
    if (name) return named.get(name) ?? whole
    return String.fromCodePoint(hex ? Number.parseInt(hex, 16) : Number(decimal))
  })
}
