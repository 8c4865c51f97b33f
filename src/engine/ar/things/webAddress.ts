/** The address of a page on the web. Whatever else an address can do is refused. */
export function webAddress(text: string): URL {
  const address = URL.canParse(text.trim()) && new URL(text.trim())
  if (!address || !/^https?:$/.test(address.protocol)) throw new Error('This is no address of a web page')
  return address
}
