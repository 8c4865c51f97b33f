/*
 * Shows one conversation with the composer under its messages, and represents it towards the
 * conversation service while it is open. The messages come through useTalks. News from other
 * talks, the end of a group and changes of cowork arrive instead through the callbacks of one
 * ChatPage object, which is handed to setCurChat and turns them into state. Texts, places,
 * pictures and archives go out through the outbox, and their promises all pass through one
 * function that scrolls to the end and reports failures.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container, HeaderButton } from '@/components'
import { look } from '@/components/look'
import {
  type ChatAction,
  type ChatPage,
  CoworkSession,
  FriendListStore,
  getFriend,
  type HistoryEntry,
  isGroupId,
  MsgConstant,
  progressOf,
  saidBy,
} from '@/conversation'
import { words } from '@/language'
import { removeBackAction, setBackAction, store, useStore } from '@/store'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import type { Launcher } from '../openCoworkMap'
import { fetchFile, isFetching } from '../received/fetchFile'
import { useFriendList } from '../useFriendList'
import { useTalks } from '../useTalks'
import { ChatActionsPanel } from './ChatActionsPanel'
import { ChatImageViewer } from './ChatImageViewer'
import { Composer } from './Composer'
import { CoworkButton } from './CoworkButton'
import { askToEndCowork } from './endCowork'
import { MessageList, type MessageListHandle } from './MessageList'
import { MessageRow } from './MessageRow'
import { sendAgain, sendArchive, sendLocation, sendPicture, sendText, stateOf } from './outbox'
import { touchMessage } from './touchMessage'

/**
 * One shared array, so that a talk without history gets the same object at each render. A new []
 * every time would look like changed messages to MessageList, whose layout effect depends on them.
 */
const nothing: HistoryEntry[] = []

interface ChatParams {
  targetId?: string
  /** What the conversation begins with. */
  action?: readonly ChatAction[]
}

/** Done once, also when the page is drawn anew for somebody else. */
const handled = new WeakSet<readonly ChatAction[]>()

/** The conversation with a friend or a group. */
export function Chat({ targetId: given, action }: ChatParams) {
  // Below a map that was opened first, it is what the people on that map say.
  const [besideMap] = useState(CoworkSession.talkId)
  // An id that was passed in wins over the one of the running cowork. The latter is read once, so
  // a later change of CoworkSession.talkId doesn't switch an open page to other people.
  const targetId = given ?? besideMap
  const userId = useStore(({ user }) => user.currentUser.userId)
  // Somebody else's conversation begins anew.
  return userId && targetId ? (
    <Conversation key={`${userId} ${targetId}`} userId={String(userId)} talkId={targetId} action={action} />
  ) : (
    <Container headerProps={{}} showFullInMap />
  )
}

interface ConversationProps extends Pick<ChatParams, 'action'> {
  userId: string
  talkId: string
}

function Conversation({ userId, talkId, action }: ConversationProps) {
  const messages = useTalks()[talkId]?.history ?? nothing
  useFriendList()
  const isGroup = isGroupId(talkId)
  // A talk with a friend can always be written in, one with a group only while this account is a
  // member. Without that, a note stands in place of the composer and the settings button is gone.
  const canWrite = !isGroup || FriendListStore.isInGroup(talkId, userId)
  const [hasOtherNews, setOtherNews] = useState(false)
  const [heard, setHeard] = useState('')
  const [end, setEnd] = useState('')
  // Read from GLOBAL only at the start; later changes arrive through setCoworkMode of the page
  // below.
  const [isCowork, setCowork] = useState(Boolean(GLOBAL.coworkMode))
  // Something was shared from an open map. Other maps, and whatever closes all pages, would take it away.
  const [isAboveMap] = useState(!isCowork && NavigationService.isInMap())
  const [viewed, setViewed] = useState<number>()
  const list = useRef<MessageListHandle>(null)
  // A ref and not state, because onReceive reads it long after the render that made it. State
  // would have to be a dependency of the page, which would then be registered anew at every change
  // of focus.
  const isCovered = useRef(true)
  usePageFocus(
    () => {
      isCovered.current = false
    },
    () => {
      isCovered.current = true
    },
  )

  /** Whoever says something wants to see it there. */
  const send = useCallback((work: Promise<unknown>) => {
    // Scrolls before the work is done, and turns following on, so the message is in sight as soon
    // as it joins the list. A failure is caught here, so callers needn't wait for the promise.
    list.current?.showNewest()
    work.catch((error) => {
      tellFailure(words().Friends.SEND_FAIL, error)
    })
  }, [])
  // Must stay the same object as long as the conversation is open, since the effects below depend
  // on it. Its dependencies don't change within one mount: send has none of its own, and another
  // user or talk gets another key and so a new Conversation.
  const page = useMemo(
    (): ChatPage => ({
      targetId: talkId,
      // A getter, so that each reading asks for the present friend or group and not for the one
      // known when the page was made.
      get targetUser() {
        return getFriend().getTargetUser(talkId)
      },
      onReceive(msgId) {
        setOtherNews(false)
        const message = getFriend().getMsgByMsgId(talkId, msgId)
        // The message may not be found under this id; then nothing is announced.
        if (!message) return
        const said = saidBy(message)
        setHeard(said)
        // Whoever works on the map beside it hears them, too.
        if (isCovered.current && message.originMsg.user.id !== userId)
          Toast.show(said, { duration: Toast.DURATION.TOAST_LONG })
      },
      showInformSpot: setOtherNews,
      onReceiveProgress() {},
      onFriendListChanged() {},
      onEnd: setEnd,
      setCoworkMode: setCowork,
      back: () => askToEndCowork(talkId),
      _handleAciton(actions) {
        // An entry without a type counts as MSG_FILE. Entries with other names than onSendFile are
        // passed over, and several archives are started one after another without waiting for each
        // other.
        for (const { name, type = MsgConstant.MSG_FILE, filePath, fileName, extraInfo } of actions)
          if (name === 'onSendFile') send(sendArchive(talkId, type, filePath, fileName, extraInfo))
      },
    }),
    [talkId, userId, send],
  )
  // A group that has ended is listed no more.
  const [titleAtFirst] = useState(() => page.targetUser.title)
  // The title of the first render stands in when the present one is empty, so the header keeps its
  // name after the group is gone.
  const title = page.targetUser.title || titleAtFirst
  useEffect(() => {
    // Taken once and given to both calls, so that closing carries the same time as the opening it
    // belongs to.
    const openedAt = Date.now()
    getFriend().setCurChat(page, openedAt)
    return () => getFriend().setCurChat(undefined, openedAt)
  }, [page])

  // Stands after the effect that registers the page, because effects run in the order in which
  // they are written: the page is the current chat before anything is sent. The array itself is
  // the mark of being handled, so the same one is sent once, while a new array with equal entries
  // is sent again.
  useEffect(() => {
    if (!action || handled.has(action)) return
    handled.add(action)
    page._handleAciton(action)
  }, [action, page])

  // While a map is open beside it, the conversation isn't left by accident.
  useEffect(() => {
    if (!isCowork) return
    // Uses the same function as the header's back button, so both ways out ask about the cowork
    // first. The cleanup removes it under the same key when the cowork ends or the page goes.
    void store.dispatch(setBackAction({ key: 'Chat', action: page.back }))
    return () => void store.dispatch(removeBackAction({ key: 'Chat' }))
  }, [isCowork, page])

  const touch = useCallback(
    (message: HistoryEntry) =>
      void touchMessage(message, {
        talkId,
        // The msgId is used below as an index into messages, so it has to equal the message's
        // place in the history.
        view: ({ msgId }) => setViewed(msgId),
      }),
    [talkId],
  )
  const again = useCallback((message: HistoryEntry) => void sendAgain(talkId, message), [talkId])
  // Keeps its identity between renders, as MessageList asks, since its rows are memoized and a new
  // function would draw every one of them again.
  const renderMessage = useCallback(
    (message: HistoryEntry, before?: HistoryEntry, after?: HistoryEntry) => (
      <MessageRow
        message={message}
        before={before}
        after={after}
        isOwn={message.originMsg.user.id === userId}
        talkId={talkId}
        state={stateOf(talkId, message)}
        progress={progressOf(talkId, message)}
        onTouch={touch}
        onSendAgain={again}
      />
    ),
    [userId, talkId, touch, again],
  )
  function loadPicture(message: HistoryEntry) {
    // A second tap while the picture is on its way only gives a notice and starts no second
    // download.
    if (isFetching(talkId, message)) Toast.show(words().Friends.WAIT_DOWNLOADING)
    else void fetchFile(talkId, message)
  }

  const settings = canWrite && !isAboveMap && (
    <HeaderButton
      icon={getThemeAssets().friend[isGroup ? 'friend_group' : 'contact_photo']}
      aria-label={words().Profile.SETTINGS}
      onPress={() =>
        NavigationService.navigate(isGroup ? 'ManageGroup' : 'ManageFriend', { targetId: talkId })
      }
    />
  )
  return (
    <Container
      headerProps={{
        title,
        headerRight: settings,
        backAction: isCowork ? page.back : undefined,
      }}
      showFullInMap
      hideInBackground={false}
    >
      <View style={styles.page}>
        <MessageList ref={list} messages={messages} renderMessage={renderMessage} aria-label={title} />
        {!canWrite && (
          <Text style={[styles.end, { fontSize: size.fontSize.fontSizeMd }]}>
            {end || words().Application.GROUP_LEFT}
          </Text>
        )}
        {canWrite && (
          <Composer
            talkId={talkId}
            onSend={(text) => send(sendText(talkId, text))}
            renderMore={(close) => (
              <ChatActionsPanel
                close={close}
                onMap={(archive, name) => send(sendArchive(talkId, MsgConstant.MSG_MAP, archive, name))}
                onPlace={({ address, longitude, latitude }) =>
                  send(sendLocation(talkId, address, longitude, latitude))
                }
                onPicture={(photo) => send(sendPicture(talkId, photo))}
              />
            )}
          />
        )}
      </View>
      <Text role="log" style={styles.heard}>
        {heard}
      </Text>
      {hasOtherNews && <View style={styles.spot} />}
      {isCowork && (
        <CoworkButton onPress={() => void (getFriend().curMod as Launcher | undefined)?.action()} />
      )}
      {viewed !== undefined && messages[viewed] && (
        <ChatImageViewer
          message={messages[viewed]}
          progress={progressOf(talkId, messages[viewed])}
          load={loadPicture}
          close={() => setViewed(undefined)}
        />
      )}
    </Container>
  )
}

/**
 * The heard text keeps one unit of size and no opacity instead of being hidden by display, because
 * screen readers skip what isn't displayed.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: look.held },
  end: { padding: 20, color: look.quiet, textAlign: 'center' },
  // For those who listen to their screen.
  heard: { position: 'absolute', width: 1, height: 1, opacity: 0, overflow: 'hidden' },
  spot: {
    position: 'absolute',
    top: 8,
    left: 44,
    width: 14,
    height: 14,
    borderRadius: 7,
    backgroundColor: color.red,
  },
})
