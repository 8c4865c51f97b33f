import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { OCollector } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/components/words'
import { getLayers, store } from '@/store'
import { Toast } from '@/utils/toast'

type Track = Awaited<ReturnType<typeof OCollector.getUnfinishedTracks>>[number]

export interface UnfinishedTracksHandle {
  /** Asks about each track that was cut off. Whoever cancels is asked again at the next map. */
  offer(): Promise<void>
}

/** Walks that were recorded when the application ended: nothing of them is lost. */
export function UnfinishedTracks({ ref }: { ref?: Ref<UnfinishedTracksHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const [tracks, setTracks] = useState<readonly Track[]>([])
  const [track, ...others] = tracks

  useEffect(() => {
    if (track) menu.current?.setVisible(true)
  }, [track])
  useImperativeHandle(ref, () => ({ offer: async () => setTracks(await OCollector.getUnfinishedTracks()) }))
  if (!track) return null

  async function keep({ id }: Track) {
    const { SAVE_SUCCESSFULLY, SAVE_FAILED } = words().Prompt
    const isKept = await OCollector.resumeTrack(id)
      .then(() => OCollector.submit())
      .catch((error: unknown) => {
        console.error(`A track can't be stored: ${error}`)
        return false
      })
    await OCollector.stopCollect()
    Toast.show(isKept ? SAVE_SUCCESSFULLY : SAVE_FAILED)
    await store.dispatch(getLayers())
    setTracks(others)
  }
  async function drop({ id }: Track) {
    await OCollector.discardTrack(id)
    setTracks(others)
  }
  const { Application, Prompt } = words()
  return (
    <PopMenu
      ref={menu}
      title={`${Application.TRACK_UNFINISHED}\n${track.dataset}, ${new Date(track.begun).toLocaleString()}`}
      data={[
        { title: Prompt.SAVE_YES, action: () => void keep(track) },
        { title: Prompt.DELETE, action: () => void drop(track) },
      ]}
    />
  )
}
