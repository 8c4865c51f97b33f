/*
 * Describes the layers, features, points and camera of a 3D scene. Most operations just name the
 * field of the answer to return. A few properties have one operation for both reading and writing,
 * built by a helper whose two halves apply the same test to the arguments, and a member of a
 * feature collection is made into a feature or a further collection by its type.
 */
import type { ClassTable, Wrap } from '../makeClasses'

/** With an argument it sets and answers that, without one it asks. */
const setOrGet = (set: string, get: string, field: string) => ({
  // Counts arguments instead of looking at the value, so that false can be set: visable(false)
  // gives ['setVisable', false], visable() gives ['getVisable']. An undefined written out counts
  // as setting.
  plan: (...value: [boolean?]) => (value.length ? [set, value[0]] : [get]),
  // Gets the caller's arguments after the wrap function and must test them as plan does. After
  // setting, the result is the value passed in and not what was answered: visable(false) gives
  // false, while visable() gives the visable field of the answer.
  reads: (answer: Record<string, unknown>, _wrap: Wrap, ...value: [boolean?]) =>
    value.length ? value[0] : answer[field],
})

/** Layers and objects of a scene. */
export const scene = {
  Layer3Ds: {
    operations: {
      get: { calls: 'getByIndex', makes: 'Layer3D', answers: 'layerId' },
      getCount: { answers: 'count' },
    },
  },
  Layer3D: {
    operations: {
      getName: { answers: 'layer3DName' },
      updateData: { reads: () => true },
      setVisable: { answers: 'isVisable' },
      getVisable: { answers: 'isVisable' },
      releaseWhenInvisible: setOrGet('setRelease', 'getRelease', 'isRelease'),
      getObjectsColorCount: { answers: 'count' },
      setObjectsColor: {},
      setObjectsVisible: { answers: 'lon' },
    },
  },
  Layer3DOSGBFile: {
    handle: '_OVLayer3DId',
    operations: { setObjectsColor: {}, setObjectsVisible: { answers: 'lon' } },
  },
  Feature3Ds: {
    operations: {
      get: {
        // Collections can be nested, so the type in the answer decides the class.
        reads({ objectId, type }: { objectId: string; type: string }, wrap: Wrap) {
          if (type === 'feature3D') return wrap('Feature3D', objectId)
          // Any other type gives undefined, which callers walking through a collection have to
          // expect.
          return type === 'feature3Ds' ? wrap('Feature3Ds', objectId) : undefined
        },
      },
      findFeature: { makes: 'Feature3D', answers: 'objectId' },
      getCount: { answers: 'count' },
    },
  },
  Feature3D: {
    operations: {
      visable: setOrGet('setVisable', 'getVisable', 'visable'),
      getGeometry3D: { makes: 'Geometry3D', answers: 'geometry3dId' },
      getDescription: { answers: 'description' },
      getFieldValueByIndex: { answers: 'value' },
      getFieldValueByName: { answers: 'value' },
      getID: { answers: 'id' },
    },
  },
  Geometry3D: { operations: { setColor: {} } },
  Point3D: {
    operations: {
      createObj: { free: true, makes: 'Point3D', answers: 'pointId' },
      getX: { answers: 'x' },
      getY: { answers: 'y' },
      getZ: { answers: 'z' },
      setX: {},
      setY: {},
      setZ: {},
    },
  },
  Camera: {
    operations: {
      createObj: { free: true, makes: 'Camera', answers: 'cameraId' },
      getLon: { answers: 'lon' },
      getLat: { answers: 'lat' },
      getAlt: { answers: 'alt' },
      getHeading: { answers: 'heading' },
      getTilt: { answers: 'tilt' },
      setLon: {},
      setLat: {},
      setAlt: {},
      setHeading: {},
      setTilt: {},
    },
  },
} as const satisfies Record<string, ClassTable>
