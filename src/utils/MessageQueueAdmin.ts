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

const queueOf = (userId: string) => `queues/%2F/Message_${encodeURIComponent(userId)}`

interface Consumer {
  consumer_tag: string
  channel_details: { connection_name: string }
}

async function consumerOf(userId: string): Promise<Consumer | undefined> {
  const queue = await answer<{ consumer_details?: Consumer[] }>(`${queueOf(userId)}?columns=consumer_details`)
  return queue?.consumer_details?.[0]
}

/** Asks who receives the letters of an account. The service tells each account only of its own devices. */
export const MessageQueueAdmin = {
  /**
   * Whether somebody receives letters now. Whom it doesn't know counts as one who does; without an answer it rejects.
   */
  async isConnectService(userId: string): Promise<boolean> {
    const reply = await ask(`${queueOf(userId)}?columns=consumers`)
    return (await reply.json()).consumers !== 0
  },

  /** Which device receives the letters of the account that is logged in; false when none does, or nobody can say. */
  getConsumer: async (userId: string): Promise<string | false> =>
    (await consumerOf(userId))?.consumer_tag ?? false,

  /** What `closeConnection` ends; false when there is none, or nobody can say. */
  getConnection: async (userId: string): Promise<string | false> =>
    (await consumerOf(userId))?.channel_details.connection_name ?? false,

  /** Ends the connection of the device that receives, so that another one can. False when it may still be there. */
  closeConnection: (connection: string): Promise<boolean> =>
    ask(`connections/${encodeURIComponent(connection)}`, 'DELETE').then(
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
