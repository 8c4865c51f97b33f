import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { letters } from '@/platform/letters'
import { useFileAddress } from '../useFileAddress'
import type { AlbumItem } from './albums'
import { shownDuration } from './selection'

export interface ThumbnailProps {
  item: AlbumItem
  edge: number
  /** How long a video lasts, once its file has said so. */
  withDuration?: boolean
}

/** Fills a square with a photo, or with the first picture of a video. */
export function Thumbnail({ item, edge, withDuration = false }: ThumbnailProps) {
  const { address } = useFileAddress(item.uri)
  const [duration, setDuration] = useState(item.playableDuration)
  const isVideo = item.type?.toLowerCase().includes('video')
  const style = { width: edge, height: edge, objectFit: 'cover' } as const
  return (
    <View style={[styles.square, { width: edge, height: edge }]}>
      {address &&
        (isVideo ? (
          <video
            // Without a place in time some browsers show no picture before the video plays.
            src={`${address}#t=0.1`}
            muted
            playsInline
            preload="metadata"
            onLoadedMetadata={({ currentTarget }) => {
              // Films of this browser may not say how long they are.
              if (!Number.isFinite(currentTarget.duration)) return
              item.playableDuration = currentTarget.duration
              setDuration(currentTarget.duration)
            }}
            style={style}
          />
        ) : (
          <img src={address} alt="" draggable={false} decoding="async" style={style} />
        ))}
      {withDuration && isVideo && duration !== undefined && duration >= 0 && (
        <Text style={styles.duration}>{shownDuration(duration)}</Text>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  square: { overflow: 'hidden', backgroundColor: '#DBDFE5' },
  duration: {
    position: 'absolute',
    right: 4,
    bottom: 4,
    paddingHorizontal: 5,
    borderRadius: 4,
    fontSize: letters(13),
    color: '#FFFFFF',
    backgroundColor: 'rgba(24, 24, 24, 0.65)',
  },
})
