import { dateText } from '@/utils/dateText'
import { isolated } from '@/utils/isolated'

/** Puts a question with titled answers. Nothing comes back when it is waved aside. */
export type Ask = <Answer extends string>(
  title: string,
  answers: Record<Answer, string>,
) => Promise<Answer | undefined>

/** What was left behind, and since when. */
export function questionAbout(question: string, name: string, since: number): string {
  return `${question}\n${[name && isolated(name), dateText(since)].filter(Boolean).join(', ')}`
}
