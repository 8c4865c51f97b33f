/*
 * Builds the operations on the map view, the map control, the map itself and the tracking layer.
 * One map is open at a time, so their ids are fixed ones from `held.the`, checked on each use, and
 * the document is read afresh from the session. Opening, closing and refreshing are passed on to
 * `services`, editing goes to the editor, and undo and redo to the session's history. Regrouping
 * and reordering layers happen here, through `session.change`. Layers are answered by
 * `held.tellLayer`, which takes their name.
 */
import { DataError } from '@/engine/data/DataError'
import { placeAmong, withLayerAt } from '@/engine/document/layerOrder'
import { allLayers, changeSiblings } from '@/engine/document/layerTree'
import { freeLayerName } from '@/engine/document/newLayer'
import type { LayerGroup } from '@/engine/document/types'
import { editorOf } from '@/engine/edit/Editor'
import { documentOf } from '@/engine/session/place'
import { trackingOf } from '@/engine/view/Tracking'
import { addDatasetLayer } from '@/engine/workspace/addLayer'
import { type DatasourceConnection, linkOf } from '@/engine/workspace/datasourceConnection'
import type { HeldLayer, HeldObjects } from './HeldObjects'
import type { Readable } from './readableDatasets'
import type { Services } from './Services'
import { showShape } from './showShape'

/** The map, what fingers do on it, and what is drawn above it for a while. */
export function createMapObjects(held: HeldObjects, services: Services, readable: Readable) {
  const { session } = held
  const editor = editorOf(session)
  const tracking = trackingOf(session)

  // Checks the id and gives the document of this moment. Don't keep it across an `await` or a
  // change, as `session.change` puts a new one in its place.
  const map = (id: string) => {
    held.check(id, 'map')
    return documentOf(session)
  }
  const shown = () => {
    // Without a view there is no way from screen to map positions, so callers that need one stop
    // here.
    if (!session.view) throw new Error('No map is on the screen')
    return session.view
  }

  const checkView = (id: number) => {
    // Also throws when no view is there at all, since then no number can match.
    if (session.view?.id !== id) throw new DataError('NotFound', 'This map is no longer on the screen')
  }

  return {
    JSMapView: {
      /** The map view on the screen is known by a number. */
      async getMapControl(id: number) {
        checkView(id)
        return { mapControlId: held.the('mapControl') }
      },
      refresh: async (_id: number) => services.OMap.refreshMap(),
      /** Shows a point until the tracking layer is cleared, and answers it. */
      async addPoint(id: number, point: string, _value?: unknown) {
        checkView(id)
        // A null system means that the coordinates are already in the map's own numbers. The
        // caller gets back the id that it passed in; no new point is held.
        showShape(session, { geometry: { type: 'Point', coordinates: held.points.of(point) }, crs: null })
        return { eth_point2DId: point }
      },
      /** Callouts are always shown. */
      showCallOut: async (_id: number) => {},
      async addCallOut(x: number, y: number, title: string) {
        // The position comes in as one on the screen and is kept as a place on the map.
        shown().setCallouts('added', [{ place: shown().toMap({ x, y }), title }])
      },
      openWorkspace: (connection: { server: string }) => services.OMap.openWorkspace(connection),
      openMapByIndex: (index: number, flag?: boolean, extra?: unknown) =>
        services.OMap.openMapByIndex(index, flag, extra),
      openMapByName: (name: string, flag?: boolean, extra?: unknown) =>
        services.OMap.openMapByName(name, flag, extra),
      openDatasourceWithIndex: (connection: DatasourceConnection, index: number) =>
        services.OMap.openDatasourceWithIndex(connection, index),
      openDatasourceWithName: (connection: DatasourceConnection, name: string) =>
        services.OMap.openDatasourceWithName(connection, name),
    },

    JSMapControl: {
      async getMap(id: string) {
        held.check(id, 'mapControl')
        return { mapId: held.the('map') }
      },
      async setAction(id: string, action: number) {
        held.check(id, 'mapControl')
        // Waits until the editor has taken up the action, so a caller that awaits this can go on
        // with it at once.
        await editor.setAction(action)
        return true
      },
      async undo(id: string) {
        held.check(id, 'mapControl')
        return session.history.undo()
      },
      async redo(id: string) {
        held.check(id, 'mapControl')
        return session.history.redo()
      },
      async cancel(id: string) {
        held.check(id, 'mapControl')
        editor.cancel()
      },
      async submit(id: string) {
        held.check(id, 'mapControl')
        return editor.submit()
      },
      async setPlotSymbol(id: string, library: number, code: number) {
        held.check(id, 'mapControl')
        return services.OPlot.setPlotSymbol(library, code)
      },
    },

    JSMap: {
      getName: async (id: string) => map(id).name,
      async open(id: string, name: string) {
        held.check(id, 'map')
        return services.OMap.openMapByName(name)
      },
      async close(id: string) {
        held.check(id, 'map')
        return services.OMap.closeMap()
      },
      async refresh(id: string) {
        held.check(id, 'map')
        return services.OMap.refreshMap()
      },
      async viewEntire(id: string) {
        held.check(id, 'map')
        return services.OMap.viewEntire()
      },
      /** The new layer lies on top of all but what the user has drawn. */
      async addLayer(id: string, datasetId: string, _onTop = true): Promise<HeldLayer> {
        held.check(id, 'map')
        const { path, dataset } = await readable(datasetId)
        // A dataset is addressed by its file path here, while a layer refers to its datasource
        // through an alias, so the link has to carry both.
        const link = linkOf({ alias: held.aliasOf(path), server: path })
        const info = await session.data.dataset({ path, dataset })
        return held.tellLayer(addDatasetLayer(session, link, info).name)
      },
      /** They leave their places and stand in the group as they are given; what lies in one of them stays there. */
      async addLayerGroup(id: string, wanted: string, layerIds: string[]) {
        const document = map(id)
        const given = layerIds.map((each) => held.placedLayer(each))
        // Drops layers that lie in another given one, as they move along with it: of `a` and `a/b`
        // only `a` is left. The slash keeps `ab` from passing as a part of `a`, and a layer from
        // ruling out itself.
        const chosen = given.filter(({ path }) => !given.some((each) => path.startsWith(`${each.path}/`)))
        const caption = wanted.trim()
        // A blank caption or an empty choice gives false and leaves the document as it was.
        if (!caption || !chosen.length) return false
        const group: LayerGroup = {
          ...{ kind: 'group', name: freeLayerName(document, caption), caption },
          ...{ visible: true, minScale: 0, maxScale: 0, opacity: 1 },
          layers: chosen.map(({ layer }) => layer),
        }
        // The place of the first chosen layer at the top level. No layer before it is chosen, so
        // taking the chosen ones out doesn't shift it: of a, b, c, d with b and d chosen it is 1,
        // and a, c remain. It is −1 when all of them lie in groups, and `withLayerAt` gets that as
        // it is.
        const top = document.layers.findIndex(({ name }) => chosen.some(({ path }) => path === name))
        session.change((before) => {
          // Takes the layers out one after another, each from the result of the last. This works
          // because none of the paths left lies inside another; otherwise the second would be gone
          // along with the first.
          const rest = chosen.reduce(
            (next, { path }) => changeSiblings(next, path, (layers, index) => layers.toSpliced(index, 1)),
            before,
          )
          return { ...rest, layers: withLayerAt(rest.layers, group, top) }
        })
        return true
      },
      /** By its name or its place. */
      async removeLayer(id: string, which: string | number) {
        const { layers } = map(id)
        const name = typeof which === 'number' ? layers[which]?.name : which
        // Reached only for a number outside the list. A name is handed on without a look whether
        // the map has it.
        if (name === undefined) throw new DataError('NotFound', `The map has no layer ${which}`)
        return services.OMap.removeLayer(name)
      },
      async getLayer(id: string, which: string | number): Promise<HeldLayer | null> {
        const { layers } = map(id)
        const name =
          typeof which === 'number'
            ? layers[which]?.name
            : allLayers(layers).find(({ layer }) => layer.name === which)?.layer.name
        return name === undefined ? null : held.tellLayer(name)
      },
      getLayersCount: async (id: string) => map(id).layers.length,
      getLayers: async (id: string): Promise<HeldLayer[]> =>
        map(id).layers.map(({ name }) => held.tellLayer(name)),
      async getLayersByType(id: string, type?: number): Promise<HeldLayer[]> {
        held.check(id, 'map')
        return (await services.OMap.getLayersByType(type)).map(({ name }) => held.tellLayer(name))
      },
      /** To another place among the map's layers. */
      async moveTo(id: string, from: number, to: number) {
        const { layers } = map(id)
        // Both places must exist now, so a `to` just past the end is refused; the last place is
        // the length less one.
        if (!layers[from] || !layers[to]) throw new DataError('NotFound', 'The map has no such layer')
        session.change((document) => {
          const [layer, others] = [document.layers[from]!, document.layers.toSpliced(from, 1)]
          // `placeAmong` is asked with the list that no longer holds the layer, and its answer
          // counts in that list too. It has the last word on the place, which needn't be `to`.
          // Moving a from 0 in a, b, c with an answer of 2 gives b, c, a.
          return { ...document, layers: others.toSpliced(placeAmong(others, layer, to), 0, layer) }
        })
        return true
      },
      async getTrackingLayer(id: string) {
        held.check(id, 'map')
        return { trackingLayerId: held.the('trackingLayer') }
      },
      async pixelToMap(id: string, pointId: string) {
        held.check(id, 'map')
        // The held pair is read as a position on the screen, not on the map. The answer is plain
        // numbers, with no id to look up.
        const [left, top] = held.points.of(pointId) as [number, number]
        const [x, y] = shown().toMap({ x: left, y: top }) as [number, number]
        return { x, y }
      },
      // Holds the system that the map has now, under an id; the record isn't tied to the document.
      getPrjCoordSys: async (id: string) => ({ prjCoordSysId: held.systems.hold({ crs: map(id).crs }) }),
    },

    JSTrackingLayer: {
      async add(id: string, shapeId: string, _tag = '') {
        held.check(id, 'trackingLayer')
        // The held shape goes in whole, with its own system and any style set on it, unlike
        // `addPoint`, which passes bare coordinates.
        showShape(session, held.shapes.of(shapeId))
      },
      async clear(id: string) {
        held.check(id, 'trackingLayer')
        // Clears the tracking of the whole session, which isn't kept per caller or per shape.
        tracking.clear()
      },
    },
  }
}
