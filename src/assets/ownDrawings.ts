/** A drawing on a grid of 24 × 24 in one colour: lines 2 wide, solid faces, and faces in a soft tint of it. */
export interface OwnDrawing {
  /**
   * Path data for the strokes. A stroke lies half on each side of its path, so an edge at 3 covers
   * 2 to 4. Open paths belong here, since a fill would close them with a straight edge.
   */
  line?: string
  /**
   * Path data for faces in the full colour. One string may hold several shapes, as each begins
   * with its own move.
   */
  solid?: string
  /**
   * Path data for the tinted faces. The same outline in `line` gives such a face an edge, as in
   * `layer-region`.
   */
  soft?: string
  /** Up to four letters at the foot, for kinds of files. */
  letters?: string
}

/**
 * A circle around x and y as path data. It takes two half arcs, from the leftmost point to the
 * rightmost and back, because SVG draws nothing for an arc that ends where it starts. `dot(12, 12,
 * 4)` starts at 8, goes 8 to the right and returns.
 */
const dot = (x: number, y: number, r = 2) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`
/**
 * Circles of one radius, which comes first, in a single path. They need no separator: each ends
 * with z and the next begins with M. For mixed sizes join calls of `dot`, as `theme-graduated`
 * does.
 */
const dots = (r: number, ...at: [number, number][]) => at.map(([x, y]) => dot(x, y, r)).join('')
/**
 * A rectangle from its upper left corner, clockwise; without a height it is a square. `box(7, 7,
 * 10)` covers 7 to 17 both ways and so sits in the middle of the grid.
 */
const box = (x: number, y: number, w: number, h = w) => `M${x} ${y}h${w}v${h}h${-w}z`
/**
 * Squares of one size, each given by its upper left corner. In `layer-grid` the size of 6 fills
 * whole cells, since the lines there lie at 3, 9, 15 and 21.
 */
const boxes = (size: number, ...at: [number, number][]) => at.map(([x, y]) => box(x, y, size)).join('')

/**
 * A square from 3 to 21, which leaves room for the outer half of its stroke. It runs clockwise, as
 * `box` does, and the hole in `hole-draw` depends on that direction.
 */
const FRAME = box(3, 3, 18)
/** Runs the other way round than the frame, which has a hole there when both are filled. */
const BLOB = 'M8 8.5Q6.5 15 11 16.5T17 13 15 8 8 8.5z'
/**
 * Four separate angles with arms 5 long, at the corners of the square from 3 to 21. The gaps
 * between them run from 8 to 16. They are open paths, so use them in `line`: filled, each would
 * become a triangle.
 */
const CORNERS = 'M3 8V3h5M16 3h5v5M21 16v5h-5M8 21H3v-5'
/**
 * Keeps to the upper left, so that a label drawing has the right side and the foot free for its
 * own marks. The bar meets the legs: at a height of 11 these are about 4.6 and 10.4 from the left,
 * and the bar goes from 4.6 over a width of 5.8.
 */
const LETTER_A = 'M3 15 7.5 4 12 15M4.6 11h5.8'
/**
 * Two strokes that cross at 19, 18 and reach 3 each way. The drawing it is added to has to leave
 * the lower right corner free, as the outline in `theme-new` does by ending at 13 below and at 13
 * on the right.
 */
const PLUS = 'M19 15v6M16 18h6'
/**
 * The sides of the sheet end at a height of 12 and there is no lower edge, which leaves the foot
 * to the letters. The last part is the fold of the corner.
 */
const SHEET = 'M13 2H6a1 1 0 0 0-1 1v9M13 2l6 6v4M13 2v6h6'
/**
 * The round head has its centre at 12, 8.5 and the tip is at 12, 20. Marks inside go around that
 * centre: the square of `end-point` starts at 9.5, 6 and is 5 wide, so its middle is 12, 8.5 too.
 */
const PIN = 'M12 2a6.5 6.5 0 0 0-6.5 6.5C5.5 13 12 20 12 20s6.5-7 6.5-11.5A6.5 6.5 0 0 0 12 2z'
/**
 * The same shape with a head of radius 4 around 12, 9 and its tip at 12, 16, small enough to stand
 * inside `CORNERS`.
 */
const PIN_SMALL = 'M12 5a4 4 0 0 0-4 4c0 3 4 7 4 7s4-4 4-7a4 4 0 0 0-4-4z'
/**
 * The first of two overlapping squares for the overlay drawings, from 3 to 14 both ways.
 */
const LEFT_FACE = 'M3 3h11v11H3z'
/**
 * The second square, from 10 to 21 both ways, so it covers the lower right of the first.
 */
const RIGHT_FACE = 'M10 10h11v11H10z'
/**
 * Where the two faces overlap: from 10, where the right one starts, to 14, where the left one
 * ends. The numbers are written out, so they must follow if either face moves. So must the
 * outlines in `overlay-erase`, `overlay-identity` and `overlay-update`, which repeat the same
 * corners by hand.
 */
const COMMON_FACE = 'M10 10h4v4h-4z'

/**
 * The files differ by their letters alone. With room for four, `file-geojson` is marked JSON.
 */
const file = (letters: string): OwnDrawing => ({ line: SHEET, letters })

/**
 * Icon tables name these drawings as plain text with `own:` before the key, such as
 * `own:layer-point`, so a renamed key has to be renamed there as well. In the path data capital
 * letters take positions on the grid and small ones steps from the last point, which matters when
 * a shape is moved: its first move and each capital have to change, the small ones stay.
 * `satisfies` checks the parts of each drawing and still keeps the exact keys in the type. An
 * empty part fails the icon tests, so leave out what a drawing doesn't use.
 */
export const ownDrawings = {
  // Kinds of layers
  'layer-point': { solid: dots(2.4, [6, 7], [17, 5.5], [12, 13], [5.5, 18.5], [18.5, 18]) },
  'layer-line': { line: 'M4 18 9 8l6 7 5-10', solid: dots(2.2, [4, 18], [9, 8], [15, 15], [20, 5]) },
  'layer-region': { line: 'M4 9 13 3l8 7-4 10H6z', soft: 'M4 9 13 3l8 7-4 10H6z' },
  'layer-text': { line: 'M5 8V4h14v4M12 4v16M9 20h6' },
  'layer-grid': {
    line: `${FRAME}M9 3v18M15 3v18M3 9h18M3 15h18`,
    soft: boxes(6, [3, 3], [9, 9], [15, 3], [15, 15]),
  },
  'layer-cad': { line: 'M12 7 5 21M12 7l7 14M7.5 15.5q4.5 3.5 9 0M12 2v2', solid: dot(12, 5.5, 2.5) },
  'layer-network': {
    line: 'M5 6h9l5 6-6 7H5zM14 6l-1 13M5 6v13',
    solid: dots(2.4, [5, 6], [14, 6], [19, 12], [13, 19], [5, 19]),
  },
  'layer-unknown': {
    line: 'M12 3l9 9-9 9-9-9zM9.8 10.2a2.2 2.2 0 1 1 3.2 2q-1 .6-1 1.5',
    solid: dot(12, 16.2, 1.2),
  },
  point3d: { line: 'M12 11v7M4 17.5 12 14l8 3.5L12 21z', solid: dot(12, 7, 4) },
  line3d: { line: 'M3 11 9 6l6 4 6-6v8l-6 6-6-4-6 5z', soft: 'M3 11 9 6l6 4 6-6v8l-6 6-6-4-6 5z' },

  // Thematic maps
  'theme-unify': { line: 'M3 5h8v7H3zM11 5h10v7H11zM3 12h18v8H3z', soft: 'M3 5h18v15H3z' },
  'theme-unique': { line: 'M3 4h18v16H3zM12 4v16M3 12h18', solid: box(3, 4, 9, 8), soft: box(12, 12, 9, 8) },
  'theme-range': { line: 'M3 4h18v16H3zM9 4v16M15 4v16', solid: box(15, 4, 6, 16), soft: box(9, 4, 6, 16) },
  'theme-dots': {
    line: FRAME,
    solid: dots(1.4, [7, 7], [11, 7], [7, 11], [10.5, 11], [7.5, 15], [14.5, 8.5], [17, 14], [12, 16.5]),
  },
  'theme-graduated': {
    solid: `${dot(5, 17.5, 2.5)}${dot(10.5, 13.5, 3.5)}`,
    soft: dot(17, 7.5, 5),
    line: dot(17, 7.5, 5),
  },
  'grid-range': {
    line: FRAME,
    solid: boxes(4, [14, 5], [14, 10], [14, 15]),
    soft: boxes(4, [9.5, 5], [9.5, 10], [9.5, 15]),
  },
  'grid-unique': {
    line: FRAME,
    solid: boxes(4, [5, 5], [10, 15], [15, 10]),
    soft: boxes(4, [10, 5], [15, 15], [5, 10]),
  },
  heatmap: { soft: `${dot(12, 12, 10)}${dot(12, 12, 7)}`, solid: dot(12, 12, 4) },
  'label-unify': { line: `${LETTER_A}M3 19h18`, solid: 'M14 9h7v2h-7zM14 13h7v2h-7z' },
  'label-unique': { line: LETTER_A, solid: `${dot(17.5, 7, 2.5)}${box(15, 12.5, 5)}M4 22l3-5 3 5z` },
  'label-range': {
    line: LETTER_A,
    solid: 'M15 12h6v3h-6zM3 18.5h18v3H3z',
    soft: 'M15 4h6v3h-6zM15 8h6v3h-6z',
  },
  'theme-new': { line: `M13 20H3V4h18v9M9 4v16M15 4v9${PLUS}`, soft: box(9, 4, 6, 9) },
  'theme-edit': {
    line: 'M11 20H3V4h18v6M9 4v16M15 4v7',
    solid: 'M13 22v-3l6.5-6.5 3 3L16 22z',
    soft: box(9, 4, 6, 9),
  },

  // Statistical graphs
  'graph-step': { line: 'M3 3v18h18M6 17h4v-5h4V9h4V5h3' },
  'graph-bar3d': {
    solid: 'M3 12h4v9H3zM10 6h4v15h-4zM17 10h4v11h-4z',
    soft: 'M3 12l2-2h4l-2 2zM7 12l2-2v9l-2 2zM10 6l2-2h4l-2 2zM14 6l2-2v15l-2 2zM17 10l2-2h4l-2 2z',
  },
  'graph-stack3d': {
    solid: 'M4 14h5v7H4zM14 11h5v10h-5z',
    soft: 'M4 8h5v5H4zM14 4h5v6h-5zM9 8l2-2v13l-2 2zM19 4l2-2v17l-2 2z',
  },
  'graph-pie3d': {
    solid: 'M11 4.1C6 4.5 2 7 2 10.5S6.5 17 12 17c4.5 0 8.2-1.8 9.5-4.5H11z',
    soft: 'M13 3v7.5h9C22 6 18 3 13 3zM2 12.5v2C2 18 6.5 21 12 21s10-3 10-6.5v-1.5c-1 3.5-5 6-10 6s-9.5-2.5-10-6.5z',
  },
  'graph-rose': {
    solid: 'M12 12V2a10 10 0 0 1 10 10zM12 12H5a7 7 0 0 1 7-7z',
    soft: 'M12 12h8a8 8 0 0 1-8 8zM12 12v5a5 5 0 0 1-5-5z',
  },
  'graph-rose3d': {
    solid: 'M12 10V2c6 0 10 3.5 10 8zM12 10H5c0-3 3-5 7-5z',
    soft: 'M12 10h8c0 4-3.5 6-8 6zM12 10v4c-3 0-5-1.5-5-4zM5 11.5v3c0 4 3 6.5 7 6.5 6 0 10-3.5 10-8v-2c-1 4.5-5 7-10 7-3.5 0-6.5-2-7-6.5z',
  },
  'graduated-constant': { line: 'M3 3v18h18M6 18 20 5' },
  'graduated-log': { line: 'M3 3v18h18M6 18C6 10 12 7 21 6' },

  // Analysis
  multibuffer: { solid: dot(12, 12, 3), line: `${dot(12, 12, 6)}${dot(12, 12, 10)}` },
  interpolation: {
    solid: dots(2.2, [5, 18], [12, 9], [19, 14]),
    line: 'M3 20C7 18 8 9 12 9s4 6 9 4',
    soft: 'M3 21C7 18 8 9 12 9s4 6 9 4v8z',
  },
  'overlay-clip': { line: `${LEFT_FACE}${RIGHT_FACE}`, solid: COMMON_FACE },
  'overlay-erase': { line: `M10 14H3V3h11v7${RIGHT_FACE}`, solid: 'M4 4h9v5H9v4H4z' },
  'overlay-identity': {
    line: `${LEFT_FACE}M14 10h7v11H10v-7`,
    solid: COMMON_FACE,
    soft: 'M3 3h11v7h-4v4H3z',
  },
  'overlay-intersect': { soft: `${LEFT_FACE}${RIGHT_FACE}`, solid: COMMON_FACE, line: COMMON_FACE },
  'overlay-union': { solid: 'M2 2h13v7h7v13H9v-7H2z' },
  'overlay-update': { line: `M10 14H3V3h11v7`, solid: 'M9 9h13v13H9z' },
  'overlay-xor': { solid: 'M2 2h13v7H9v6H2zM15 9h7v13H9v-7h6z' },
  'raster-statistics': {
    line: 'M3 3v18h18',
    solid: boxes(3.5, [6, 15], [10.5, 15], [10.5, 10.5], [15, 15], [15, 10.5], [15, 6]),
  },
  'service-area': {
    solid: dot(12, 12, 2.5),
    line: 'M12 12V3M12 12l8 5M12 12l-8 5M12 3l8 5v9l-8 4-8-4V8z',
    soft: 'M12 3l8 5v9l-8 4-8-4V8z',
  },
  traveling: {
    line: 'M5 6 18 5l1 8-8-1-5 7 13 0',
    solid: dots(2.3, [5, 6], [18, 5], [19, 13], [11, 12], [6, 19], [19, 19]),
  },
  thiessen: {
    line: `${FRAME}M3 10l7-1 3-6M10 9l3 6 8-2M13 15l-4 6`,
    solid: dots(1.5, [7, 6], [16, 8], [7, 14.5], [16, 18]),
  },
  aggregate: {
    line: 'M12 3l4.5 2.6v5.2L12 13.4l-4.5-2.6V5.6z',
    soft: 'M7 11.5l4.5 2.6v5.2L7 21.9l-4.5-2.6v-5.2z',
    solid: 'M17 11.5l4.5 2.6v5.2L17 21.9l-4.5-2.6v-5.2z',
  },
  'region-summary': { line: 'M4 9 13 3l8 7-4 10H6z', solid: 'M8 14h2v3H8zM11 10h2v7h-2zM14 12h2v5h-2z' },
  'od-lines': {
    line: 'M5 12Q11 4 19 5M5 12q8-1 14 1M5 12q5 8 14 8',
    solid: dots(2.2, [5, 12], [19, 5], [19, 13], [19, 20]),
  },
  'topology-check': { line: 'M4 5h12v5M4 5v13h7M13 17l3 3 6-7', solid: dots(2.2, [4, 5], [16, 5], [4, 18]) },
  'rapid-registration': {
    line: `${box(3, 6, 12, 15)}M8 3h13v15`,
    solid: 'M10 8 5.5 14.5h3L7.5 20l5.5-7.5H9.5z',
  },
  'new-registration': { line: `M14 21H3V7h12v5M8 3h13v9${PLUS}`, solid: dots(1.7, [6.5, 10.5], [11, 16]) },
  'start-point': { solid: `${PIN}M10 5.5v6l5-3z` },
  'end-point': { solid: `${PIN}${box(9.5, 6, 5)}` },

  // Plotting
  'plot-symbols': { line: 'M5 21V4h8l-2 3 2 3H5', solid: dot(18, 7, 2.5), soft: 'M12 21l4.5-8 4.5 8z' },
  'animation-appear': {
    line: 'M12 2v3M12 19v3M2 12h3M19 12h3M5 5l2 2M17 17l2 2M19 5l-2 2M7 17l-2 2',
    solid: dot(12, 12, 4),
  },
  'animation-grow': { solid: box(3, 14, 7), line: 'M3 9V3h18v18h-6M12 12l5-5M13 7h4v4' },
  'animation-arcs': { line: 'M4 19C4 9 10 5 18 6M14.5 2.5 18 6l-3.5 3.5', solid: dot(4, 19, 2.5) },

  // Augmented reality and recognition
  ar: { line: `${CORNERS}M7 16l2.5-8L12 16M8 13.5h3M14 16V8h1.5a2.2 2.2 0 0 1 0 4.5H14M15.5 12.5l2 3.5` },
  'switch-ar': { line: `${CORNERS}M7 10h8l-2.5-2.5M17 14H9l2.5 2.5` },
  'ar-analysis': { line: CORNERS, solid: 'M7 13h2.5v4H7zM11 9h2.5v8H11zM15 6.5h2.5V17H15z' },
  'ar-mapping': {
    line: `${CORNERS}M7 16l3-7 4 5 3-6`,
    solid: dots(1.6, [7, 16], [10, 9], [14, 14], [17, 8]),
  },
  'ar-measure': { line: `${CORNERS}M6.5 12h11M6.5 9.5v5M17.5 9.5v5M10 11v2M14 11v2` },
  'shutter-ring': { line: dot(12, 12, 10) },
  'ai-aggregate': {
    line: CORNERS,
    solid: dots(1.7, [8.5, 9], [12, 8], [15.5, 9], [9.5, 12.5], [14, 12.5], [12, 16]),
  },
  'ai-collect': { line: `${CORNERS}M12 8v8M8 12h8` },
  'ai-layout': { line: CORNERS, solid: 'M7 7h6v4H7zM14.5 7H17v4h-2.5zM7 12.5h3V17H7zM11.5 12.5H17V17h-5.5z' },
  'ai-poi': { line: CORNERS, solid: `${PIN_SMALL}${dot(12, 9, 1.4)}` },
  'ai-tab': { line: `${box(3, 5, 18, 14)}M3 10h18M9 5v5M15 5v5` },
  sandtable: { line: 'M2 14l10-5 10 5-10 6z', solid: 'M7 12l2.5-6 2 3L14 4l3.5 8.5L12 15z' },
  'save-line': {
    line: 'M3 15 8 6l5 6 4-8M16 19l2 2 4-5',
    solid: dots(2, [3, 15], [8, 6], [13, 12], [17, 4]),
  },
  'save-point': { line: 'M14 18l2.5 2.5L22 14', solid: `${dot(9, 9, 5)}` },

  // Layers, attributes and scenes
  'no-attribute': { line: `${box(3, 4, 18, 16)}M3 9h18M9 9v11M13 12.5l4.5 4.5M17.5 12.5 13 17` },
  'scale-range': { line: 'M3 8v8M21 8v8M3 12h18', solid: dots(2.5, [8.5, 12], [15.5, 12]) },
  'range-custom': { line: 'M3 17h18M6 14v6M11 14v6M18 14v6', solid: 'M10 10V7l5-5 3 3-5 5z' },
  'clip-in': { line: CORNERS, solid: box(7, 7, 10) },
  'clip-out': { line: box(7.5, 7.5, 9), soft: 'M2 2h20v20H2zM7 7v10h10V7z' },

  // Turns
  'turn-straight': { line: 'M12 21V4M6.5 9.5 12 4l5.5 5.5' },
  'turn-left': { line: 'M17 21v-9a2 2 0 0 0-2-2H4M9 5l-5 5 5 5' },
  'turn-right': { line: 'M7 21v-9a2 2 0 0 1 2-2h11M15 5l5 5-5 5' },
  'turn-front-left': { line: 'M15 21v-8L6 4M6 11V4h7' },
  'turn-front-right': { line: 'M9 21v-8l9-9M11 4h7v7' },
  'turn-back-left': { line: 'M17 21V4L6 15M6 8v7h7' },
  'turn-back-right': { line: 'M7 21V4l11 11M11 15h7V8' },
  'turn-u': { line: 'M18 21V9A5.5 5.5 0 0 0 7 9v10M2.5 14.5 7 19l4.5-4.5' },
  'roundabout-enter': { line: 'M12 22v-4a6.5 6.5 0 1 1 6-4.2M21.5 12l-3.5 2-2.2-3.4' },
  'roundabout-exit': { line: 'M9 22v-3.5A5.5 5.5 0 1 1 14 10.5L21 3.5M15.5 3.5H21V9' },
  'route-point': { line: dot(12, 12, 8), solid: dot(12, 12, 4) },
  indoor: { line: 'M4 21V3h12v18M2 21h20M12 11v3', soft: box(4, 3, 12, 18) },
  outdoor: { line: 'M7 21v-6M2 21h20M17 21v-5', solid: 'M7 3l5 12H2zM17 8l4 8h-8z' },

  // Road networks
  'switch-network': {
    line: 'M4 5h9M4 5v9M4 14l9-9M14 17h7l-2.5-2.5M21 20.5h-7',
    solid: dots(2.2, [4, 5], [13, 5], [4, 14]),
  },
  'gps-point': { line: `${dot(12, 12, 7)}M12 1.5V5M12 19v3.5M1.5 12H5M19 12h3.5`, solid: dot(12, 12, 3) },
  'gps-track': { line: 'M3 20c0-6 8-3 8-8 0-3 2-4 4-4', solid: 'M14 12l8-9-2 12-2.5-3.5z' },
  'hole-draw': { line: `${FRAME}${BLOB}`, soft: `${FRAME}${BLOB}` },
  'hole-fill': { line: FRAME, solid: BLOB },
  'hole-patch': { line: `${FRAME}M12 8v8M8 12h8`, soft: FRAME },
  'node-add': { line: `M3 16 9 8l8 3${PLUS}`, solid: dots(2.4, [3, 16], [9, 8], [17, 11]) },
  'node-edit': {
    line: 'M3 17 9 7l9 3',
    solid: `${dots(2.4, [3, 17], [9, 7], [18, 10])}M12 22v-3l5-5 3 3-5 5z`,
  },
  'node-delete': { line: 'M3 16 9 8l8 3M16 18h6', solid: dots(2.4, [3, 16], [9, 8], [17, 11]) },
  'line-reverse': { line: 'M3 8h17l-4-4M21 16H4l4 4' },
  'line-extend': { line: 'M3 12h8M20 4v16M13 12h1M16.5 12h1', solid: dots(2.3, [3.5, 12], [11, 12]) },
  'point-adjust': {
    line: 'M12 2v5M12 17v5M2 12h5M17 12h5M10 4l2-2 2 2M10 20l2 2 2-2M4 10l-2 2 2 2M20 10l2 2-2 2',
    solid: dot(12, 12, 2.6),
  },
  'line-split-line': { line: 'M3 12h6M15 12h6M16 3 8 21', solid: dots(2.2, [3.5, 12], [20.5, 12]) },
  'line-resample': {
    line: 'M3 17C7 3 12 21 21 6',
    solid: dots(2, [3.5, 16], [7.5, 10], [12, 12.5], [16.5, 11.5], [20.5, 6.5]),
  },
  'line-smooth': { line: 'M3 19C7 3 13 3 14 11s5 8 7 3' },
  'line-split': { line: 'M3 12h5M16 12h5M12 3v3M12 10.5v3M12 18v3', solid: dots(2.2, [8.5, 12], [15.5, 12]) },
  'line-trim': { line: 'M3 12h9M12 3v18M15.5 12h1.5M20 12h1.5', solid: dot(4, 12, 2.3) },

  // Kinds of files
  'file-tif': file('TIF'),
  'file-shp': file('SHP'),
  'file-mif': file('MIF'),
  'file-kml': file('KML'),
  'file-kmz': file('KMZ'),
  'file-dwg': file('DWG'),
  'file-dxf': file('DXF'),
  'file-gpx': file('GPX'),
  'file-img': file('IMG'),
  'file-geojson': file('JSON'),
} satisfies Record<string, OwnDrawing>
