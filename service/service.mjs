import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { accountDesk, isLongEnough } from './accounts.mjs'
import { analysisDesk } from './analyses/analysisDesk.mjs'
import { jsonOf, Refusal, say, wordOf } from './answers.mjs'
import { articleDesk } from './articles.mjs'
import { startBroker } from './broker.mjs'
import { bytesKept } from './bytesKept.mjs'
import { callerAddress } from './callerAddress.mjs'
import { chat } from './chat.mjs'
import { keyOf, makeKey, teamCode } from './codes.mjs'
import { dataDesk } from './datas.mjs'
import { feedbackDesk } from './feedback.mjs'
import { friendLists } from './friendLists.mjs'
import { holdFolder } from './holdFolder.mjs'
import { keepRoom } from './keepRoom.mjs'
import { letPeopleGo } from './leaving.mjs'
import { lookUpDesk } from './lookUps.mjs'
import { mapDesk } from './maps/mapDesk.mjs'
import { mapPagePart } from './maps/mapPage.mjs'
import { noticeDesk } from './notices.mjs'
import { packageDesk } from './packages.mjs'
import { perDay } from './perDay.mjs'
import { openRecords } from './records.mjs'
import { relayDesk } from './relay.mjs'
import { sessionDesk } from './sessions.mjs'
import { createSharedDataSearch } from './sharedData/createSharedDataSearch.mjs'
import { signOnDesk } from './signOn/signOnDesk.mjs'
import { waitingLetters } from './waitingLetters.mjs'

/**
 * What somebody asks for: `id` and `part` stand in the address.
 * @typedef {{
 *   request: import('node:http').IncomingMessage, response: import('node:http').ServerResponse,
 *   query: URLSearchParams, id: string, part: string,
 * }} Call
 * @typedef {import('./accounts.mjs').Account} Account
 */

/** People look up all contacts of their phone, but nobody tries every number there is. */
const mostLookedUp = 10_000

/** @template Who @typedef {[method: string, path: RegExp, answer: (me: Who, call: Call) => unknown]} Route */

/** Where pages find the gateway to the message broker, and the relay of files. Neither wants more than a session. */
const chatSettings = {
  MSG_IP: '/online/chat',
  FILE_UPLOAD_SERVER_URL: '/online/relay',
  FILE_DOWNLOAD_SERVER_URL: '/online/relay',
}

/**
 * Accounts, data and chat of one team. All that it knows lies in one folder; a backup is a copy of it.
 * @param {string} folder
 * @param {() => Promise<import('./dataRecord.mjs').DataRecord[]>} samples what is public without anybody having brought it
 * @param {import('node:http').RequestListener} next answers what isn't asked of the service
 * @param {{ room: number, file: number, chatFile: number }} most bytes that each account may keep here, and of one file that
 *   somebody keeps here or sends in the chat
 * @param {string} [proxies] the addresses of the servers through which people come
 */
export async function openService(folder, samples, next, most, proxies) {
  const addressOf = callerAddress(proxies)
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const letGo = await holdFolder(folder)
  makeKey(folder)
  const key = keyOf(folder)

  /** @type {import('./accounts.mjs').Accounts} */
  const accounts = await openRecords(join(folder, 'accounts'))
  /** @type {import('./itemRights.mjs').DataItems} */
  const items = await openRecords(join(folder, 'datas'))
  /** @type {import('./chat.mjs').Groups} */
  const groups = await openRecords(join(folder, 'groups'))
  /** @type {Awaited<ReturnType<typeof openRecords<import('./sessions.mjs').EndedSession>>>} */
  const ended = await openRecords(join(folder, 'endedSessions'))
  const sessions = await sessionDesk(accounts, ended, key)
  const { caller } = sessions
  const desk = accountDesk(accounts, sessions, key, addressOf)
  /** @type {ReturnType<typeof startBroker> | undefined} */
  let broker
  /** Whoever talks first waits for it, unless it was started before. */
  const startChat = () => {
    broker ??= startBroker(join(folder, 'broker')).catch((error) => {
      broker = undefined
      throw error
    })
    return broker
  }
  /** @type {import('./waitingLetters.mjs').WaitingRecords} */
  const waiting = await openRecords(join(folder, 'letters'))
  const room = keepRoom(most.room, (owner) => bytesKept(folder, items.all(), waiting.all(), owner))
  const letters = waitingLetters(waiting, most.room)
  const gateway = chat({ caller, isUser: (id) => Boolean(accounts.get(id)), groups, startChat, letters })
  /** @type {import('./notices.mjs').Devices} */
  const devices = await openRecords(join(folder, 'devices'))
  const takers = friendLists(items, join(folder, 'files'))
  const notices = noticeDesk(devices, accounts, key, gateway, takers)
  const askSignOn = signOnDesk({ desk, sessions, key, addressOf, teamCode: () => teamCode(folder) })
  const articles = await articleDesk(join(folder, 'articles'))
  const packages = await packageDesk(join(folder, 'packages'))
  /** Newer scripts are no data: only devices that look for them hear of them. */
  const others = async (/** @type {URLSearchParams} */ query) => [
    ...(await samples()),
    ...(await articles.lists()),
    ...(query.get('keywords')?.endsWith('.bundle') ? await packages.lists() : []),
  ]
  const datas = await dataDesk(items, join(folder, 'files'), others, room, most.file)
  const stopClosing = await letPeopleGo({
    folder,
    accounts,
    items,
    groups,
    devices,
    startChat,
    letters,
    removeData: datas.remove,
  })
  const lookedUp = perDay(mostLookedUp)
  const maps = mapDesk(items, datas)
  const askRelay = await relayDesk(join(folder, 'relay'), room, most.chatFile)
  const search = createSharedDataSearch()
  const lookUps = lookUpDesk(search, datas.sharedArchives)
  const analyses = await analysisDesk(
    join(folder, 'analyses'),
    room,
    datas.sharedArchives,
    desk.logIn,
    sessions.begin,
  )

  /** @type {Route<Account | undefined>[]} */
  const forAll = [
    ['GET', /^web\/service\.json$/, async () => ({ chat: true, ...(await articles.sites()) })],
    ['POST', /^web\/logout\.json$/, logOut],
    ['GET', /^web\/datas\.r?json$/, datas.listShared],
    ['GET', /^web\/datas\/(?<id>\d+)\.json$/, datas.record],
    ['GET', /^web\/datas\/(?<id>\d+)\/download$/, datas.download],
    ['GET', /^web\/datas\/(?<id>\d+)\/thumbnail$/, datas.thumbnail],
    ['GET', /^web\/services\.rjson$/, maps.named],
    ['GET', /^web\/services\/(?<id>\d+)\/maps\.json$/, maps.ofFile],
    ['GET', /^web\/services\/(?<id>\d+)\/maps\/(?<part>\d+)\/entireImage\.png$/, maps.picture],
    ['GET', /^web\/services\/(?<id>\d+)\/maps\/(?<part>\d+)\.ol3$/, maps.page],
    ['GET', /^web\/map\/(?<part>[\w.]+)$/, (_, call) => mapPagePart(call)],
    ['POST', /^web\/feedback\.json$/, feedbackDesk(join(folder, 'feedback.txt'), addressOf)],
    ['GET', /^web\/datas\/(?<part>OrvaneGroup|zhidao)\/download$/, articles.list],
    ['GET', /^web\/datas\/(?<part>[\w.-]+\.bundle\.zip)\/download$/, packages.give],
    ['GET', /^articles\/s\/(?<part>[^/]+)$/, articles.page],
    ['GET', /^tolvik\/.+\/geodecoding\.json$/, lookUps.address],
    ['GET', /^tolvik\/.+\/poiinfos\.json$/, lookUps.places],
    ['GET', /^tolvik\/.+\/pathanalystresults\.json$/, lookUps.ways],
    ['POST', /^tolvik\/services\/security\/login\.json$/, analyses.logIn],
    ['GET', /^tolvik\/services\/results\/(?<id>\w+)\/maps\.json$/, analyses.result],
    ['GET', /^tolvik\/services\/results\/(?<id>\w+)\/map\/(?<part>\d+\/\d+\/\d+)\.png$/, analyses.picture],
    ['GET', /^sso\/(?<part>[\w.]+)$/, (_, { request, response, part }) => askSignOn(request, response, part)],
    ['POST', /^sso\/(?<part>\w+)$/, (_, { request, response, part }) => askSignOn(request, response, part)],
  ]
  /** Only with a session. @type {Route<Account>[]} */
  const forUsers = [
    ['GET', /^web\/mycontent\/account\.rjson$/, aboutMe],
    ['GET', /^web\/users\/online\.json$/, findUser],
    ['PUT', /^web\/mycontent\/password\.rjson$/, changePassword],
    ['GET', /^web\/mycontent\/datas\.r?json$/, datas.listOwn],
    ['POST', /^web\/mycontent\/datas\.rjson$/, datas.announce],
    ['POST', /^web\/mycontent\/datas\/(?<id>\d+)\/upload\.rjson$/, datas.receive],
    ['PUT', /^web\/mycontent\/datas\/sharesetting\.rjson$/, datas.share],
    ['DELETE', /^web\/mycontent\/datas\/(?<id>\d+)$/, datas.remove],
    ['PUT', /^web\/mycontent\/datas\/(?<id>\d+)\/publishstatus\.rjson$/, maps.publish],
    ['GET', /^web\/mycontent\/services\.r?json$/, maps.listOwn],
    ['PUT', /^web\/services\/sharesetting\.rjson$/, maps.share],
    ['DELETE', /^web\/mycontent\/services\/(?<id>\d+)$/, maps.remove],
    ['GET', /^web\/ServerInfo\.geojson$/, () => chatSettings],
    ['GET', /^v3\/device$/, notices.sender],
    ['POST', /^v3\/device$/, notices.add],
    ['POST', /^v3\/push$/, notices.push],
    ['GET', /^relay\//, askRelay],
    ['POST', /^relay$/, askRelay],
    ['GET', /^tolvik\/services\/datacatalog\/rest\/datacatalog\/sharefile\.json$/, analyses.datasets],
    [
      'GET',
      /^tolvik\/services\/datacatalog\/rest\/datacatalog\/sharefile\/(?<part>[^/]+)\/fields\.json$/,
      analyses.fields,
    ],
    ['POST', /^tolvik\/services\/analyst\/rest\/(?<part>density|aggregatepoints)\.json$/, analyses.start],
    ['GET', /^tolvik\/services\/analyst\/rest\/jobs\/(?<id>\w+)\.json$/, analyses.run],
    ['DELETE', /^tolvik\/services\/analyst\/rest\/jobs\/(?<id>\w+)\.json$/, analyses.stop],
    ['GET', /^broker\/api\//, askBroker],
    ['DELETE', /^broker\/api\//, askBroker],
  ]

  /** @param {Account} me @param {Call} call */
  function findUser(me, { query }) {
    const found = desk.find(query.get('nickname') ?? query.get('phoneNumber') ?? '')
    if (found === me) return aboutMe(me)
    if (!lookedUp.take(me.id)) throw new Refusal(429, 'No more people today')
    if (!found) throw new Refusal(404, 'not found')
    // By one name of theirs, others find people and learn none of the other ones.
    return { name: found.id, nickname: found.nickname }
  }
  /** @param {Account} me */
  function aboutMe({ id, nickname, email, phoneNumber }) {
    return { name: id, nickname, email, phoneNumber }
  }
  /** Ends every other session of the account. @param {Account} me @param {Call} call */
  async function changePassword(me, { request, response }) {
    const said = /** @type {{ password?: unknown, newPassword?: unknown } | null} */ (await jsonOf(request))
    const [present, next] = [wordOf(said?.password), wordOf(said?.newPassword)]
    if (!isLongEnough(next)) throw new Refusal(400, 'A password needs at least eight characters')
    const who = await desk.logIn(me.nickname, present, request)
    if (who === 'wait') throw new Refusal(429, 'Too many wrong passwords: try again later')
    const changed = who !== 'wrong' && (await desk.setPassword(who, next))
    if (!changed) throw new Refusal(403, 'account not exist or password error')
    response.setHeader('Set-Cookie', sessions.begin(changed, request))
    return { succeed: true }
  }
  /** @param {Account | undefined} _ @param {Call} call */
  async function logOut(_, { request, response }) {
    response.setHeader('Set-Cookie', await sessions.end(request))
    return { succeed: true }
  }
  /** @param {Account} me @param {Call} call */
  async function askBroker(me, { request }) {
    const question = (request.url ?? '').slice('/online/broker'.length)
    return (await gateway.manage(request.method ?? 'GET', question, me.id)) ?? null
  }

  /**
   * @param {import('node:http').IncomingMessage} request
   * @param {import('node:http').ServerResponse} response
   */
  async function answer(request, response) {
    const { pathname, searchParams: query } = addressIn(request)
    // People name the server alone where the application asks for one that analyses.
    if (!/^\/(online|tolvik)\//.test(pathname)) return next(request, response)
    // Other programs on this computer share its name and so its cookies.
    if (request.method !== 'GET' && request.headers['sec-fetch-site'] !== 'same-origin')
      throw new Refusal(403, 'Only the application may ask this')
    const path = pathname.replace(/^\/(online\/)?/, '')
    const isMeant = (/** @type {Route<any>} */ [method, pattern]) =>
      method === request.method && pattern.test(path)
    const route = forAll.find(isMeant) ?? forUsers.find(isMeant)
    // Samples are no files of ours.
    if (!route && /^web\/datas\/[^/]+\/(download|thumbnail)$/.test(path)) return next(request, response)
    if (!route) throw new Refusal(404, 'not found')
    const me = caller(request)
    if (!me && forUsers.includes(/** @type {Route<Account>} */ (route)))
      throw new Refusal(401, 'Log in first')
    const { id = '', part = '' } = route[1].exec(path)?.groups ?? {}
    const content = await route[2](/** @type {Account} */ (me), { request, response, query, id, part })
    if (content !== undefined && !response.headersSent) say(response, content)
  }

  return {
    code: teamCode(folder),
    startChat,
    /** @type {typeof gateway.upgrade} */
    upgrade(request, socket, head) {
      gateway.upgrade(request, socket, head)
      // A line ends with its session. Who has a new one connects again.
      const look = setInterval(() => caller(request) || socket.destroy(), 10_000)
      socket.on('close', () => clearInterval(look))
    },
    /** @type {import('node:http').RequestListener} */
    answer: (request, response) =>
      void answer(request, response).catch((error) => {
        const isRefused = error instanceof Refusal
        // Lines break off every day.
        if (!isRefused && error.code !== 'ECONNRESET')
          console.warn(`${request.method} ${request.url?.split('?')[0]}: ${error.message}`)
        if (response.headersSent) response.destroy()
        else
          say(
            response,
            { succeed: false, errorMsg: isRefused ? error.message : 'failed' },
            error.status ?? 500,
          )
        endSending(request)
      }),
    async close() {
      await stopClosing()
      notices.close()
      await broker?.then(({ stop }) => stop()).catch(() => {})
      analyses.close()
      await search.close()
      await Promise.all([accounts, ended, items, groups, devices, waiting].map((records) => records.close()))
      letGo()
    },
  }
}

/** Anybody can write anything there. */
function addressIn(/** @type {import('node:http').IncomingMessage} */ { url = '' }) {
  try {
    const address = new URL(url, 'http://localhost')
    decodeURIComponent(address.pathname)
    return address
  } catch {
    throw new Refusal(400, 'This is no address')
  }
}

/**
 * Browsers hear an answer once they have sent everything, or can't send any more. So nobody sends a day's photos only to be
 * refused. The answer needs a moment to arrive.
 */
function endSending(/** @type {import('node:http').IncomingMessage} */ request) {
  if (request.complete) return
  request.resume()
  setTimeout(() => request.complete || request.socket.destroy(), 2000).unref()
}
