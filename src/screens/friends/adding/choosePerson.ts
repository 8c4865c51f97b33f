import { FriendListStore, type Person } from '@/conversation'
import { me } from '@/conversation/currentUser'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { asks } from '../asks'
import { ask } from './friendship'

/** What a tap on somebody who was found does: talk with friends, ask all others. */
export async function choosePerson(person: Person): Promise<void> {
  const { ADD_SELF, ADD_AS_FRIEND } = words().Friends
  if (person.id === me().userId) return Toast.show(ADD_SELF)
  if (FriendListStore.isFriend(person.id)) return NavigationService.navigate('Chat', { targetId: person.id })
  if ((await asks(ADD_AS_FRIEND)) && (await ask(person))) Toast.show(words().Application.FRIEND_ASKED)
}
