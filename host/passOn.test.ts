/*
 * Sends calls over real connections through `byName` and `passOn` and checks what reaches a
 * foreign server and what comes back. `host` is the server under test; `office`, of which only the
 * folder /gis is named, and `other` play the foreign ones. Both record calls in `asked` and reply
 * with whatever `answer` holds at that moment. So a test sets `answer` first, then calls `ask`,
 * then looks at the reply and at `asked`; both variables are reset before each test.
 */
import { createServer, type IncomingMessage, request, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { byName } from './byName.mjs'
import { passOn } from './passOn.mjs'

let host: Server
let office: Server
let other: Server
/** What the foreign servers were asked, and how the first one answers. */
let asked: IncomingMessage[]
let answer: (response: ServerResponse) => void
const portOf = (server: Server) => (server.address() as AddressInfo).port
/**
 * Port 0 lets the system choose a free port, so `portOf` works only once this promise has
 * resolved.
 */
const listen = (server: Server) =>
  new Promise<Server>((listening) => server.listen(0, '127.0.0.1', () => listening(server)))

beforeAll(async () => {
  const hear = (call: IncomingMessage, response: ServerResponse) => {
    asked.push(call)
    answer(response)
  }
  ;[office, other] = await Promise.all([listen(createServer(hear)), listen(createServer(hear))])
  // The names hold the ports of the foreign servers, which therefore have to listen before `host`
  // is made.
  const named = [`http://127.0.0.1:${portOf(office)}/gis`, `http://127.0.0.1:${portOf(other)}`]
  // Stands for the application: a reply of "application" shows that `passOn` left the call to it.
  const app = (_: IncomingMessage, response: ServerResponse) => void response.end('application')
  host = await listen(createServer(byName(['gis.example'], passOn(named, app))))
})
afterAll(() => {
  for (const server of [host, office, other]) server.close()
})
beforeEach(() => {
  asked = []
  answer = (response) => response.end('map')
})

/**
 * What a browser adds to a fetch by our own page. Cases override single headers to play other
 * callers.
 */
const fromPage = { 'sec-fetch-site': 'same-origin', 'sec-fetch-dest': 'empty' }
/** Sends the path as it stands; fetch would tidy it up first. */
async function ask(path: string, headers = {}, method = 'GET', body?: string) {
  const options = {
    port: portOf(host),
    host: '127.0.0.1',
    path,
    method,
    headers: { ...fromPage, ...headers },
  }
  const reply = await new Promise<IncomingMessage>((resolve, reject) =>
    request(options, resolve).on('error', reject).end(body),
  )
  const content = String(Buffer.concat(await reply.toArray()))
  return { status: reply.statusCode, why: reply.headers['x-pass'], headers: reply.headers, content }
}
const at = (path: string, server = office) => `/pass/http/127.0.0.1:${portOf(server)}${path}`

test.each([
  ['/gis/wms?a=1', 200],
  ['/gis?service=WMS', 200],
  ['/gisx', 403],
  ['/admin', 403],
  ['/gis/../admin', 403],
  ['/gis/%2e%2e/admin', 403],
  ['/gis/..;/admin', 403],
  ['/gis/..%2fadmin', 403],
  ['/gis/%2E.%5cadmin', 403],
  ['/gis/%2f../admin', 403],
  ['/gis/wms?file=..%2fa', 200],
])('of a server whose folder /gis is named, %s answers %i', async (path, status) => {
  expect((await ask(at(path))).status).toBe(status)
  // A refusal has to come before the foreign server hears anything, so the status alone wouldn't
  // prove enough.
  expect(asked.length).toBe(status === 200 ? 1 : 0)
})

test.each([
  '/pass/http/evil.example/',
  '/pass/http/127.0.0.1:1@evil.example/',
  '/pass/file/etc/passwd',
  '/pass/http/[',
])('%s goes nowhere', async (path) => {
  // In the second path, what stands before the @ is a user's name and password, and the server is
  // evil.example. A call may be refused as unnamed or fall to the application, which sets no
  // x-pass.
  const { why, content } = await ask(path)
  expect(why ?? content).toMatch(/unnamed|application/)
})

test.each([
  [{ 'sec-fetch-site': 'cross-site' }, 403],
  [{ 'sec-fetch-site': 'same-site' }, 403],
  [{ 'sec-fetch-dest': 'iframe' }, 403],
  [{ 'sec-fetch-dest': 'document' }, 403],
  [{ 'sec-fetch-dest': 'script' }, 403],
  [{ 'sec-fetch-dest': 'image' }, 200],
  [{ host: 'evil.example:8080' }, 421],
  [{ host: 'GIS.example:8080' }, 200],
  [{ host: 'localhost' }, 200],
  [{ host: '[::1]:80' }, 200],
])('a call with %o answers %i', async (headers, status) => {
  expect((await ask(at('/gis'), headers)).status).toBe(status)
})

test.each(['GET', 'DELETE', 'POST'])('what a %s brings in pieces is no second call', async (method) => {
  answer = (response) => void response.req.pipe(response)
  // The body reads like a request. If it went on without its framing, the office would take it for
  // a second call, and DELETE /admin would show up in `asked`. The echo proves that the body
  // arrived whole.
  const hidden = 'DELETE /admin HTTP/1.1\r\nHost: office\r\n\r\n'
  const { content } = await ask(at('/gis'), { 'transfer-encoding': 'chunked' }, method, hidden)
  await ask(at('/gis'))
  expect([content, asked.map((call) => `${call.method} ${call.url}`)]).toEqual([
    hidden,
    [`${method} /gis`, 'GET /gis'],
  ])
})

test('no caller gets the line of another, on which that one may have logged in', async () => {
  await ask(at('/gis'))
  await ask(at('/gis'))
  // These are the sockets on the office's side: the second call must not reuse the connection of
  // the first.
  expect(asked[0]?.socket).not.toBe(asked[1]?.socket)
})

test('a server that changes to a protocol of its own gives no answer', async () => {
  answer = (response) => response.writeHead(101, { connection: 'upgrade', upgrade: 'x' }).end()
  expect(await ask(at('/gis'))).toMatchObject({ status: 502, why: 'unreachable' })
})

test.each([
  [1, 2, 204],
  [1000, 1000, 431],
])('forgetting %i cookies %i steps deep answers %i', async (cookies, steps, status) => {
  // The 1000 cookies take 8000 characters and the path about 2000, which is below Node's default
  // limit of 16 KiB for headers. So the 431 isn't the parser's own.
  const headers = { 'x-pass': 'forget', cookie: 'for.a=; '.repeat(cookies) }
  expect(await ask(at(`/gis${'/a'.repeat(steps)}`), headers)).toMatchObject({ status })
})

test.each([
  ['/', 200],
  ['/online/web/datas.json', 421],
  ['//x/online/web/datas.json', 421],
  ['http://localhost/online/web/datas.json', 421],
  ['/tolvik/services/results/x/maps.json', 421],
])('under a foreign name, %s answers %i', async (path, status) => {
  expect((await ask(path, { host: 'evil.example' })).status).toBe(status)
})

test('a server sees its own cookies only, and nothing of ours', async () => {
  // Path gets the passing address in front, or that address with a slash if there is none. Domain
  // goes, and so does Secure, as this page came over plain HTTP.
  answer = (response) =>
    response.setHeader('set-cookie', ['sid=1; Path=/gis; Domain=office; Secure', 'a=b']).end()
  const { headers } = await ask(at('/gis/login'), {
    origin: 'http://localhost',
    cookie: 'quorvi=secret; for.x=y',
  })
  const root = at('')
  expect(headers['set-cookie']).toEqual([
    `for.sid=1; Path=${root}/gis; HttpOnly; SameSite=Strict`,
    `for.a=b; Path=${root}/; HttpOnly; SameSite=Strict`,
  ])
  // The address in Referer tells that the browser used HTTPS, and then the cookie is marked
  // Secure.
  const behindHttps = await ask(at('/gis'), { referer: 'https://gis.example/' })
  expect(behindHttps.headers['set-cookie']?.[0]).toMatch(/; Secure$/)
  // Back to the first call: for.x arrives as x, while the cookie without that prefix and Origin
  // stay behind.
  const { cookie, origin, host: called } = asked[0]?.headers ?? {}
  expect([cookie, origin, called]).toEqual(['x=y', undefined, `127.0.0.1:${portOf(office)}`])
})

// Where an address is expected it is wrapped in a function, because this table is built before the
// servers listen and have ports. Browsers don't follow the Location of a 201, so that one passes
// unchanged.
test.each([
  [302, '/gis/home?a=1', () => at('/gis/home?a=1')],
  [302, '/admin', undefined],
  [302, 'http://evil.example/', undefined],
  [302, 'javascript:alert(1)', undefined],
  [302, 'http://[', undefined],
  [201, 'http://evil.example/', () => 'http://evil.example/'],
])('the answer %i %s leads only to named servers', async (code, location, leadsTo) => {
  answer = (response) => response.writeHead(code, { location }).end()
  const { status, why, headers } = await ask(at('/gis'))
  expect([status, why, headers.location]).toEqual(
    leadsTo ? [code, undefined, leadsTo()] : [502, 'redirected', undefined],
  )
})

test('a foreign page never runs as ours, and can’t change what our page keeps', async () => {
  // To the browser this reply comes from our own address, so Clear-Site-Data would wipe our page's
  // storage. The sandbox keeps the script from running.
  answer = (response) =>
    response
      .writeHead(200, { 'content-type': 'text/html', 'clear-site-data': '"*"', refresh: '0;url=x' })
      .end('<script>')
  const { headers } = await ask(at('/gis'))
  expect(headers).toMatchObject({
    'content-security-policy': "sandbox; default-src 'none'",
    'cache-control': 'private',
  })
  expect(headers).not.toHaveProperty('clear-site-data')
  expect(headers).not.toHaveProperty('refresh')
})

test('a server that breaks off or isn’t there is told apart from an answer', async () => {
  // The line breaks before any header is sent; x-pass tells this 502 from one that the office
  // itself might send.
  answer = (response) => response.destroy()
  expect(await ask(at('/gis'))).toMatchObject({ status: 502, why: 'unreachable' })
})
