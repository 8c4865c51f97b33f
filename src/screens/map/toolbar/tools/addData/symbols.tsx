/*
 * Leads from a symbol library through its groups to single symbols, and copies the tapped one into
 * the open map. Each step writes its choice into notes before it shows the next view, and
 * symbolGroups and symbolTable read it from there. A tapped symbol goes through add, which may ask
 * first, and ends in copy.
 */
import { OMap, OVSymbolTable, type SymbolRecord } from '@/bridge/EngineBridge'
import { TreeList } from '@/components'
import { words } from '@/language'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import type { ToolbarContent } from '../../FunctionModule'
import type { ToolbarRow } from '../../list/section'
import { symbolTitle } from '../../symbols/symbolTitle'
import { tableStyle } from '../../symbols/tableStyle'
import { titledGroups } from '../../symbols/titledGroups'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { notes } from './notes'

const show = (type: string, containerType: 'list' | 'symbol') =>
  ToolbarDispatcher.getParams().setToolbarVisible?.(true, type, { containerType })

export function openLibrary({ path = '' }: ToolbarRow) {
  // Has to come before show, since the groups are read from notes.library. It also empties the
  // group, so none is left from another library.
  notes.openLibrary(path)
  return show('ADD_SYMBOL_PATH', 'list')
}

/** The groups of the chosen library. */
export async function symbolGroups(): Promise<ToolbarContent> {
  const groups = titledGroups(await OMap.findAllSymbolGroupFromFile(notes.library))
  const open = (path: string) => {
    // Notes keep the group with a slash in front: the tree's 'Trees/Conifers' is stored as
    // '/Trees/Conifers'.
    notes.openGroup(`/${path}`)
    void show('ADD_SYMBOL_SYMBOLS', 'symbol')
  }
  return {
    data: [],
    buttons: ['toolbar_back'],
    customView: () => <TreeList data={groups} onPress={({ data }) => open(data.path)} />,
  }
}

/** The symbols of the chosen group. */
export function symbolTable(): ToolbarContent {
  // Read once, when the content is built; another group needs a new call of symbolTable.
  const source = { filePath: notes.library, path: notes.group }
  return {
    data: [],
    buttons: ['toolbar_back'],
    customView: () => (
      <OVSymbolTable
        source={source}
        tableStyle={tableStyle(4)}
        titleOf={symbolTitle}
        onSymbolClick={(symbol) => void add(symbol)}
      />
    ),
  }
}

/** Copies a symbol into the map's own libraries. One that would replace another is asked about. */
async function add({ type, id }: SymbolRecord): Promise<void> {
  // An id that the map's libraries don't have yet is copied without a question.
  if (!(await OMap.isInSymbolLib(type, id))) return copy(id, false)
  const { OVERRIDE_SYMBOL, YES, NO } = words().Prompt
  GLOBAL.SimpleDialog?.set({
    text: OVERRIDE_SYMBOL,
    confirmText: YES,
    cancelText: NO,
    confirmAction: () => copy(id, true),
    // NO does not cancel the adding: the symbol is still sent, only with overwrite false.
    cancelAction: () => copy(id, false),
  })
  GLOBAL.SimpleDialog?.setVisible(true)
}

async function copy(id: number, overwrite: boolean): Promise<void> {
  const { ADD_SUCCESS, ADD_FAILED } = words().Prompt
  const { name = '' } = store.getState().map.currentMap
  // The library is taken from notes at this moment, after any question was answered, and not when
  // the symbol was tapped.
  const adding = OMap.addSymbolFromFile(name, notes.library, id, overwrite)
  if (await succeeds(adding, ADD_FAILED)) Toast.show(ADD_SUCCESS)
}
