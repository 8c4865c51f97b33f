/*
 * Runs the HTTP client against real local servers. One server, shared by the tests, echoes each
 * request as JSON, so that a test sees what went over the line; two of its paths leave the caller
 * waiting. The last test builds servers of its own with a host between them and the page, and
 * clears the page's globals at its end.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { passOn } from '../../host/passOn.mjs'
import { pageInNode } from '../../journeys/fixtures/pageInNode'
import { http } from './http'

/** Answers with what it was asked; "/silent" never, "/half" not to the end. */
let server: Server
let address: string

beforeAll(async () => {
  server = createServer(async (request, response) => {
    if (request.url === '/silent') return
    if (request.url === '/half') {
      // Four bytes of a promised hundred: the headers arrive, so the call succeeds and the time
      // limit must strike while the body is read.
      response.writeHead(200, { 'Content-Length': 100 }).write('half')
      return
    }
    let body = ''
    for await (const block of request) body += block
    const { method, url, headers } = request
    response.writeHead(url === '/missing' ? 404 : 200)
    response.end(JSON.stringify({ method, url, type: headers['content-type'], body }))
  })
  address = await addressOf(server)
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

test('values from outside stay values', async () => {
  const answer = await http.send(`${address}/login?site=1`, {
    method: 'POST',
    query: { user: 'a&admin=1#x', page: 2, none: undefined },
    form: { password: 'p&q=ü ' },
  })
  // The query joins the one in the address, and `none` is left out. In the form, "ü" becomes its
  // two UTF-8 bytes and the space a plus.
  expect(await answer.json()).toEqual({
    method: 'POST',
    url: '/login?site=1&user=a%26admin%3D1%23x&page=2',
    type: 'application/x-www-form-urlencoded;charset=UTF-8',
    body: 'password=p%26q%3D%C3%BC+',
  })
})

test('an error page is an answer too', async () => {
  expect((await http.send(`${address}/missing`)).status).toBe(404)
})

test('tells how much has come', async () => {
  const steps: [number, number?][] = []
  const answer = await http.send(address, { onReceived: (...step) => steps.push(step) })
  const { size } = await answer.blob()
  // Steps are told while the body is read, so the count is complete only after `blob()`.
  expect(steps.at(-1)?.[0]).toBe(size)
})

test.each([
  ['a server that never answers', '/silent', 'timeout'],
  ['an answer that breaks off', '/half', 'timeout'],
])('gives up on %s', async (_, path, code) => {
  // The silent server fails in `send` itself, the half answer only in `text()`, so both belong to
  // the promise under test.
  const text = http.send(address + path, { timeLimit: 50 }).then((answer) => answer.text())
  await expect(text).rejects.toMatchObject({ name: 'HttpError', code })
})

test('says when there is no server and when the caller stopped', async () => {
  await expect(http.send('http://127.0.0.1:1')).rejects.toMatchObject({ code: 'unreachable' })
  const stop = new AbortController()
  const answer = http.send(`${address}/silent`, { signal: stop.signal })
  // `send` still waits for its way here, so the fetch starts with a signal that is already
  // aborted.
  stop.abort()
  await expect(answer).rejects.toMatchObject({ code: 'stopped' })
})

test('each server gets its own cookies only, and the team of the host gets none of theirs', async () => {
  const echo = (name: string) =>
    createServer(({ headers }, response) =>
      response.writeHead(200, { 'Set-Cookie': `from=${name}` }).end(headers.cookie ?? 'none'),
    )
  // The third one never listens: the host hands it requests as events.
  const servers = [echo('a'), echo('b'), echo('host')]
  const [a, b] = [await addressOf(servers[0]!), await addressOf(servers[1]!)]
  const host = createServer(
    passOn([a, b], (request, response) => servers[2]!.emit('request', request, response)),
  )
  pageInNode(await addressOf(host))
  const ask = async (address: string, withSession = true) =>
    (await http.send(address, { withSession })).text()

  // The first round only collects the cookies that the second one sends back.
  for (const address of ['/online', a, b]) await ask(address)
  expect([await ask('/online'), await ask(a), await ask(b)]).toEqual(['from=host', 'from=a', 'from=b'])
  expect(await ask(a, false)).toBe('none')
  await http.forget(a)
  expect([await ask(a), await ask(b)]).toEqual(['none', 'from=b'])
  // This is the shared server again, which the host's list lacks.
  await expect(ask(address)).rejects.toMatchObject({ code: 'unlisted' })

  vi.unstubAllGlobals()
  for (const each of [...servers, host]) {
    each.closeAllConnections()
    each.close()
  }
})

async function addressOf(server: Server): Promise<string> {
  // Port 0 picks a free port, known only once the server listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}
