/*
 * Shows the live camera and turns a press of the shutter into a photo or a film, written to the
 * media folder. Both kinds go through `capture`, which moves the status along and ends with a path
 * in `taken` or back at the start. From there the user discards the file or confirms it, and
 * `handOver` gives the paths to the caller's `cb` or, without one, stores them on the map. Files
 * chosen from the album join at `handOver` and skip the capture. Refs hold what must be read at
 * once between renders: the running film, the pending position and the mark against handing over
 * twice.
 */
import { useEffect, useRef, useState } from 'react'
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { OMap } from '@/bridge/EngineBridge'
import { getAlbum, ImageButton, Progress, type ProgressHandle } from '@/components'
import { getMediaTypeByPath } from '@/components/checkType'
import { mediaFolder } from '@/components/ImagePicker/albums'
import { shownDuration } from '@/components/ImagePicker/selection'
import { MediaImageView } from '@/components/Media/MediaImageView'
import { MediaVideoView } from '@/components/Media/MediaVideoView'
import { useBackKey } from '@/components/useBackKey'
import { useBlackEdges } from '@/components/useBlackEdges'
import { words } from '@/language'
import { photoLines, setLines, takePicture, withFlash, withSound } from '@/platform/camera'
import { files } from '@/platform/files/files'
import { uniqueName } from '@/platform/files/uniqueName'
import { letters } from '@/platform/letters'
import { orientation } from '@/platform/orientation'
import { position } from '@/platform/position'
import { filmEnding, type Recording, recordFilm } from '@/platform/recordFilm'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { isTabletDevice } from '@/utils/screen'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import { CameraNotice } from './CameraNotice'
import { type MediaTarget, type Place, storeMedia } from './storeMedia'
import { useCamera } from './useCamera'
import { whyNoFilm, whyNoSound } from './whyNoFilm'

/**
 * With `cb` the inherited target goes unused, since `storeMedia` is then not called. Without it,
 * `limit` has no effect either.
 */
interface CameraProps extends Partial<MediaTarget> {
  /** Gets the files in place of the map. */
  cb?: (paths: string[]) => void
  /** How many the caller takes. */
  limit?: number
}

/**
 * Goes from UN_RECORD through RECORDING to RECORDED, or back to UN_RECORD when nothing came of it.
 * A photo passes through RECORDING too, so filming is known only together with the mode.
 */
type Status = 'UN_RECORD' | 'RECORDING' | 'RECORDED'
type Mode = 'PHOTO' | 'VIDEO'

/** Seconds. */
const longestFilm = 60
const filmLines = 480
const quality = 0.5
/**
 * How many the album gives when the files go to the map, or when the caller sets no limit.
 */
const most = 9

/**
 * The name carries the day alone, in UTC: the first ten characters of the ISO time. Telling apart
 * the pictures of one day is left to `uniqueName`.
 */
const newPath = (ending: string) => {
  const time = new Date().toISOString().slice(0, 10)
  return mediaFolder() + uniqueName(`${time}.${ending}`)
}

/** Where the device is while the picture is being taken; nobody has to wait for it. */
const placeNow = (): Promise<Place> =>
  position.current().then(
    ({ longitude, latitude }) => [longitude, latitude],
    () => 'map',
  )

/** Takes a photo or a film, or lets the user choose from the album: for the map, or for whoever has asked. */
export function Camera({ cb, limit = -1, datasourceAlias = '', datasetName = 'MediaDataset' }: CameraProps) {
  const [mode, setMode] = useState<Mode>('PHOTO')
  const [status, setStatus] = useState<Status>('UN_RECORD')
  // The path of the finished file that waits for a decision; undefined as long as there is none.
  const [taken, setTaken] = useState<string>()
  const [rest, setRest] = useState(longestFilm)
  const [isStoring, setStoring] = useState(false)
  // A ref and not a state, because a state changes only with the next render and two quick taps
  // would both read the old value.
  const isTaken = useRef(false)
  useBlackEdges()
  const { preview, stream, fault, open } = useCamera()
  // Set only while a film is running. The shutter, the back key and the cleanup below all stop the
  // film through it.
  const recording = useRef<Recording>(undefined)
  // A promise, not a position: it is begun with the capture and awaited only when the user
  // confirms.
  const place = useRef<ReturnType<typeof placeNow>>(undefined)
  const bar = useRef<ProgressHandle>(null)

  // Runs once for the life of the page. What it changes outside the page, the view set of the map
  // and the lock on a tablet, is undone in the cleanup.
  useEffect(() => {
    void OMap.setDynamicviewsetVisible(false)
    const isTablet = isTabletDevice()
    if (isTablet) void orientation.lock('PORTRAIT')
    return () => {
      // Whoever leaves in the middle of a film finds it in the album.
      recording.current?.stop()
      void OMap.setDynamicviewsetVisible(true)
      if (isTablet) orientation.unlock()
    }
  }, [])

  // Runs again with each new stream and each change of mode, as a fresh stream knows nothing of
  // the lines chosen for the last one.
  useEffect(() => {
    if (stream) void setLines(stream, mode === 'VIDEO' ? filmLines : photoLines)
  }, [stream, mode])

  /** `work` answers nothing when it never began. */
  async function capture(work: () => Promise<string | undefined>, tell: (error: unknown) => void) {
    // A caller with `cb` gets paths alone, so no position is asked for. `placeNow` turns a failure
    // into "map", so the promise can be left unawaited when the picture is discarded.
    place.current = cb ? undefined : placeNow()
    // Set before the work begins: it disables the shutter for a photo, and hides the choice of
    // mode so that the mode can't change halfway.
    setStatus('RECORDING')
    try {
      const path = await work()
      // An undefined path leads back to UN_RECORD without a message. Only what is thrown is told
      // to the user.
      setTaken(path)
      setStatus(path ? 'RECORDED' : 'UN_RECORD')
    } catch (error) {
      console.error(`Nothing was taken: ${error}`)
      tell(error)
      setStatus('UN_RECORD')
    }
  }
  const takePhoto = () =>
    capture(
      async () => {
        const path = newPath('jpg')
        // The preview is read inside the callback, once the lamp is on. If the page has gone by
        // then the ref is empty, and the result is no photo.
        const photo = await withFlash(stream!, async () => {
          const film = preview.current
          return film && takePicture(film, quality)
        })
        // Whoever leaves while the lamp comes on wants none.
        if (!photo) return undefined
        // Written before the path is returned, so `taken` never names a photo that failed to be
        // saved.
        await files.write(path, photo)
        return path
      },
      (error) => tellFailure(words().Prompt.SAVE_FAILED, error),
    )

  const film = () =>
    capture(
      async () => {
        const path = newPath(filmEnding())
        // Until this answers, the status is RECORDING but `recording` is still empty: a press on
        // the shutter does nothing, and the back key leaves the page.
        const heard = await withSound(stream!)
        // The camera or the whole page has gone meanwhile.
        if (!stream!.active) {
          // The `finally` further down isn't reached from here, so the sound has to be ended
          // separately.
          heard.end()
          return undefined
        }
        const silence = whyNoSound(heard.fault)
        // This clock only runs forward, so a change of the device's time doesn't disturb the
        // countdown.
        const started = performance.now()
        // Reckons from the start each time instead of counting ticks, so late ticks don't add up.
        // After 15 seconds `rest` is 45 and the bar stands at 0.25.
        const timer = setInterval(() => {
          const seconds = (performance.now() - started) / 1000
          // A tick can come after the full minute; the time left then stays at 0 instead of going
          // negative.
          setRest(Math.max(0, longestFilm - seconds))
          if (bar.current) bar.current.progress = seconds / longestFilm
        }, 1000)
        try {
          // The limit is handed over in milliseconds, 60 * 1000 = 60000. The ref is filled before
          // the wait for the film, otherwise nothing could stop it.
          recording.current = recordFilm(heard.stream, path, longestFilm * 1000)
          // A film without sound goes on; the user is only told why it is silent.
          if (silence) showOutcome('', silence)
          const film = await recording.current.film
          // A film that was cut short is told but kept: the path is still returned, and the user
          // decides about it as about any other.
          if (film.fault) showOutcome(words().Application.FILM_CUT, whyNoFilm(film.fault))
        } finally {
          // Cleared on success and failure alike. A timer left running would go on changing the
          // countdown of the next film.
          clearInterval(timer)
          heard.end()
          // `shoot` looks at this ref first, so an ended recording left in it would swallow the
          // next press.
          recording.current = undefined
          setRest(longestFilm)
        }
        return path
      },
      (error) => showOutcome(words().Application.NOT_FILMED, whyNoFilm(error)),
    )

  // A running film comes first, so the same button starts and stops. With neither a film nor a
  // stream, or with a picture already taken, the press is ignored.
  function shoot() {
    if (recording.current) recording.current.stop()
    else if (status === 'UN_RECORD' && stream) void (mode === 'PHOTO' ? takePhoto() : film())
  }
  // Ready for the next picture at once, without waiting for the file to be removed. If that fails,
  // the file stays and only a warning is logged.
  function remake() {
    if (taken) void files.remove(taken).catch((error) => console.warn(`A photo stays in the album: ${error}`))
    setTaken(undefined)
    setStatus('UN_RECORD')
  }
  /** Leaves the page once the caller or the map has them. */
  async function handOver(paths: string[], at?: Place | Promise<Place>) {
    // A second tap may come before the page has drawn that it is busy.
    if (isTaken.current) return
    // Set before the first `await`, so that a second call in the meantime finds it.
    isTaken.current = true
    setStoring(true)
    cb?.(paths)
    // With `cb` the handing over is done at once and the position is never awaited. Otherwise the
    // position is awaited first, then the storing. When storing fails, `isTaken` falls back to
    // false and the page stays open for another try.
    const isDone = cb !== undefined || (await storeMedia({ datasourceAlias, datasetName }, paths, await at))
    isTaken.current = isDone
    setStoring(false)
    // Whoever didn't wait for the position has left already, and stays where they are.
    if (isDone) NavigationService.goBack('Camera')
  }
  // A caller's limit of 3 allows 3 files, and 0 is passed on as 0. The default of -1, or a missing
  // `cb`, allows 9.
  const choose = () =>
    getAlbum({
      assetType: 'All',
      groupTypes: 'All',
      showDialog: false,
      dialogConfirm: undefined,
      maxSize: cb && limit >= 0 ? limit : most,
      callback: (items) => {
        // An empty choice leaves the camera open. Album files go along with "own", as the device's
        // position now says nothing about where they were taken.
        if (items.length > 0)
          void handOver(
            items.map(({ uri }) => uri),
            'own',
          )
      },
    })

  const { Map_Tools, Map_Settings, Find, Application, Prompt } = words()
  const isFilming = status === 'RECORDING' && mode === 'VIDEO'
  // A slip of the thumb ends the film, and its taker still decides what becomes of it.
  useBackKey(isFilming, () =>
    recording.current ? recording.current.stop() : NavigationService.goBack('Camera'),
  )
  const shutterName = isFilming ? Prompt.STOP : mode === 'PHOTO' ? Map_Tools.TAKE_PHOTO : Prompt.BEGIN
  // The video element stays mounted beneath a taken picture, so `preview` keeps its element for
  // the next try. The status decides on the buttons: back, shutter and album before a picture, the
  // shutter alone during it, again and confirm after it.
  return (
    <View style={styles.page}>
      <video
        ref={preview}
        muted
        playsInline
        aria-hidden
        style={{ width: '100%', height: '100%', objectFit: 'contain' }}
      />
      {fault && !taken && (
        <View style={styles.notice}>
          <CameraNotice fault={fault} hasAlbum onRetry={open} />
        </View>
      )}
      {taken &&
        (getMediaTypeByPath(taken) === 'video' ? (
          <MediaVideoView uri={taken} />
        ) : (
          <MediaImageView uri={taken} />
        ))}
      {isStoring && (
        <ActivityIndicator
          role="progressbar"
          aria-label={words().Prompt.SAVING}
          size="large"
          color={white}
          style={styles.busy}
        />
      )}
      {isFilming && (
        <View style={styles.top}>
          <Progress ref={bar} aria-label={shownDuration(rest)} progressAniDuration={0} height={20} />
          <Text role="timer" style={styles.rest}>
            {shownDuration(rest)}
          </Text>
        </View>
      )}
      {status === 'UN_RECORD' && (
        <View role="radiogroup" style={styles.modes}>
          {(['VIDEO', 'PHOTO'] as const).map((each) => (
            <Pressable
              key={each}
              role="radio"
              aria-checked={mode === each}
              onPress={() => setMode(each)}
              style={styles.mode}
            >
              <Text style={[styles.modeName, mode !== each && styles.quiet]}>{Map_Tools[each]}</Text>
            </Pressable>
          ))}
        </View>
      )}
      <View style={styles.bottom}>
        {status === 'UN_RECORD' && (
          <RoundButton title={Find.BACK} icon="arrow-left white" onPress={() => NavigationService.goBack()} />
        )}
        {status === 'RECORDED' && (
          <RoundButton
            title={Application.TRY_AGAIN}
            icon="camera-retake-outline white"
            isBusy={isStoring}
            onPress={remake}
          />
        )}
        {status !== 'RECORDED' && (
          <Pressable
            role="button"
            aria-label={shutterName}
            disabled={!stream || isStoring || (status === 'RECORDING' && mode === 'PHOTO')}
            onPress={shoot}
            style={({ pressed }) => [styles.shutter, (pressed || !stream) && styles.dim]}
          >
            <View style={[styles.release, mode === 'VIDEO' && styles.red, isFilming && styles.square]} />
          </Pressable>
        )}
        {status === 'UN_RECORD' && (
          <RoundButton
            title={Map_Tools.FROM_ALBUM}
            icon="image-multiple-outline white"
            isBusy={isStoring}
            onPress={choose}
          />
        )}
        {status === 'RECORDED' && (
          <RoundButton
            title={Map_Settings.CONFIRM}
            icon="check white"
            isBusy={isStoring}
            onPress={() => void handOver([taken!], place.current)}
          />
        )}
      </View>
    </View>
  )
}

interface RoundButtonProps {
  title: string
  /**
   * A name followed by a colour, such as "check white", as `picture` takes it.
   */
  icon: string
  /**
   * Disables the button while files are being stored, so nothing is discarded or chosen meanwhile.
   */
  isBusy?: boolean
  onPress: () => void
}

const RoundButton = ({ title, icon, isBusy = false, onPress }: RoundButtonProps) => (
  <ImageButton
    aria-label={title}
    icon={picture(icon)}
    enabled={!isBusy}
    onPress={onPress}
    containerStyle={styles.round}
    iconStyle={styles.icon}
  />
)

const white = '#FFFFFF'
/**
 * The distances from below build on each other: the buttons end at 36 + 80 = 116, the modes begin
 * at 132, and with their height of 44 the notice may begin at 176. Whoever moves one has to move
 * the others.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000000' },
  // Above what chooses the kind of picture.
  notice: { position: 'absolute', top: 0, left: 0, right: 0, bottom: 176 },
  busy: { position: 'absolute', inset: 0 },
  top: { position: 'absolute', top: 0, left: 0, right: 0 },
  rest: {
    alignSelf: 'center',
    marginTop: 12,
    paddingHorizontal: 14,
    borderRadius: 16,
    fontSize: letters(18),
    lineHeight: letters(32),
    fontVariant: ['tabular-nums'],
    color: white,
    backgroundColor: 'rgba(24, 24, 24, 0.6)',
  },
  modes: {
    position: 'absolute',
    bottom: 132,
    left: 0,
    right: 0,
    gap: 8,
    flexDirection: 'row',
    justifyContent: 'center',
  },
  mode: { minWidth: 88, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  modeName: { fontSize: letters(17), fontWeight: '600', color: white, textShadow: '0 0 4px #000000' },
  quiet: { color: '#B4B9C1' },
  bottom: {
    position: 'absolute',
    bottom: 36,
    left: 0,
    right: 0,
    paddingHorizontal: 32,
    height: 80,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    maxWidth: 480,
    marginHorizontal: 'auto',
  },
  round: { width: 56, height: 56, borderRadius: 28, backgroundColor: 'rgba(24, 24, 24, 0.6)' },
  icon: { width: 28, height: 28 },
  shutter: {
    width: 80,
    height: 80,
    marginHorizontal: 'auto',
    borderRadius: 40,
    borderWidth: 5,
    borderColor: white,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dim: { opacity: 0.5 },
  release: { width: 60, height: 60, borderRadius: 30, backgroundColor: white },
  red: { backgroundColor: '#E0452F' },
  square: { width: 32, height: 32, borderRadius: 6 },
})
