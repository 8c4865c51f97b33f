/** The larger pictures: what stands on the tiles of Home, and the ground behind a user's name. */

const INK = '#1f3b63'
/**
 * `blue` in picture.ts and the first stop of `ground` hold this value too but don't read the
 * constant, so a new blue has to be set in each place.
 */
const BLUE = '#2f6fde'
const SKY = '#7cc0f5'
const GRASS = '#a5dba8'
const PAPER = '#e4effb'
const EDGE = '#8fb2dc'
const CORAL = '#f2604b'
const AMBER = '#ffb02e'
const TEAL = '#19a598'

type Spot = [x: number, y: number, z?: number]

/** Places on a sheet of 10 × 10 that is seen from one corner; `z` is the height above it. */
function project([x, y, z = 0]: Spot): [number, number] {
  // The back corner [0, 0] lands on 48 38, [10, 0] on 90 60, [0, 10] on 6 60 and the front corner
  // [10, 10] on 48 82, so the sheet fits a tile of 96 with room above it. One step of `z` lifts a
  // spot by 4.4.
  return [48 + (x - y) * 4.2, 38 + (x + y) * 2.2 - z * 4.4]
}
/**
 * Gives the points of a path without the leading M, which the caller writes: [0, 0] and [10, 0]
 * become "48 38L90 60". One decimal keeps the markup short, and the plus sign turns the text of
 * `toFixed` back into a number, which drops a trailing ".0".
 */
const at = (...spots: Spot[]) =>
  spots
    .map((spot) =>
      project(spot)
        .map((n) => +n.toFixed(1))
        .join(' '),
    )
    .join('L')

/**
 * The closing z joins the last spot to the first, so the outline needs no repeated spot.
 */
const face = (fill: string, ...spots: Spot[]) => `<path fill="${fill}" d="M${at(...spots)}z"/>`
/**
 * Stays open: a ring has to name its first spot again at the end. `more` goes into the tag as it
 * is, for further attributes such as a dash pattern.
 */
const way = (stroke: string, width: number, spots: Spot[], more = '') =>
  `<path fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linejoin="round" stroke-linecap="round" ${more} d="M${at(...spots)}"/>`
/**
 * Flattened to 0.55 of its width, close to the slant of the sheet (2.2 / 4.2), so that it seems to
 * lie on it. The radius counts in units of the picture, not of the sheet.
 */
const disc = (fill: string, radius: number, spot: Spot) => {
  const [x, y] = project(spot)
  return `<ellipse fill="${fill}" cx="${x}" cy="${y}" rx="${radius}" ry="${radius * 0.55}"/>`
}
/**
 * Not flattened, unlike `disc`, so it reads as a round knob that faces the viewer.
 */
const ball = (fill: string, radius: number, spot: Spot) => {
  const [x, y] = project(spot)
  return `<circle fill="${fill}" stroke="#fff" stroke-width="1.5" cx="${x}" cy="${y}" r="${radius}"/>`
}

/**
 * The spot is the corner farthest from the viewer; `w` runs along x, `d` along y and `h` upwards
 * from `z`.
 */
function block(fill: string, [x, y, z = 0]: Spot, [w, d, h]: [number, number, number]) {
  const top = z + h
  // The spots run around the side, two below and two above in reverse; in another order the
  // outline would cross itself.
  const left: Spot[] = [
    [x, y + d, z],
    [x + w, y + d, z],
    [x + w, y + d, top],
    [x, y + d, top],
  ]
  const right: Spot[] = [
    [x + w, y, z],
    [x + w, y + d, z],
    [x + w, y + d, top],
    [x + w, y, top],
  ]
  // Just the three sides that face the viewer are drawn. Both upright ones are painted in the fill
  // and then covered with a translucent dark blue, 0x38 of 255 (22 %) on the left and 0x66 (40 %)
  // on the right, so one colour gives three shades.
  return (
    face(fill, [x, y, top], [x + w, y, top], [x + w, y + d, top], [x, y + d, top]) +
    face(fill, ...left) +
    face('#00163a38', ...left) +
    face(fill, ...right) +
    face('#00163a66', ...right)
  )
}

/**
 * The strip below the two front edges is one step thick and reaches down to `z - 1`. A larger `z`
 * lifts the whole sheet, which lets several be stacked.
 */
const sheet = (fill = PAPER, z = 0) =>
  face(EDGE, [0, 10, z], [10, 10, z], [10, 0, z], [10, 0, z - 1], [10, 10, z - 1], [0, 10, z - 1]) +
  face(fill, [0, 0, z], [10, 0, z], [10, 10, z], [0, 10, z])

/**
 * Built once while the module loads, so `sheet`, `face` and `way` must be defined above it. What
 * comes later in the text covers what came before: the roads lie over grass and water, and scenes
 * put `land` first.
 */
const land =
  sheet() +
  face(GRASS, [0, 0], [4.5, 0], [3.6, 3], [0, 4]) +
  face(SKY, [10, 3], [10, 6], [6.5, 7], [4.5, 10], [2, 10], [5, 6]) +
  way('#fff', 2.4, [
    [0, 6.5],
    [4, 4.5],
    [6, 0],
  ]) +
  way('#fff', 2.4, [
    [4, 4.5],
    [10, 8.8],
  ])

/** A pin whose tip touches the sheet. */
function pin(fill: string, spot: Spot, scale = 1) {
  // The path of the pin starts at its tip, 0 0. Moving that point to the spot and scaling
  // afterwards keeps the tip in place at each size.
  const [x, y] = project(spot)
  return (
    disc('#00163a40', 6 * scale, spot) +
    `<g transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) scale(${scale})"><path fill="${fill}" d="M0 0C-5-9-12-15-12-24a12 12 0 0 1 24 0C12-15 5-9 0 0z"/><circle fill="#fff" cy="-24" r="5"/></g>`
  )
}

/** What a tablet's camera sees: the frame stands before the sheet. */
const viewfinder = `<path fill="none" stroke="${INK}" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" d="M8 26V12q0-4 4-4h14M70 8h14q4 0 4 4v14M88 70v14q0 4-4 4H70M26 88H12q-4 0-4-4V70"/>`
/**
 * Scaling to .89 moves the middle from 48 to 42.7, and the shift of 5.3 brings it back to 48. The
 * frame is added outside the group, so it keeps its size and covers the scene.
 */
const seen = (inside: string) => `<g transform="translate(5.3 2) scale(.89)">${inside}</g>${viewfinder}`

/**
 * `x` and `y` count from 0 to 2. Blocks 3 wide at steps of 3.3 leave gaps of 0.3, and the last one
 * runs from 6.8 to 9.8, within the sheet. Add cells from back to front, by rising `x + y`, or a
 * rear block covers one before it.
 */
const cell = (x: number, y: number, height: number, fill: string) =>
  block(fill, [x * 3.3 + 0.2, y * 3.3 + 0.2], [3, 3, height])

/**
 * Seven closed rings of one shape around a common centre, at 78 % of the width and 30 % of the
 * height. The outer ones may run past the picture, whose edge cuts them off.
 */
const contours = (width: number, height: number) =>
  [0, 1, 2, 3, 4, 5, 6]
    .map((ring) => {
      // Runs from 50 to 326 whatever the size of the picture; each point of the ring is a multiple
      // of it, so the curves keep their form.
      const reach = 50 + ring * 46
      const x = width * 0.78
      const y = height * 0.3
      return `<path d="M${x - reach} ${y}C${x - reach} ${y - reach * 0.8} ${x - reach * 0.2} ${y - reach * 0.5} ${x + reach * 0.3} ${y - reach * 0.7}S${x + reach * 1.3} ${y - reach * 0.2} ${x + reach} ${y + reach * 0.3} ${x + reach * 0.2} ${y + reach * 0.6} ${x - reach * 0.2} ${y + reach * 0.7} ${x - reach} ${y + reach * 0.6} ${x - reach} ${y}z"/>`
    })
    .join('')

/**
 * The id "g" needs to be unique just within this markup, as each scene becomes an SVG document of
 * its own.
 */
const ground = (width: number, height: number) => ({
  width,
  height,
  markup: `<linearGradient id="g" x2="1" y2="1"><stop stop-color="#2f6fde"/><stop offset="1" stop-color="#17407f"/></linearGradient><path fill="url(#g)" d="M0 0h${width}v${height}H0z"/><g fill="none" stroke="#fff" stroke-opacity=".16" stroke-width="3">${contours(width, height)}</g>`,
})

/**
 * The size serves as the view box too, so markup for a tile has to be drawn in units of 0 to 96.
 */
const tile = (markup: string) => ({ width: 96, height: 96, markup })

/** A piece of an online map in its usual colours; quarter turns tell those apart that nobody sees in colour. */
const mapPiece = (turns: number, soil: string, water: string, green: string, road: string) =>
  tile(
    `<clipPath id="m"><rect width="96" height="96" rx="16"/></clipPath><g clip-path="url(#m)"><g transform="rotate(${turns * 90} 48 48)"><path fill="${soil}" d="M0 0h96v96H0z"/><path fill="${green}" d="M58 0h38v36L68 42z"/><path fill="${water}" d="M0 62C22 52 34 68 54 75S82 78 96 68v28H0z"/><g fill="none" stroke="#fff" stroke-width="5"><path d="M0 16 96 52M30 0 18 62M78 46l-4 32"/><path stroke="${road}" stroke-width="9" d="M0 46C34 38 50 30 56 0"/></g></g></g>`,
  )

/**
 * `picture` finds an entry by the text after "scene:", so "scene:map_osm" needs the key `map_osm`,
 * and a name without an entry throws. Within an entry the order is the order of painting: in
 * `icon_map_navigation` the blue way, 5.5 wide, follows the white one, 9 wide, and so keeps a
 * white rim of 1.75 on either side.
 */
export const scenes = {
  icon_map_edit: tile(land + pin(CORAL, [5.5, 4.5], 1.25)),
  icon_map_3d: tile(
    land +
      block('#9cc4f3', [1, 1.2], [2.6, 2.6, 7]) +
      block(BLUE, [5.8, 0.8], [2.8, 2.8, 4.5]) +
      block(AMBER, [0.8, 6], [2.6, 2.8, 3]) +
      block('#6fa6ec', [5.5, 5.2], [3, 3, 5.5]),
  ),
  icon_map_theme: tile(
    sheet() +
      cell(0, 0, 6.5, '#e8503a') +
      cell(1, 0, 4.5, '#f58a3c') +
      cell(0, 1, 3.6, '#f9a93f') +
      cell(2, 0, 2.2, '#fbc95a') +
      cell(1, 1, 5, '#f06e3b') +
      cell(0, 2, 1.4, '#fde08a') +
      cell(2, 1, 3, '#f9a93f') +
      cell(1, 2, 2, '#fbc95a') +
      cell(2, 2, 0.8, '#fdeeb5'),
  ),
  icon_map_plot: tile(
    land +
      way(CORAL, 5, [
        [1, 8.5],
        [3, 8],
        [5.5, 6.8],
        [7.2, 5],
      ]) +
      face(CORAL, [5.6, 4.4], [9, 2.8], [8.8, 6.8]) +
      way(INK, 3, [
        [2.6, 3.4],
        [2.6, 3.4, 9.5],
      ]) +
      `<path fill="${BLUE}" d="M${at([2.6, 3.4, 9.5])}l24 5.5-24 9.5z"/>`,
  ),
  icon_map_collection: tile(
    land +
      face('#ffb02e66', [1.2, 3.5], [6, 1.2], [9, 5], [5, 9], [1.6, 7.5]) +
      way(AMBER, 2.6, [
        [1.2, 3.5],
        [6, 1.2],
        [9, 5],
        [5, 9],
        [1.6, 7.5],
        [1.2, 3.5],
      ]) +
      (
        [
          [1.2, 3.5],
          [6, 1.2],
          [9, 5],
          [5, 9],
          [1.6, 7.5],
        ] as Spot[]
      )
        .map((spot) => ball(CORAL, 3.4, spot))
        .join('') +
      way(INK, 3, [
        [2.2, 6.6],
        [4.8, 4.8, 6.2],
        [7.2, 5.2],
      ]) +
      way(INK, 3, [
        [4.8, 4.8, 6.2],
        [6, 6.6],
      ]) +
      `<g transform="translate(48 32)"><path fill="${INK}" d="M-3-8h6V2h-6z"/><path fill="${BLUE}" d="M-12-14q0-8 12-8t12 8v4q0 3-3 3H-9q-3 0-3-3z"/><path fill="#fff" d="M-8-14q1-4 8-4v2.5q-5 0-5.5 2z"/></g>`,
  ),
  icon_map_analysis: tile(
    `<g transform="translate(0 3)">${
      sheet(GRASS) +
      `<g opacity=".94">${sheet('#cfe4fb', 3.2)}</g>` +
      face(SKY, [0, 6, 3], [10, 4, 3], [10, 8, 3], [0, 10, 3]) +
      `<g opacity=".94">${sheet('#fff', 7)}</g>` +
      way(CORAL, 3, [
        [1.5, 8, 7],
        [3, 4, 7],
        [6.5, 6, 7],
        [8.5, 2, 7],
      ]) +
      (
        [
          [1.5, 8, 7],
          [3, 4, 7],
          [6.5, 6, 7],
          [8.5, 2, 7],
        ] as Spot[]
      )
        .map((spot) => ball(INK, 3, spot))
        .join('')
    }</g>`,
  ),
  icon_map_vedio: tile(seen(land + pin(CORAL, [3.2, 4.2], 0.95) + pin(TEAL, [7.6, 4], 0.75))),
  icon_map_navigation: tile(
    land +
      way('#fff', 9, [
        [1, 8.5],
        [3.4, 5.2],
        [6.2, 6.4],
        [8, 2.4],
      ]) +
      way(BLUE, 5.5, [
        [1, 8.5],
        [3.4, 5.2],
        [6.2, 6.4],
        [8, 2.4],
      ]) +
      ball(TEAL, 5, [1, 8.5]) +
      pin(CORAL, [8, 2.4], 1.05),
  ),
  icon_map_add: tile(
    face('#f0f5fc', [0, 0], [10, 0], [10, 10], [0, 10]) +
      way(
        EDGE,
        2.6,
        [
          [0, 0],
          [10, 0],
          [10, 10],
          [0, 10],
          [0, 0],
        ],
        'stroke-dasharray="6 5"',
      ) +
      disc('#00163a30', 15, [5, 5]) +
      `<circle fill="${BLUE}" cx="48" cy="36" r="21"/><path stroke="#fff" stroke-width="6" stroke-linecap="round" d="M48 26v20M38 36h20"/>`,
  ),
  icon_map_ar_analysis: tile(
    seen(
      sheet() +
        block(TEAL, [0.8, 3.8], [2.4, 2.4, 3]) +
        block(AMBER, [3.8, 3.8], [2.4, 2.4, 6]) +
        block(CORAL, [6.8, 3.8], [2.4, 2.4, 9]),
    ),
  ),
  icon_map_ar_mapping: tile(
    seen(
      sheet() +
        face('#19a59855', [1, 4], [5.5, 1], [9, 4.5], [5, 9]) +
        way(TEAL, 4, [
          [1, 4],
          [5.5, 1],
          [9, 4.5],
          [5, 9],
          [1, 4],
        ]) +
        (
          [
            [1, 4],
            [5.5, 1],
            [9, 4.5],
            [5, 9],
          ] as Spot[]
        )
          .map((spot) => ball(INK, 5, spot))
          .join(''),
    ),
  ),
  map_baidu: mapPiece(0, '#f1ede4', '#9cc7f5', '#bfe3b0', '#f7c948'),
  map_google: mapPiece(1, '#e4e9ec', '#7fd3ea', '#a9dfb6', '#8ea6bf'),
  map_osm: mapPiece(2, '#efe9dd', '#9ccbd9', '#a5cc95', '#e0788c'),
  map_orvane: mapPiece(3, '#35608f', '#17324f', '#3f8c78', '#ffb02e'),
  bg_my: ground(1080, 480),
  bg_my_transverse: ground(1600, 240),
}
