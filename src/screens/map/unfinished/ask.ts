import { isolated } from '@/utils/isolated'

/** Puts a question with titled answers. Nothing comes back when it is waved aside. */
export type Ask = <Answer extends string>(
  title: string,
  answers: Record<Answer, string>,
) => Promise<Answer | undefined>

/** What was left behind, and since when. */
export const questionAbout = (question: string, name: string, since: number): string =>
  `${question}\n${[name && isolated(name), new Date(since).toLocaleString()].filter(Boolean).join(', ')}`
