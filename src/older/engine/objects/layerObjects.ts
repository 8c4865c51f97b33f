/*
 * Builds the operations on layers, layer groups, layer settings and selections, all addressed by
 * string ids. An id is resolved through `held.placedLayer` to the layer and its path in the
 * current document, and changes to layers go through `session.change` with a function from the old
 * document to a new one. Selections are kept apart from the document, in a map from layer path to
 * object ids. Settings live in a holder of their own, as either the name of a layer or a free
 * style text. Helpers check the kind of layer first, so a wrong kind throws before anything
 * changes.
 */
import { DatasetType } from '@/engine/codes/DatasetType'
import { DataError } from '@/engine/data/DataError'
import { layerSystem } from '@/engine/document/layerSystem'
import { changeLayer, changeSiblings, findLayer, withProperties } from '@/engine/document/layerTree'
import { freeLayerName } from '@/engine/document/newLayer'
import { styledBy, styleText } from '@/engine/document/styleRecord'
import type { LayerGroup, MapLayer, VectorLayer } from '@/engine/document/types'
import { withoutGroup } from '@/engine/document/withoutGroup'
import { editLayer } from '@/engine/edit/EditLayer'
import { editorOf } from '@/engine/edit/Editor'
import { awayFrom } from '@/engine/geometry/awayFrom'
import { boundsAround } from '@/engine/geometry/bounds'
import { nodesOf } from '@/engine/roads/networkNodes'
import { selectionOf } from '@/engine/selection'
import { openedDataset } from '@/engine/session/openedDataset'
import { documentOf } from '@/engine/session/place'
import { askShown } from '@/engine/theme/askShown'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'
import { RecordWalk } from './RecordWalk'

/** More objects than this never lie under one finger. */
const mostHit = 200

/** What a layer setting says of its layer, or of none yet. */
type Setting = { layer: string } | { look: string }

/** Layers, their groups, settings and selections. */
export function createLayerObjects(held: HeldObjects) {
  const { session } = held
  const { data } = session
  const editor = editorOf(session)
  const selection = selectionOf(session)
  const settings = new Handles<Setting>('layer setting')
  // Settings refer to layers by name, and in another map the same name could mean another layer,
  // so none outlives its map.
  session.events.on('mapReplaced', () => settings.letGo())

  // Every plain property change of a layer ends here. `silent` is handed on to `session.change`;
  // only `setEditable` sets it.
  const set = (id: string, properties: Partial<MapLayer>, silent = false) => {
    const { path } = held.placedLayer(id)
    session.change((document) => changeLayer(document, path, (layer) => withProperties(layer, properties)), {
      silent,
    })
  }
  const vector = (id: string): VectorLayer => {
    const { layer } = held.placedLayer(id)
    if (layer.kind !== 'vector') throw new DataError('WrongKind', `"${layer.caption}" has no objects`)
    return layer
  }
  const setVector = (id: string, properties: Partial<VectorLayer>, silent?: boolean) => {
    // Called for its check alone: a group or raster throws here, before `set` touches the
    // document.
    vector(id)
    set(id, properties as Partial<MapLayer>, silent)
  }
  const group = (id: string): LayerGroup => {
    const { layer } = held.placedLayer(id)
    if (layer.kind !== 'group') throw new DataError('WrongKind', `"${layer.caption}" is no group`)
    return layer
  }
  // `change` gets the layers as they are when the document changes and must return a new list. The
  // call of `group` throws for other kinds, which is what makes the casts below hold.
  const inGroup = (id: string, change: (layers: readonly MapLayer[]) => readonly MapLayer[]) => {
    const { path } = held.placedLayer(id)
    group(id)
    session.change((document) =>
      changeLayer(
        document,
        path,
        (layer) => ({ ...layer, layers: change((layer as LayerGroup).layers) }) as MapLayer,
      ),
    )
  }
  /** Takes a layer out of its place and puts it into a group. */
  const insert = (id: string, layerId: string, index: number) => {
    const target = held.placedLayer(id)
    const { path, layer } = held.placedLayer(layerId)
    group(id)
    // The closing slashes make this compare whole steps of a path. Moving `a` into `a/b` is
    // refused because `a/b/` starts with `a/`, and so is moving `a` into itself, but `ab/` doesn't
    // start with `a/` and is allowed.
    if (`${target.path}/`.startsWith(`${path}/`))
      throw new DataError('WrongKind', `"${layer.caption}" can't lie in itself`)
    // Both steps happen in one change, so no document in between lacks the layer. It is taken out
    // first, hence `index` counts without it: within a group of a, b, c, moving a to 2 gives b, c,
    // a. An index past the end, as `add` passes for a layer already in the group, puts it last.
    session.change((document) => {
      const without = changeSiblings(document, path, (layers, at) => layers.toSpliced(at, 1))
      return changeLayer(without, target.layer.name, (into) => {
        const { layers } = into as LayerGroup
        return { ...into, layers: layers.toSpliced(index, 0, layer) } as LayerGroup
      })
    })
  }
  const insertGroup = (id: string, index: number, wanted: string): string => {
    // The caption is kept as wanted and may occur twice, while the name has to be one that the
    // document doesn't use yet, since layers are found by it.
    const name = freeLayerName(documentOf(session), wanted)
    const made: LayerGroup = {
      ...{ kind: 'group', name, caption: wanted, layers: [] },
      ...{ visible: true, minScale: 0, maxScale: 0, opacity: 1 },
    }
    inGroup(id, (layers) => layers.toSpliced(index, 0, made))
    return held.layer(name)
  }
  /** False when it isn't in the group. */
  const remove = (id: string, layerId: string): boolean => {
    const { layer } = held.placedLayer(layerId)
    // Looks only at the group's direct layers and compares the objects themselves. A layer deeper
    // down, in a group within this one, gives false and stays where it is.
    if (!group(id).layers.includes(layer)) return false
    inGroup(id, (layers) => layers.filter((each) => each.name !== layer.name))
    return true
  }

  const idsIn = (id: string): readonly number[] => selection.ids(held.placedLayer(id).path)
  const select = (id: string, ids: readonly number[]) => {
    vector(id)
    // Copies the map of selections before setting one entry, so the selections of other layers are
    // kept.
    selection.set(new Map(selection.layers).set(held.placedLayer(id).path, ids))
  }
  const datasetOf = async (id: string): Promise<string | null> => {
    const { layer } = held.placedLayer(id)
    if (layer.kind !== 'vector' && layer.kind !== 'raster') return null
    const { path } = await openedDataset(session, layer.alias, layer.dataset)
    const { datasets } = await data.datasource(path)
    // A layer may show the node dataset that belongs to a network. The network is found by asking
    // of each one in the datasource what its nodes would be called; when none fits, the layer's
    // own dataset is answered.
    const network = datasets.find(
      ({ name, type }) => type === DatasetType.Network && layer.dataset === nodesOf(name),
    )
    return held.dataset({ path, dataset: network?.name ?? layer.dataset })
  }

  /** Objects, a picture or a grid. */
  const kindOf = (id: string): 0 | 1 | 2 => {
    const setting = settings.of(id)
    // A free setting has no layer to ask and counts as one for objects. Otherwise the layer is
    // looked up anew: a vector layer gives 0, a group or an image 1, and any other raster 2.
    if ('look' in setting) return 0
    const { layer } = findLayer(documentOf(session), setting.layer)
    if (layer.kind !== 'raster') return layer.kind === 'vector' ? 0 : 1
    return layer.type === DatasetType.IMAGE ? 1 : 2
  }

  return {
    JSLayer: {
      getName: async (id: string) => held.placedLayer(id).layer.name,
      getCaption: async (id: string) => held.placedLayer(id).layer.caption,
      setCaption: async (id: string, caption: string) => set(id, { caption }),
      /** Of the nodes of a network the network itself. */
      async getDataset(id: string) {
        const datasetId = await datasetOf(id)
        // A group has no dataset, so null is passed on as it is rather than wrapped in an object.
        return datasetId && { datasetId }
      },
      /** A layer and its selection go by one id. */
      async getSelection(id: string) {
        vector(id)
        return { selectionId: id }
      },
      async getAdditionalSetting(id: string) {
        const { name } = held.placedLayer(id).layer
        return { layerSettingVectorId: settings.hold({ layer: name }, name) }
      },
      setSelectable: async (id: string, selectable: boolean) => setVector(id, { selectable }),
      setVisible: async (id: string, visible: boolean) => set(id, { visible }),
      /** Nothing to undo or to save. */
      setEditable: async (id: string, editable: boolean) => setVector(id, { editable }, true),
      getEditable: async (id: string) => {
        const { layer } = held.placedLayer(id)
        return layer.kind === 'vector' && layer.editable
      },
      /** The objects at a point of the screen, the nearest first; `reach` in layout units. */
      async hitTestEx(id: string, pointId: string, reach = 20) {
        const { view } = session
        if (!view) throw new Error('No map is on the screen')
        const [x, y] = held.points.of(pointId) as [number, number]
        const layer = await editLayer(session, held.placedLayer(id).path)
        const at = view.toMap({ x, y })
        // Turns the reach into map units, which `at` and the distances below are measured in. A
        // reach of 20 where a pixel is 0.5 map units wide gives 10.
        const tolerance = reach * view.pixel()
        const area = boundsAround(at, tolerance)
        const system = layerSystem(documentOf(session))
        // The box only gathers candidates, `mostHit` at most for each question. Its corners lie
        // farther from the point than the tolerance, so the true distance is checked afterwards; a
        // feature without geometry is infinitely far and drops out there.
        const shown = await askShown(layer.layer, (filter) =>
          data.featuresIn(layer.ref, area, system, mostHit, filter),
        )
        const ids = shown
          .map((feature) => ({
            id: feature.id,
            away: feature.geometry ? awayFrom(layer.toMap(feature.geometry), at) : Number.POSITIVE_INFINITY,
          }))
          .filter(({ away }) => away <= tolerance)
          .sort((a, b) => a.away - b.away)
          .map((each) => each.id)
        // The ids go in sorted by distance, and the count answered beside it is that of this same
        // list.
        const recordsetId = held.recordsets.hold(new RecordWalk(data, layer.ref, { ids }))
        return { count: ids.length, recordsetId }
      },
    },

    JSLayerGroup: {
      add: async (id: string, layerId: string) => insert(id, layerId, group(id).layers.length),
      addGroup: async (id: string, name: string) => insertGroup(id, group(id).layers.length, name),
      /** By its place or its name. */
      async get(id: string, which: number | string) {
        const { layers } = group(id)
        // Only direct layers are looked through. A place outside the list finds nothing and gives
        // null, like an unknown name.
        const found = typeof which === 'number' ? layers[which] : layers.find(({ name }) => name === which)
        if (!found) return null
        return held.tellLayer(found.name)
      },
      getCount: async (id: string) => group(id).layers.length,
      // Gives −1 for a layer that isn't directly in this group.
      indexOf: async (id: string, layerId: string) =>
        group(id).layers.indexOf(held.placedLayer(layerId).layer),
      insert: async (id: string, layerId: string, index: number) => insert(id, layerId, index),
      insertGroup: async (id: string, index: number, name: string) => insertGroup(id, index, name),
      remove: async (id: string, layerId: string) => remove(id, layerId),
      removeGroup: async (id: string, groupId: string) => {
        // Throws when the id belongs to a layer that is no group, so this can't remove an ordinary
        // layer by mistake.
        group(groupId)
        return remove(id, groupId)
      },
      /** Its layers take its place. */
      async ungroup(id: string) {
        group(id)
        const { path } = held.placedLayer(id)
        session.change((document) => withoutGroup(document, path))
        return true
      },
    },

    JSLayerSetting: { getType: async (id: string) => kindOf(id) },
    JSLayerSettingVector: {
      createObj: async () => ({ _layerSettingVectorId_: settings.hold({ look: '{}' }) }),
      async getStyle(id: string) {
        const setting = settings.of(id)
        if ('look' in setting) return { geoStyleId: held.looks.hold(setting.look) }
        const { layer } = findLayer(documentOf(session), setting.layer)
        // What is held is a text made now, so later changes to the layer don't show in it. Layers
        // without objects answer an empty record.
        return { geoStyleId: held.looks.hold(layer.kind === 'vector' ? styleText(layer.style) : '{}') }
      },
      async setStyle(id: string, styleId: string) {
        const setting = settings.of(id)
        const look = held.looks.of(styleId)
        // A free setting just takes the new text in place of the old. For one of a layer, the
        // record is combined with the layer's present style and goes into the document;
        // `setVector` throws if it isn't a vector layer.
        if ('look' in setting) setting.look = look
        else
          setVector(held.layer(setting.layer), {
            style: styledBy(vector(held.layer(setting.layer)).style, look),
          })
      },
      getType: async (id: string) => ({ type: kindOf(id) }),
    },

    JSSelection: {
      async fromRecordset(id: string, recordsetId: string) {
        // Replaces the layer's selection with the recordset's ids; nothing selected before is
        // kept.
        select(id, await held.recordsets.of(recordsetId).ids())
        return { fromRecordset: true }
      },
      setStyle: async (id: string, styleId: string) =>
        editor.highlight.setStyle(held.placedLayer(id).path, held.looks.of(styleId)),
      // Leaves an empty list under the layer's path rather than taking the entry away.
      clear: async (id: string) => select(id, []),
      async toRecordset(id: string) {
        const { alias, dataset } = vector(id)
        const ref = await openedDataset(session, alias, dataset)
        // A copy, so that the recordset has a list of its own and doesn't share the selection's.
        const ids = [...idsIn(id)]
        return { recordsetId: held.recordsets.hold(new RecordWalk(data, ref, { ids })) }
      },
      getCount: async (id: string) => ({ count: idsIn(id).length }),
      /** Its place among the selected ones; −1 when it is one already. */
      async add(id: string, object: number) {
        const ids = idsIn(id)
        if (ids.includes(object)) return -1
        select(id, [...ids, object])
        // The length before adding is the place of the new object, counted from 0: with 4 and 9
        // selected, adding 7 answers 2.
        return ids.length
      },
      async remove(id: string, object: number) {
        const ids = idsIn(id)
        select(
          id,
          ids.filter((each) => each !== object),
        )
        // Tested on the list read before the change, so true means that the object was selected
        // until now.
        return ids.includes(object)
      },
      async removeRange(id: string, start: number, count: number) {
        const ids = idsIn(id)
        select(id, ids.toSpliced(start, count))
        // Reads the selection again to tell how many really went. With four selected, a start of 3
        // and a count of 5 remove just one, and the answer is 1.
        return ids.length - idsIn(id).length
      },
      getDataset: async (id: string) => datasetOf(id),
    },
  }
}
