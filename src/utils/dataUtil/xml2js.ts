/**
 * XML as a record: elements by name, repeated ones as a list, those with text alone as that text.
 * Rejects when the text is no XML.
 */
export async function xml2js(text: string): Promise<unknown> {
  const { XMLParser } = await import('fast-xml-parser')
  const parser = new XMLParser({
    parseTagValue: false,
    ignoreDeclaration: true,
    ignorePiTags: true,
    htmlEntities: true,
  })
  return parser.parse(text, true)
}
