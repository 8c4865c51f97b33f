import { XMLParser } from 'fast-xml-parser'

/** An element of what a foreign server says: its inner elements by name, and its attributes as "@name". */
export type Element = string | { readonly [name: string]: readonly Element[] | string }

const parser = new XMLParser({
  removeNSPrefix: true,
  ignoreAttributes: false,
  attributeNamePrefix: '@',
  parseTagValue: false,
  isArray: (_name, _path, _isLeaf, isAttribute) => !isAttribute,
})

/** The root element. Document types are passed over: they could define entities or name other files. */
export function xmlDocument(text: string): Element {
  const plain = text.replace(/<!doctype[^>[]*(\[[^\]]*\])?\s*>/i, '')
  const parsed = parser.parse(plain) as Record<string, Element[]>
  const root = Object.keys(parsed).find((name) => !name.startsWith('?') && name !== '#text')
  return root === undefined ? '' : parsed[root]![0]!
}

/** All elements that lie at this path below the given one. */
export const inside = (element: Element, ...path: string[]): readonly Element[] =>
  path.reduce<readonly Element[]>(
    (found, name) =>
      found.flatMap((each) => {
        const inner = typeof each === 'string' ? undefined : each[name]
        return Array.isArray(inner) ? inner : []
      }),
    [element],
  )

export function attributeOf(element: Element | undefined, name: string): string {
  const value = typeof element === 'object' ? element[`@${name}`] : undefined
  return typeof value === 'string' ? value : ''
}

export const textsIn = (element: Element, ...path: string[]): string[] =>
  inside(element, ...path).map((each) => {
    const text = typeof each === 'string' ? each : each['#text']
    return typeof text === 'string' ? text.trim() : ''
  })

export const textIn = (element: Element, ...path: string[]): string => textsIn(element, ...path)[0] ?? ''
