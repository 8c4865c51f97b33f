import { forward } from './operations'

/** A model of a part of the town that stands in the camera's picture. */
export const OProjectModelView = forward('OProjectModelView', {
  getShowState: [],
  contraRotate: [],
  clockwiseRotation: [],
  showTourModel: [],
  showInnerScenicSpot: [],
  showTourLine: [],
  showMarker: [],
  onPause: [],
  onResume: [],
  onDestory: [],
})

/** The same model, only to be looked at. */
export const OCastModelOperateView = forward('OCastModelOperateView', {
  onResume: [],
  onPause: [],
  onDestroy: [],
})
