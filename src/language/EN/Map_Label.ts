/**
 * Labels maps in English, with keys the other languages must match.
 */
export const Map_Label = {
  MAP: 'Map',
  LAYER: 'Layer',
  ATTRIBUTE: 'Attribute',
  SETTING: 'Setting',
  SCENE: 'Scene',
  NAME: 'Name',
  ARMAP: 'Scenery',
}
