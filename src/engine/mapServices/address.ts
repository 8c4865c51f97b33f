/** The address of a service as users copy it may ask for its description already. */
export function serviceAddress(server: string): string {
  const [start, query] = server.replace(/#.*$/s, '').split(/\?(.*)/s)
  const pairs = (query ?? '').split('&').filter((pair) => pair && !/^(service|request|version)=/i.test(pair))
  return pairs.length ? `${start}?${pairs.join('&')}` : start!
}

/** A question to a service. Placeholders such as {bbox} stay as they are. */
export function question(server: string, query: Record<string, string | number>): string {
  const address = serviceAddress(server)
  const pairs = Object.entries(query).map(
    ([name, value]) => `${name}=${encodeURIComponent(value).replace(/%7B(-?\w+)%7D/g, '{$1}')}`,
  )
  return `${address}${address.includes('?') ? '&' : '?'}${pairs.join('&')}`
}

/** Out of what a server can pack its pictures in: first what may be clear in places. */
export const pictureFormat = (formats: readonly string[]): string | undefined =>
  [/png/i, /webp/i, /jpe?g/i].flatMap((kind) => formats.filter((each) => kind.test(each)))[0]

/** Without a question and without a slash at its end. */
export const folderAt = (address: string): string => address.replace(/[?#].*$/s, '').replace(/\/+$/, '')
