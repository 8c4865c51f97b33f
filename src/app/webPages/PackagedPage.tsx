import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { tellFailure } from '@/utils/whyFailed'

export interface PackagedPageProps {
  /** The file's name. */
  name: string
  title: string
  onLoad?: () => void
}

/** A page that comes with the application. It opens without a network and runs no scripts. */
export function PackagedPage({ name, title, onLoad }: PackagedPageProps) {
  const [loaded] = useRead(
    async () => {
      const answer = await fetch(import.meta.env.BASE_URL + name)
      if (!answer.ok) throw new Error(`${name}: ${answer.status}`)
      return { name, text: await answer.text() }
    },
    [name],
    (error) => tellFailure(words().Prompt.NETWORK_ERROR, error),
  )
  if (loaded?.name !== name) return null
  // A frame that changes its page adds a step to the browser's history; a new frame doesn't.
  return (
    <iframe key={name} title={title} sandbox="" srcDoc={loaded.text} onLoad={onLoad} className="web-page" />
  )
}
