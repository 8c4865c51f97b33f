import { type Ref, type RefObject, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { PopMenu, type PopMenuHandle } from '@/components'
import { createQueue } from '@/platform/queue'
import type { Ask } from './ask'
import { askForEdits } from './askForEdits'
import { askForMaps } from './askForMaps'
import { askForTracks } from './askForTracks'
import { asking } from './asking'

export interface UnfinishedWorkHandle {
  /** Asks about all that was cut off: first the map, then what was done on it, until a tool is open again. */
  offer(): Promise<void>
  /** Asks about objects that a tool has just left behind. */
  offerTracks(): Promise<void>
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    unfinishedWork?: UnfinishedWorkHandle | null
  }
}

interface Question {
  title: string
  answers: [name: string, title: string][]
  settle(name?: string): void
}

/**
 * Work that was neither saved nor dropped when the application or a tool ended: nothing of it is lost. There is one
 * question at a time, and whoever waves it aside is asked again at the next map. `dressing` is what comes over the map.
 */
export function UnfinishedWork(props: {
  ref?: Ref<UnfinishedWorkHandle>
  dressing: RefObject<Promise<void> | undefined>
}) {
  const menu = useRef<PopMenuHandle>(null)
  const [question, setQuestion] = useState<Question>()
  /** The one that the menu shows, or showed last. */
  const present = useRef<Question>(undefined)
  const [queue] = useState(createQueue)
  const askedTracks = useRef(new Set<string>())

  useEffect(() => {
    if (!question) return
    present.current = question
    menu.current?.setVisible(true)
  }, [question])
  useImperativeHandle(props.ref, () => {
    const ask: Ask = (title, answers) =>
      new Promise((resolve) => {
        const settle = resolve as Question['settle']
        setQuestion({ title, answers: Object.entries(answers), settle })
      })
    const inTurn = (work: () => Promise<unknown>) =>
      queue(async () => void (await asking(work()))).catch((error: unknown) =>
        console.error(`Unfinished work can't be offered: ${error}`),
      )
    const tracks = () => askForTracks(ask, askedTracks.current)
    return {
      offer: () =>
        inTurn(async () => {
          // Whatever is wrong there, the rest is still asked about.
          await askForMaps(ask, props.dressing).catch((error: unknown) =>
            console.error(`Changes of the map can't be offered: ${error}`),
          )
          if (!(await tracks())) await askForEdits(ask)
        }),
      offerTracks: () => inTurn(tracks),
    }
  }, [props.dressing, queue])

  return (
    <PopMenu
      ref={menu}
      title={question?.title}
      data={question?.answers.map(([name, title]) => ({ title, action: () => question.settle(name) }))}
      onClose={() => present.current?.settle()}
    />
  )
}
