import type { FriendEntry } from '@/conversation'
import { initialOf } from '@/utils/dataUtil'

export interface InitialSection {
  letter: string
  friends: FriendEntry[]
}

/** Friends under the first letter of what the user calls them. Who hasn't answered yet isn't among them. */
export function byInitial(friends: readonly FriendEntry[]): InitialSection[] {
  const sections = new Map<string, FriendEntry[]>()
  for (const friend of friends) {
    if (friend.info.isFriend === 2) continue
    const letter = initialOf(friend.markName)
    sections.set(letter, [...(sections.get(letter) ?? []), friend])
  }
  return [...sections.keys()].sort().map((letter) => ({ letter, friends: sections.get(letter)! }))
}
