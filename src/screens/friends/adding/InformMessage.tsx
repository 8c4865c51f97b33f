import { ScrollView } from 'react-native'
import { Container, EmptyView } from '@/components'
import { FriendListStore, friendRequests, getFriend, type HistoryEntry, MsgConstant } from '@/conversation'
import { words } from '@/language'
import { asks } from '../asks'
import { PersonRow } from '../PersonRow'
import { stamp } from '../stamp'
import { useTalks } from '../useTalks'
import { accept } from './friendship'

/** Who wants to be a friend, the latest first. */
export function InformMessage() {
  const requests = (useTalks()[friendRequests]?.history ?? []).toReversed()
  return (
    <Container headerProps={{ title: words().Friends.TITLE_NOTIFICATION }}>
      {requests.length === 0 && <EmptyView />}
      <ScrollView>
        {requests.map((request) => (
          <PersonRow
            key={request.msgId}
            name={request.originMsg.user.name}
            note={getFriend().loadMsg(request).text}
            time={stamp(request.originMsg.time)}
            isOff={request.originMsg.consumed}
            onPress={() => void answer(request)}
          />
        ))}
      </ScrollView>
    </Container>
  )
}

async function answer(request: HistoryEntry): Promise<void> {
  if (request.type !== MsgConstant.MSG_ADD_FRIEND) return
  const isKnown = FriendListStore.isFriend(request.originMsg.user.id)
  if (isKnown || (await asks(words().Friends.FRIEND_RESPOND))) await accept(request)
}
