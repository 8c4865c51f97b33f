/*
 * Draws a bar along the top for a download that concerns the open map module, with its progress
 * taken from the store, and nothing when there is none.
 */
import { useEffect, useRef } from 'react'
import { StyleSheet } from 'react-native'
import { Progress, type ProgressHandle } from '@/components'
import { words } from '@/language'
import { useStore } from '@/store'
import { zIndexLevel } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'

/** What every map module waits for, whoever fetches it. */
const shared = ['mobilenet_quant_224', 'gltf']

/** How far the files are that the open map module waits for. */
export function DownloadBar() {
  // The last fitting entry wins, and one without an id is passed over. Only the number is
  // selected, so other changes to the downloads don't render the bar again.
  const progress = useStore(
    ({ down }) =>
      down.downloads.findLast(
        ({ id, params }) => id && (params.module === GLOBAL.Type || shared.includes(id)),
      )?.progress,
  )
  const bar = useRef<ProgressHandle>(null)
  useEffect(() => {
    // The store counts in percent and the bar in shares of 1, so 45 becomes 0.45. There is no bar
    // to set while nothing is drawn.
    if (bar.current && progress !== undefined) bar.current.progress = progress / 100
  }, [progress])

  if (progress === undefined) return null
  return (
    <Progress
      ref={bar}
      aria-label={words().Prompt.DOWNLOADING}
      progress={progress / 100}
      progressAniDuration={0}
      height={8}
      style={styles.bar}
    />
  )
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: zIndexLevel.FIVE },
})
