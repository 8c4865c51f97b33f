import { useEffect, useState } from 'react'

/** What `read` answers, once it has. Nothing when it fails. It must stay the same function. */
export function useRead<Answer>(read: () => Promise<Answer>): Answer | undefined {
  const [answer, setAnswer] = useState<Answer>()
  useEffect(() => {
    let isOpen = true
    read().then(
      (next) => isOpen && setAnswer(next),
      (error: unknown) => console.error(`The settings can't be read: ${error}`),
    )
    return () => {
      isOpen = false
    }
  }, [read])
  return answer
}
