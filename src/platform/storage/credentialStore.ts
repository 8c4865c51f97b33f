import { browserKeyValueStore, type KeyValueStore } from './keyValueStore'

/** An account is its kind, its name and, for a portal, the portal's address: two servers never share a password. */
export interface Account {
  userType: string
  userName: string
  serverUrl?: string
}

export interface CredentialStore {
  password(account: Account): Promise<string | undefined>
  keep(account: Account, password: string): Promise<void>
  forget(account: Account): Promise<void>
}

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const keyName = 'key'

/**
 * Passwords, encrypted with a key that the browser keeps and never shows, not even to us. This protects a copy
 * of the stored data, not a device that somebody else has unlocked.
 */
export function createCredentialStore(records: KeyValueStore): CredentialStore {
  let opening: Promise<CryptoKey> | undefined

  const key = () => {
    opening ??= keyOf(records)
    return opening
  }

  return {
    async password(account) {
      const id = idOf(account)
      const sealed = await records.get<Sealed>(id)
      if (!sealed) return undefined
      const box = { name: 'AES-GCM', iv: sealed.iv, additionalData: new TextEncoder().encode(id) }
      return new TextDecoder().decode(await crypto.subtle.decrypt(box, await key(), sealed.data))
    },
    async keep(account, password) {
      const id = idOf(account)
      const iv = crypto.getRandomValues(new Uint8Array(12))
      const box = { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(id) }
      const data = await crypto.subtle.encrypt(box, await key(), new TextEncoder().encode(password))
      await records.set(id, { iv, data } satisfies Sealed)
    },
    forget: (account) => records.remove(idOf(account)),
  }
}

export const credentialStore = createCredentialStore(browserKeyValueStore('credentials'))

function idOf({ userType, userName, serverUrl = '' }: Account): string {
  return JSON.stringify([userType, userName, serverUrl.replace(/\/+$/, '')])
}

async function keyOf(records: KeyValueStore): Promise<CryptoKey> {
  const kept = await records.get<CryptoKey>(keyName)
  if (kept) return kept
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  await records.set(keyName, made)
  return made
}
