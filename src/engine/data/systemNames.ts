/** Columns of our own tables that hold what isn't an attribute. */
export const geometryColumn = 'ovGeometry'
export const textColumn = 'ovText'
export const styleColumn = 'ovStyle'

/** Fields that the engine makes itself: of every dataset, and of networks. */
const systemFields = [
  'OvID',
  'OvUserID',
  'OvGeoType',
  'OvNodeID',
  'OvEdgeID',
  'ovFNode',
  'ovTNode',
  'ovLength',
]

const names = [...systemFields, 'OVPointMId', geometryColumn, textColumn, styleColumn].map((name) =>
  name.toLowerCase(),
)

/** Users can't name a field so. */
export const isSystemName = (name: string): boolean => names.includes(name.toLowerCase())
