import type { XmlElement } from './xmlElements'

const name = `(?:[^\\s:<>/!?='"]+:)?([^\\s:<>/!?='"]+)`
const attribute = `\\s+[^\\s=<>]+\\s*=\\s*(?:"[^"<]*"|'[^'<]*')`

/** Words as they stand, a remark, the end of an element, its beginning with attributes, or words. */
const part = new RegExp(
  `<!\\[CDATA\\[(.*?)\\]\\]>|<!--.*?-->|</${name}\\s*>|<${name}((?:${attribute})*)\\s*(/?)>|([^<]+)`,
  'gsy',
)
const attributes = new RegExp(`${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`, 'g')

/** The library refuses what lies deeper. */
const mostOpen = 100

/**
 * An element as nearly all programs write it, several times quicker than the library reads it: tracks and layers have
 * millions. Undefined for whatever looks otherwise. `decoded` knows what stands for signs, as "&amp;" does.
 */
export function wellFormedElement(text: string, decoded: (words: string) => string): XmlElement | undefined {
  const plain = (words: string) => (words.includes('&') ? decoded(words) : words)
  const open: { name: string; element: XmlElement }[] = []
  let whole: XmlElement | undefined
  let at = 0
  part.lastIndex = 0
  for (let found = part.exec(text); found; found = part.exec(text)) {
    at = part.lastIndex
    const [, literal, end, begin, given, isEmpty, words] = found
    const around = open.at(-1)
    if (begin) {
      // Every object has something by these names.
      if (begin in Object.prototype || open.length > mostOpen || (whole && !around)) return undefined
      const element: XmlElement = { '#text': '' }
      if (given)
        for (const [, name, first, second] of given.matchAll(attributes))
          element[`@${name}`] = plain(first ?? second ?? '')
      const same = around?.element[begin] as XmlElement[] | undefined
      if (same) same.push(element)
      else if (around) around.element[begin] = [element]
      whole ??= element
      if (!isEmpty) open.push({ name: begin, element })
    } else if (end) {
      if (end !== around?.name) return undefined
      open.pop()
    } else if (around) around.element['#text'] += literal ?? plain(words ?? '')
  }
  return at === text.length && open.length === 0 ? whole : undefined
}
