/*
 * Offers the objects whose collection was cut off, one at a time, in a menu. The handle is
 * reachable through the ref and through `GLOBAL`, so tools can call `offer` as well. Ids already
 * asked about are remembered while the component is mounted, which keeps a repeated `offer` from
 * asking twice.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { OCollector } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { words } from '@/components/words'
import { getLayers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { collectionAction } from './toolbar/tools/collection/collectionAction'
import { wayOf } from './toolbar/tools/collection/ways'

type Track = Awaited<ReturnType<typeof OCollector.getUnfinishedTracks>>[number]

export interface UnfinishedTracksHandle {
  /** Asks about each object that was left behind. Whoever cancels is asked again at the next map. */
  offer(): Promise<void>
}

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Tools that may leave an object behind have it asked about. */
    unfinishedTracks?: UnfinishedTracksHandle
  }
}

/** Objects that were being collected when the application or the tool ended: nothing of them is lost. */
export function UnfinishedTracks({ ref }: { ref?: Ref<UnfinishedTracksHandle> }) {
  const menu = useRef<PopMenuHandle>(null)
  const [tracks, setTracks] = useState<readonly Track[]>([])
  const [track, ...others] = tracks
  /** By id. */
  const asked = useRef(new Set<string>())

  useEffect(() => {
    if (!track) return
    // Only the track in front is noted, so those behind it that were never shown come up at the
    // next `offer`.
    asked.current.add(track.id)
    menu.current?.setVisible(true)
  }, [track])
  // Made once and kept, since the cleanup below recognises its own registration by identity.
  const [handle] = useState<UnfinishedTracksHandle>(() => ({
    async offer() {
      const left = await OCollector.getUnfinishedTracks()
      setTracks(left.filter(({ id }) => !asked.current.has(id)))
    },
  }))
  useImperativeHandle(ref, () => handle)
  useEffect(() => {
    GLOBAL.unfinishedTracks = handle
    return () => {
      // Another instance may have registered before this one goes; its handle must stay.
      if (GLOBAL.unfinishedTracks === handle) GLOBAL.unfinishedTracks = undefined
    }
  }, [handle])
  if (!track) return null

  function goOn(wanted: Track) {
    setTracks([])
    // Forgotten again, so that the track is asked about anew if the tool leaves it behind a second
    // time.
    asked.current.delete(wanted.id)
    collectionAction.resumeTrack(wanted).catch((error: unknown) => {
      console.error(`A track can't be taken up: ${error}`)
      Toast.show(words().Prompt.EDIT_FAILED)
    })
  }
  async function keep({ id }: Track) {
    const { SAVE_SUCCESSFULLY, SAVE_FAILED } = words().Prompt
    // The track has to be resumed before it can be submitted. If either step throws, the answer is
    // false.
    const isKept = await OCollector.resumeTrack(id)
      .then(() => OCollector.submit())
      .catch((error: unknown) => {
        console.error(`A track can't be stored: ${error}`)
        return false
      })
    // Collecting ends whether or not the track was stored, and before the next one is offered.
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
  const { TRACK_UNFINISHED, TRACK_GO_ON, DRAWING_UNFINISHED, DRAWING_GO_ON } = Application
  // Ways whose method name ends in 'Draw' get the wording for drawings. A mode without a known way
  // gives '' and counts as a track.
  const isDrawing = /Draw$/.test(wayOf(track.mode)?.method ?? '')
  return (
    <PopMenu
      ref={menu}
      title={`${isDrawing ? DRAWING_UNFINISHED : TRACK_UNFINISHED}\n${track.dataset}, ${new Date(track.begun).toLocaleString()}`}
      data={[
        { title: isDrawing ? DRAWING_GO_ON : TRACK_GO_ON, action: () => goOn(track) },
        { title: Prompt.SAVE_YES, action: () => void keep(track) },
        { title: Prompt.DELETE, action: () => void drop(track) },
      ]}
    />
  )
}
