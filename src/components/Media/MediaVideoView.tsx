/*
 * Plays one video with a progress bar at the top, a play button in the middle and, when asked for,
 * a button back. The video element leads: the button and the handle only tell it to play or pause,
 * and its events set the status from which icon and controls follow, so a pause made by the
 * browser shows as well. Progress goes to the bar through its ref and needs no render here. A
 * missing or unplayable file puts a fault in place of the play button.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { words } from '@/language'
import { lastName } from '@/platform/files/path'
import { scaleSize } from '@/utils/screen'
import { Progress, type ProgressHandle } from '../Progress/Progress'
import { useFileAddress } from '../useFileAddress'
import { MediaFault } from './MediaFault'

/**
 * STOP stands for both a video not yet played and one at its end: from either, playing starts at
 * 0.
 */
export const VIDEO_STATUS = { PLAYING: 1, PAUSE: 2, STOP: 3 } as const
type VideoStatus = (typeof VIDEO_STATUS)[keyof typeof VIDEO_STATUS]

export interface MediaVideoViewHandle {
  /** Plays a video that rests, from its start when it had come to its end, and pauses one that plays. */
  play(): void
  pause(): void
  /** Toggles without a flag. With `autoDismiss` the controls leave after a moment. */
  setVideoControllerVisible(options?: { visible?: boolean; autoDismiss?: boolean }): void
}

export interface MediaVideoViewProps {
  ref?: Ref<MediaVideoViewHandle>
  uri: string
  withBackBtn?: boolean
  backAction?: () => void
}

/**
 * In milliseconds.
 */
const DISMISS = 2000

export function MediaVideoView({ ref, uri, withBackBtn = false, backAction }: MediaVideoViewProps) {
  const { address, isMissing } = useFileAddress(uri)
  // Starting from STOP makes the first play begin at 0 and not at the 0.1 seconds that the address
  // asks for.
  const [status, setStatus] = useState<VideoStatus>(VIDEO_STATUS.STOP)
  const [hasControls, setControls] = useState(false)
  const [isBroken, setBroken] = useState(false)
  const video = useRef<HTMLVideoElement>(null)
  const bar = useRef<ProgressHandle>(null)
  const dismissal = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isPlaying = status === VIDEO_STATUS.PLAYING
  // A timer that outlives the view would still try to hide its controls.
  useEffect(() => () => clearTimeout(dismissal.current), [])

  function showProgress(share: number) {
    if (bar.current) bar.current.progress = share
  }
  function play() {
    const player = video.current
    // There is no element until the file has an address.
    if (!player) return
    // The status isn't set here: the pause event does that.
    if (isPlaying) return player.pause()
    if (status === VIDEO_STATUS.STOP) {
      player.currentTime = 0
      showProgress(0)
    }
    // What can't be played reports an error of its own; a pause that comes first is none.
    player.play().catch(() => undefined)
  }
  // A tap passes `autoDismiss` alone: the first one shows the controls for two seconds, a second
  // one within that time hides them at once.
  function setVideoControllerVisible({ visible = !hasControls, autoDismiss = false } = {}) {
    // An earlier timer would otherwise cut short the time of controls that were just shown again.
    clearTimeout(dismissal.current)
    if (visible && autoDismiss) dismissal.current = setTimeout(() => setControls(false), DISMISS)
    setControls(visible)
  }
  // Rebuilt at each render, since `play` and the toggle read the status and the controls of their
  // own render.
  useImperativeHandle(ref, () => ({
    play,
    pause: () => video.current?.pause(),
    setVideoControllerVisible,
  }))

  /** In steps of whole seconds. */
  function follow({ currentTime, duration }: HTMLVideoElement) {
    // At 3.4 of 9.6 seconds the share is 3 / 10. An unknown duration is NaN and fails the test
    // below; an endless one gives a share of 0.
    const whole = Math.round(duration)
    if (whole > 0) showProgress(Math.round(currentTime) / whole)
  }
  /** Browsers record films without saying how long they are: a look at the end tells. */
  function learnDuration(film: HTMLVideoElement) {
    // A known length needs no look at the end, and the film stays where it is.
    if (film.duration !== Infinity) return
    const goBack = () => {
      film.currentTime = 0
      showProgress(0)
    }
    // `once` matters: going back is a seek too, and would call this again without end.
    film.addEventListener('seeked', goBack, { once: true })
    // A place far beyond the end takes the browser to the last one it has, and `goBack` then
    // returns to the start.
    film.currentTime = 1e9
  }
  // Both the pause and the end event come here, as a film that ends pauses too; `ended` tells them
  // apart.
  function rest({ ended }: HTMLVideoElement) {
    if (ended) showProgress(1)
    setStatus(ended ? VIDEO_STATUS.STOP : VIDEO_STATUS.PAUSE)
  }

  const { icon_play_white, icon_pause_white } = getPublicAssets().common
  // Never below 64. Half of it as a negative margin puts the button's middle on that of the page.
  const edge = Math.max(64, scaleSize(80))
  const cannotShow = isMissing || isBroken
  return (
    <View style={styles.page}>
      {address && (
        <video
          ref={video}
          // Without a place in time some browsers show no picture before the video plays.
          src={`${address}#t=0.1`}
          playsInline
          preload="auto"
          onLoadedMetadata={({ currentTarget }) => learnDuration(currentTarget)}
          onTimeUpdate={({ currentTarget }) => follow(currentTarget)}
          onPlay={() => setStatus(VIDEO_STATUS.PLAYING)}
          onPause={({ currentTarget }) => rest(currentTarget)}
          onEnded={({ currentTarget }) => rest(currentTarget)}
          onError={() => setBroken(true)}
          style={{ width: '100%', height: '100%', objectFit: 'contain' }}
        />
      )}
      <Pressable
        tabIndex={-1}
        aria-hidden
        onPress={() => setVideoControllerVisible({ autoDismiss: true })}
        style={styles.touch}
      />
      <Progress
        ref={bar}
        aria-label={lastName(uri)}
        progressAniDuration={0}
        style={[styles.bar, { height: scaleSize(20) }]}
      />
      {cannotShow && <MediaFault uri={uri} />}
      {!cannotShow && (hasControls || !isPlaying) && (
        <Pressable
          role="button"
          aria-label={lastName(uri)}
          aria-pressed={isPlaying}
          onPress={play}
          style={[styles.play, { width: edge, height: edge, margin: -edge / 2 }]}
        >
          <Image source={isPlaying ? icon_pause_white : icon_play_white} style={styles.playIcon} />
        </Pressable>
      )}
      {withBackBtn && (
        <Pressable
          role="button"
          aria-label={words().Find.BACK}
          onPress={() => backAction?.()}
          style={[styles.back, { top: scaleSize(20) + 4 }]}
        >
          <Image source={getThemeAssets().ar.icon_ar_back_white} style={styles.backIcon} />
        </Pressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  page: { position: 'absolute', inset: 0, backgroundColor: '#000000' },
  touch: { position: 'absolute', inset: 0 },
  bar: { position: 'absolute', top: 0, left: 0, right: 0, backgroundColor: 'rgba(255, 255, 255, 0.25)' },
  play: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    borderRadius: 100,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(24, 24, 24, 0.6)',
  },
  playIcon: { width: 40, height: 40 },
  back: {
    position: 'absolute',
    left: 8,
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(24, 24, 24, 0.6)',
  },
  backIcon: { width: 28, height: 28 },
})
