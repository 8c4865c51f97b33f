/*
 * Shows the live camera picture and turns one photo at a time into a stored object. A photo comes
 * from the shutter or the album and goes through classify, which either leaves suggestions to
 * choose from or clears the page again. Saving stores the photo under the chosen title and opens
 * the page that corrects it. The path of a photo taken here stays in loose until it is stored, so
 * that clearing or leaving the page removes its file. Classifying and saving both run under work,
 * which lets no second one start meanwhile.
 */
import { useEffect, useRef, useState } from 'react'
import { type ImageSourcePropType, Pressable, StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { type Classification, OAIClassifyView } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, getAlbum, MTBtn } from '@/components'
import { mediaFolder } from '@/components/ImagePicker/albums'
import { look } from '@/components/look'
import { MediaImageView } from '@/components/Media/MediaImageView'
import { useBlackEdges } from '@/components/useBlackEdges'
import { words } from '@/language'
import { takePicture } from '@/platform/camera'
import { files } from '@/platform/files/files'
import { uniqueName } from '@/platform/files/uniqueName'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import { LayerUtils } from '../layers/LayerUtils'
import { ToolbarDispatcher } from '../map/toolbar/ToolbarDispatcher'
import { CameraNotice } from '../media/CameraNotice'
import { type MediaTarget, storeMedia } from '../media/storeMedia'
import { useCamera } from '../media/useCamera'
import { Suggestions } from './Suggestions'
import { useUpright } from './useUpright'

type Result = Classification['results'][number]

const quality = 0.9

/** Photographs an object and suggests what it is. */
export function ClassifyView({ datasourceAlias, datasetName }: MediaTarget) {
  const page = useRef<ContainerHandle>(null)
  const { preview, stream, fault, open } = useCamera()
  const [photo, setPhoto] = useState('')
  const [results, setResults] = useState<readonly Result[]>([])
  const [chosen, setChosen] = useState(0)
  // Set when loadImageUri fails, whatever the reason. Retrying from the notice only hides it; the
  // next photo is the real new try.
  const [hasNoModel, setNoModel] = useState(false)
  /** A photo that was taken here and belongs to no object yet. */
  const loose = useRef('')
  // A ref and not state, because a second press may come before the next render and must already
  // see the change.
  const isBusy = useRef(false)
  // Keeps the props of the first render for the effect below, which runs once. Saving doesn't use
  // it: that goes to the layer that is current when the button is pressed.
  const target = useRef({ datasourceAlias, datasetName })

  useUpright()
  useBlackEdges()
  useEffect(() => {
    const { datasourceAlias, datasetName } = target.current
    void OAIClassifyView.initAIClassify(datasourceAlias, datasetName, GLOBAL.language ?? 'EN')
    return () => {
      // Gets the ref itself and not a path: this closure stems from the first render, yet it has
      // to find the photo taken last.
      void dropLoose(loose)
      void OAIClassifyView.dispose()
    }
  }, [])

  // Brings the page back to the live camera. The state is emptied first, so the photo disappears
  // without waiting for its file to be removed. A photo from the album isn't in loose, so its file
  // is left alone.
  async function clear() {
    setPhoto('')
    setResults([])
    await dropLoose(loose)
    await OAIClassifyView.clearBitmap()
  }

  /** One at a time, with the page covered. */
  async function work(text: string, act: () => Promise<void>) {
    // A call that comes while another runs is dropped, not queued.
    if (isBusy.current) return
    isBusy.current = true
    page.current?.setLoading(true, text)
    try {
      await act()
    } finally {
      isBusy.current = false
      page.current?.setLoading(false)
    }
  }
  const { Application, Map_Main_Menu, Prompt, Map_Tools } = words()

  const classify = (path: string) =>
    work(Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_LOADING, async () => {
      // Shown before the engine answers, so the user sees the photo while it is being looked at.
      // This also disables the shutter, which needs an empty photo.
      setPhoto(path)
      try {
        const { results } = await OAIClassifyView.loadImageUri(path)
        setResults(results)
        // The new list may be shorter than the last one. With place 2 still chosen and a single
        // new result, save would find nothing at results[2].
        setChosen(0)
        // The only way out that keeps the photo on the page. An empty list and a failed call both
        // go on to clear below.
        if (results.length > 0) return
        showOutcome(Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_FAILED, Application.NOTHING_RECOGNISED)
      } catch (error) {
        console.warn(`Nobody can look at the photo: ${error}`)
        setNoModel(true)
      }
      await clear()
    })

  async function capture() {
    // The first ten characters of the ISO text are the date in UTC, so around midnight it can
    // differ from the day on the user's clock.
    const day = new Date().toISOString().slice(0, 10)
    const path = mediaFolder() + uniqueName(`${day}.jpg`)
    try {
      // The video element is rendered in every state of the page, and the shutter is disabled
      // until there is a stream, so the preview exists by the time this runs.
      await files.write(path, await takePicture(preview.current!, quality))
    } catch (error) {
      return tellFailure(Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_FAILED, error)
    }
    // Noted only once the file is written, and before classify, whose call of clear has to find
    // the path when nothing is recognised.
    loose.current = path
    await classify(path)
  }

  const openAlbum = () =>
    getAlbum({
      ...{ assetType: 'Photos', groupTypes: 'All', showDialog: false, maxSize: 1 },
      callback([item]) {
        // Clearing comes first: it removes an earlier shot that was never stored and takes its
        // suggestions away before the new photo is looked at.
        if (item) void clear().then(() => classify(item.uri))
        else Toast.show(Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_NOPICS)
      },
    })

  const save = () =>
    work(Prompt.SAVING, async () => {
      const { currentLayer } = store.getState().layers
      if (LayerUtils.getLayerType(currentLayer) !== 'TAGGINGLAYER') {
        Toast.show(Prompt.PLEASE_SELECT_PLOT_LAYER)
        // Leaves without clearing, so neither the photo nor the suggestions are given up for want
        // of a fitting layer.
        return NavigationService.navigate('LayerManager')
      }
      const { datasourceAlias = '', datasetName = '' } = currentLayer
      // The save button is shown only with results, and chosen is either 0 or a place that
      // Suggestions offered, so there is an entry here.
      const { Title, Time } = results[chosen]!
      // When nothing was stored the photo stays loose, and the user can press save again or delete
      // it.
      if (!(await storeMedia({ datasourceAlias, datasetName }, [photo], undefined, Title))) return
      // From here on the file belongs to the stored object. If the path stayed in loose, leaving
      // this page would delete the picture of that object.
      loose.current = ''
      NavigationService.navigate('ClassifyResultEditView', {
        ...{ datasourceAlias, datasetName, imagePath: photo, mediaName: Title, classifyTime: Time },
        // Runs when the next page has stored the corrected name, not when it opens. The toolbar
        // may have no such setter, hence the optional call.
        cb: () => void ToolbarDispatcher.getParams().setToolbarVisible?.(false),
      })
    })

  const { toolbar } = getThemeAssets().ar
  const hasResults = results.length > 0
  return (
    <Container
      ref={page}
      style={styles.page}
      showFullInMap
      initWithLoading={false}
      headerProps={{
        title: Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY,
        headerRight: (
          <MTBtn
            image={getPublicAssets().common.icon_nav_option}
            aria-label={Map_Tools.FROM_ALBUM}
            onPress={openAlbum}
            style={styles.headerButton}
            imageStyle={styles.icon}
          />
        ),
      }}
    >
      <View style={styles.stage}>
        <video
          ref={preview}
          muted
          playsInline
          aria-hidden
          style={{ width: '100%', height: '100%', objectFit: 'cover' }}
        />
        {photo === '' && !fault && (
          <View style={styles.window}>
            <View style={styles.clear} />
          </View>
        )}
        {photo !== '' && <MediaImageView uri={photo} />}
        {fault && photo === '' && <CameraNotice fault={fault} hasAlbum onRetry={open} />}
        {hasNoModel && <CameraNotice fault="model" onRetry={() => setNoModel(false)} />}
        {hasResults && <Suggestions results={results} chosen={chosen} onChoose={setChosen} />}
      </View>
      <View role="toolbar" style={styles.bar}>
        {hasResults ? (
          <>
            <BarButton title={Prompt.DELETE} image={toolbar.icon_delete} onPress={() => void clear()} />
            <BarButton
              title={Map_Main_Menu.MAP_AR_AI_ASSISTANT_CLASSIFY_SAVE}
              image={toolbar.icon_save}
              onPress={() => void save()}
            />
          </>
        ) : (
          <>
            <View style={styles.slot} />
            <Pressable
              role="button"
              aria-label={Map_Tools.TAKE_PHOTO}
              disabled={!stream || photo !== ''}
              onPress={() => void capture()}
              style={({ pressed }) => [styles.shutter, (pressed || !stream) && styles.dim]}
            >
              <View style={styles.release} />
            </Pressable>
            <BarButton
              title={Prompt.CHOOSE_CLASSIFY_MODEL}
              image={toolbar.ai_setting}
              onPress={() => NavigationService.navigate('ClassifySettingsView')}
            />
          </>
        )}
      </View>
    </Container>
  )
}

/**
 * Removes the file of a photo that was never stored. The ref is emptied before the wait, so two
 * calls close together, such as clearing and then leaving the page, don't remove the same file
 * twice. A failed removal is only logged, and the caller goes on.
 */
async function dropLoose(loose: { current: string }): Promise<void> {
  const path = loose.current
  loose.current = ''
  if (path) await files.remove(path).catch((error) => console.warn(`A photo stays in the album: ${error}`))
}

interface BarButtonProps {
  title: string
  image: ImageSourcePropType
  onPress: () => void
}

const BarButton = ({ title, image, onPress }: BarButtonProps) => (
  <MTBtn image={image} aria-label={title} onPress={onPress} style={styles.slot} imageStyle={styles.icon} />
)

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
  headerButton: { width: 48, height: 48 },
  icon: { width: 28, height: 28 },
  stage: { flex: 1, overflow: 'hidden', backgroundColor: '#000000' },
  window: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  // The shadow darkens everything around the window.
  clear: {
    width: '80%',
    maxWidth: 420,
    aspectRatio: 1,
    maxHeight: '80%',
    borderWidth: 2,
    borderRadius: 16,
    borderColor: '#FFFFFF',
    boxShadow: '0 0 0 2000px rgba(0, 0, 0, 0.45)',
  },
  bar: {
    height: 88,
    paddingHorizontal: 24,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  slot: { width: 56, height: 56 },
  shutter: {
    width: 68,
    height: 68,
    borderRadius: 34,
    borderWidth: 4,
    borderColor: look.ink,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dim: { opacity: 0.5 },
  release: { width: 50, height: 50, borderRadius: 25, backgroundColor: look.ink },
})
