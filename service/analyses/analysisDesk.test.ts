/*
 * Runs the analyses against a started team server, over HTTP as the application would. Anna
 * uploads and shares archives, bert analyses what they contain, and the results are looked for
 * both by request and in the team's folder. The tests share one team and build on each other in
 * order: the first one logs bert in, shares the data and leaves the maps that later ones count on.
 * Some restart the server on the same folder, to see what outlives it or to give it other limits.
 */
import { readdir, readFile, truncate, utimes } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { decode } from 'fast-png'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { buildSharedData } from '../../host/build.mjs'
import { sizeOfOwn } from '../agingFolder.mjs'
import { readRecords } from '../records.mjs'
import { password, startTeam } from '../testTeam'
import { askAnalyst } from './askAnalyst.mjs'

let team: Awaited<ReturnType<typeof startTeam>>
let [anna, bert, bertsId] = ['', '', '']

const asJson = (method: string, cookie: string, content: unknown) => ({
  ...{ method, cookie, body: JSON.stringify(content) },
  headers: { 'Content-Type': 'application/json' },
})
/**
 * Takes two requests: the first makes an entry and answers its id, the second sends the bytes to
 * that id.
 */
async function upload(fileName: string, content: Uint8Array<ArrayBuffer>): Promise<string> {
  const wanted = asJson('POST', anna, { fileName, type: 'WORKSPACE' })
  const { childID } = await (await team.ask('web/mycontent/datas.rjson', wanted)).json()
  const body = new FormData()
  body.append(fileName, new Blob([content]), fileName)
  await team.ask(`web/mycontent/datas/${childID}/upload.rjson`, { method: 'POST', cookie: anna, body })
  return childID
}
const share = (ids: string[], isShared: boolean) => {
  const guest = { entityType: 'USER', entityName: 'GUEST', dataPermissionType: 'DOWNLOAD' }
  const content = { ids, entities: isShared ? [guest] : [] }
  return team.ask('web/mycontent/datas/sharesetting.rjson', asJson('PUT', anna, content))
}

/** As the application asks a GIS server. */
const ask = (path: string, cookie = bert, call: RequestInit = {}) =>
  fetch(new URL(`/tolvik/services/${path}`, team.address), {
    ...call,
    headers: { 'sec-fetch-site': 'same-origin', cookie },
  })
const send = (path: string, content: unknown, cookie?: string) =>
  ask(path, cookie, { method: 'POST', body: JSON.stringify(content) })
const catalogue = 'datacatalog/rest/datacatalog/sharefile'
const names = async () => (await (await ask(`${catalogue}.json`)).json()).datasetNames as string[]
const stateOf = async (id: string) => (await ask(`analyst/rest/jobs/${id}.json`)).json()
/**
 * Starting answers only an id, so the state is asked for again and again, for up to 20 seconds,
 * until the run has succeeded or failed.
 */
async function analyse(kind: string, order: object) {
  const { id } = await (await send(`analyst/rest/${kind}.json`, order)).json()
  await vi.waitFor(async () => expect((await stateOf(id)).state).not.toBe('RUNNING'), 20_000)
  return stateOf(id)
}

/** Makes two maps. */
const order = {
  datasetName: 'Trees (Tovela)',
  meshSize: 100,
  weight: 'id,height',
  statisticModes: 'max,sum',
}

beforeAll(async () => {
  buildSharedData()
  team = await startTeam()
  anna = await team.newUser('anna')
  await team.newUser('bert')
}, 60_000)
afterAll(async () => {
  await team.stop()
  await team.remove()
})

test('whoever has an account analyses what others share, and the result stays', async () => {
  expect((await send('security/login.json', { userName: 'bert', password: 'guessed' })).status).toBe(401)
  const login = await send('security/login.json', { userName: 'bert', password })
  // Only the name and value go back in a cookie header, not the attributes after the first
  // semicolon. From here on, ask sends this cookie unless it is given another.
  bert = login.headers.get('set-cookie')!.split(';')[0]!
  expect((await ask(`${catalogue}.json`, '')).status).toBe(401)

  const archive = new Uint8Array(await readFile('samples/Tovela_EXAMPLE.zip'))
  // The second archive is cut off after 900 bytes; sharing it as well must not keep the datasets
  // of the whole one from being listed.
  const ids = [await upload('Tovela.zip', archive), await upload('Damaged.zip', archive.slice(0, 900))]
  expect(await names()).toEqual([])
  await share(ids, true)
  expect(await names()).toContain('Trees (Tovela)')
  // The same archive once more brings the same names, which have to be told apart by an ending
  // that begins with a year.
  await share([await upload('Tovela.zip', archive)], true)
  expect((await names()).filter((name) => name.startsWith('Trees'))).toEqual([
    'Trees (Tovela)',
    expect.stringMatching(/^Trees \(Tovela\), 2\d{3}-/),
  ])
  const trees = encodeURIComponent('Trees (Tovela)')
  expect(await (await ask(`${catalogue}/${trees}/fields.json`)).json()).toEqual({
    fieldNames: ['id', 'height', 'planted'],
  })

  const { datasources } = await analyse('aggregatepoints', order)
  // Weights and modes go together in pairs: the greatest id is one map, the sum of the heights the
  // other.
  expect(datasources).toHaveLength(2)
  ;[, bertsId = ''] = [...(await readRecords(join(team.folder, 'accounts'))).records.keys()]
  // Names of results begin with the id of their owner, which is how the size of bert's own is
  // found. He registered second, so his is the second record.
  expect(await sizeOfOwn(join(team.folder, 'analyses'), bertsId)).toBeGreaterThan(1000)

  const { datasources: unseen } = await analyse('aggregatepoints', order)
  const status = async (result: string) => (await fetch(new URL(`${result}/maps.json`, team.address))).status
  const longAgo = new Date(Date.now() - 400 * 24 * 3_600_000)
  // 400 days are past the 365 that results are kept. One map of each pair is made old, and only
  // the first of these is then looked at.
  for (const result of [datasources[1], unseen[1]])
    await utimes(join(team.folder, 'analyses', `${basename(result)}.json`), longAgo, longAgo)
  // Looking at the map sets its file's time to now. That has to happen before the restart, which
  // clears the folder of old files.
  expect(await status(datasources[1])).toBe(200)
  await team.stop()
  team = await startTeam(team.folder)
  expect(await status(unseen[1])).toBe(404)
  // Pictures of maps are fetched without a session.
  const [map] = await (await fetch(new URL(`${datasources[1]}/maps.json`, team.address))).json()
  expect(map).toMatchObject({ name: 'Trees Σ height', bounds: { left: expect.closeTo(9.993, 2) } })
  const picture = await fetch(new URL(`${datasources[1]}/${map.path}/14/8647/5556.png`, team.address))
  const { data } = decode(await picture.arrayBuffer())
  // Four bytes make one pixel, so this counts different colours: a blank tile would have just one.
  expect(new Set(new Uint32Array(data.buffer, data.byteOffset, data.length / 4)).size).toBeGreaterThan(3)
})

test('a list of datasets that a crash has cut short is made anew', async () => {
  await team.stop()
  const files = await readdir(join(team.folder, 'files'), { recursive: true })
  // One byte is left of each list, which can't be a whole one, so the names have to come from the
  // archives again.
  for (const list of files.filter((name) => name.endsWith('points.json')))
    await truncate(join(team.folder, 'files', list), 1)
  team = await startTeam(team.folder)
  expect(await names()).toContain('Trees (Tovela)')
})

test('without room for all of its maps an analysis leaves none', async () => {
  const kept = () => sizeOfOwn(join(team.folder, 'analyses'), bertsId)
  const before = await kept()
  await team.stop()
  // Bert still has three maps from the first test. Half their size again lets an analysis begin,
  // but isn't enough for two more maps of about that size.
  team = await startTeam(team.folder, [], '', 1.5 * before)
  expect(await analyse('aggregatepoints', order)).toMatchObject({ error: expect.stringContaining('no room') })
  // The same size as before shows that a map which was ready before the room ran out has been
  // removed too.
  expect(await kept()).toBe(before)
  await team.stop()
  team = await startTeam(team.folder)
})

test('what can’t be analysed is told why', async () => {
  const errorOf = async (order: object) =>
    (await analyse('density', { datasetName: 'Trees (Tovela)', ...order })).error
  expect(await errorOf({ meshSize: 0.1 })).toContain('too many cells')
  expect(await errorOf({ bounds: [50, 0, 51, 1] })).toContain('no points')
  expect(await errorOf({ datasetName: 'Wells (Secret)' })).toContain('no longer shared')
})

test('a file that takes too long is given up', () =>
  expect(askAnalyst('pointSets', [], { timeLimit: 1 })).rejects.toMatchObject({ name: 'tooLong' }))

test('an analysis belongs to whoever began it, and ends when that one stops it', async () => {
  // The answers below don't depend on how fast this one is: a run that has ended stays known for
  // an hour.
  const order = { datasetName: 'Trees (Tovela)', meshSize: 1, radius: 200 }
  const { id } = await (await send('analyst/rest/density.json', order)).json()
  const job = `analyst/rest/jobs/${id}.json`
  // The empty cookie keeps bert's session out of anna's login.
  const login = await send('security/login.json', { userName: 'anna', password }, '')
  const other = login.headers.get('set-cookie')!.split(';')[0]!
  // Somebody else's run is answered like one that doesn't exist, and goes on: bert still finds it
  // afterwards.
  expect((await ask(job, other, { method: 'DELETE' })).status).toBe(404)
  expect((await ask(job)).status).toBe(200)
  expect((await ask(job, bert, { method: 'DELETE' })).status).toBe(200)
  // Stopping also forgets the run, so its id is unknown at once.
  expect((await ask(job)).status).toBe(404)
})
