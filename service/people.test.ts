import { execFileSync } from 'node:child_process'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { newTeamCode, teamCode } from './codes.mjs'
import { closeAccount, listPeople } from './people.mjs'
import { readRecords } from './records.mjs'
import { startTeam } from './testTeam'

/** A broker takes long to start where much else goes on. */
vi.setConfig({ testTimeout: 180_000, hookTimeout: 180_000 })

let team: Awaited<ReturnType<typeof startTeam>>
beforeAll(async () => {
  team = await startTeam()
})
afterAll(async () => {
  await team.stop()
  await team.remove()
})

/** Somebody with a file that everybody may read. */
async function bring(nickname: string) {
  const cookie = await team.newUser(nickname)
  const call = (method: string, path: string, content: unknown) => {
    const headers = { 'Content-Type': 'application/json' }
    return team.ask(`web/mycontent/${path}`, { method, cookie, headers, body: JSON.stringify(content) })
  }
  const { childID } = await (
    await call('POST', 'datas.rjson', { fileName: 'Wells.zip', type: 'FILE' })
  ).json()
  const body = new FormData()
  body.append('file', new Blob([`wells of ${nickname}`]), 'Wells.zip')
  await team.ask(`web/mycontent/datas/${childID}/upload.rjson`, { method: 'POST', cookie, body })
  const entities = [{ entityName: 'GUEST', dataPermissionType: 'DOWNLOAD' }]
  await call('PUT', 'datas/sharesetting.rjson', { ids: [childID], entities })
  return { cookie, file: `web/datas/${childID}/download` }
}
const names = async () => (await listPeople(team.folder)).map(({ nickname }) => nickname)

test('an account is closed while the service runs, and the work of its owner isn’t lost', async () => {
  const [anna, bert] = [await bring('anna'), await bring('bert')]
  expect(await listPeople(team.folder)).toMatchObject([{ nickname: 'anna', files: 1 }, { nickname: 'bert' }])
  await expect(closeAccount(team.folder, 'Ann')).rejects.toThrow('Nobody')
  expect(await closeAccount(team.folder, 'ANNA')).toBe(true)
  expect(await names()).toEqual(['bert'])
  const answers = [anna.file, bert.file, 'web/mycontent/datas.rjson']
  const codes = answers.map(async (path) => (await team.ask(path, { cookie: anna.cookie })).status)
  expect(await Promise.all(codes)).toEqual([404, 200, 401])
  const closed = join(team.folder, 'closed/anna')
  const [file = ''] = await readdir(closed)
  expect(file).toMatch(/^\d+ Wells\.zip$/)
  expect(await readFile(join(closed, file), 'utf8')).toBe('wells of anna')
})

test('without the service it is closed at the next start, and groups go on', async () => {
  await team.newUser('cy')
  await team.stop()
  const { records } = await readRecords<{ id: string; nickname: string }>(join(team.folder, 'accounts'))
  const [bert, cy] = [...records.values()].map(({ id }) => id)
  const group = { id: `Group_1700000000001_${cy}`, members: [cy, bert], invited: [], gone: [] }
  await writeFile(join(team.folder, 'groups'), `${JSON.stringify({ id: group.id, record: group })}\n`)
  expect(await closeAccount(team.folder, 'cy', 300)).toBe(false)
  team = await startTeam(team.folder)
  expect(await names()).toEqual(['bert'])
  const groups = await readRecords<typeof group>(join(team.folder, 'groups'))
  expect(groups.records.get(group.id)).toMatchObject({ members: [bert], gone: [cy] })
  await expect.poll(() => readdir(join(team.folder, 'leaving'))).toEqual([])
})

test('a line to the chat ends with its session', async () => {
  const open = async (cookie: string) => {
    const line = new WebSocket(`${team.address}/online/chat`, { origin: team.address, headers: { cookie } })
    const ended = new Promise((end) => line.on('close', end))
    await new Promise((ready) => line.once('message', ready))
    return { line, ended }
  }
  const cookie = await team.newUser('eve')
  const eve = await open(cookie)
  await team.ask('web/logout.json', { method: 'POST', cookie })
  await eve.ended
  const fay = await open(await team.newUser('fay'))
  fay.line.send(JSON.stringify({ ask: 1, do: 'receive', device: 'hers' }))
  await closeAccount(team.folder, 'fay')
  await fay.ended
  await expect.poll(() => readdir(join(team.folder, 'leaving'))).toEqual([])
})

test('a new code of the team ends the old one at once', async () => {
  const register = async (nickname: string, SMSVerifyCode: string) =>
    (await team.fillIn('phoneregister', { nickname, password: 'rain and mud', SMSVerifyCode })).tip
  const code = newTeamCode(team.folder)
  expect(await register('dora', team.code)).toMatch(/^This is not the code/)
  expect(await register('dora', code)).toBe('')
  const last = newTeamCode(team.folder)
  expect(last).not.toBe(code)
  const renew = `import { newTeamCode } from './service/codes.mjs'; newTeamCode(process.argv[1])`
  const onFullDisk = 'ulimit -f 0; exec node --input-type=module -e "$0" "$1"'
  expect(() => execFileSync('bash', ['-c', onFullDisk, renew, team.folder], { stdio: 'pipe' })).toThrow()
  expect(teamCode(team.folder)).toBe(last)
})
