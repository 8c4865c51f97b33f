/*
 * Turns calls that name layers, features, points and cameras by id into reads and changes of the
 * open scene and its datasets. A layer id stands for a name that is looked up in the current
 * document at each use, so it survives changes to the layer and fails once no layer has that name.
 * A feature id stands for a layer id, a dataset and an object, and is given out by `featureAt` and
 * `findFeature`, which need a layer id first. Looks are written into the scene's document, while
 * field values are read from the dataset.
 */
import { DataError } from '@/engine/data/DataError'
import type { DatasetRef, Value } from '@/engine/data/types'
import type { HouseLook, SceneLayer, SceneSession } from '@/engine/scene/types'
import { writtenRgb } from '@/engine/theme/chosenScheme'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'
import { settingFields } from './settingFields'

/** The layers of the open scene, as callers name them all together. */
const openScene = 'scene'

interface SceneFeature {
  /** Id of its layer. */
  layer: string
  /**
   * Kept from the moment the feature was held: its values are read from here without asking the
   * layer again.
   */
  ref: DatasetRef
  /**
   * Id of the object in its dataset, not its place among the rows.
   */
  object: number
}

/** The open scene: its layers, and the objects of those that stand on a dataset. */
export function createSceneObjects(held: HeldObjects, scene: () => Promise<SceneSession>) {
  const { session, settings } = held
  const { set, getIn } = settingFields(held)
  const layers = new Handles<string>('layer of a scene')
  const features = new Handles<SceneFeature>('object of a scene')

  // Asks for the scene at each call, since another document may be open by now than when an id was
  // given out.
  const opened = async () => {
    const { document } = await scene()
    if (!document) throw new DataError('NotFound', 'No scene is open')
    return document
  }
  // Names have to tell the layers of a document apart, as nothing else of a layer is kept behind
  // its id.
  const layerOf = async (id: string): Promise<SceneLayer> => {
    const name = layers.of(id)
    const found = (await opened()).layers.find((layer) => layer.name === name)
    if (!found) throw new DataError('NotFound', `The scene has no layer "${name}" any more`)
    return found
  }
  // The lookup comes first so that a lost layer is an error: the mapping below would simply change
  // nothing. `next` gets the layer from the document as it is when the change is made, which may
  // be newer than the one looked up.
  const change = async (id: string, next: (layer: SceneLayer) => SceneLayer) => {
    const { name } = await layerOf(id)
    ;(await scene()).change((document) => ({
      ...document,
      layers: document.layers.map((layer) => (layer.name === name ? next(layer) : layer)),
    }))
  }
  const setVisible = async (id: string, visible: boolean) => {
    await change(id, (layer) => ({ ...layer, visible }))
    return { isVisable: visible }
  }
  /** Gives single objects of a layer something of their own. */
  const changeObjects = async (id: string, ids: readonly number[], look: Omit<HouseLook, 'id'>) => {
    const { kind, name } = await layerOf(id)
    if (kind !== 'regions')
      throw new DataError('WrongKind', `The objects of "${name}" look as their layer does`)
    await change(id, (layer) => {
      // Checked again because this layer comes from the document being changed; it also lets the
      // type checker see `objects`.
      if (layer.kind !== 'regions') return layer
      const { objects = [] } = layer
      // New looks are laid over former ones. With `{ id: 3, hidden: true }` there, ids 3 and 5 and
      // a colour c give `{ id: 3, hidden: true, color: c }` and `{ id: 5, color: c }`. An object
      // without a former entry starts from nothing.
      const changed = ids.map((each) => ({ ...objects.find((one) => one.id === each), ...look, id: each }))
      // Former entries of the changed objects are left out here, or they would stand beside their
      // successors.
      const others = objects.filter((each) => !ids.includes(each.id))
      return { ...layer, objects: [...others, ...changed] }
    })
  }
  /** Parts of the colour go to 255. Of a list of objects these get it, else all do. Houses let nothing through. */
  const setObjectsColor = async (id: string, which: unknown, r: number, g: number, b: number, alpha = 1) => {
    const color = writtenRgb({ r, g, b })
    // An empty list is still a list: it changes no object, and does not fall through to the whole
    // layer.
    if (Array.isArray(which)) return changeObjects(id, which.map(Number), { color })
    const { kind, name } = await layerOf(id)
    if (kind === 'terrain' || kind === 'image')
      throw new DataError('WrongKind', `"${name}" has no objects that could have a colour`)
    // Regions keep one colour for the layer, under the looks of single objects. Other kinds get a
    // tint, with the opacity held between 0 and 1: an alpha of 1.5 becomes 1, and -0.2 becomes 0.
    await change(id, (layer) =>
      layer.kind === 'regions'
        ? { ...layer, color }
        : { ...layer, tint: color, opacity: Math.min(1, Math.max(0, alpha)) },
    )
  }
  /** Of a list of objects these are seen or not, else all are. */
  const setObjectsVisible = async (id: string, which: unknown, visible: boolean) => {
    // Hiding single objects leaves the layer's own `visible` alone, so both have to allow an
    // object to be seen.
    if (Array.isArray(which)) await changeObjects(id, which.map(Number), { hidden: !visible })
    else await setVisible(id, visible)
    return { lon: 1 }
  }
  // Only a source with `data` leads to a dataset; whatever needs records or features of a layer
  // goes through here and fails for the others.
  const refOf = async (id: string): Promise<DatasetRef> => {
    const { source, name } = await layerOf(id)
    if (!('data' in source)) throw new DataError('WrongKind', `"${name}" stands on no dataset`)
    return source.data
  }
  // The key is made of layer and object, so the same object reached through two layers has two
  // keys.
  const holdFeature = (layer: string, ref: DatasetRef, object: number) =>
    features.hold({ layer, ref, object }, JSON.stringify([layer, object]))
  const featureAt = async (id: string, place: number) => {
    const ref = await refOf(id)
    // With one row to a page, the number of the page is the place of the object.
    const { rows } = await session.data.records(ref, { page: place, size: 1 })
    if (!rows[0]) throw new DataError('NotFound', `There is no object ${place}`)
    // The first cell of a record is taken as the object's id.
    return { objectId: holdFeature(id, ref, Number(rows[0][0])), type: 'feature3D' }
  }
  // Reads the object anew at each call, so changed values show and a deleted object is an error.
  // The order of the entries is what `getFieldValueByIndex` counts by.
  const fieldsOf = async (id: string): Promise<[string, Value][]> => {
    const { ref, object } = features.of(id)
    const [feature] = await session.data.features(ref, [object])
    if (!feature) throw new DataError('NotFound', `There is no object ${object} any more`)
    return Object.entries(feature.values)
  }

  return {
    JSLayer3Ds: {
      async getByIndex(id: string, place: number) {
        if (id !== openScene) throw new DataError('NotFound', 'There is no such scene')
        // Places count from zero, in the order of the document's layers.
        const layer = (await opened()).layers[place]
        if (!layer) throw new DataError('NotFound', `The scene has no layer ${place}`)
        return { layerId: layers.hold(layer.name, layer.name) }
      },
      async getCount(id: string) {
        if (id !== openScene) throw new DataError('NotFound', 'There is no such scene')
        return { count: (await opened()).layers.length }
      },
    },
    JSLayer3D: {
      getName: async (id: string) => ({ layer3DName: (await layerOf(id)).name }),
      /** Whoever comes to the scene later sees the data as they are then. */
      async updateData(id: string) {
        // Looked up even where no stage is there to renew, so that a lost layer is reported either
        // way.
        const { name } = await layerOf(id)
        const { stage } = await scene()
        if (stage && !(await stage.renew(name)))
          throw new DataError('Damaged', `"${name}" can't be made anew`)
      },
      setVisable: setVisible,
      getVisable: async (id: string) => ({ isVisable: (await layerOf(id)).visible }),
      /** What isn't seen is always released. */
      setRelease: async (id: string, _release: boolean) => void (await layerOf(id)),
      // `layerOf` throws for a lost layer; otherwise the answer is the same for all.
      getRelease: async (id: string) => (await layerOf(id)) && { isRelease: true },
      // 1 for regions, whose objects can have colours of their own, and 0 for any other kind.
      getObjectsColorCount: async (id: string) => ({ count: Number((await layerOf(id)).kind === 'regions') }),
      setObjectsColor,
      setObjectsVisible,
    },
    JSLayer3DOSGBFile: { setObjectsColor, setObjectsVisible },
    /** A layer and its objects go by one id. */
    JSFeature3Ds: {
      get: featureAt,
      async findFeature(id: string, object: number) {
        const ref = await refOf(id)
        // An id that comes as text is turned into a number before the dataset is asked.
        const [found] = await session.data.features(ref, [Number(object)])
        if (!found) throw new DataError('NotFound', `There is no object ${object}`)
        return { objectId: holdFeature(id, ref, found.id) }
      },
      getCount: async (id: string) => ({ count: (await session.data.dataset(await refOf(id))).count }),
    },
    JSFeature3D: {
      setVisable: async (id: string, visible: boolean) => {
        const { layer, object } = features.of(id)
        await changeObjects(layer, [object], { hidden: !visible })
      },
      async getVisable(id: string) {
        const { layer: layerId, object } = features.of(id)
        const layer = await layerOf(layerId)
        // Layers other than regions keep no looks of single objects: there the layer alone
        // decides.
        const looks = (layer.kind === 'regions' && layer.objects) || []
        return { visable: layer.visible && !looks.some((each) => each.id === object && each.hidden) }
      },
      // A geometry goes by the id of its feature, which is why `setColor` of JSGeometry3D can look
      // it up among the features.
      getGeometry3D: async (id: string) => features.of(id) && { geometry3dId: id },
      getDescription: async (id: string) => ({
        description: (await fieldsOf(id)).map(([name, value]) => `${name}: ${value ?? ''}`).join('\n'),
      }),
      // A place beyond the last field gives an undefined value, not an error; so does an unknown
      // name in `getFieldValueByName`.
      getFieldValueByIndex: async (id: string, place: number) => ({
        value: (await fieldsOf(id))[place]?.[1],
      }),
      getFieldValueByName: async (id: string, name: string) => ({
        value: (await fieldsOf(id)).find(([each]) => each.toLowerCase() === name.toLowerCase())?.[1],
      }),
      getID: async (id: string) => ({ id: features.of(id).object }),
    },
    JSGeometry3D: {
      /** Parts of the colour go to 255. Houses let nothing through. */
      setColor: async (id: string, r: number, g: number, b: number, _alpha = 1) => {
        const { layer, object } = features.of(id)
        await changeObjects(layer, [object], { color: writtenRgb({ r, g, b }) })
      },
    },
    JSPoint3D: {
      // The names given to the getters and setters are the keys of the object held here, so a key
      // has to be renamed in both places. The same goes for JSCamera.
      createObj: async (x: number, y: number, z: number) => ({ pointId: settings.hold({ x, y, z }) }),
      ...{ getX: getIn('x'), getY: getIn('y'), getZ: getIn('z') },
      ...{ setX: set('x'), setY: set('y'), setZ: set('z') },
    },
    JSCamera: {
      createObj: async (lon: number, lat: number, alt: number, heading: number, tilt: number) => ({
        cameraId: settings.hold({ lon, lat, alt, heading, tilt }),
      }),
      ...{ getLon: getIn('lon'), getLat: getIn('lat'), getAlt: getIn('alt') },
      ...{ getHeading: getIn('heading'), getTilt: getIn('tilt') },
      ...{ setLon: set('lon'), setLat: set('lat'), setAlt: set('alt') },
      ...{ setHeading: set('heading'), setTilt: set('tilt') },
    },
  }
}
