/*
 * Keeps the tree of kinds that the user collects or plots with, the current choice and the recent
 * picks. getSymbolTemplates reads a template file and getSymbolPlots loads a library through the
 * engine; both end in GET_SYMBOL_TEMPLATES, whose reducer decides whether the choice so far still
 * fits the tree. If loading fails, both log it, leave the tree alone and still call back.
 * importWorkspace only remembers a template, without symbols, so its tree is read by a later load.
 * Picks pass through `choose`, which stores a flattened choice and hands the original to the
 * recent list.
 */
import { createAction, createReducer } from '@reduxjs/toolkit'
import { OMap, WorkspaceType } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { extension } from '@/platform/files/path'
import { FileTools } from '@/utils/FileTools'
import type { Done, Operation } from '../Operation'
import { plotLibrariesBeside, plotSymbolTree } from '../plotLibrary'
import { recentFirst } from '../recentFirst'
import { setter } from '../setter'
import {
  type FeatureKind,
  featuresOf,
  kindsOf,
  leavesOf,
  parseTemplate,
  type TemplateFeatureNode,
  type TemplateField,
  type TemplateFile,
} from '../templateTree'

/** A collection template or a plot library. */
export interface Template {
  symbols?: TemplateFeatureNode[]
  path?: string
  name?: string
  [more: string]: unknown
}

/** The chosen kind, with the attributes of its fields. */
export interface ChosenKind {
  layerPath?: string
  field?: Record<string, string>[]
  [attribute: string]: unknown
}

/** What pickers hand over: a kind, or a node of the tree. */
export type PickedKind = Partial<FeatureKind> & { $?: Record<string, string> }

/**
 * Without `originData` the choice changes but the recent list stays as it is.
 */
interface Choice {
  chosen: ChosenKind
  originData?: PickedKind
}

export interface TemplateState {
  template: Template
  /** Those used before, the newest first. */
  templates: Template[]
  currentTemplateInfo: ChosenKind
  currentTemplateList: FeatureKind[]
  latestTemplateSymbols: PickedKind[]
  currentPlotInfo: ChosenKind
  currentPlotList: FeatureKind[]
  latestPlotSymbols: PickedKind[]
  /** The engine's ids of the plot libraries that are loaded. */
  plotLibIds: (number | string)[]
  plotLibPaths: { name: string; title: string; path: string }[]
}

const initial: TemplateState = {
  template: { symbols: [], path: '', name: '' },
  templates: [],
  currentTemplateInfo: {},
  currentTemplateList: [],
  latestTemplateSymbols: [],
  currentPlotInfo: {},
  currentPlotList: [],
  latestPlotSymbols: [],
  plotLibIds: [],
  plotLibPaths: [],
}

export const SET_TEMPLATE = createAction<Template>('SET_TEMPLATE')
export const SET_CURRENT_TEMPLATE_INFO = createAction<Choice>('SET_CURRENT_TEMPLATE_INFO')
export const SET_CURRENT_TEMPLATE_SYMBOL_LIST = createAction<FeatureKind[]>(
  'SET_CURRENT_TEMPLATE_SYMBOL_LIST',
)
export const GET_SYMBOL_TEMPLATES = createAction<Template>('GET_SYMBOL_TEMPLATES')
export const SET_PLOT_LIBIDS = createAction<TemplateState['plotLibIds']>('SET_PLOT_LIBIDS')
export const SET_PLOT_LIB_PATHS = createAction<TemplateState['plotLibPaths']>('SET_PLOT_LIB_PATHS')
export const SET_CURRENT_PLOT_INFO = createAction<Choice>('SET_CURRENT_PLOT_INFO')
export const SET_CURRENT_PLOT_SYMBOL_LIST = createAction<FeatureKind[]>('SET_CURRENT_PLOT_SYMBOL_LIST')

/** What is collected and plotted with: the loaded tree of kinds, the chosen one and those used before. */
export const template = createReducer(initial, (on) => {
  // The symbols are emptied on purpose: getSymbolTemplates skips a path only if its tree has
  // entries, so the next request for this path reads the file. A template without a path becomes
  // current but isn't remembered.
  on.addCase(SET_TEMPLATE, (state, { payload }) => ({
    ...state,
    template: { ...payload, symbols: [] },
    templates: payload.path
      ? recentFirst(state.templates, payload, ({ path }) => path === payload.path)
      : state.templates,
  }))
    .addCase(SET_CURRENT_TEMPLATE_INFO, (state, { payload: { chosen, originData } }) => ({
      ...state,
      currentTemplateInfo: chosen,
      latestTemplateSymbols: withPicked(state.latestTemplateSymbols, originData, ['code']),
    }))
    .addCase(SET_CURRENT_PLOT_INFO, (state, { payload: { chosen, originData } }) => ({
      ...state,
      currentPlotInfo: chosen,
      latestPlotSymbols: withPicked(state.latestPlotSymbols, originData, ['code', 'name']),
    }))
    .addCase(SET_CURRENT_TEMPLATE_SYMBOL_LIST, (state, { payload }) => ({
      ...state,
      currentTemplateList: payload,
    }))
    .addCase(SET_CURRENT_PLOT_SYMBOL_LIST, (state, { payload }) => ({ ...state, currentPlotList: payload }))
    .addCase(SET_PLOT_LIBIDS, (state, { payload }) => ({ ...state, plotLibIds: payload }))
    .addCase(SET_PLOT_LIB_PATHS, (state, { payload }) => ({ ...state, plotLibPaths: payload }))
    .addCase(GET_SYMBOL_TEMPLATES, (state, { payload }) => {
      // An entry without a path counts as a match too and is filled in by the payload. A match
      // keeps its place and the fields that the payload lacks; an unknown template goes to the
      // end.
      const known = state.templates.findIndex(({ path }) => !path || path === payload.path)
      const templates =
        known < 0
          ? [...state.templates, payload]
          : state.templates.with(known, { ...state.templates[known], ...payload })
      // The trees are compared by content because a newly parsed one is a new object even if
      // nothing in it changed. Loading the same tree again therefore keeps the choice and the
      // recent kinds.
      const isLoaded =
        payload.path === state.template.path &&
        JSON.stringify(payload.symbols) === JSON.stringify(state.template.symbols)
      // For another tree the old kinds no longer apply, so the list starts with those of its first
      // group. Plot libraries come through here as well, but the plot choice and its recent
      // symbols aren't touched.
      const fresh = {
        currentTemplateList: kindsOf(payload.symbols?.[0]),
        latestTemplateSymbols: [],
        currentTemplateInfo: {},
      }
      return { ...state, ...(isLoaded ? {} : fresh), templates, template: payload }
    })
})

/** The kinds used last, at most 20. They are the same when they agree in all `keys`. */
function withPicked(
  list: PickedKind[],
  picked: PickedKind | undefined,
  keys: ('code' | 'name')[],
): PickedKind[] {
  if (!picked) return list
  // Picks come in two shapes: a listed kind has the key itself, a node of the tree has it among
  // the attributes in `$`. Reading both lets the same kind match in either shape.
  const value = (kind: PickedKind, key: 'code' | 'name') => kind[key] ?? kind.$?.[key]
  return recentFirst(list, picked, (other) =>
    keys.every((key) => value(other, key) === value(picked, key)),
  ).slice(0, 20)
}

/**
 * Only the lists of what was used survive a restart. The tree, the choice and the ids of plot
 * libraries start empty and have to be loaded again. A kept state that lacks one of the lists gets
 * an empty one.
 */
export const restoreTemplate = (kept: TemplateState): TemplateState => ({
  ...initial,
  templates: kept.templates ?? [],
  latestTemplateSymbols: kept.latestTemplateSymbols ?? [],
  latestPlotSymbols: kept.latestPlotSymbols ?? [],
})

export const setTemplate = setter(SET_TEMPLATE, {})

export interface ImportRequest {
  path: string
  mapName?: string
  module: string
}

export interface ImportAnswer {
  /** Names of the imported maps. */
  mapsInfo: string[]
  /** That it went wrong, for the user. */
  msg?: string
  /** What went wrong. */
  error?: unknown
}

/** Takes the maps of a template workspace into the account. The open map stays. */
export const importWorkspace =
  (request: ImportRequest, done?: (answer: ImportAnswer) => void): Operation<ImportAnswer> =>
  async (dispatch, getState) => {
    const { path, mapName, module } = request
    // The workspace that is open isn't imported into itself; the caller gets a message and the
    // engine isn't asked.
    if (getState().map.workspace.server === path) {
      const answer: ImportAnswer = { mapsInfo: [], msg: words().Application.WORKSPACE_IS_OPEN }
      done?.(answer)
      return answer
    }
    const answer: ImportAnswer = { mapsInfo: [] }
    try {
      // `mapName` is left out altogether when it is empty, rather than passed as undefined.
      const info = { server: path, type: workspaceKind(path), ...(mapName && { mapName }) }
      answer.mapsInfo = await OMap.importWorkspaceInfo(info, module)
      // A workspace that yields no maps isn't remembered as a template, but that alone is no
      // error: the answer has an empty list and no message.
      if (answer.mapsInfo.length > 0) dispatch(SET_TEMPLATE({ ...request }))
    } catch (error) {
      // The operation resolves even on failure, so callers must look at `msg` or `error` instead
      // of catching.
      console.warn(`The template can't be used: ${error}`)
      answer.msg = words().Application.TEMPLATE_NOT_USED
      answer.error = error
    }
    done?.(answer)
    return answer
  }

/**
 * Finds the type by the last ending, whatever its case: "road.v2.oxwu" gives OXWU. An ending that
 * WorkspaceType doesn't list is treated as OVWU.
 */
function workspaceKind(path: string): number {
  const kind = extension(path).toUpperCase()
  return Object.hasOwn(WorkspaceType, kind)
    ? WorkspaceType[kind as keyof typeof WorkspaceType]
    : WorkspaceType.OVWU
}

/**
 * Unlike importWorkspace this catches nothing: if the engine fails, the caller gets the rejection
 * and `done` isn't called.
 */
export const importPlotLib =
  (
    { path }: { path: string },
    done?: (answer: { result: unknown }) => void,
  ): Operation<{ result: unknown }> =>
  async () => {
    const answer = { result: await OMap.importPlotLibData(path) }
    done?.(answer)
    return answer
  }

/**
 * Makes the thunk creators for templates and plots, which differ only in the action. The reducer
 * then applies the matching keys: the code for templates, code and name for plots.
 */
const choose =
  (action: typeof SET_CURRENT_TEMPLATE_INFO | typeof SET_CURRENT_PLOT_INFO) =>
  (picked?: PickedKind | null, done?: (picked?: PickedKind | null) => void): Operation =>
  async (dispatch) => {
    // Having `field` makes it a pick, and an empty array is enough. Anything else clears the
    // choice without touching the recent list. `layerPath` and `field` come after the attributes,
    // so they win over attributes of the same name.
    dispatch(
      action(
        picked?.field
          ? {
              chosen: { ...picked.$, layerPath: picked.layerPath, field: attributesOf(picked.field) },
              originData: picked,
            }
          : { chosen: {} },
      ),
    )
    done?.(picked)
  }

const attributesOf = (fields: TemplateField[]) => fields.map(({ $ }) => $ ?? {})

/** Chooses what to collect; nothing: no kind is chosen. */
export const setCurrentTemplateInfo = choose(SET_CURRENT_TEMPLATE_INFO)
export const setCurrentPlotInfo = choose(SET_CURRENT_PLOT_INFO)

type Answered<Request> = (request?: Request) => void

export interface TemplateRequest {
  /** The template file, or a folder that holds one. */
  path?: string
  [more: string]: unknown
}

/** Loads the tree of a collection template, unless it is loaded. It calls back in any case. */
export const getSymbolTemplates =
  (request?: TemplateRequest | null, done?: Answered<TemplateRequest | null>): Operation =>
  async (dispatch, getState) => {
    const loaded = getState().template.template
    // A request without a path means the template that is current.
    const path = request?.path || loaded.path
    // The path alone isn't enough: after SET_TEMPLATE it matches, but the tree is still empty and
    // has to be read.
    const isLoaded = path === loaded.path && loaded.symbols?.length
    try {
      const file = path && !isLoaded ? await templateFileAt(path) : undefined
      if (file) {
        const symbols = featuresOf(await parseTemplate(await FileTools.readFile(file)))
        // The path is stored as requested, even if the file was found in a folder, so that the
        // same request is recognised as loaded next time. The other fields of the request are kept
        // only if it named the file itself.
        dispatch(GET_SYMBOL_TEMPLATES({ symbols, ...(file === path ? request : {}), path }))
      }
    } catch (error) {
      console.warn(`The template ${path} can't be read: ${error}`)
    }
    done?.(request)
  }

/**
 * Anything but an .xml path is cut after its last slash, and the first XML file there is taken.
 * "Forest/a.oxwu" and "Forest/" both search "Forest/", but "Data/Forest" searches "Data/", so a
 * folder needs its closing slash. Undefined: there is none.
 */
async function templateFileAt(path: string): Promise<string | undefined> {
  if (path.endsWith('.xml')) return path
  const folder = path.slice(0, path.lastIndexOf('/') + 1)
  const [first] = await FileTools.getPathListByFilter(folder, { extension: 'xml', type: 'file' })
  return first?.path
}

export interface ParsedTemplate {
  data: TemplateFile
  path: string
  name?: string
}

/**
 * For callers that have parsed the file themselves. It uses the same action as getSymbolTemplates,
 * so another tree clears the choice here too.
 */
export const setSymbolTemplates =
  (request: ParsedTemplate, done?: Answered<ParsedTemplate>): Operation =>
  async (dispatch) => {
    const { data, path, name = '' } = request
    dispatch(GET_SYMBOL_TEMPLATES({ symbols: featuresOf(data), path, name }))
    done?.(request)
  }

export interface PlotRequest {
  /** Folder of the plot library. */
  path?: string
  /** Also looks for the libraries beside it. */
  isFirst?: boolean
  newName?: string
}

/** Loads a plot library into the engine and its symbols as a tree. It calls back in any case. */
export const getSymbolPlots =
  (request: PlotRequest, done?: Answered<PlotRequest>): Operation =>
  async (dispatch, getState) => {
    const path = request.path || getState().template.template.path || ''
    const { isFirst = false, newName } = request
    try {
      // getPlotLibs handles its own failure, so a missing list of neighbours doesn't keep this
      // library from loading.
      if (isFirst) await dispatch(getPlotLibs(path))
      const libraries = (await FileTools.getPathList(`${path}/Symbol`)).map((entry) => entry.path)
      // The last argument tells the engine whether the request had a `newName` at all, which an
      // undefined value alone wouldn't show.
      const ids = (await OMap.initPlotSymbolLibrary(
        libraries,
        isFirst,
        newName,
        'newName' in request,
      )) as Record<string, number | string>
      // The ids are keyed by library name and decide which libraries appear in the tree.
      const symbols = await plotSymbolTree(path, new Map(Object.entries(ids)))
      // Tree and ids are stored only after every step has worked, so a failure leaves the previous
      // ones in place. `path` comes last to override an empty one in the request.
      dispatch(GET_SYMBOL_TEMPLATES({ symbols, ...request, path }))
      dispatch(SET_PLOT_LIBIDS(Object.values(ids)))
    } catch (error) {
      console.warn(`The plot library ${path} can't be loaded: ${error}`)
    }
    done?.(request)
  }

const getPlotLibs =
  (folder: string): Operation =>
  async (dispatch) => {
    try {
      dispatch(SET_PLOT_LIB_PATHS(await plotLibrariesBeside(folder)))
    } catch (error) {
      console.warn(`No plot libraries beside ${folder}: ${error}`)
    }
  }

/** Lists the symbols of a group. */
export const setCurrentPlotList =
  (node: TemplateFeatureNode, done?: Done): Operation =>
  async (dispatch) => {
    dispatch(SET_CURRENT_PLOT_SYMBOL_LIST(leavesOf(node)))
    done?.()
  }

/** Lists the kinds of a group. */
export const setCurrentTemplateList =
  (node?: TemplateFeatureNode, done?: Done): Operation =>
  async (dispatch) => {
    // Without a node the list is made from undefined, the same way the reducer treats a tree that
    // has no first group.
    dispatch(SET_CURRENT_TEMPLATE_SYMBOL_LIST(kindsOf(node)))
    done?.()
  }
