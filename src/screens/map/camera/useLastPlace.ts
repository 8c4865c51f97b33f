import { useEffect } from 'react'
import { OMap } from '@/bridge/EngineBridge'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { userName } from '../toolbar/tools/start/account'

const records = browserKeyValueStore('state')

interface Place {
  /** Longitude and latitude. */
  center: { x: number; y: number }
  /** N of "1:N". */
  scale: number
}

/** A map without a file doesn't say where it is looked at: once it is open, it goes where this tile's last one was left. */
export function useLastPlace(isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return
    const key = `mapPlace ${GLOBAL.Type} ${userName()}`
    const warn = (error: unknown) =>
      console.warn(`The map's place isn't known or will be forgotten: ${error}`)
    let isHere = false
    const go = async () => {
      const last = await records.get<Place>(key)
      if (!last) return
      await Promise.all([OMap.moveToPoint(last.center), OMap.setScale(1 / last.scale)])
    }
    const keep = async () => {
      // A map that was opened since then has a file.
      if (!isHere || store.getState().map.currentMap.path) return
      const [center, scale] = await Promise.all([OMap.getMapcenterPosition(), OMap.getMapScale()])
      await records.set(key, { center, scale } satisfies Place)
    }
    void go()
      .catch(warn)
      .finally(() => {
        isHere = true
      })
    const moves = OMap.addScaleChangeDelegate({ scaleViewChange: () => void keep().catch(warn) })
    return () => moves.remove()
  }, [isWanted])
}
