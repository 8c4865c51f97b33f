import type { ToServiceWorker } from './serviceWorkerMessages'

/** Scripts that run in place of those that came with the application. The service worker gives them out from here. */
const shelf = 'loaded scripts'
/** Says which they are. */
const label = '/name'
/** The digest of the page that they stand in for. The next version has another one, and doesn't start them. */
const replaced = '/replaced'

/** The name of the package that they come from. */
export async function loadedScripts(): Promise<string | undefined> {
  const answer = await globalThis.caches?.match(label, { cacheName: shelf })
  return answer?.text()
}

/** From the next start on these run. They must have been checked. */
export async function loadScripts(name: string, scripts: ReadonlyMap<string, Blob>): Promise<void> {
  const page = await fetch('/index.html')
  const policy = await allowMap(page.headers.get('Content-Security-Policy') ?? '', scripts.get('index.html'))
  const shipped = await digestOf(await page.arrayBuffer())
  await unloadScripts()
  const kept = await caches.open(shelf)
  for (const [path, content] of scripts)
    await kept.put(
      `/${path}`,
      new Response(content, {
        headers: { 'Content-Type': typeOf(path), 'Content-Security-Policy': policy },
      }),
    )
  await kept.put(replaced, new Response(shipped))
  await kept.put(label, new Response(name))
}

async function digestOf(content: BufferSource): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content))
  return `sha256-${btoa(String.fromCharCode(...digest))}`
}

/** The policy knows the map in the page that names its scripts by a digest. The newer page has a map of its own. */
async function allowMap(policy: string, page?: Blob): Promise<string> {
  const [, map] = /<script type="importmap">(.*?)<\/script>/s.exec((await page?.text()) ?? '') ?? []
  if (!map) return policy
  return policy.replace(/'sha256-[^']*'/, `'${await digestOf(new TextEncoder().encode(map))}'`)
}

export const unloadScripts = (): Promise<boolean> => caches.delete(shelf)

/** Until it hears this, the service worker doubts that loaded scripts work. */
export const tellStarted = () =>
  globalThis.navigator?.serviceWorker?.controller?.postMessage('started' satisfies ToServiceWorker)

const types: Record<string, string> = {
  html: 'text/html; charset=utf-8',
  js: 'text/javascript; charset=utf-8',
  css: 'text/css; charset=utf-8',
  wasm: 'application/wasm',
  json: 'application/json',
  svg: 'image/svg+xml',
}
const typeOf = (path: string) => types[path.replace(/.*\./, '')] ?? 'application/octet-stream'
