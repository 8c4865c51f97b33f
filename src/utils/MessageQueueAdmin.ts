import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'

const ask = (path: string, method: 'GET' | 'DELETE' = 'GET') =>
  http.send(`${onlineService}/broker/api/${path}`, { method, withSession: true })

async function answer<Content>(path: string): Promise<Content | undefined> {
  try {
    const reply = await ask(path)
    return reply.ok ? await reply.json() : undefined
  } catch {
    return undefined
  }
}

/** Asks who receives the letters of an account. The service answers each account only what is its own. */
export const MessageQueueAdmin = {
  /** Which device receives the letters of the account that is logged in; false when none does, or nobody can say. */
  async getConsumer(userId: string): Promise<string | false> {
    const queue = await answer<{ consumer_details?: { consumer_tag: string }[] }>(
      `queues/%2F/Message_${encodeURIComponent(userId)}?columns=consumer_details`,
    )
    return queue?.consumer_details?.[0]?.consumer_tag ?? false
  },

  /** Ends the connection of the device that receives, so that another one can. False when it may still be there. */
  closeConnection: (userId: string): Promise<boolean> =>
    ask(`connections/${encodeURIComponent(userId)}`, 'DELETE').then(
      ({ ok }) => ok,
      () => false,
    ),

  /** The groups and coworks of a user that we belong to, too, or are invited to; nothing when nobody can say. */
  async sessionsOf(userId: string): Promise<string[] | undefined> {
    const bindings = await answer<{ routing_key: string }[]>(
      `bindings/%2F/e/message.group/q/Message_${encodeURIComponent(userId)}`,
    )
    return bindings?.map(({ routing_key }) => routing_key)
  },

  /** Whether a user still belongs to one of them. */
  checkBinding: async (userId: string, group: string): Promise<boolean> =>
    (await MessageQueueAdmin.sessionsOf(userId))?.includes(group) ?? false,
}
