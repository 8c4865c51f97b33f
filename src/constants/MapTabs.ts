/** Tabs of the map screens: the first four belong to a map, the last four to a scene. */
export const MapTabs = {
  MapView: 'MapView',
  LayerManager: 'LayerManager',
  LayerAttribute: 'LayerAttribute',
  MapSetting: 'MapSetting',
  Scene: 'Scene',
  Layer3DManager: 'Layer3DManager',
  LayerAttribute3D: 'LayerAttribute3D',
  Map3DSetting: 'Map3DSetting',
} as const

export type MapTabs = (typeof MapTabs)[keyof typeof MapTabs]
