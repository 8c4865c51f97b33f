/*
 * Runs the service for a team in a folder of its own, talks to it over HTTP as its pages would,
 * and checks both the answers and what lies on disk afterwards. The server and the sessions of two
 * people are made once and shared by the tests, so what one test leaves public or unfinished is
 * seen by the next. Tests that stop the server put a running one back into `team` on the same
 * folder, and the sessions go on working. A file takes its path through the helpers in a fixed
 * order: it is announced, which gives it an id, then its bytes are sent to that id, and then it
 * may be shared.
 */
import { mkdir, readdir, readFile, rename, truncate, writeFile } from 'node:fs/promises'
import { Agent, request } from 'node:http'
import { join } from 'node:path'
import { TextReader, Uint8ArrayReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildSharedData } from '../host/build.mjs'
import { password, startTeam } from './testTeam'

/**
 * Restarts assign a new server here. The helpers read the variable when they are called, so they
 * reach the one that runs now; a copy taken before a restart would ask a stopped server.
 */
let team: Awaited<ReturnType<typeof startTeam>>
let anna: string
let bert: string
beforeAll(async () => {
  team = await startTeam()
  anna = await team.newUser('anna')
  bert = await team.newUser('bert')
})
// Stops before it removes, as a running service still has its records open in that folder.
afterAll(async () => {
  await team.stop()
  await team.remove()
})

/**
 * The content may be any JSON value: publishing sends a bare `true`. A test that needs other
 * headers has to spread this first, and then replaces them as a whole.
 */
const asJson = (method: string, cookie: string, content: unknown) => ({
  ...{ method, cookie, body: JSON.stringify(content) },
  headers: { 'Content-Type': 'application/json' },
})
/**
 * Gives back the plain answer without checking it, so that tests of refused names can look at the
 * status. The id for the upload is `childID` in its JSON.
 */
const announce = (cookie: string, fileName: string, type = 'WORKSPACE') =>
  team.ask('web/mycontent/datas.rjson', asJson('POST', cookie, { fileName, type }))
/**
 * Checks the answer itself, so a refused upload fails the test here and not at some later step.
 * Without a type, `undefined` is passed on and the default of `announce` applies.
 */
async function upload(cookie: string, fileName: string, content: Uint8Array | string, type?: string) {
  const { childID } = await (await announce(cookie, fileName, type)).json()
  const body = new FormData()
  body.append(fileName, new Blob([content as BlobPart]), fileName)
  const path = `web/mycontent/datas/${childID}/upload.rjson`
  expect(await (await team.ask(path, { method: 'POST', cookie, body })).json()).toMatchObject({ childID })
  return childID as string
}
/**
 * The list that is sent replaces the one before. Sharing names the guest, which opens the files to
 * people without a session; an empty list takes that back.
 */
const share = (cookie: string, ids: string[], isShared: boolean) => {
  const entities = isShared
    ? [{ entityType: 'USER', entityName: 'GUEST', dataPermissionType: 'DOWNLOAD' }]
    : []
  return team.ask('web/mycontent/datas/sharesetting.rjson', asJson('PUT', cookie, { ids, entities }))
}
/**
 * Parses the body whatever the status is, so a refusal comes back as an object with `errorMsg`
 * instead of throwing. Without a cookie it asks as a guest.
 */
const list = async (path: string, cookie = '') => (await team.ask(`web/${path}`, { cookie })).json()

test('a file is its owner’s until it is shared, and stays so after a restart', async () => {
  const id = await upload(anna, 'Wells ü 井.zip', 'content')
  const seen = async (cookie: string) => (await team.ask(`web/datas/${id}/download`, { cookie })).status
  // Others get 404 and not 403, so the answer doesn't tell them that there is such a file.
  expect([await seen(anna), await seen(bert), await seen('')]).toEqual([200, 404, 404])
  // `private` keeps caches shared by several people from storing the file, and `no-cache` makes
  // the browser ask again before it uses its copy. Otherwise a file could still be shown after its
  // sharing was taken back.
  const { headers } = await team.ask(`web/datas/${id}/download`, { cookie: anna })
  expect(headers.get('cache-control')).toBe('private, no-cache')

  expect((await share(bert, [id], true)).status).toBe(404)
  expect(await (await share(anna, [id], true)).json()).toEqual({ succeed: true })
  // The old server has to be gone first, since a folder takes one service at a time. Reading the
  // file as a guest afterwards shows that the sharing was written down and not just remembered.
  await team.stop()
  team = await startTeam(team.folder)
  expect(await (await team.ask(`web/datas/${id}/download`)).text()).toBe('content')
  expect(await list(`datas/${id}.json`)).toMatchObject({
    fileName: 'Wells ü 井.zip',
    size: 7,
    nickname: 'anna',
  })

  await share(anna, [id], false)
  expect(await seen('')).toBe(404)
  expect((await team.ask(`web/mycontent/datas/${id}`, { method: 'DELETE', cookie: bert })).status).toBe(404)
  await team.ask(`web/mycontent/datas/${id}`, { method: 'DELETE', cookie: anna })
  expect(await list('mycontent/datas.rjson?fileName=Wells ü 井.zip', anna)).toMatchObject({ total: 0 })
  // Looks for the id as a beginning, so that leftovers such as `<id>.new` or `<id>.maps` would be
  // noticed too.
  expect((await readdir(join(team.folder, 'files'))).filter((name) => name.startsWith(id))).toEqual([])
})

test('whoever sets another password has to know the last one, and other devices are out then', async () => {
  const phone = await team.newUser('dora')
  const tablet = (await team.fillIn('login', { username: 'dora', password })).cookie
  const change = (given: string, newPassword: unknown) =>
    team.ask('web/mycontent/password.rjson', asJson('PUT', phone, { password: given, newPassword }))
  // Each call fails at a different check. 'mud and rain' is long enough, so the wrong present
  // password gives the 403. 'mud' has three characters and is refused with 400 before the present
  // password is even tried.
  const refused = [await change('guessed', 'mud and rain'), await change(password, 'mud')]
  expect(refused.map(({ status }) => status)).toEqual([403, 400])
  // The change ends the session it was made with as well, and its answer brings a new one. What
  // follows the first semicolon are attributes of the cookie, which are not sent back.
  const cookie = (await change(password, 'mud and rain')).headers.get('set-cookie')?.split(';')[0] ?? ''
  const account = async (session: string) =>
    (await team.ask('web/mycontent/account.rjson', { cookie: session })).status
  expect([await account(cookie), await account(phone), await account(tablet)]).toEqual([200, 401, 401])
})

test('files outlive a start without their records', async () => {
  const id = await upload(anna, 'Wells.zip', 'content')
  const records = join(team.folder, 'datas')
  await team.stop()
  await rename(records, `${records}.away`)
  // This start finds the file but no record of it. Whatever it does with such files, it may not
  // delete them, because the records return afterwards and the download has to work again.
  await (await startTeam(team.folder)).stop()
  await rename(`${records}.away`, records)
  team = await startTeam(team.folder)
  expect((await team.ask(`web/datas/${id}/download`, { cookie: anna })).status).toBe(200)
})

// Among these are names that lead out of a folder, hold a separator or a NUL, or are no text at
// all; the cast below lets the number through. Letters outside ASCII are accepted in other tests,
// so the last one fails for its length: 101 characters, 202 bytes in UTF-8.
test.each(['...zip', '.zip', '..', '. .', '../x.ocs', 'a\\b.zip', 'a\0.zip', 'a:b', '', 7, 'é'.repeat(101)])(
  'a file can’t be called %j',
  async (fileName) => {
    expect((await announce(anna, fileName as string)).status).toBe(400)
  },
)

test('an upload that breaks off leaves nothing', async () => {
  const { childID } = await (await announce(anna, 'Half.zip')).json()
  // Promises 1000 bytes, of which far fewer follow, so the service keeps waiting for the rest.
  // `sec-fetch-site` is set by hand because this call goes past `team.ask`; without it the answer
  // would be 403 before any file was begun.
  const headers = {
    ...{ cookie: anna, 'sec-fetch-site': 'same-origin', 'content-length': 1000 },
    'content-type': 'multipart/form-data; boundary=x',
  }
  const path = `${team.address}/online/web/mycontent/datas/${childID}/upload.rjson`
  // Destroying the call emits an error, which would end the test run if nobody listened.
  const call = request(path, { method: 'POST', headers }).on('error', () => {})
  call.write('--x\r\nContent-Disposition: form-data; name="a"; filename="a"\r\n\r\nhalf')
  const files = () => readdir(join(team.folder, 'files'))
  // Waits until the service has begun to write. If the call were destroyed earlier, the file might
  // never have existed and its absence would prove nothing.
  await expect.poll(files).toContain(`${childID}.new`)
  call.destroy()
  await expect.poll(files).not.toContain(`${childID}.new`)
  expect(await files()).not.toContain(childID)
  expect(await list('mycontent/datas.rjson?fileName=Half.zip', anna)).toMatchObject({ total: 0 })
})

test('a start ends or removes what a crash has left of an upload, and puts aside what the list doesn’t name', async () => {
  const id = await upload(anna, 'Last.zip', 'whole')
  await team.stop()
  const file = (name: string) => join(team.folder, 'files', name)
  // Imitates a crash after the last byte but before the file got its final name: the record is
  // there, the content is whole, and only the renaming is missing. The start has to finish it.
  await rename(file(id), file(`${id}.new`))
  await mkdir(file('987654321.maps'))
  await writeFile(file('123456789.new'), 'half')
  await writeFile(file('123456789'), 'nobody’s')
  team = await startTeam(team.folder)
  expect(await (await team.ask(`web/datas/${id}/download`, { cookie: anna })).text()).toBe('whole')
  expect(await readdir(file(''))).not.toContain('987654321.maps')
  // Searches the whole folder for the number. Exactly one hit means that the half upload
  // `123456789.new` is gone, while the finished file without a record was moved out of `files` and
  // kept.
  const found = (await readdir(team.folder, { recursive: true })).filter((name) => name.includes('123456789'))
  expect(found).toEqual([expect.stringMatching(/^files-put-aside-[\d.T-]+\/123456789$/)])
})

/** On one line, one after the other: how the calls are answered. */
async function callInTurn(calls: [method: string, path: string, body?: Buffer, type?: string][]) {
  // One socket that stays open makes the calls queue up, so the second really travels on the
  // connection on which the first was refused. With more sockets it could get a fresh one and the
  // test would pass without showing anything.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 })
  const answers = calls.map(([method, path, body, type = 'application/json']) => {
    const headers = { cookie: anna, 'sec-fetch-site': 'same-origin', 'content-type': type }
    // The body of an answer has to be read off, or `end` never comes and the socket isn't free for
    // the next call. An error resolves as well, so a broken line shows up as a wrong entry in the
    // list.
    return new Promise((answered) =>
      request(`${team.address}/online/${path}`, { agent, method, headers })
        .on('response', (answer) => answer.resume().on('end', () => answered(answer.statusCode)))
        .on('error', answered)
        .end(body),
    )
  })
  return Promise.all(answers).finally(() => agent.destroy())
}

// The first long body is refused for its size, the second because it has no form in it although
// its header says so. Both leave bytes under way, which `endSending` reads off; otherwise the next
// call would start in the middle of them.
test('after something was refused, the next call on its line is answered', async () => {
  const long = Buffer.alloc(1_500_000, 'x')
  const answers = await callInTurn([
    ['POST', 'web/feedback.json', long],
    ['GET', 'web/service.json'],
    ['POST', 'relay', long, 'multipart/form-data; boundary=x'],
    ['GET', 'web/service.json'],
  ])
  expect(answers).toEqual([413, 200, 400, 200])
})

test('whoever is refused hears so before all is sent', async () => {
  // Announces a gigabyte and sends a few bytes. The 401 has to come although the rest never does,
  // and the service then closes the connection itself, which is what `ended` waits for.
  const headers = { 'sec-fetch-site': 'same-origin', 'content-length': 1e9 }
  const call = request(`${team.address}/online/relay`, { method: 'POST', headers })
  const ended = new Promise((end) => call.on('error', () => {}).on('close', end))
  const status = new Promise((answered) => call.on('response', (answer) => answered(answer.statusCode)))
  call.write('the first bytes')
  expect(await status).toBe(401)
  await ended
})

/**
 * Survives JSON unchanged, but turning it into text throws a TypeError, because its `toString`
 * can't be called. Code that takes a field for text without looking would answer 500.
 */
const unreadable = { toString: 1 }
// `constructor` is a name that plain objects inherit, so a bare lookup by name would find
// something there. A lone `%` can't be decoded and is refused as no address. The statuses are
// those of ordinary refusals, not 500.
test.each([
  ['GET', 'sso/constructor', undefined, 404],
  ['GET', 'broker/api/%', undefined, 400],
  ['POST', 'web/feedback.json', { problemItems: [unreadable], problemsDetail: unreadable }, 400],
  ['PUT', 'web/services/sharesetting.rjson', { ids: [unreadable], entities: [] }, 404],
  ['POST', 'tolvik/services/security/login.json', { userName: unreadable, password: unreadable }, 401],
])('nobody brings the service out of step: %s %s %j', async (method, path, content, status) => {
  const call = content ? asJson(method, anna, content) : { method, cookie: anna }
  expect((await team.ask(path, call)).status).toBe(status)
})

test('an account keeps no more than it may, with what is on its way to others', async () => {
  await team.stop()
  // Starts again with room for 10,000 bytes an account. Each body below carries 6000, so one fits
  // and a second one doesn't.
  team = await startTeam(team.folder, [], '', 10_000)
  const cora = await team.newUser('cora')
  const body = () => {
    const form = new FormData()
    form.append('a', new Blob(['x'.repeat(6000)]), 'a')
    return { method: 'POST', cookie: cora, body: form }
  }
  const send = async () => {
    const { childID } = await (await announce(cora, 'Photos.zip', 'FILE')).json()
    const { status } = await team.ask(`web/mycontent/datas/${childID}/upload.rjson`, body())
    return {
      status,
      remove: () => team.ask(`web/mycontent/datas/${childID}`, { method: 'DELETE', cookie: cora }),
    }
  }
  // Both are sent at once, and either may win, hence the sorting. Counting only finished files
  // would let both in, 12,000 bytes together, so what is still arriving has to count too.
  const [first, second] = await Promise.all([send(), send()])
  expect([first.status, second.status].sort()).toEqual([200, 507])
  expect((await team.ask('relay', body())).status).toBe(507)
  // With the stored file gone, the relay takes its 6000 bytes. These then count against the same
  // room, and the next upload is refused although the account keeps no file of its own.
  await (first.status === 200 ? first : second).remove()
  expect((await team.ask('relay', body())).status).toBe(200)
  expect((await send()).status).toBe(507)
  const wanted = asJson('POST', cora, { fileName: 'Photos.zip', type: 'FILE' })
  // The size told beforehand is checked before anything is sent. With 6000 bytes in use, 6000 more
  // are too many and 6 are fine. 3e9 would exceed the room as well, but is answered with 413, not
  // 507.
  const ends = ['size=6000', 'size=6', 'size=3e9'].map((size) =>
    team.ask(`web/mycontent/datas.rjson?${size}`, wanted),
  )
  expect((await Promise.all(ends)).map(({ status }) => status)).toEqual([507, 200, 413])
  await team.stop()
  // Returns to the usual limits, as the tests below upload far more than 10,000 bytes.
  team = await startTeam(team.folder)
})

test('public data is found by kind, name and owner, in order and by pages', async () => {
  const ids = []
  for (const [name, type] of [['Town 2.zip'], ['Town 10.zip', 'PQB'], ['Harbour, town.ocs', 'COLORSCHEME']])
    ids.push(await upload(bert, name as string, name as string, type))
  await share(bert, ids, true)
  const names = async (query: string) =>
    (await list(`datas.rjson?${query}`)).content.map(({ fileName }: { fileName: string }) => fileName)
  expect(await names('type=PQB&isPublic=true')).toEqual(['Town 10.zip'])
  // Names are compared with their numbers as numbers, so 2 comes before 10; as plain text, 'Town
  // 10' would be first. `orderBy` counts in any case.
  expect(await names('types=[PQB,WORKSPACE]&orderBy=fileName&orderType=ASC')).toEqual([
    'Town 2.zip',
    'Town 10.zip',
  ])
  // This name isn't among the known orders, so the time of the last change is used, and whatever
  // isn't `ASC` is turned round: the latest comes first.
  expect(await names('&isPublic=true&orderBy=LASTMODIFIEDTIME&orderType=DESC')).toEqual([
    ...['Harbour, town.ocs', 'Town 10.zip', 'Town 2.zip'],
  ])
  // This is no JSON, so it is one text to look for, with its comma. Split at the comma, 'town'
  // alone would have found all three files.
  expect(await names('keywords=harbour, TOWN')).toEqual(['Harbour, town.ocs'])
  expect(await names('keywords=["Town 2","nothing"]&filterFields=["FILENAME"]')).toEqual(['Town 2.zip'])
  expect(await names('userName=bert&fileName=Town 2.zip')).toEqual(['Town 2.zip'])
  expect(await names('userName=anna')).toEqual([])
  // The total holds as long as no earlier test leaves anything public. Three files at two a page
  // make two pages; they are counted from 1, and the second holds the oldest file.
  expect(await list('datas.rjson?pageSize=2&currentPage=2')).toMatchObject({
    total: 3,
    totalPage: 2,
    pageSize: 2,
  })
  expect(await names('pageSize=2&currentPage=2')).toEqual(['Town 2.zip'])
})

async function zipped(entries: Record<string, string | Uint8Array>) {
  const writer = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false })
  for (const [name, content] of Object.entries(entries))
    await writer.add(
      name,
      typeof content === 'string' ? new TextReader(content) : new Uint8ArrayReader(content),
    )
  return writer.close()
}
/**
 * The line break before the first map and the `&amp;` in its name are there on purpose: the name
 * has to come out as 'Roads & rails'.
 */
const workspace =
  '<workspace><maps><entry>\n<map name="Roads &amp; rails"/></entry><entry><map name="Wells"/></entry></maps></workspace>'
/**
 * Only the beginning is that of a PNG. It is given out byte for byte, so the service goes by the
 * beginning and doesn't need a picture that can be drawn.
 */
const png = Uint8Array.from([0x89, 0x50, 0x4e, 0x47, 1, 2, 3])
/**
 * Each map has its own trouble: a name that would be markup on a page, bounds that are no list,
 * and a picture whose path leads out of the archive. All three maps still have to be listed.
 */
const told = JSON.stringify([
  { name: 'Wells <1>', image: 'published/0.png', bounds: [10, 50, 10.2, 50.2] },
  { name: 'Script', image: 'published/1.png', bounds: 'none' },
  { name: 'Missing', image: '../../key' },
])

test('a published workspace shows its maps to its owner, then to everybody, and goes with its file', async () => {
  const content = await zipped({
    'published/maps.json': told,
    'published/0.png': png,
    'published/1.png': '<svg onload="alert(1)"/>',
  })
  const id = await upload(anna, 'Wells.zip', content)
  const publish = (isWanted: boolean) =>
    team.ask(
      `web/mycontent/datas/${id}/publishstatus.rjson?serviceType=RESTMAP,RESTDATA`,
      asJson('PUT', anna, isWanted),
    )
  expect(await (await publish(true)).json()).toEqual({ succeed: true })
  const { dataItemServices, serviceStatus } = await list(`datas/${id}.json`, anna)
  expect([serviceStatus, dataItemServices[0].serviceType]).toEqual(['PUBLISHED', 'RESTMAP'])
  // `team.ask` puts this prefix in front itself.
  const address = dataItemServices[0].address.replace('/online/', '')
  const maps = async (cookie: string) => (await team.ask(`${address}/maps.json`, { cookie })).json()
  // Publishing isn't sharing: until the owner shares the service, others get a refusal.
  expect(await maps(bert)).toHaveProperty('errorMsg')

  const [service] = (await list('mycontent/services.rjson?currentPage=1&pageSize=9', anna)).content
  expect(service).toMatchObject({ resTitle: 'Wells', authorizeSetting: [], scenes: [] })
  const entities = [{ entityType: 'USER', entityName: 'GUEST', permissionType: 'READ' }]
  await team.ask('web/services/sharesetting.rjson', asJson('PUT', anna, { ids: [service.id], entities }))
  const shown = (await maps(bert)) as { name: string; path: string }[]
  expect(shown.map(({ name }) => name)).toEqual(['Wells <1>', 'Script', 'Missing'])

  const at = (path = '', end = '') => team.ask(path.replace('/online/', '') + end)
  const picture = await at(shown[0]?.path, '/entireImage.png?')
  expect(picture.headers.get('content-type')).toBe('image/png')
  expect(new Uint8Array(await picture.arrayBuffer())).toEqual(png)
  expect(await (await at(shown[1]?.path, '/entireImage.png?')).text()).not.toContain('alert')
  expect(await (await at(shown[0]?.path, '.ol3')).text()).toContain('Wells &lt;1&gt;')

  await team.ask(`web/mycontent/datas/${id}`, { method: 'DELETE', cookie: anna })
  expect(await list(`services.rjson?ids=[${id}]`, anna)).toMatchObject({ total: 0 })
  expect((await at(shown[0]?.path, '.ol3')).status).toBe(404)
})

test('a small archive can’t fill the disk with pictures, nor the memory with names', async () => {
  // Nearly all zeros, so 15 MB pack into very little. Five of them would unpack to 75 MB; three,
  // or 45 MB, are kept and the rest left out.
  const picture = new Uint8Array(15_000_000)
  picture.set(png)
  const images = [0, 1, 2, 3, 4].map((place) => `published/${place}.png`)
  const name = 'Wells'.repeat(10_000)
  const told = JSON.stringify([{ name }, ...images.map((image) => ({ name: image, image }))])
  const pictures = Object.fromEntries(images.map((image) => [image, picture]))
  const id = await upload(anna, 'Bare.zip', await zipped({ 'published/maps.json': told, ...pictures }))
  expect(await readdir(join(team.folder, `files/${id}.maps`))).toEqual(['0', '1', '2'])
  await team.ask(`web/mycontent/datas/${id}/publishstatus.rjson`, asJson('PUT', anna, true))
  // Six maps are told of. The one with a name of 50,000 characters is dropped, and the other five
  // stay, with or without their picture.
  expect(await list(`services/${id}/maps.json`, anna)).toHaveLength(5)

  // `replace` changes the first match only, which is the name of the second map. So 'Roads &
  // rails' remains as the one map in the list.
  const endless = workspace.replace('Wells', name)
  const city = await upload(anna, 'City.zip', await zipped({ 'City.ovwu': endless }))
  await team.ask(`web/mycontent/datas/${city}/publishstatus.rjson`, asJson('PUT', anna, true))
  expect(await list(`services/${city}/maps.json`, anna)).toHaveLength(1)
})

// Without a list of maps in the archive, names come from the workspace, or from the file's own
// name without its ending. A list that can't be parsed, or a kind that has no maps, gives 409.
test.each([
  ['WORKSPACE', { 'City/City.ovwu': workspace }, ['Roads & rails', 'Wells']],
  ['PQB', { 'roads.pqb': 'x', 'roads.pqd': 'x' }, ['File']],
  ['PQB', 'SQLite format 3\0', ['File']],
  ['WORKSPACE', { 'published/maps.json': '{' }, undefined],
  ['COLORSCHEME', { 'roads.pqb': 'x' }, undefined],
] as const)('published as %s without pictures: %o', async (type, entries, names) => {
  const content = typeof entries === 'string' ? Buffer.from(entries) : await zipped(entries)
  const id = await upload(anna, 'File.zip', content, type)
  const path = `web/mycontent/datas/${id}/publishstatus.rjson`
  expect((await team.ask(path, asJson('PUT', anna, true))).status).toBe(names ? 200 : 409)
  const maps = await list(`services/${id}/maps.json`, anna)
  // Where publishing was refused there is no list to compare, so both sides are `undefined` and
  // the status above is the whole check.
  expect(names ? maps.map(({ name }: { name: string }) => name) : undefined).toEqual(names)
})

test('another site’s page can change nothing', async () => {
  // The later `headers` replace those of `asJson`. A page on another port of the same host counts
  // as same-site and shares the cookies, so Anna's valid session alone may not be enough.
  const call = {
    ...asJson('POST', anna, { fileName: 'a.zip', type: 'FILE' }),
    headers: { 'sec-fetch-site': 'same-site' },
  }
  expect((await team.ask('web/mycontent/datas.rjson', call)).status).toBe(403)
})

const lookUp = async (path: string, query: Record<string, string>, headers = {}) =>
  (await team.ask(`tolvik/services/${path}.json?${new URLSearchParams(query)}`, { headers })).json()

test('the town at a point is known, but is no address', async () => {
  const address = (x: number, y: number, language = 'en') =>
    lookUp('geo/geodecoding', { location: JSON.stringify({ x, y }) }, { 'accept-language': language })
  // `x` is the longitude and `y` the latitude. The address stays empty because only the town is
  // known; at sea the town is missing too, and a longitude of 500 is refused.
  expect(await address(13.4, 52.52)).toEqual({ formatedAddress: '', town: 'Berlin, Germany' })
  expect(await address(13.4, 52.52, 'fr')).toEqual({ formatedAddress: '', town: 'Berlin, Allemagne' })
  expect(await address(-30, 0)).toEqual({ formatedAddress: '' })
  expect(await address(500, 0)).toMatchObject({ succeed: false })
})

test('places and ways are found in what the team shares, and only there', async () => {
  buildSharedData()
  const id = await upload(anna, 'Tovela.zip', await readFile('samples/Tovela_EXAMPLE.zip'))
  const location = '{"x":10,"y":50}'
  const find = async (keyWords: string) => (await lookUp('search/poiinfos', { keyWords, location })).poiInfos
  expect(await find('Muzeo')).toEqual([])
  await share(anna, [id], true)
  const [[museum], [station]] = [await find('Muzeo'), await find('Gara')]
  expect(museum).toMatchObject({ name: 'Muzeo Tovela', address: 'Orva Ring 21' })
  const [from, to] = [museum, station].map(({ location }) => JSON.stringify(location))
  const wayTo = (end?: string) =>
    lookUp('navigation/pathanalystresults', {
      pathAnalystParameters: `[{startPoint:${from},endPoint:${end},routeType:MINLENGTH,to:910111}]`,
    })
  const [way] = await wayTo(to)
  expect(way).toMatchObject({
    pathLength: 758.59,
    pathInfos: [{ routeName: 'Orva Ring' }, {}, { turnType: 12 }],
  })
  // The way begins on the road near the museum, not at its very point, so 0.005 either way is
  // allowed.
  expect(way.pathPoints[0]).toEqual({
    x: expect.closeTo(museum.location.x, 2),
    y: expect.closeTo(museum.location.y, 2),
  })
  expect(await wayTo('{"x":20,"y":50}')).toEqual([])
  // Taking the sharing back has to reach the search at once, without a restart.
  await share(anna, [id], false)
  expect(await find('Muzeo')).toEqual([])
})

test('feedback waits for whoever runs the service; nobody can add a report in another’s name or keep others from it', async () => {
  const report = { problemItems: [{ problemTitle: 'Other Problems' }], contactWay: 'phone' }
  const send = (problemsDetail: string, cookie = '') =>
    team.ask('web/feedback.json', asJson('POST', cookie, { ...report, problemsDetail }))
  // The second line looks like the head of a report by Bert, and the escape sequence would move
  // the cursor of a terminal. Heads start at the margin and what people write is indented, so one
  // line at the margin means one report.
  const forged = 'It rains\n2027-01-01 08:00 bert\x1b[1A'
  expect(await (await send(forged, anna)).json()).toEqual({ succeed: true })
  expect((await send('')).status).toBe(400)
  const kept = await readFile(join(team.folder, 'feedback.txt'), 'utf8')
  expect(kept.match(/^\S.*$/gm)).toEqual([expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d anna$/)])
  expect(kept).toContain('    It rains\n')
  expect(kept).not.toContain('\x1b')
  const long = 'rain '.repeat(2000)
  const answers = []
  // Twelve reports of 10,000 characters without a session: the first is taken and the last isn't.
  // Bert's still is, so guests can't use up what others may send.
  for (let i = 0; i < 12; i++) answers.push((await send(long)).status)
  expect([answers[0], answers.at(-1)]).toEqual([200, 429])
  expect((await send('It still rains', bert)).status).toBe(200)
  // Makes the file longer, filled with zeros up to 32 MiB, as if reports had piled up. From then
  // on nobody's is taken.
  await truncate(join(team.folder, 'feedback.txt'), 2 ** 25)
  expect((await send('It still rains', bert)).status).toBe(507)
})

test('articles are what lies in their folder', async () => {
  const find = () => list('datas.rjson?userName=quorvi.articles&fileName=zhidao.geojson')
  expect(await find()).toMatchObject({ total: 0 })
  await writeFile(join(team.folder, 'articles/zhidao.geojson'), '[]')
  await writeFile(join(team.folder, 'articles/wells.html'), 'How to find a well')
  const { content } = await find()
  expect(await (await team.ask(`web/datas/${content[0].id}/download`)).text()).toBe('[]')
  expect(await (await team.ask('articles/s/wells')).text()).toBe('How to find a well')
  // The encoded slash gets past the `[^/]+` of the route, so the refusal has to come from the
  // articles themselves.
  expect((await team.ask('articles/s/..%2fkey')).status).toBe(404)
  await writeFile(join(team.folder, 'articles/sites.json'), '{ "forum": "https://forum.example.org/" }')
  const { forum, academy } = await (await team.ask('web/service.json')).json()
  expect([forum, academy]).toEqual(['https://forum.example.org/', ''])
})

test('a second service on the same folder is refused', async () => {
  // `team` still runs here and holds the folder. The refused start isn't assigned to it, so the
  // first server is the one stopped at the end.
  await expect(startTeam(team.folder)).rejects.toThrow('Another Quorvi runs')
})
