/*
 * Joins the kept conversations with the friend list through shownTalks and draws a row for each
 * result, under a fixed row for friend requests. Marking and deleting go to ChatMessageDispatcher
 * with the ids of user and talk, while a press on a conversation goes to onChoose. One PopMenu
 * serves all rows: a long press fills it with the actions of that row and opens it there.
 */
import { useRef, useState } from 'react'
import { ScrollView } from 'react-native'
import { getThemeAssets } from '@/assets'
import { PopMenu, type PopMenuHandle, type PopMenuItem } from '@/components'
import { ChatMessageDispatcher, friendRequests, getFriend } from '@/conversation'
import { words } from '@/language'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { asks } from '../asks'
import { PersonRow } from '../PersonRow'
import { stamp } from '../stamp'
import { useFriendList } from '../useFriendList'
import { useTalks } from '../useTalks'
import { shownTalks } from './shownTalks'

/** Every conversation with its last message, the newest first, below what asks for an answer. */
export function FriendMessage({ onChoose }: { onChoose: (talkId: string) => void }) {
  const userId = String(useStore(({ user }) => user.currentUser.userId))
  // The requests are kept in here as well, under the key friendRequests. shownTalks passes over
  // ids that have no title in the friend list.
  const talks = useTalks()
  const friends = useFriendList()
  const menu = useRef<PopMenuHandle>(null)
  const [actions, setActions] = useState<readonly PopMenuItem[]>([])
  const { Friends } = words()
  const { icon_notice, contact_photo } = getThemeAssets().friend

  // Works in two steps: called with the items while rendering, it returns the handler that a long
  // press calls later with its place.
  const offer = (items: readonly PopMenuItem[]) => (place: { x: number; y: number }) => {
    setActions(items)
    menu.current?.setVisible(true, place)
  }
  // The first entry is the opposite of the present state: a talk with 3 unread messages offers to
  // mark it read, one with 0 to mark it unread.
  const actionsOf = (talkId: string, hasUnread: boolean): PopMenuItem[] => [
    hasUnread
      ? { title: Friends.MARK_READ, action: () => ChatMessageDispatcher.readMessage({ userId, talkId }) }
      : { title: Friends.MARK_UNREAD, action: () => ChatMessageDispatcher.unReadMessage({ userId, talkId }) },
    {
      title: Friends.DEL,
      // Nothing is deleted until the question has been answered with yes.
      action: async () => {
        if (await asks(Friends.ALERT_DEL_HISTORY)) ChatMessageDispatcher.delMessage({ userId, talkId })
      },
    },
  ]
  return (
    <>
      <ScrollView>
        <PersonRow
          name={Friends.NOTIFICATION}
          icon={icon_notice}
          hasUnread={(talks[friendRequests]?.unReadMsg ?? 0) > 0}
          onPress={() => {
            // Opening the notices counts as reading them, so the mark is taken away on the press.
            ChatMessageDispatcher.readMessage({ userId, talkId: friendRequests })
            NavigationService.navigate('InformMessage')
          }}
          onLongPress={offer([
            {
              title: Friends.CLEAR_NOTIFICATION,
              action: () => ChatMessageDispatcher.delMessage({ userId, talkId: friendRequests }),
            },
          ])}
        />
        {shownTalks(talks, friends).map(({ id, title, last, hasUnread }) => (
          <PersonRow
            key={id}
            name={title}
            icon={contact_photo}
            note={getFriend()
              .loadMsg(last)
              .text.replace(/[\r\n]/g, '')}
            time={stamp(last.originMsg.time)}
            hasUnread={hasUnread}
            onPress={() => onChoose(id)}
            onLongPress={offer(actionsOf(id, hasUnread))}
          />
        ))}
      </ScrollView>
      <PopMenu ref={menu} data={actions} />
    </>
  )
}
