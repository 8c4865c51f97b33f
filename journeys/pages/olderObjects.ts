/*
 * Opens a map of three plots and offers the older classes beside it, along with short ways to the
 * objects that are reached through them. `open` must come first, since the other methods look for
 * its datasource, its document or its view. It can be called again when the data is already
 * stored: it then opens the saved map instead of making a new one. `plots` and `map` walk down
 * through the older classes, while `legend` and `viewId` read the session directly.
 */
import {
  Callout,
  DatasetType,
  GeoStyle,
  heldStyle,
  MapView,
  OMap,
  QueryParameter,
  Resoures,
  readStyle,
  SymbolMarker,
  ThemeUnique,
  Workspace,
} from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { plainField } from '../../src/engine/data/plainField'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import { wgs84 } from '../../src/engine/geometry/crs'
import { legendOf } from '../../src/engine/view/legend'
import { showMap } from './parts/showMap'

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

/** An open map, and the classes by which older callers know the engine. */
const older = {
  ...{ Callout, DatasetType, GeoStyle, heldStyle, OMap, QueryParameter, readStyle, Resoures, SymbolMarker },
  ThemeUnique,

  /** The map "Harbour" with three plots in a row, each 0.001 degrees wide. */
  async open() {
    await showMap()
    const session = await engine()
    // A refusal to create the file is taken to mean that it exists already, so the error isn't
    // passed on.
    const isNew = await session.data.createDatasource(path).then(
      () => true,
      () => false,
    )
    // Needed in both cases, for a new file and for one that was kept.
    await session.openDatasource('Field', path)
    if (!isNew) return OMap.openMap('Harbour')
    const { REGION: type } = DatasetType
    await session.data.createDataset(
      path,
      { name: 'Plots', type, crs: wgs84, fields: [plainField('Name', 10)] },
      ['Ash', 'Birch', 'Cedar'].map((Name, n) => {
        // Plot n starts where the one before ends: Birch, with n = 1, reaches from 0.001 to 0.002.
        const [left, right] = [n * 0.001, (n + 1) * 0.001]
        const ring = [
          [left, 0],
          [right, 0],
          [right, 0.001],
          [left, 0.001],
          [left, 0],
        ]
        return { geometry: { type: 'Polygon', coordinates: [ring] }, values: { Name } }
      }),
    )
    // The empty map goes in first, because `newLayer` in the change below is given the document it
    // will belong to.
    session.replace({ ...newMap('Harbour'), crs: wgs84 })
    session.change((map) => ({ ...map, layers: [newLayer(map, 'Field', { name: 'Plots', type })] }))
    // Saved under the same name that the branch for an existing file opens.
    return OMap.saveMapName('Harbour')
  },
  async plots() {
    const datasource = await (await new Workspace().createObj())!.getDatasource('Field')
    return (await datasource!.getDataset('Plots'))!
  },
  async map() {
    const { view } = await engine()
    // No component is mounted for this `MapView`. It gets the id of the shown view by hand,
    // through which it finds its control.
    const control = await Object.assign(new MapView(), { _OVMapViewId: view!.id }).getMapControl()
    return (await control!.getMap())!
  },
  async legend() {
    const { document, view } = await engine()
    // The titles of the legend at the scale that the view has now.
    return legendOf(document!, view!.scale()).map(({ title }) => title)
  },
  viewId: async () => (await engine()).view!.id,
  markers: async () => (await (await new Resoures().createObj())!.getMarkerLibrary())!,
}
export type Older = typeof older
Object.assign(globalThis, { older })
