/*
 * Leads from the toolbar to the camera, or joins pictures of the album into a tour on the map.
 * Both depend on the current layer or create one: a photo goes into the dataset of the current
 * layer, a tour gets a new dataset of its own. The camera is handed the names of its target,
 * whereas the tour is stored, loaded and shown here.
 */
import { OMap, OMediaCollector } from '@/bridge/EngineBridge'
import { getAlbum } from '@/components'
import type { AlbumItem } from '@/components/ImagePicker/albums'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { getLayers, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import { userName } from '../start/account'

const currentLayer = () => store.getState().layers.currentLayer

/** Photos stand among the user's own marks. Without any layer a tap leads to the list of them. */
export const takesPhotos = () =>
  !currentLayer().name || LayerUtils.getLayerType(currentLayer()) === 'TAGGINGLAYER'

/**
 * Gives two lines: the reason, then the way through the menus to a layer that does take photos.
 */
export function whyNoPhotos(): string {
  const { Application, Map_Label, Map_Layer } = words()
  return `${Application.PHOTOS_AMONG_MARKS}\n${Map_Label.LAYER} › ${Map_Layer.PLOTS}`
}

export async function captureImage(): Promise<void> {
  // Whoever comes back sees the photo on the map.
  await GLOBAL.toolBox?.setVisible(false)
  const { name, datasourceAlias, datasetName } = currentLayer()
  if (name) return NavigationService.navigate('Camera', { datasourceAlias, datasetName })
  Toast.show(words().Prompt.PLEASE_SELECT_PLOT_LAYER)
  NavigationService.navigate('LayerManager')
}

/** Joins pictures of the album by the way between them. */
export function makeTour(): void {
  // Shared by the two handlers below: dialogConfirm fills it, and callback reads it at the moment
  // the pictures arrive.
  let name = ''
  getAlbum({
    assetType: 'All',
    groupTypes: 'All',
    maxSize: 9,
    showDialog: true,
    dialogConfirm(entered, close) {
      // An empty entry is ignored and the dialog stays open, since close is not reached.
      if (!entered) return
      name = entered
      close()
    },
    callback: (items) => void joinPictures(name, items),
  })
}

/** The tour has a dataset only once there is something to join. */
async function joinPictures(name: string, items: AlbumItem[]): Promise<void> {
  const { Prompt, Application } = words()
  if (items.length < 2) return Toast.show(Prompt.SELECT_TWO_MEDIAS_AT_LEAST)
  try {
    const { datasetName, layerName } = await OMap.newTaggingDataset(name, userName(), false, 'tour')
    // A reply of null or undefined counts as no result and nothing unplaced, and so takes the path
    // that removes the dataset again.
    const { result = false, unplaced = 0 } = (await OMediaCollector.addTour(layerName, items)) ?? {}
    const missing = unplaced ? `${Application.PICTURES_UNPLACED} ${unplaced}` : ''
    if (!result) {
      // The layer name begins with the dataset name and one separating character; the rest names
      // the datasource. For 'walk@marks' and 'walk', slice(5) leaves 'marks'.
      await OMap.deleteDataset(layerName.slice(datasetName.length + 1), datasetName)
      return showOutcome(Prompt.SELECT_TWO_MEDIAS_AT_LEAST, missing)
    }
    // The store learns of the new layer before the map moves to it, and the toolbar is out of the
    // way by then.
    await store.dispatch(getLayers())
    await GLOBAL.toolBox?.setVisible(false)
    await OMap.setLayerFullView(layerName)
    showOutcome(name, missing)
  } catch (error) {
    tellFailure(Prompt.CREATE_FAILED, error)
  }
}
