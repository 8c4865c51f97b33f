/**
 * Keeps the whole application on the device, so that it starts without a network. A new version is fetched
 * beside the running one and takes over at the next start, never in the middle of work.
 */

import type { LetterNotice, ToServiceWorker } from './platform/serviceWorkerMessages'
import { digestOf, dropOldFiles, give, isOurs, keepFirst, keepRest, stopFetching } from './serviceWorkerFiles'

interface Life extends Event {
  waitUntil(work: Promise<unknown>): void
}
interface Fetch extends Life {
  request: Request & { isReloadNavigation?: boolean }
  /** The page that is about to open. */
  resultingClientId: string
  respondWith(answer: Promise<Response>): void
}
interface Keeper {
  registration: ServiceWorkerRegistration
  clients: {
    claim(): Promise<void>
    matchAll(whom?: {
      includeUncontrolled: boolean
    }): Promise<{ id: string; url: string; focus(): Promise<unknown> }[]>
    openWindow(address: string): Promise<unknown>
    get(id: string): Promise<{ navigate(address: string): Promise<unknown> } | undefined>
  }
  skipWaiting(): Promise<void>
  addEventListener(type: 'install' | 'activate', listener: (event: Life) => void): void
  addEventListener(type: 'message', listener: (event: Life & { data: ToServiceWorker }) => void): void
  addEventListener(
    type: 'notificationclick',
    listener: (event: Life & { notification: Notification }) => void,
  ): void
  addEventListener(
    type: 'push',
    listener: (event: Life & { data: { json(): LetterNotice } | null }) => void,
  ): void
  addEventListener(type: 'fetch', listener: (event: Fetch) => void): void
}
const keeper = globalThis as unknown as Keeper

/** Where files shared by other applications wait for the page. */
const sharedFiles = 'shared-files'

/** Newer scripts that the user has loaded in place of these. They were checked before they came here. */
const loadedScripts = 'loaded scripts'
/** Lies among them: the digest of the page that they replace. */
const replaced = '/replaced'
/** Lies among them, with the time of their first start, until a page has started with them. */
const trial = '/trial'
/** Milliseconds that a page may take to start with them. */
const trialTime = 20_000
let endTrial = () => {}

keeper.addEventListener('install', (event) => event.waitUntil(keepFirst()))

keeper.addEventListener('activate', (event) =>
  event.waitUntil(dropOldFiles().then(() => keeper.clients.claim())),
)

keeper.addEventListener('message', (event) => {
  if (event.data === 'fetch the rest') event.waitUntil(dropLeftFiles().then(keepRest))
  if (event.data === 'take over') event.waitUntil(takeOver())
  if (event.data === 'started') event.waitUntil(trust())
  if (typeof event.data === 'object') event.waitUntil(tell(event.data.notice))
})

/** The team's service tells of a letter that came while the application was closed. */
keeper.addEventListener('push', (event) => {
  if (event.data) event.waitUntil(tell(event.data.json(), true))
})

/** The last letters of each conversation that this device has told of, line by line. */
const toldLetters = 'told letters'
const mostTold = 100

const isNews = ({ tag, letter }: LetterNotice): Promise<boolean> =>
  navigator.locks.request(toldLetters, async () => {
    const told = await caches.open(toldLetters)
    const place = `/told/${tag}`
    const known = (await (await told.match(place))?.text())?.split('\n') ?? []
    if (known.includes(letter)) return false
    await told.put(place, new Response([...known, letter].slice(-mostTold).join('\n')))
    return true
  })

/**
 * The later notice of a conversation takes the place of the earlier one. An open page and the push service may both
 * tell of a letter: what comes second is silent, and shown only where the browser insists on it.
 */
async function tell(notice: LetterNotice, mustShow = false): Promise<void> {
  const { title, body, tag } = notice
  // A full device tells all the same.
  const isNew = await isNews(notice).catch(() => true)
  const options = { body, tag, renotify: isNew, silent: !isNew, icon: '/icons/quorvi-192.png' }
  if (isNew || mustShow) await keeper.registration.showNotification(title, options)
}

/**
 * Maps that the team's server shows and the pages of its login are ours, too, and may be open beside the application.
 */
const isApplication = ({ url }: { url: string }) => ['/', '/index.html'].includes(new URL(url).pathname)

keeper.addEventListener('notificationclick', (event) => {
  event.notification.close()
  const open = async () => {
    const page = (await keeper.clients.matchAll({ includeUncontrolled: true })).find(isApplication)
    await (page ? page.focus() : keeper.clients.openWindow('/'))
  }
  event.waitUntil(open())
})

keeper.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (origin !== location.origin) return
  if (request.method === 'POST' && pathname === '/share') event.respondWith(takeIn(request))
  if (request.method !== 'GET') return
  const path = pathname === '/' ? '/index.html' : pathname
  if (request.mode === 'navigate' && path === '/index.html') event.respondWith(start(event))
  else if (isOurs(path)) event.respondWith(give(path))
  else if (path.startsWith('/assets/')) event.respondWith(giveLoaded(request))
})

/**
 * Browsers let a new version wait until the last page of the old one is closed. Loading the only page again is a
 * new start too, so then it takes over first.
 */
async function start(event: Fetch): Promise<Response> {
  const { waiting } = keeper.registration
  if (!waiting || !event.request.isReloadNavigation || (await keeper.clients.matchAll()).length > 1)
    // Whatever may have happened to the files here: the host's own page starts, too.
    return (await startLoaded(event)) ?? give('/index.html').catch(() => fetch(event.request))
  stopFetching()
  waiting.postMessage('take over' satisfies ToServiceWorker)
  return new Response(`<!doctype html><script>(${openAgain})()</script>`, {
    headers: { 'Content-Type': 'text/html' },
  })
}

/** The lock of the page that works on this device. */
const workingPage = 'quorvi-tab'

/**
 * The page that waits for this is an empty one. Chromium may lose what it asks for next: a request that still reaches the old
 * version while that ends is never answered. So whoever is still there after a while, and doesn't work, is led on from here.
 */
async function takeOver(): Promise<void> {
  await keeper.skipWaiting()
  const waiting = await keeper.clients.matchAll()
  await new Promise((resolve) => setTimeout(resolve, 2000))
  const { held = [] } = await navigator.locks.query()
  if (held.some(({ name }) => name === workingPage)) return
  for (const { id, url } of waiting) await (await keeper.clients.get(id))?.navigate(url)
}

/**
 * Runs in an empty page until the next version has taken over. A page that is asked for at that very moment goes down
 * with the old version: browsers never answer it. After ten seconds that is risked.
 */
async function openAgain(): Promise<void> {
  for (let tries = 0; tries < 100; tries++) {
    if (!(await navigator.serviceWorker.getRegistration())?.waiting) break
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
  location.replace(location.pathname + location.search)
}

/** The page of the loaded scripts, while there are some that work. */
async function startLoaded(event: Fetch): Promise<Response | undefined> {
  const page = await caches.match('/index.html', { cacheName: loadedScripts })
  if (!page) return undefined
  const loaded = await caches.open(loadedScripts)
  const isForThisVersion = (await (await loaded.match(replaced))?.text()) === digestOf('/index.html')
  const begun = Number(await (await loaded.match(trial))?.text())
  if (!isForThisVersion || (begun && Date.now() - begun > trialTime)) {
    await caches.delete(loadedScripts)
    return undefined
  }
  if (!begun) await loaded.put(trial, new Response(String(Date.now())))
  event.waitUntil(leadBack(event.resultingClientId))
  return page
}

/** A page that doesn't start with them opens once more, with the scripts of this build. */
async function leadBack(client: string): Promise<void> {
  await new Promise<void>((resolve) => {
    endTrial = resolve
    setTimeout(resolve, trialTime + 100)
  })
  if (await caches.match(trial, { cacheName: loadedScripts }))
    await (await keeper.clients.get(client))?.navigate('/')
}

async function trust(): Promise<void> {
  if (await caches.has(loadedScripts)) await (await caches.open(loadedScripts)).delete(trial)
  endTrial()
}

async function giveLoaded(request: Request): Promise<Response> {
  return (await caches.match(request, { cacheName: loadedScripts })) ?? fetch(request)
}

/** Apple's browser doesn't tell a version that it has taken over when the browser itself was ended before. */
async function dropLeftFiles(): Promise<void> {
  const { waiting, installing } = keeper.registration
  // The next version's files would go, too.
  if (!waiting && !installing) await dropOldFiles()
}

/** Another application shares files: they wait here until the page has started and asks for them. */
async function takeIn(request: Request): Promise<Response> {
  const waiting = await caches.open(sharedFiles)
  const files = (await request.formData()).getAll('files').filter((entry) => entry instanceof File)
  for (const file of files)
    await waiting.put(
      `/share/${crypto.randomUUID()}?name=${encodeURIComponent(file.name)}`,
      new Response(file),
    )
  return Response.redirect('/', 303)
}
