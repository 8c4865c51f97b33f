import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'
import { makerOf } from './ids'

/** A cowork lasts as long as its maker takes part. Rejects when nobody can say. */
export async function isCoworkRunning(coworkId: string): Promise<boolean> {
  const queue = encodeURIComponent(`Message_${makerOf(coworkId)}`)
  const answer = await http.send(`${onlineService}/broker/api/bindings/%2F/e/message.group/q/${queue}`, {
    withSession: true,
  })
  if (!answer.ok) throw new Error(`The broker answers ${answer.status}`)
  const bindings: unknown = await answer.json()
  return Array.isArray(bindings) && bindings.some(({ routing_key }) => routing_key === coworkId)
}
