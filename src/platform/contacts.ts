/** Somebody from the phone's address book. */
export interface Contact {
  name: string
  phoneNumbers: string[]
  emails: string[]
}

interface PickedContact {
  name?: string[]
  tel?: string[]
  email?: string[]
}

interface ContactPicker {
  select(properties: string[], options: { multiple: boolean }): Promise<PickedContact[]>
}

/** Most browsers give out no contacts. */
export const givesContacts = () => 'contacts' in navigator

/** Lets the user choose contacts. Rejects where the device or the user gives none out. */
export async function pickContacts(): Promise<Contact[]> {
  const { contacts } = navigator as { contacts?: ContactPicker }
  if (!contacts) throw new Error('This browser gives out no contacts')
  const picked = await contacts.select(['name', 'tel', 'email'], { multiple: true })
  return picked.map(({ name = [], tel = [], email = [] }) => ({
    name: name[0] ?? '',
    phoneNumbers: tel,
    emails: email,
  }))
}
