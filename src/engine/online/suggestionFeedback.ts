import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'

export interface Feedback {
  problemItems: { problemTitle: string }[]
  problemsDetail: string
  contactWay: string
}

/** Sends a report to those who run the online service. True once they have it. */
export async function suggestionFeedback(feedback: Feedback): Promise<boolean> {
  const address = `${onlineService}/web/feedback.json`
  const answer = await http.send(address, { method: 'POST', json: feedback, withSession: true })
  if (!answer.ok) return false
  const { succeed } = (await answer.json()) as { succeed?: unknown }
  return succeed === true
}
