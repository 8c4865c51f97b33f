import { useEffect, useState } from 'react'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

export interface PackagedPageProps {
  /** The file's name. */
  name: string
  title: string
  onLoad?: () => void
}

/** A page that comes with the application. It opens without a network and runs no scripts. */
export function PackagedPage({ name, title, onLoad }: PackagedPageProps) {
  const [loaded, setLoaded] = useState<{ name: string; text: string }>()
  useEffect(() => {
    let isWanted = true
    const load = async () => {
      const answer = await fetch(import.meta.env.BASE_URL + name)
      if (!answer.ok) throw new Error(`${name}: ${answer.status}`)
      const text = await answer.text()
      if (isWanted) setLoaded({ name, text })
    }
    load().catch((error) => {
      console.warn(String(error))
      if (isWanted) Toast.show(words().Prompt.NETWORK_ERROR)
    })
    return () => {
      isWanted = false
    }
  }, [name])
  if (loaded?.name !== name) return null
  // A frame that changes its page adds a step to the browser's history; a new frame doesn't.
  return (
    <iframe key={name} title={title} sandbox="" srcDoc={loaded.text} onLoad={onLoad} className="web-page" />
  )
}
