/*
 * Defines the tool that adds datasets, maps and symbols, and ties its lists together. It opens on
 * the list from addList; a tap there leads to the datasets of a datasource, adds a map at once, or
 * goes on to a library's groups and then its symbols. What is ticked or opened on the way is kept
 * in notes, from which the commit, addDatasets, reads it.
 */
import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolCode, type ToolHooks } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { addDatasets } from './addDatasets'
import { addList, kinds } from './addList'
import { addSavedMap } from './addSavedMap'
import { notes } from './notes'
import { showDatasets } from './showDatasets'
import { openLibrary, symbolGroups, symbolTable } from './symbols'

/** Brings datasets, other maps and symbols into the open map. */
export const addModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_ADD,
    image: getThemeAssets().functionBar.icon_tool_add,
    getData(type) {
      if (type === ConstToolType.MAP_ADD) return addList()
      if (type === 'ADD_SYMBOL_PATH') return symbolGroups()
      if (type === 'ADD_SYMBOL_SYMBOLS') return symbolTable()
      // The dataset list gets no data here, since showDatasets hands its content over when it
      // opens it.
      return {}
    },
    actions: addModuleAction,
    action() {
      // Adding is refused while GLOBAL.coworkMode is set, before any list opens.
      if (GLOBAL.coworkMode) return Toast.show(words().Friends.ONLINECOWORK_DISABLE_ADD)
      return this.open(undefined, { containerType: 'list' })
    },
  })

async function stepBack(type: ToolCode): Promise<void> {
  const { setToolbarVisible } = ToolbarDispatcher.getParams()
  // Symbols go back one step, to the groups of their library; every other list goes back to the
  // first one, which is read anew.
  if (type === 'ADD_SYMBOL_SYMBOLS')
    return setToolbarVisible?.(true, 'ADD_SYMBOL_PATH', { containerType: 'list' })
  await setToolbarVisible?.(true, ConstToolType.MAP_ADD, { containerType: 'list', ...(await addList()) })
}

const addModuleAction: ToolHooks = {
  listAction(type, { item, section, selectList }) {
    // Merged by alias, so ticks in one datasource keep those made in another: { Town: ['Parcels']
    // } and then { Air: ['Photo'] } leave both. This must come before the checks of section.kind,
    // as the sections of datasetList have none.
    if (type === ConstToolType.MAP_THEME_ADD_DATASET) return notes.choose({ ...notes.chosen, ...selectList })
    if (section.kind === kinds.datasource) return showDatasets(item)
    if (section.kind === kinds.map) return addSavedMap(item)
    return openLibrary(item)
  },
  listSelectableAction: ({ selectList }) => notes.choose(selectList),
  toolbarBack: stepBack,
  /** The back key goes where the arrow goes, so that what was ticked stays ticked. */
  close: (type) => type !== ConstToolType.MAP_ADD && stepBack(type),
  commit: addDatasets,
}
