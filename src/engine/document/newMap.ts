import { webMercator } from '../geometry/crs'
import type { MapDocument } from './types'

/** A map without layers, as the first thing added to it finds it. */
export function newMap(name = ''): MapDocument {
  return {
    name,
    layers: [],
    datasources: [],
    crs: webMercator,
    view: { center: [0, 0], scale: 100_000_000, angle: 0, slant: 0 },
    settings: {
      background: '#FFFFFF',
      colorMode: 0,
      fixedColors: {},
      antialias: true,
      overlap: false,
      fixedMarkerAngle: true,
      fixedTextAngle: true,
      fixedTextOrientation: false,
      visibleScalesEnabled: false,
      visibleScales: [],
      dynamicProjection: true,
      clip: null,
    },
  }
}
