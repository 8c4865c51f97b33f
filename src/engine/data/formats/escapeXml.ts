/** A text as XML takes it. Signs that no XML file can hold are left out. */
export function escapeXml(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: exactly these can't be written
  const possible = text.replace(/[\x00-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g, '')
  return possible.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
}
