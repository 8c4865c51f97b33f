/*
 * Holds the start menu of the map modules and sends each tap to the function that does the work.
 * The lists opened from the menu use the same toolbar under other types, so `startAction` looks at
 * the type, and at the section's title, to learn what a tapped row means. Opening and creating
 * thus come back here a second time, once a row is chosen.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { askToSave } from '../../../saveOrLeave'
import { FunctionModule, type ToolbarItem, type ToolHooks } from '../../FunctionModule'
import { chooseWorkspace } from './chooseWorkspace'
import { createMap, createWithSymbols, createWithTemplate } from './createMap'
import { showMaps, showRecentMaps } from './mapLists'
import { save, saveAs } from './saveFromMenu'
import { switchMap } from './switchMap'

/** Opens, begins and saves maps. */
export const startModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_START,
    image: getThemeAssets().functionBar.icon_tool_start,
    // Types that aren't in `codes`, such as those of the lists, get no menu entries here.
    getData: (type) => ({ data: codes.includes(String(type)) ? items() : [], buttons: ['cancel'] }),
    actions: startAction,
    action() {
      return this.open()
    },
  })

/** Every kind of map module once had a code of its own for the same buttons. */
const codes: readonly string[] = [
  ConstToolType.MAP_START,
  ConstToolType.MAP_ANALYST_START,
  ConstToolType.MAP_COLLECTION_START,
  ConstToolType.MAP_PLOTTING_START,
  ConstToolType.MAP_THEME_START,
  ConstToolType.MAP_NAVIGATION_START,
]

/**
 * Built on each call, so the texts and `coworkMode` are those of the moment.
 */
function items(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getToolAssets().start
  const saving = { key: 'SAVE', title: texts.START_SAVE_MAP, image: icons.save, action: save }
  // Those who work on a map together keep to that map.
  if (GLOBAL.coworkMode) return [saving]
  return [
    { key: 'OPEN', title: texts.START_OPEN_MAP, image: icons.open, action: showMaps },
    {
      key: 'CREATE',
      title: texts.START_NEW_MAP,
      image: icons.create,
      // `createMap` is handed over, not called, because it may run only after the open map's
      // changes are settled.
      action: () => askToSave(createMap),
    },
    { key: 'HISTORY', title: texts.START_RECENT, image: icons.recent, action: showRecentMaps },
    saving,
    { key: 'SAVE_AS', title: texts.START_SAVE_AS_MAP, image: icons.saveAs, action: saveAs },
  ]
}

/**
 * Sections are recognised by their titles, so these comparisons must use the same language keys as
 * the code that builds the lists.
 */
const startAction = {
  // Other headers do nothing.
  headerAction(_, { title }) {
    if (title === words().Map_Main_Menu.CREATE_WITH_SYMBOLS) return createWithSymbols()
  },
  listAction(type, { item, section }) {
    const isRecent = section.title === words().Map_Main_Menu.START_RECENT
    // Saved and recent maps share the type `MAP_CHANGE`; the title decides which list function
    // goes along to `switchMap`.
    if (type === ConstToolType.MAP_CHANGE) return switchMap(item, isRecent ? showRecentMaps : showMaps)
    if (type === ConstToolType.MAP_TEMPLATE) return createWithTemplate(item)
  },
  /** Of a scene, that is the scene. */
  saveMap: save,
  openWorkspace: chooseWorkspace,
} satisfies ToolHooks & Record<string, unknown>
