/*
 * Builds the two bars used for collecting: the list of methods for one kind of object, and the
 * steps for the method chosen there. A tap in the list passes the mode to showCollection, and
 * collectorBar finds the way that belongs to a mode. The steps themselves are carried out by
 * collectionAction. Since notes.isRecording is read while the bar is built, the bar has to be
 * built again when a recording starts or stops.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { store } from '@/store'
import type { ToolbarButton, ToolbarContent, ToolbarItem, ToolCode } from '../../FunctionModule'
import { collectionAction } from './collectionAction'
import { methodTitle } from './methodTitle'
import { notes } from './notes'
import { kinds, type Method, wayOf, ways } from './ways'

/**
 * A function, so that title and image are looked up anew for each bar.
 */
const symbolButton = (): ToolbarButton => ({
  type: ToolbarBtnType.MAP_SYMBOL,
  title: words().Map_Main_Menu.COLLECTION_SYMBOL,
  image: getToolAssets().collection.symbol,
  action: collectionAction.showSymbol,
})

/** The ways to collect one kind of object. */
export function methodList(list: ToolCode): ToolbarContent {
  // The tap hands on the path of the layer that was current when the list was built, not of one
  // chosen since.
  const { path } = store.getState().layers.currentLayer
  // A code that no kind names as its list leaves nothing here, and the toolbar stays empty.
  const offered = ways.filter(({ kind }) => kinds[kind].list === list)
  if (offered.length === 0) return { data: [], buttons: [] }
  return {
    data: offered.map(({ mode, method }) => ({
      key: method,
      title: methodTitle(method),
      image: getToolAssets().collection[method],
      size: 'large',
      action: () => collectionAction.showCollection(mode, path),
    })),
    buttons: [ToolbarBtnType.CANCEL, ToolbarBtnType.PLACEHOLDER, symbolButton()],
  }
}

/** What can be done while objects are collected. */
export function collectorBar(mode: ToolCode): ToolbarContent {
  const way = wayOf(mode)
  if (!way) return { data: [], buttons: [] }
  const texts = words().Map_Main_Menu
  const icons = getToolAssets().collection
  const { addPosition, startTrack, stopTrack, undo, redo, cancel, collectionSubmit } = collectionAction

  const addPoint = { key: 'addGPSPoint', title: texts.COLLECTION_ADD_POINT, image: icons.addPoint }
  const start = { key: 'start', title: texts.COLLECTION_START, image: icons.start }
  const { IS_RECORDING, NOT_RECORDING } = words().Application
  // `disable` holds the reason as a text. While recording, Start carries IS_RECORDING; otherwise
  // Stop carries NOT_RECORDING, so exactly one of the two has a reason against it.
  const running = { image: icons.recording, disable: IS_RECORDING }
  const stop = { key: 'stop', title: texts.COLLECTION_STOP, image: icons.stop }
  const steps: ToolbarItem[] = [
    { key: 'UNDO', title: texts.COLLECTION_UNDO, image: icons.undo, action: () => undo(way.mode) },
    { key: 'REDO', title: texts.COLLECTION_REDO, image: icons.redo, action: () => redo(way.mode) },
  ]
  // Looking for satellites may take long. Nobody waits for it.
  const first: Record<Method, ToolbarItem[]> = {
    gpsPoint: [{ ...addPoint, action: () => void addPosition() }, ...steps],
    gpsPath: [
      { ...start, ...(notes.isRecording && running), action: () => void startTrack(way.mode) },
      { ...stop, disable: notes.isRecording ? undefined : NOT_RECORDING, action: () => stopTrack(way.mode) },
    ],
    pointDraw: steps,
    freeDraw: steps,
  }
  // Cancel and Submit close the row for each method. That makes five items for gpsPoint (add,
  // undo, redo, cancel, submit) and four for the others.
  const items: ToolbarItem[] = [
    ...first[way.method],
    { key: 'CANCEL', title: texts.COLLECTION_CANCEL, image: icons.cancel, action: () => cancel(way.mode) },
    {
      key: 'SUBMIT',
      title: texts.COLLECTION_SUBMIT,
      image: icons.submit,
      // Returned, not dropped with `void` like addPosition: whoever runs the action can wait until
      // the storing is over.
      action: () => collectionSubmit(way.mode),
    },
  ]
  return {
    data: items.map((item) => ({ ...item, size: 'large' })),
    buttons: [
      ToolbarBtnType.CANCEL,
      {
        type: ToolbarBtnType.CHANGE_COLLECTION,
        title: texts.THEME_METHOD,
        image: getThemeAssets().collection.icon_collection_change,
        action: collectionAction.changeCollection,
      },
      symbolButton(),
    ],
  }
}
