/**
 * `next`, made of the very parts of `last` wherever the two are equal; `last` itself when they are equal
 * altogether. Whoever shows or compares documents then sees at once what differs.
 */
export function sameParts<T>(next: T, last: T): T {
  if (Object.is(next, last) || !isObject(next) || !isObject(last)) return next
  if (Array.isArray(next) !== Array.isArray(last)) return next
  const keys = Object.keys(next)
  const merged = keys.map((key) => [key, sameParts(next[key], counterpart(next, last, key))] as const)
  const same = keys.length === Object.keys(last).length && merged.every(([key, value]) => value === last[key])
  if (same) return last
  return (Array.isArray(next) ? merged.map(([, value]) => value) : Object.fromEntries(merged)) as T
}

/** Layers keep their names when their places change. */
function counterpart(next: Parts, last: Parts, key: string): unknown {
  const item = next[key]
  if (!Array.isArray(last) || !isObject(item) || !('name' in item)) return last[key]
  return last.find((each) => each.name === item.name)
}

type Parts = Record<string, unknown>

function isObject(value: unknown): value is Parts {
  return typeof value === 'object' && value !== null
}
