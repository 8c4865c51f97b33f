import { expect, test } from 'vitest'
import { type Candidate, findContacts } from './findContacts'

test('contacts are looked up five at a time, by their plain numbers and by their addresses', async () => {
  const contacts = Array.from({ length: 12 }, (_, index) => ({
    name: `Contact ${index}`,
    phoneNumbers: index === 3 ? ['+86 138-0000 0003'] : [],
    emails: [`c${index}@example.org`],
  }))
  const found: Candidate[] = []
  let [running, most] = [0, 0]
  const find = async (known: string, isPhone: boolean) => {
    most = Math.max(most, ++running)
    await new Promise((resolve) => setTimeout(resolve))
    running--
    if (isPhone) return known === '8613800000003' ? { id: 'bo', name: 'Bo' } : undefined
    return known === 'c11@example.org' ? { id: 'cy', name: 'Cy' } : undefined
  }
  await findContacts(
    contacts,
    find,
    (candidate) => found.push(candidate),
    () => true,
  )
  expect(found).toEqual([
    { id: 'bo', name: 'Bo', contact: 'Contact 3 8613800000003' },
    { id: 'cy', name: 'Cy', contact: 'Contact 11 c11@example.org' },
  ])
  expect(most).toBe(5)
})
