import { http } from '@/platform/http'

interface Sent {
  /** Goes with "POST" and "PUT" alone. */
  body?: unknown
  headers?: Record<string, string>
}

/** Asks a server for JSON, within the session that it has given. Nothing when there is no sound answer. */
export async function request(
  address: string,
  method: 'GET' | 'POST' | 'PUT' | 'DELETE' | 'HEAD' = 'GET',
  { body, headers }: Sent = {},
): Promise<unknown> {
  const json = method === 'POST' || method === 'PUT' ? body : undefined
  const asJson = { Accept: 'application/json', 'Content-Type': 'application/json' }
  try {
    const answer = await http.send(address, {
      method,
      json,
      headers: { ...asJson, ...headers },
      withSession: true,
    })
    return await answer.json()
  } catch (error) {
    console.warn(`There is no answer to read: ${error}`)
    return undefined
  }
}
