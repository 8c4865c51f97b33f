import { createAction, createReducer } from '@reduxjs/toolkit'
import { type AttributeCell, type LayerRecord, OMap, OScene } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { createQueue } from '@/platform/queue'
import { cloneObj } from '@/utils/dataUtil'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { whyFailed } from '@/utils/whyFailed'
import {
  type AttributeChange,
  historySteps,
  type LayerHistory,
  type MapHistory,
  type Snapshot,
  withEdit,
} from '../attributeHistory'
import type { Done, Operation } from '../Operation'
import { recentFirst } from '../recentFirst'
import { setter } from '../setter'

/** A layer of the 3D scene. */
export interface SceneLayer {
  name: string
  type: string
  visible?: boolean
  selectable?: boolean
  basemap?: boolean
  isShow?: boolean
  [more: string]: unknown
}

export interface SceneSection {
  title: string
  data: SceneLayer[]
  visible: boolean
  index: number
}

export interface SelectedObjects {
  layerInfo: Partial<LayerRecord>
  ids: number[]
  geometryType?: number
  [more: string]: unknown
}

/** The cells of one object. */
export type AttributeRow = AttributeCell[]

export type CurrentLayer = Partial<LayerRecord> & {
  /** The user has said that it is the one to draw on. */
  takesMarks?: boolean
}

export interface LayersState {
  /** Top layer first. */
  layers: LayerRecord[]
  /** Empty records stand for no layer. */
  currentLayer: CurrentLayer
  /** The one that was current until it left the map: it is again as soon as undo, or whatever else, brings it back. */
  layerOffMap: CurrentLayer
  editLayer: Partial<LayerRecord>
  analystLayer: Partial<LayerRecord>
  selection: SelectedObjects[]
  attributes: { head: string[]; data: AttributeRow[] }
  currentAttribute: AttributeRow | Record<string, never>
  layer3dList: SceneSection[]
  currentLayer3d: Partial<SceneLayer>
  /** The map and the layer that were edited last come first. */
  attributesHistory: MapHistory[]
}

const initial: LayersState = {
  layers: [],
  currentLayer: {},
  layerOffMap: {},
  editLayer: {},
  analystLayer: {},
  selection: [],
  attributes: { head: [], data: [] },
  currentAttribute: {},
  layer3dList: [],
  currentLayer3d: {},
  attributesHistory: [],
}

export const SET_EDIT_LAYER = createAction<Partial<LayerRecord>>('SET_EDIT_LAYER')
export const SET_SELECTION = createAction<SelectedObjects[]>('SET_SELECTION')
export const SET_CURRENT_ATTRIBUTE = createAction<LayersState['currentAttribute']>('SET_CURRENT_ATTRIBUTE')
export const SET_CURRENT_LAYER = createAction<CurrentLayer>('SET_CURRENT_LAYER')
const TAKE_CURRENT_LAYER_OFF = createAction('TAKE_CURRENT_LAYER_OFF')
export const SET_ANALYST_LAYER = createAction<Partial<LayerRecord>>('SET_ANALYST_LAYER')
export const GET_LAYERS = createAction<{ layers: LayerRecord[]; currentLayerIndex?: number }>('GET_LAYERS')
export const SET_ATTRIBUTES = createAction<AttributeRow[]>('SET_ATTRIBUTES')
export const ADD_ATTRIBUTE_HISTORY = createAction<AttributeChange[]>('ADD_ATTRIBUTE_HISTORY')
export const SET_ATTRIBUTE_HISTORY = createAction<MapHistory[]>('SET_ATTRIBUTE_HISTORY')
export const CLEAR_ATTRIBUTE_HISTORY = createAction('CLEAR_ATTRIBUTE_HISTORY')
export const GET_LAYER3DLIST = createAction<SceneSection[]>('GET_LAYER3DLIST')
export const SET_CURRENTLAYER3D = createAction<SceneLayer>('SET_CURRENTLAYER3D')

/** The layers of the open map and scene, what is selected in them, and the edits of their attributes. */
export const layers = createReducer(initial, (on) => {
  on.addCase(SET_EDIT_LAYER, (state, { payload }) => ({ ...state, editLayer: payload }))
    .addCase(SET_SELECTION, (state, { payload }) => ({ ...state, selection: payload }))
    .addCase(SET_CURRENT_ATTRIBUTE, (state, { payload }) => ({ ...state, currentAttribute: payload }))
    .addCase(SET_CURRENT_LAYER, (state, { payload }) => ({
      ...state,
      currentLayer: payload,
      layerOffMap: {},
    }))
    .addCase(TAKE_CURRENT_LAYER_OFF, (state) => ({
      ...state,
      currentLayer: {},
      layerOffMap: state.currentLayer,
    }))
    .addCase(SET_ANALYST_LAYER, (state, { payload }) => ({ ...state, analystLayer: payload }))
    .addCase(GET_LAYERS, (state, { payload: { layers, currentLayerIndex = -1 } }) => ({
      ...state,
      layers,
      currentLayer: layers[currentLayerIndex] ?? asItIsNow(state.currentLayer, layers),
    }))
    .addCase(SET_ATTRIBUTES, (state, { payload: data }) => {
      const isFirst = !Array.isArray(state.currentAttribute)
      const currentAttribute = (isFirst && data[0]) || {}
      return { ...state, attributes: { head: headOf(data[0]), data }, currentAttribute }
    })
    .addCase(ADD_ATTRIBUTE_HISTORY, (state, { payload }) => ({
      ...state,
      attributesHistory: payload.reduce(withRecorded, state.attributesHistory),
    }))
    .addCase(SET_ATTRIBUTE_HISTORY, (state, { payload }) => ({ ...state, attributesHistory: payload }))
    .addCase(CLEAR_ATTRIBUTE_HISTORY, (state) => ({ ...state, attributesHistory: [] }))
    .addCase(GET_LAYER3DLIST, (state, { payload }) => ({ ...state, layer3dList: payload }))
    .addCase(SET_CURRENTLAYER3D, (state, { payload }) => ({ ...state, currentLayer3d: payload }))
})

/** The same record when nothing has changed: a new one tells that the user has chosen. */
function asItIsNow(layer: CurrentLayer, layers: readonly LayerRecord[]): CurrentLayer {
  const now = layers.find(({ path }) => path === layer.path)
  // The fields of a theme come as a new list each time.
  const isSame = Object.entries(now ?? {}).every(
    ([key, value]) => String(layer[key as keyof LayerRecord]) === String(value),
  )
  return isSame ? layer : { ...layer, ...now }
}

/** Captions of the columns, the id first. */
function headOf(row: AttributeRow = []): string[] {
  const captions = row.map(({ fieldInfo }) => fieldInfo.caption)
  const isId = (caption: string) => caption.toLowerCase() === 'id'
  return [...captions.filter(isId), ...captions.filter((caption) => !isId(caption))]
}

function withRecorded(maps: MapHistory[], edit: AttributeChange): MapHistory[] {
  const { mapName, layerPath } = edit
  const map = maps.find((each) => each.mapName === mapName) ?? { mapName, layers: [] }
  const layer = map.layers.find((each) => each.layerPath === layerPath) ?? {
    layerPath,
    currentIndex: 0,
    history: [],
  }
  const layers = recentFirst(map.layers, withEdit(layer, edit), (each) => each.layerPath === layerPath)
  return recentFirst(maps, { mapName, layers }, (each) => each.mapName === mapName)
}

export const setSelection = setter(SET_SELECTION, [])
export const setCurrentAttribute = setter(SET_CURRENT_ATTRIBUTE, {})
export const setCurrentLayer = setter(SET_CURRENT_LAYER, {})
export const setAnalystLayer = setter(SET_ANALYST_LAYER, {})

/** Makes a layer editable and remembers it. */
export const setEditLayer =
  (layer?: Partial<LayerRecord> | null, done?: Done): Operation =>
  async (dispatch) => {
    if (layer?.path) await OMap.setLayerEditable(layer.path, true)
    dispatch(SET_EDIT_LAYER(layer ?? {}))
    done?.()
  }

export interface LayerRequest {
  /** A kind of dataset; -1 for all. */
  type?: number
  /** The layer at this place becomes the current one. */
  currentLayerIndex?: number
}

/** Reads the layers. The current one is none while undo, or whatever else, has taken it off the map. */
export const getLayers =
  (request: number | LayerRequest = -1, done?: (layers: LayerRecord[]) => void): Operation<LayerRecord[]> =>
  async (dispatch, getState) => {
    const { type = -1, currentLayerIndex } = typeof request === 'number' ? { type: request } : request
    const layers = (await OMap.getLayersByType(Math.max(type, -1))) ?? []
    dispatch(GET_LAYERS({ layers, currentLayerIndex }))
    const { currentLayer: current, layerOffMap } = getState().layers
    const sought = current.path ? current : layerOffMap
    if (type < 0 && sought.path) {
      const now = await shownNow(sought, layers)
      // Somebody may have chosen another one meanwhile.
      const isStill = getState().layers.currentLayer === current
      if (isStill && !now && current.path) dispatch(TAKE_CURRENT_LAYER_OFF())
      if (isStill && now && now !== current) dispatch(SET_CURRENT_LAYER(now))
    }
    done?.(layers)
    return layers
  }

/** The layer as it is now; nothing when it has left the map. */
async function shownNow(
  layer: CurrentLayer,
  layers: readonly LayerRecord[],
): Promise<CurrentLayer | undefined> {
  const { path = '' } = layer
  const isAmong = (some: readonly LayerRecord[]) => some.some((each) => each.path === path)
  if (isAmong(layers)) return asItIsNow(layer, layers)
  // Layers inside a group aren't among those of the map: the group knows them.
  const group = path.slice(0, Math.max(path.lastIndexOf('/'), 0))
  const inside = group ? ((await OMap.getLayersByGroupPath(group).catch(() => [])) ?? []) : []
  return isAmong(inside) ? asItIsNow(layer, inside) : undefined
}

export const setAttributes =
  (rows: AttributeRow[] = [], done?: (rows: AttributeRow[]) => void): Operation =>
  async (dispatch) => {
    dispatch(SET_ATTRIBUTES(rows))
    done?.(rows)
  }

/** Edits of the attribute history build on one another, so none begins before the last has ended. */
const afterLastEdit = createQueue()

const isWritten = async (layerPath: string, { fieldInfo, params }: Pick<Snapshot, 'fieldInfo' | 'params'>) =>
  (await OMap.setLayerFieldInfo(layerPath, fieldInfo, params)) === true

/** Writes edits of the attribute table. Those that the engine took can be undone; true when it took them all. */
export const setLayerAttributes =
  (
    edits: AttributeChange[] = [],
    done?: (isWritten: boolean) => void,
    failed?: (error: unknown) => void,
  ): Operation<boolean> =>
  (dispatch) =>
    afterLastEdit(async () => {
      const written: AttributeChange[] = []
      try {
        for (const edit of edits)
          if (await isWritten(edit.layerPath, { params: {}, ...edit })) written.push(edit)
      } catch (error) {
        console.warn(`An edit can't be written: ${error}`)
        failed?.(error)
        return false
      } finally {
        if (written.length) dispatch(ADD_ATTRIBUTE_HISTORY(written))
      }
      const isDone = edits.length > 0 && written.length === edits.length
      done?.(isDone)
      return isDone
    })

export interface HistoryRequest {
  mapName: string
  layerPath: string
  type?: 'undo' | 'redo' | 'revert'
}

export type HistoryAnswer = { msg: string; result: boolean; data?: Snapshot[] }

const messages = {
  undo: { failed: 'UNDO_FAILED', unable: 'NOTHING_TO_UNDO' },
  redo: { failed: 'REDO_FAILED', unable: 'NOTHING_TO_REDO' },
  revert: { failed: 'RECOVER_FAILED', unable: 'NOTHING_TO_REVERT' },
} as const

/** One step through the edits of a layer's table. The answer holds the values that the table now has to show. */
export const setAttributeHistory =
  (
    { mapName, layerPath, type = 'undo' }: HistoryRequest,
    done?: (answer: HistoryAnswer) => void,
  ): Operation<HistoryAnswer> =>
  (dispatch, getState) =>
    afterLastEdit(async () => {
      const { failed, unable } = messages[type]
      const failure = { msg: words().Prompt[failed], result: false }
      const maps = cloneObj(getState().layers.attributesHistory)
      if (!layerPath || maps.length === 0) return failure

      const map = maps.find((each) => each.mapName === mapName)
      const layer = map?.layers.find((each) => each.layerPath === layerPath)
      const step = layer && historySteps[type](layer)
      if (!map || !step) return { msg: words().Application[unable], result: false }

      let reason = ''
      const note = (error: unknown) => {
        reason = whyFailed(error)
      }
      if (!(await writeAll(layerPath, step.write, step.before, note)))
        return { ...failure, msg: reason ? `${failure.msg}\n${reason}` : failure.msg }
      const withStep = (each: LayerHistory) => (each === layer ? step.after : each)
      dispatch(
        SET_ATTRIBUTE_HISTORY(
          maps.map((each) => (each === map ? { ...map, layers: map.layers.map(withStep) } : each)),
        ),
      )
      const answer = { msg: '成功', result: true, data: step.write }
      done?.(answer)
      return answer
    })

/** Writes all values or, when one is refused, puts back what was there. */
async function writeAll(
  layerPath: string,
  values: Snapshot[],
  before: Snapshot[],
  failed: (error: unknown) => void,
): Promise<boolean> {
  for (const [place, value] of values.entries()) {
    const isDone = await isWritten(layerPath, value).catch((error) => {
      console.warn(`A value can't be written: ${error}`)
      failed(error)
      return false
    })
    if (isDone) continue
    for (const former of before.slice(0, place)) await isWritten(layerPath, former).catch(() => false)
    return false
  }
  return true
}

export const clearAttributeHistory =
  (done?: (isDone: boolean) => void): Operation<boolean> =>
  (dispatch) =>
    afterLastEdit(async () => {
      dispatch(CLEAR_ATTRIBUTE_HISTORY())
      done?.(true)
      return true
    })

export const setCurrentLayer3d =
  (layer?: SceneLayer | null, done?: Done): Operation =>
  async (dispatch) => {
    if (layer && Object.keys(layer).length > 0) {
      dispatch(SET_CURRENTLAYER3D(layer))
      Toast.show(`${words().Prompt.THE_CURRENT_LAYER}  ${isolated(layer.name)}`)
    }
    done?.()
  }

/** Stand in where a scene has none of its own. */
const noTerrain: SceneLayer = {
  name: 'cache',
  visible: true,
  selectable: false,
  type: 'Terrain',
  basemap: false,
  isShow: true,
}
const noImage: SceneLayer = { ...noTerrain, type: 'IMAGEFILE', basemap: true }

/** Reads the layers of the open scene: plots, other layers, base maps, terrain. */
export const refreshLayer3dList =
  (done?: (sections: SceneSection[]) => void): Operation =>
  async (dispatch) => {
    const shown = (layers: unknown) =>
      ((layers ?? []) as SceneLayer[]).map((layer) => ({ ...layer, isShow: true }))
    const all = shown(await OScene.getLayerList())
    const terrain = shown(await OScene.getTerrainLayerList())
    const images = all.filter(({ type }) => type === 'IMAGEFILE')
    const others = all.filter(({ type }) => type !== 'IMAGEFILE')

    const { Map_Layer } = words()
    const sections = [
      { title: Map_Layer.PLOTS, data: others.filter(({ name }) => name === 'NodeAnimation') },
      { title: Map_Layer.LAYERS, data: others.filter(({ name }) => name !== 'NodeAnimation') },
      { title: Map_Layer.BASEMAP, data: images.length ? images : [noImage] },
      { title: Map_Layer.MY_TERRAIN, data: terrain.length ? terrain : [noTerrain] },
    ].map((section, index) => ({ ...section, visible: true, index }))
    dispatch(GET_LAYER3DLIST(sections))
    done?.(sections)
  }
