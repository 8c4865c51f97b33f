/*
 * Saves, shows and describes media and tours through the engine's service, and passes taps on
 * photos to one listener. Many calls test their arguments first and answer `false` or `undefined`
 * when one is missing; the defaults, such as an empty text or -1, are chosen to fail these tests.
 * The tap listener and its subscription are module state, set and cleared together by two methods.
 */
import { EventConst } from '@/engine/codes/EventConst'
import type { MediaChange, MediaInfo, MediaRecord } from '@/engine/services/OMediaCollector'
import { native } from './registry'
import { type Subscription, subscribe } from './subscribe'

type CapturedMedia = Omit<MediaRecord, 'mediaPaths'> & { mediaName: string }
/** A field of `MediaInfo` with its new value. */
export interface MediaEdit {
  name: string
  value: string | string[]
}

let tapped: ((info: MediaInfo) => void) | undefined
let subscription: Subscription | undefined

/**
 * Looks the service up at each call, so importing this module doesn't look for it.
 */
const engine = () => native('OMediaCollector')

/**
 * Works on a copy and leaves the caller's record alone. Only a missing dataset name is replaced;
 * an empty text stays.
 */
const withDataset = <Media extends Omit<MediaRecord, 'mediaPaths'>>(record: Media): Media => ({
  ...record,
  datasetName: record.datasetName ?? 'MediaDataset',
})

/**
 * Makes both save calls, which differ only in the engine operation they name, so a change to the
 * tests or defaults here affects both.
 */
function save(operation: 'saveMediaByDataset' | 'saveMediaByLayer') {
  return async (
    layer = '',
    id = -1,
    folder = '',
    changes: readonly MediaEdit[] = [],
    addToMap = true,
  ): Promise<boolean> => {
    // 0 is a valid id. The default of -1 makes a call without an id end here, as does an empty
    // list of changes.
    if (changes.length === 0 || id < 0) return false
    // The engine's fields begin with a capital letter.
    const fields = changes.map(({ name, value }) => ({
      name: name.charAt(0).toUpperCase() + name.slice(1),
      value,
    }))
    return engine()[operation](layer, id, folder, fields as MediaChange[], addToMap)
  }
}

/** Photos and films on the map, and tours that join them. */
export const OMediaCollector = {
  // Being `async`, it turns an error thrown while the service is looked up into a rejection, and
  // its `false` for an empty folder into a promise.
  initMediaCollector: async (folder = '') => folder !== '' && engine().initMediaCollector(folder),

  /** Called for whoever taps a photo on the map; a later listener takes the place of an earlier one. */
  setCalloutTapListener(listener: (info: MediaInfo) => void): void {
    tapped = listener
    // Subscribes only when no subscription exists. The arrow reads `tapped` at each tap, so
    // replacing the listener needs no new subscription.
    subscription ??= subscribe(EventConst.MEDIA_CAPTURE_TAP_ACTION, (info) => tapped?.(info))
  },
  removeListener(): void {
    tapped = undefined
    subscription?.remove()
    // Has to be cleared, or the next `setCalloutTapListener` would keep the removed subscription
    // and its listener would hear nothing.
    subscription = undefined
  },

  // Without a record the answer is `false`; with one, `withDataset` supplies the dataset name that
  // the caller may leave out.
  addMedia: async (record?: Omit<MediaRecord, 'datasetName'> & { datasetName?: string }, addToMap = true) =>
    record !== undefined && engine().addMedia(withDataset(record as MediaRecord), addToMap),
  addArMedia: async (record?: CapturedMedia, addToMap = true) =>
    record !== undefined && engine().addArMedia(withDataset(record), addToMap),
  addAIClassifyMedia: async (record?: CapturedMedia, addToMap = true) =>
    record !== undefined && engine().addAIClassifyMedia(withDataset(record), addToMap),

  // A tour needs both a layer name and at least one item; otherwise the answer is `undefined`.
  addTour: async (layerName = '', items: readonly { uri: string }[] = []) =>
    layerName === '' || items.length === 0 ? undefined : engine().addTour(layerName, items),
  updateTour: async (layerName = '') => (layerName === '' ? undefined : engine().updateTour(layerName)),

  saveMediaByDataset: save('saveMediaByDataset'),
  saveMediaByLayer: save('saveMediaByLayer'),
  getMediaInfo: async (layerName = '', id = -1) =>
    layerName === '' || id < 0 ? undefined : engine().getMediaInfo(layerName, id),
  updateMedia: async (layerName = '', ids: number[] = []) =>
    layerName === '' || ids.length === 0 ? undefined : engine().updateMedia(layerName, ids),

  // Not `async`, unlike `updateMedia`: an error from looking up the service is thrown at once
  // instead of becoming a rejection.
  removeMedias: () => engine().removeMedias(),
  removeByIds: (ids: number[], layerName: string) => engine().removeByIds(ids, layerName),
  showMedia: async (layerName = '') => layerName !== '' && engine().showMedia(layerName),
  hideMedia: async (layerName = '') => layerName !== '' && engine().hideMedia(layerName),
  getVideoInfo: (path: string) => engine().getVideoInfo(path),
  isMediaLayer: async (layerName = '') => (layerName === '' ? undefined : engine().isMediaLayer(layerName)),
  isTourLayer: async (layerName = '') => (layerName === '' ? undefined : engine().isTourLayer(layerName)),
}
