/*
 * Gives videos, images, web pages and texts one common shape, so that the page and its bar needn't
 * know which engine module they drive. A record goes from pick through `done` into the bar's
 * memory, and from there to choose or addHere; the keys that a kind's pick writes must therefore
 * be those that its own choose and addHere read. Calls to the engine pass through `sent` and
 * return nothing: callers can't await them, and a rejection ends in tellNotPlaced.
 */
import type { ComponentType } from 'react'
import {
  type ArViewProps,
  OARImage,
  OARText,
  OARVideoView,
  OARWebView,
  OVARImageView,
  OVARTextView,
  OVARVideoView,
  OVARWebView,
} from '@/bridge/EngineBridge'
import { getAlbum } from '@/components'
import type { TextStyleRecord } from '@/components/InputPage/InputStyledText'
import { type LanguagePack, words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { tellNotPlaced } from './tellNotPlaced'

/**
 * Values are unknown here, and the casts in choose and addHere check nothing at run time: a
 * video's record without `path` would send undefined to the engine.
 */
type Data = Record<string, unknown>

/**
 * These calls have the same names in the four engine modules. The types come from OARImage, and
 * the other modules must fit them.
 */
type Tools = Pick<typeof OARImage, 'setPosition' | 'setTapAction' | 'setPlaneVisible' | 'leavePlace'>
type Listen = (listener: () => void) => Promise<void>
/**
 * These calls are named after the kind in each module, as modifyVideoToCurrentPosition is, and get
 * common names here.
 */
interface Moments {
  moveHere(): Promise<void>
  onTap: Listen
  onAdd: Listen
  onModify: Listen
}

/**
 * The wrapped calls are derived from `steps`, so one that is added there belongs to every kind
 * without being listed here.
 */
export interface Placeable extends ReturnType<typeof steps> {
  title(): string
  Picture: ComponentType<ArViewProps>
  /** Of the button that asks for one. */
  picking: string
  /** Asks for one; `done` gets what the bar is to remember. */
  pick(done: (record: Data) => void): void
  /** Where one goes who places nothing on the ground. */
  backFromPlane: 'main' | 'add'
  /** Keys of what asks for the one to delete or modify. */
  prompts: Record<'remove' | 'modify', keyof LanguagePack['Application']>
  /** What the next tap on the ground places. */
  choose(record: Data): void
  /**
   * Needs no tap on the ground, unlike choose: the thing is placed where the device is now.
   */
  addHere(record: Data): void
}

/**
 * The asset type is fixed when the table below is built; `done` comes anew with each request.
 */
const album = (assetType: 'Photos' | 'Videos') => (done: (record: Data) => void) =>
  getAlbum({
    assetType,
    groupTypes: 'All',
    showDialog: false,
    dialogConfirm: undefined,
    maxSize: 1,
    // An empty selection leaves `item` undefined. Then `done` isn't called, and the bar neither
    // stores a record nor moves on.
    callback: ([item]) => {
      if (item) done({ path: item.uri })
    },
  })

/** Every step of the engine is sent on its way; what fails is told. */
const sent =
  <Arguments extends unknown[]>(operation: (...args: Arguments) => Promise<unknown>) =>
  (...args: Arguments): void =>
    void operation(...args).catch(tellNotPlaced)

/**
 * The functions are taken out of their module and called without it, so they must not depend on
 * `this`. None waits for another: calls in a row start in that order, but a later one may start
 * before an earlier one has finished, and a rejection doesn't hold back the next.
 */
const steps = ({ setPosition, setTapAction, setPlaneVisible, leavePlace }: Tools, moments: Moments) => ({
  setPosition: sent(setPosition),
  setTapAction: sent(setTapAction),
  setPlaneVisible: sent(setPlaneVisible),
  leavePlace: sent(leavePlace),
  moveHere: sent(moments.moveHere),
  onTap: sent(moments.onTap),
  onAdd: sent(moments.onAdd),
  onModify: sent(moments.onModify),
})

/** What can be placed in the camera's picture, and how each kind is asked for. */
export const placeables = {
  video: {
    // A function, so that the words are looked up when the title is drawn and not once when this
    // module loads.
    title: () => words().Map_Main_Menu.MAP_AR_VIDEO,
    Picture: OVARVideoView,
    picking: 'selectToAdd',
    pick: album('Videos'),
    backFromPlane: 'main',
    prompts: { remove: 'DELETE_VIDEO', modify: 'MODIFY_VIDEO' },
    ...steps(OARVideoView, {
      moveHere: OARVideoView.modifyVideoToCurrentPosition,
      onTap: OARVideoView.setOnVideoTapListener,
      onAdd: OARVideoView.setOnVideoAddListener,
      onModify: OARVideoView.setOnVideoModifyListener,
    }),
    choose: sent(({ path }: Data) => OARVideoView.setVideoPath(path as string)),
    addHere: sent(({ path }: Data) => OARVideoView.addVideoAtCurrentPosition(path as string)),
  },
  image: {
    title: () => words().Map_Main_Menu.MAP_AR_IMAGE,
    Picture: OVARImageView,
    picking: 'selectToAdd',
    pick: album('Photos'),
    backFromPlane: 'add',
    prompts: { remove: 'DELETE_IMAGE', modify: 'MODIFY_IMAGE' },
    ...steps(OARImage, {
      moveHere: OARImage.modifyImageToCurrentPosition,
      onTap: OARImage.setOnImageTapListener,
      onAdd: OARImage.setOnImageAddListener,
      onModify: OARImage.setOnImageModifyListener,
    }),
    choose: sent(({ path }: Data) => OARImage.setImagePath(path as string)),
    addHere: sent(({ path }: Data) => OARImage.addImageAtCurrentPosition(path as string)),
  },
  web: {
    title: () => words().Map_Main_Menu.MAP_AR_WEBVIEW,
    Picture: OVARWebView,
    picking: 'inputToAdd',
    pick: (done: (record: Data) => void) =>
      NavigationService.navigate('InputPage', {
        type: 'http',
        placeholder: 'http://',
        // The input page is left first, because `done` moves the bar of the page beneath it.
        cb(url: string) {
          NavigationService.goBack('InputPage')
          done({ url })
        },
      }),
    backFromPlane: 'add',
    prompts: { remove: 'DELETE_PAGE', modify: 'MODIFY_PAGE' },
    ...steps(OARWebView, {
      moveHere: OARWebView.modifyWebViewToCurrentPosition,
      onTap: OARWebView.setOnWebViewTapListener,
      onAdd: OARWebView.setOnWebViewAddListener,
      onModify: OARWebView.setOnWebViewModifyListener,
    }),
    choose: sent(({ url }: Data) => OARWebView.setUrl(url as string)),
    addHere: sent(({ url }: Data) => OARWebView.addWebViewAtCurrentPosition(url as string)),
  },
  text: {
    title: () => words().Map_Main_Menu.MAP_AR_TEXT,
    Picture: OVARTextView,
    picking: 'inputToAdd',
    pick: (done: (record: Data) => void) =>
      NavigationService.navigate('InputStyledText', {
        type: 'text',
        placeholder: words().Prompt.PLEASE_ENTER,
        // Text and styles share one record, since the engine takes both together: for "Gate" the
        // bar remembers { text: 'Gate', styles }.
        cb(text: string, styles: TextStyleRecord) {
          NavigationService.goBack('InputStyledText')
          done({ text, styles })
        },
      }),
    backFromPlane: 'add',
    prompts: { remove: 'DELETE_TEXT', modify: 'MODIFY_TEXT' },
    ...steps(OARText, {
      moveHere: OARText.modifyTextToCurrentPosition,
      onTap: OARText.setOnTextTapListener,
      onAdd: OARText.setOnTextAddListener,
      onModify: OARText.setOnTextModifyListener,
    }),
    choose: sent(({ text, styles }: Data) => OARText.setText(text as string, styles as TextStyleRecord)),
    addHere: sent(({ text, styles }: Data) =>
      OARText.addTextAtCurrentPosition(text as string, styles as TextStyleRecord),
    ),
  },
} satisfies Record<string, Placeable>
