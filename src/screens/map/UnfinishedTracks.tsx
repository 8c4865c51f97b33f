import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { OCollector } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/components/words'
import { getLayers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { collectionAction } from './toolbar/tools/collection/collectionAction'

type Track = Awaited<ReturnType<typeof OCollector.getUnfinishedTracks>>[number]

export interface UnfinishedTracksHandle {
  /** Asks about each track that was cut off. Whoever cancels is asked again at the next map. */
  offer(): Promise<void>
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Tools that leave a walk behind have it asked about. */
    unfinishedTracks?: UnfinishedTracksHandle
  }
}

/** Walks that were recorded when the application ended: nothing of them is lost. */
export function UnfinishedTracks({ ref }: { ref?: Ref<UnfinishedTracksHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const [tracks, setTracks] = useState<readonly Track[]>([])
  const [track, ...others] = tracks

  useEffect(() => {
    if (track) menu.current?.setVisible(true)
  }, [track])
  const [handle] = useState<UnfinishedTracksHandle>(() => ({
    offer: async () => setTracks(await OCollector.getUnfinishedTracks()),
  }))
  useImperativeHandle(ref, () => handle)
  useEffect(() => {
    GLOBAL.unfinishedTracks = handle
    return () => {
      if (GLOBAL.unfinishedTracks === handle) GLOBAL.unfinishedTracks = undefined
    }
  }, [handle])
  if (!track) return null

  function goOn(wanted: Track) {
    setTracks([])
    collectionAction.resumeTrack(wanted).catch((error: unknown) => {
      console.error(`A track can't be taken up: ${error}`)
      Toast.show(words().Prompt.EDIT_FAILED)
    })
  }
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
        { title: Application.TRACK_GO_ON, action: () => goOn(track) },
        { title: Prompt.SAVE_YES, action: () => void keep(track) },
        { title: Prompt.DELETE, action: () => void drop(track) },
      ]}
    />
  )
}
