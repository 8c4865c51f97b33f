import type { Person } from '@/conversation'
import type { Contact } from '@/platform/contacts'

/** Somebody of the phone's contacts who has an account. */
export interface Candidate extends Person {
  /** As the address book has it, with the number or address by which the account was found. */
  contact: string
}

/** So many contacts are looked up at the same time. */
const atOnce = 5

/** Looks contacts up, some at a time, and tells of everybody who is there. It ends early once `isWanted` says no. */
export async function findContacts(
  contacts: readonly Contact[],
  find: (known: string, isPhone: boolean) => Promise<Person | undefined>,
  onFound: (candidate: Candidate) => void,
  isWanted: () => boolean,
): Promise<void> {
  for (let start = 0; start < contacts.length && isWanted(); start += atOnce)
    await Promise.all(
      contacts.slice(start, start + atOnce).map(async ({ name, phoneNumbers, emails }) => {
        const known = [
          ...phoneNumbers.map((number) => ({ text: number.replace(/\D/g, ''), isPhone: true })),
          ...emails.map((text) => ({ text, isPhone: false })),
        ]
        for (const { text, isPhone } of known) {
          const person = text && isWanted() ? await find(text, isPhone) : undefined
          if (person) onFound({ ...person, contact: `${name} ${text}`.trim() })
        }
      }),
    )
}
