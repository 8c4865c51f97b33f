import { forward } from './operations'

/** What hangs together in a network of pipes or cables. */
export const OFacilityAnalyst = forward('OFacilityAnalyst', {
  load: [{}, {}],
  findPathFromNodes: [-1, -1, 'Length', true],
  findConnectedEdgesFromNodes: [[]],
  setStartPoint: [],
  setEndPoint: [],
  traceUpFromNode: [undefined, 'length', true],
  traceDownFromNode: [undefined, 'length', true],
  clear: [],
  dispose: [],
})
