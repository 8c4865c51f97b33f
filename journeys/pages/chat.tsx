/*
 * Brings up the friend and chat pages for the account of Ann, with conversations made to order.
 * `begin` must be called first: it writes the friend list, sets the user, loads that list and
 * renders the navigator along with the dialogs the pages reach through GLOBAL. After it, `talk`
 * and `keep` fill the store with messages, and `makeMap` creates and saves a map for an account.
 * The store is the shared state: pages and helpers meet there.
 */
import { NavigationContainer } from '@react-navigation/native'
import { createRoot } from 'react-dom/client'
import { CardStack } from '../../src/app/navigator/CardStack'
import { pageNamed } from '../../src/app/navigator/pageNamed'
import { DatasetType, OMap, OScene } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { Loading, SimpleDialog } from '../../src/components'
import { UserType } from '../../src/constants/UserType'
import { FriendListStore, type MessageEnvelope, MsgConstant } from '../../src/conversation'
import { recordOf } from '../../src/conversation/histories'
import { type LanguageCode, loadLanguage } from '../../src/language'
import { files } from '../../src/platform/files/files'
import { persistor, StoreProvider, setUser, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { NavigationService } from '../../src/utils/navigation/NavigationService'

const pages = [
  ...(['Friend', 'Chat', 'ManageFriend', 'ManageGroup', 'CreateGroupChat', 'GroupMemberList'] as const),
  'InformMessage',
] as const

const ann = { userId: 'ann1', userName: 'ann1', nickname: 'Ann', userType: UserType.COMMON_USER }
const group = 'Group_1798750000000_ann1'
const bo = { name: 'Bo', id: 'bo22', groupID: 'bo22', groupName: '' }
const own = { name: 'Ann', id: 'ann1', groupID: 'ann1', groupName: '' }
/** Messages come a minute apart, the last one at this time. */
const end = new Date(2027, 0, 1, 15, 30).getTime()

/**
 * Ann speaks at index 0, 3, 6 and so on, Bo at the others. Times count back from the last message:
 * of three, the first is at 15:28, the next at 15:29 and the last at 15:30.
 */
const said = (index: number, count: number, message: unknown): MessageEnvelope =>
  ({
    type: MsgConstant.MSG_SINGLE,
    user: index % 3 === 0 ? own : bo,
    time: end - (count - 1 - index) * 60_000,
    message,
  }) as MessageEnvelope

/** Puts a conversation into the store, as one that was kept comes back. */
function keep(talkId: string | number, said: readonly MessageEnvelope[], last: object = {}): void {
  // A message's position becomes its id, and the fields of `last` are laid over the final message
  // alone, as its state after sending or receiving.
  const history = said.map((envelope, msgId) => ({
    ...{ msgId, ...recordOf(envelope) },
    ...(msgId === said.length - 1 && last),
  }))
  const { chat } = store.getState()
  // The talk counts as unread if `last` has the key 'unReadMsg', whatever its value. Ann's other
  // talks are kept, and a talk with the same id is replaced.
  const talks = { ...(chat.ann1 as object), [talkId]: { unReadMsg: 'unReadMsg' in last ? 1 : 0, history } }
  store.dispatch({ type: 'RESTORE', payload: { chat: { ...chat, ann1: talks } } })
}

const chat = {
  /** Ann, her friends, and what they have said. */
  async begin(language: LanguageCode = 'EN'): Promise<void> {
    await loadLanguage(language)
    GLOBAL.language = language
    // What was kept from before has to be back before the user is set, or it could arrive later
    // and cover the new state.
    await Promise.all([engine(), persistor.restored])
    const friend = (id: string, name: string, isFriend = 1) => ({
      id,
      name,
      markName: name,
      info: { isFriend },
    })
    // The group knows cy3 as 'Cy', while the friend list below has a far longer name for the same
    // id, so it shows which of the two a page uses.
    const members = [
      { id: 'ann1', name: 'Ann' },
      { id: 'bo22', name: 'Bo' },
      { id: 'cy3', name: 'Cy' },
    ]
    const list = {
      ...{ rev: 1, user: 'ann1' },
      userInfo: [
        friend('bo22', 'Bo'),
        friend('cy3', 'Cynthia Featherstonehaugh of the northern survey'),
        friend('di4', '张三'),
        friend('ed5', 'Élodie'),
        friend('fa6', 'فاطمة'),
      ],
      groupInfo: [{ id: group, groupName: 'Ann、Bo、Cy', masterID: 'ann1', members }],
    }
    // Written before the list is loaded below, since the local friend list of this account is read
    // from its own folder.
    await files.write('/Quorvi/User/ann1/Data/Temp/friend.list', new Blob([JSON.stringify(list)]))
    await store.dispatch(setUser(ann))
    FriendListStore.initLocalFriendList(ann)
    await FriendListStore.getLocalFriendList()
    // Settles with `onReady`, because a page can't be opened before the container has its
    // navigator.
    await new Promise<void>((ready) =>
      root.render(
        <StoreProvider store={store} persistor={persistor}>
          <NavigationContainer ref={NavigationService.setTopLevelNavigator} onReady={ready}>
            <CardStack
              pages={pages.map((name) => ({ name, component: pageNamed(name) }))}
              entranceOf={() => 'fade'}
            />
          </NavigationContainer>
          <SimpleDialog
            ref={(dialog) => {
              GLOBAL.SimpleDialog = dialog
            }}
          />
          <Loading
            initLoading={false}
            ref={(loading) => {
              GLOBAL.Loading = loading
            }}
          />
        </StoreProvider>,
      ),
    )
  },
  /** So many messages between Ann and Bo. */
  talk(count: number): void {
    // Every seventh message, beginning with the first, is longer: 'Message 1' and 'Message 8'
    // repeat the phrase three times. Rows therefore differ in height.
    const history = Array.from({ length: count }, (_, index) =>
      said(
        index,
        count,
        `Message ${index + 1}${index % 7 === 0 ? ' about the bridge over the river'.repeat(3) : ''}`,
      ),
    )
    keep('bo22', history)
  },
  keep,
  said,
  /** Makes a map of wells, for an account. */
  async makeMap(account: string, name: string, wells = 1): Promise<void> {
    const session = await engine()
    // The account's directory is set before anything is created, so that the map is saved under
    // this account and not under the one used before.
    await OScene.setCustomerDirectory(account)
    const server = `${account}/Data/Datasource/${name}.pqb`
    await session.data.createDatasource(server)
    await session.openDatasource(name, server)
    await OMap.createDataset(name, 'Wells', DatasetType.POINT)
    // Wells lie one degree apart along the same latitude: three of them are at 10, 11 and 12 by
    // 50.
    const points = Array.from({ length: wells }, (_, place) => ({
      geometry: { type: 'Point' as const, coordinates: [10 + place, 50] },
      values: {},
    }))
    await session.data.append({ path: server, dataset: 'Wells' }, points)
    await OMap.addLayers(['Wells'], name)
    // Saved last, when the layer is already in the map; saved earlier, the map would be kept
    // without its wells.
    await OMap.saveMapName(name)
  },
  open: NavigationService.navigate,
}
export type ChatPages = typeof chat
;(window as unknown as { chat: ChatPages }).chat = chat

document.head.insertAdjacentHTML(
  'beforeend',
  '<meta name="viewport" content="width=device-width"><style>html,body,#root{height:100%;margin:0}#root{position:relative;display:flex;flex-direction:column}.card{position:absolute;inset:0;display:flex;flex-direction:column}</style>',
)
const place = document.body.appendChild(document.createElement('div'))
place.id = 'root'
/**
 * The helpers above use this root only when called, so it may be made at the end, once its element
 * exists.
 */
const root = createRoot(place)
