/** The files of the application on the device: what is missing is fetched, and each is given out from here. */

import type { ArrivalNews } from './platform/serviceWorkerMessages'
import { partSize } from './serviceWorkerParts.js'

const { registration } = globalThis as unknown as { registration: ServiceWorkerRegistration }

type Digest = `sha256-${string}`
/**
 * Every file of this build with its digest, its bytes, and whether "small.bin" holds it as well: there they lie one behind the
 * other, in this order. The build writes both at the top of the script.
 */
declare const applicationFiles: Record<string, [digest: Digest, bytes: number, isPacked?: 1]>
declare const packedDigest: Digest

/**
 * Only foreign formats need 41 MB of this, only what looks at pictures 21 MB, and only scenes, the camera's picture and curious
 * readers the rest. They follow when maps work.
 */
const later = /\/licences|\/gdal|\/cesium\/|\/globe-|\/lens-|\/litert|\/sight\.worker|\.tflite$/i

/** So many small files arrive sooner together than each by itself. */
const many = 60
const types: Record<string, string> = { js: 'text/javascript', css: 'text/css', png: 'image/png' }

const parts = 'parts of files'

/** Milliseconds without a byte after which an answer counts as lost: many a dead connection never says so. */
const silence = 60_000

/** Ends what this version still fetches. Browsers let the next one take over only when nothing is under way. */
let fetching = new AbortController()
export function stopFetching(): void {
  fetching.abort()
  fetching = new AbortController()
}

export const isOurs = (path: string) => Object.hasOwn(applicationFiles, path)
export const digestOf = (path: string) => applicationFiles[path]![0]
const sizeOf = (path: string) => applicationFiles[path]![1]
const sum = (sizes: Iterable<number>) => [...sizes].reduce((all, size) => all + size, 0)

/** The file as it is kept here, or else from the host. */
export async function give(path: string): Promise<Response> {
  const { signal } = fetching
  const kept = await (await openKept()).match(keyOf(path))
  // A full device keeps no parts either. Then the page gets the file straight from the host.
  const straight = () => fetch(path, { integrity: digestOf(path), signal })
  return kept ?? bring(path).then(responseOf, straight)
}

/** Brings what maps need. */
export function keepFirst(): Promise<void> {
  isNext = Boolean(registration.active)
  return telling(async () => {
    await keepPacked()
    await keepAll((path) => !later.test(path))
  })
}

let rest: Promise<void> | undefined
/** Brings all others, first those for exports and imports. Pages ask again and again until everything is there. */
export function keepRest(): Promise<void> {
  isNext = false
  if (rest) tell()
  rest ??= telling(async () => {
    await keepAll((path) => !later.test(path) || path.includes('/gdal'))
    await keepAll(() => true)
  }).finally(() => {
    rest = undefined
  })
  return rest
}

/** Pages hear here how much has arrived, and what holds up the rest. */
const news = new BroadcastChannel('installation')
/** Of each file that isn't here yet, the bytes that are still to come. */
const missing = new Map<string, number>()
/** Nobody waits for the next version: the device works with the present one. */
let isNext = false

function tell(fault?: ArrivalNews['fault']): void {
  if (isNext) return
  news.postMessage({
    share: 1 - sum(missing.values()) / sum(Object.keys(applicationFiles).map(sizeOf)),
    fault,
  } satisfies ArrivalNews)
}

async function telling(work: () => Promise<void>): Promise<void> {
  try {
    await work()
  } catch (error) {
    tell((error as Error).name === 'QuotaExceededError' ? 'full' : 'broken')
    throw error
  }
}

async function findMissing(): Promise<void> {
  const present = new Set((await (await openKept()).keys()).map(({ url }) => url))
  missing.clear()
  for (const path of Object.keys(applicationFiles))
    if (!present.has(keyOf(path))) missing.set(path, sizeOf(path))
  tell()
}

/** Brings hundreds of files at one stroke to a device that lacks them. */
async function keepPacked(): Promise<void> {
  await findMissing()
  const packed = Object.keys(applicationFiles).filter((path) => applicationFiles[path]![2])
  if (packed.filter((path) => missing.has(path)).length < many) return
  const { content, headers } = await fetchExactly('/small.bin', packedDigest)
  const kept = await openKept()
  let end = 0
  for (const path of packed) {
    const start = end
    end += sizeOf(path)
    if (!missing.has(path)) continue
    headers.set('Content-Type', types[path.replace(/.*\./, '')]!)
    await kept.put(keyOf(path), responseOf({ content: content.slice(start, end), headers }))
  }
}

/** Fetches a few at a time. What has arrived stays, and a file that fails holds up none of the others. */
async function keepAll(wanted: (path: string) => boolean): Promise<void> {
  const { signal } = fetching
  const kept = await openKept()
  await findMissing()
  const queue = [...missing.keys()].filter(wanted)
  const failures: unknown[] = []
  const keepNext = async (): Promise<void> => {
    const path = queue.pop()
    // After so many it isn't the file, but the network or the device.
    if (!path || signal.aborted || failures.length > 8) return
    try {
      const file = await bring(path)
      if (path === '/index.html' && !(await canStart(file)))
        throw new Error('The host forbids the new page to start')
      // As a whole: a write that is broken off half way would hold up all others, and the next version with them.
      await kept.put(keyOf(path), responseOf(file))
      if (sizeOf(path) > partSize) await dropParts(path)
      missing.delete(path)
      tell()
    } catch (error) {
      failures.push(error)
    }
    return keepNext()
  }
  await Promise.all([1, 2, 3, 4].map(keepNext))
  signal.throwIfAborted()
  if (failures.length > 0) throw failures[0]
}

/** A file that has arrived as a whole. */
interface Arrived {
  content: Blob
  headers: Headers
}
const responseOf = ({ content, headers }: Arrived) => new Response(content, { headers })

const underWay = new Map<string, Promise<Arrived>>()
/** Brings a file once, also when a page asks for it while it is on its way already. */
function bring(path: string): Promise<Arrived> {
  const begin = () =>
    (sizeOf(path) > partSize ? fetchInParts(path) : fetchExactly(path, digestOf(path))).finally(() =>
      underWay.delete(path),
    )
  const file = underWay.get(path) ?? begin()
  underWay.set(path, file)
  return file
}

/** Fetches a file of this version: the digest refuses one that a newer build has replaced. */
async function fetchExactly(path: string, digest: Digest): Promise<Arrived> {
  // What lies under assets/ never changes, so nobody asks the host again for what the page has just fetched. Only when
  // that is something else, such as a host's excuse, it has to come anew.
  for (const cache of path.startsWith('/assets/')
    ? (['default', 'reload'] as const)
    : (['no-cache'] as const)) {
    const file = await receive(path, cache)
    if ((await digestOfContent(await file.content.arrayBuffer())) === digest) return file
  }
  throw new Error(`${path} isn't the one of this version`)
}

/** A host that knows no parts answers with the whole file. */
async function fetchInParts(path: string): Promise<Arrived> {
  const { signal } = fetching
  const contents: Blob[] = []
  let headers = new Headers()
  for (let bytes = 0; bytes < sizeOf(path); bytes += contents.at(-1)!.size) {
    signal.throwIfAborted()
    if (missing.has(path)) {
      missing.set(path, sizeOf(path) - bytes)
      tell()
    }
    const part = await keepPart(`${path}?from=${bytes}&to=${Math.min(bytes + partSize, sizeOf(path))}`)
    contents.push(part.content)
    headers = part.headers
  }
  const content = new Blob(contents)
  if ((await digestOfContent(await content.arrayBuffer())) === digestOf(path)) return { content, headers }
  await dropParts(path)
  throw new Error(`${path} has arrived damaged`)
}

async function keepPart(address: string): Promise<Arrived> {
  const arrived = await caches.open(parts)
  const kept = await arrived.match(address)
  if (kept) return { content: await kept.blob(), headers: kept.headers }
  const part = await receive(address, 'no-store')
  if (part.content.size === 0) throw new Error(`${address} is empty`)
  await arrived.put(address, responseOf(part))
  return part
}

/** Fetches an answer to its end. However slowly it comes, only silence ends it. */
async function receive(address: string, cache: RequestCache): Promise<Arrived> {
  const lost = new AbortController()
  const listen = () => setTimeout(() => lost.abort(new Error(`${address} no longer comes`)), silence)
  let timer = listen()
  const heard = new TransformStream<Uint8Array, Uint8Array>({
    transform(bytes, answer) {
      clearTimeout(timer)
      timer = listen()
      answer.enqueue(bytes)
    },
  })
  try {
    const signal = AbortSignal.any([fetching.signal, lost.signal])
    const { ok, status, headers, body } = await fetch(address, { cache, signal })
    if (!ok) throw new Error(`${address} can't be fetched: ${status}`)
    return { content: await new Response(body?.pipeThrough(heard)).blob(), headers: new Headers(headers) }
  } finally {
    clearTimeout(timer)
  }
}

const dropParts = async (path: string) => (await caches.open(parts)).delete(path, { ignoreSearch: true })

/**
 * Scripts find each other by a map in the page, and a page whose map is forbidden stays white. A host that still runs from
 * before an update forbids it, as do many others that give out a policy of their own. Then the old version stays.
 */
async function canStart({ content, headers }: Arrived): Promise<boolean> {
  const [, map] = /<script type="importmap">(.*?)<\/script>/s.exec(await content.text()) ?? []
  if (!map) return true
  const digest = await digestOfContent(new TextEncoder().encode(map))
  const policies = headers.get('Content-Security-Policy')?.split(',') ?? []
  return policies.every((policy) => {
    const rules = new Map(policy.split(';').map((rule) => [rule.trim().split(/\s/)[0], rule]))
    const scripts = rules.get('script-src-elem') ?? rules.get('script-src') ?? rules.get('default-src')
    // Browsers ignore 'unsafe-inline' beside a digest or a nonce.
    return !scripts || scripts.includes(digest) || /^(?!.*'(sha|nonce)).*'unsafe-inline'/.test(scripts)
  })
}

async function digestOfContent(content: BufferSource): Promise<Digest> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content))
  return `sha256-${btoa(String.fromCharCode(...digest))}`
}

export async function dropOldFiles(): Promise<void> {
  const kept = await openKept()
  const current = new Set(Object.keys(applicationFiles).map(keyOf))
  for (const request of await kept.keys()) if (!current.has(request.url)) await kept.delete(request)
  const arrived = await caches.open(parts)
  for (const request of await arrived.keys())
    if (!isOurs(new URL(request.url).pathname)) await arrived.delete(request)
}

function openKept(): Promise<Cache> {
  return caches.open('application')
}

/** The digest is part of the key, so that two versions can lie side by side and share what didn't change. */
function keyOf(path: string): string {
  return new URL(`${path}?${digestOf(path)}`, location.origin).href
}
