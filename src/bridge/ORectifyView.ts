import { forward } from './operations'

/** Two halves of a map with pairs of control points, and the work that brings data to where these say. */
export const ORectifyView = forward('ORectifyView', {
  setRectifyDataset: [],
  setReferDataset: [],
  setTransformationMode: [],
  setSplit: [],
  setIsAssociatedView: [],
  setCurrentIndex: [],
  setOriginalControlPoint: [],
  setTargetControlPoint: [],
  removeControlPoint: [],
  getControlPoints: [],
  getControlPointErrors: [],
  isAllPointEffect: [],
  checkControlPoints: [],
  rectifyInfoSaveAs: [],
  rectifyRasterDirectByDataset: [],
  rectifyFast: [],
  dispose: [],
  clearData: [],
})
