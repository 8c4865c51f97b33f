/*
 * Projects a block's coordinates into the layout units of one picture, sorts its objects by the
 * way they are drawn, and then draws them group by group. The constructor does the projecting and
 * sorting, so an instance answers for one camera alone. If placeTexts is called, that has to
 * happen before draw, since it shortens the list of texts that draw goes through. hitsAt and hides
 * later ask the same lists and points. An object's look is turned into inks once and shared from
 * then on, which lets the drawing methods compare looks by identity.
 */
import type { ViewBlock } from '../../data/types'
import type { ObjectStyle, Style } from '../../document/style'
import { formOf } from '../../plot/formOf'
import { paintPlot, usualRim } from '../../plot/paintPlot'
import { drawLine, isPatterned, lineReach, nearby, spared, type Trail, trace } from '../../symbols/drawLine'
import { drawMarker, markerReach, markerSpot } from '../../symbols/drawMarker'
import { cornerOf, drawText, measureText } from '../../symbols/drawText'
import { fillPattern } from '../../symbols/fillPattern'
import { gradientFill } from '../../symbols/gradientFill'
import { type Context, type FixedInk, perMillimetre } from '../../symbols/paths'
import { signs } from '../../symbols/signs'
import { findSymbol } from '../../symbols/symbolSet'
import type { MarkerSymbol } from '../../symbols/types'
import { unseen } from '../../theme/ThemeKind'
import { type Camera, toMap, toScreen } from '../camera'
import type { ScreenPoint } from '../types'
import { awayFromTrail, isWithin } from './beside'
import { GrainPainting } from './GrainPainting'
import { type GrainInk, grainInk } from './grainInk'
import { isOnGrain } from './isOnGrain'
import { cutStamp, type Pen, PixelSheet, type Stamp } from './PixelSheet'
import type { Hit, PaintingTerms, Picture } from './picture'
import { type Room, turnedBox } from './Room'
import { type Inks, inksOf, parse, tonedGround } from './tone'

/** Objects of one look from which on they are drawn the quick way. */
const many = 1500
/** Positions of a line from which on it pays to leave out those that aren't seen: the way of a day. */
const long = 500
/** Lines up to this width, in layout units, have no corners worth a brush. */
const thin = 2
/** Among so many lines corners aren't seen on wider ones either, which a brush would need seconds for. */
const crowd = { lines: 10_000, width: 4 }

/** One layer of vector data on its way into a picture: first its texts find room, then all is drawn. */
export class VectorPainting {
  readonly #picture: Omit<Picture, 'layers'>
  readonly #block: ViewBlock
  readonly #points: Float32Array
  readonly #own: readonly (ObjectStyle | null)[] | undefined
  readonly #inks: (place: number) => Inks
  /**
   * These lists hold indices into the block in its own order, and an object stands in at most one
   * of them.
   */
  readonly #regions: number[] = []
  readonly #grains: number[] = []
  readonly #lines: number[] = []
  readonly #grainInks = new Map<Inks, GrainInk>()
  readonly #plots: number[] = []
  readonly #places: number[] = []
  #texts: number[] = []
  /**
   * Ids rather than indices; it stays empty if placeTexts isn't called.
   */
  readonly withoutRoom: number[] = []
  readonly #fixed: FixedInk

  /** `looks` stand beside the style, in place of what objects say themselves; null where an object has its own. */
  constructor(
    { picture, style, hidden }: Omit<PaintingTerms, 'layer'>,
    block: ViewBlock,
    looks?: readonly (ObjectStyle | null)[],
  ) {
    this.#picture = picture
    this.#block = block
    this.#points = project(picture.camera, block.coordinates)
    this.#fixed = (color) => tonedGround(color, picture.look.tone.mode)
    const common = inksOf(style, picture.look.tone)
    const { texts } = block
    const styles =
      looks && block.styles ? looks.map((look, i) => look ?? block.styles![i]) : (looks ?? block.styles)
    this.#own = styles
    // Keyed by identity, so objects with the same look object get the same Inks, on which the
    // comparisons in #outline and #fill and the key in #inkOfGrain rely.
    const own = new Map<ObjectStyle, Inks>()
    const inksOfOwn = (look: ObjectStyle) => {
      const made = own.get(look)
      if (made) return made
      const inks = inksOf(merged(style, look), picture.look.tone)
      // What a look leaves as it is stays the same value, so that neighbours are still drawn together.
      if (!look.line) Object.assign(inks, { line: common.line, border: common.border })
      own.set(look, inks)
      return inks
    }
    this.#inks = (i) => (styles?.[i] ? inksOfOwn(styles[i]) : common)
    // objects[i] is the first part of object i and parts[p] the first position of part p, each
    // list closed by an end mark. Equal neighbours in objects thus mean an object without
    // geometry; it is left out, so the methods below can count on a first part.
    for (let i = 0; i < block.ids.length; i++) {
      const isHidden = hidden.size > 0 && hidden.has(block.ids[i])
      // Those that a hidden region stands for are still there.
      if ((isHidden && !block.grains?.[2 * i + 1]) || block.objects[i] === block.objects[i + 1]) continue
      if (looks?.[i] === unseen) continue
      // The first match counts: a text or plot is taken out before its shape is asked, and what is
      // neither 2 nor 1 ends up as a marker.
      if (texts?.[i]) this.#texts.push(i)
      else if (block.styles?.[i]?.plot?.shape) this.#plots.push(i)
      else if (block.grains?.[2 * i]) this.#grains.push(i)
      else if (block.shapes[i] === 2) this.#regions.push(i)
      else if (block.shapes[i] === 1) this.#lines.push(i)
      else this.#places.push(i)
    }
  }

  /**
   * Also true when no list holds anything, since the texts themselves aren't asked about.
   */
  get isWords(): boolean {
    const others = [this.#regions, this.#grains, this.#lines, this.#plots, this.#places]
    return !others.some((kind) => kind.length > 0)
  }

  /** Leaves out the texts that would cover others. Layers above come first. */
  placeTexts(context: Context, room: Room): void {
    this.#texts = this.#texts.filter((i) => {
      const { text } = this.#inks(i)
      const [x, y] = this.#position(i)
      const box = measureText(context, this.#block.texts![i]!, text)
      // The text's own angle runs against the turn of the map: with fixed texts and an angle of
      // 30, textTurn gives 0 and the box is turned by -30°.
      const turn = textTurn(this.#picture, text.angle) - (text.angle * Math.PI) / 180
      const isPlaced = room.take(turnedBox(x, y, cornerOf(box, text), box.width, box.height, turn))
      if (!isPlaced) this.withoutRoom.push(this.#block.ids[i])
      return isPlaced
    })
  }

  /**
   * What comes later covers what came before. All fills precede the borders, or a neighbour's fill
   * would cover the half of a border that reaches into it.
   */
  draw(context: Context): void {
    this.#fill(context)
    this.#drawGrains(context)
    this.#outline(context, this.#regions, 'border')
    this.#outline(context, this.#lines, 'line')
    for (const i of this.#plots) this.#plot(context, i)
    this.#stamp(context)
    for (const i of this.#texts) {
      const { text } = this.#inks(i)
      const [x, y] = this.#position(i)
      drawText(context, this.#block.texts![i]!, text, x, y, textTurn(this.#picture, text.angle))
    }
  }

  /**
   * Looks for markers and wide lines only; beside counts from the edge of the mark and is 0 on it,
   * fromMiddle from its middle. An object with several marker positions can give several hits with
   * the same id.
   */
  hitsAt({ x, y }: ScreenPoint, reach: number): Hit[] {
    const { ids, objects, parts } = this.#block
    const turn = this.#picture.look.fixedMarkers ? 0 : this.#picture.camera.rotation
    const spots = new Map<ObjectStyle | null, ReturnType<typeof markerSpot>>()
    const hits: Hit[] = []
    for (const i of this.#places) {
      const own = this.#own?.[i] ?? null
      const spot = spots.get(own) ?? markerSpot(this.#symbolOf(i), this.#inks(i).marker, turn)
      spots.set(own, spot)
      for (let n = parts[objects[i]]; n < parts[objects[i + 1]]; n++) {
        const fromMiddle = Math.hypot(this.#points[2 * n] + spot.x - x, this.#points[2 * n + 1] + spot.y - y)
        const beside = Math.max(0, fromMiddle - spot.radius)
        if (beside <= reach) hits.push({ id: ids[i], beside, fromMiddle })
      }
    }
    for (const i of this.#lines) {
      const half = (this.#inks(i).line.width * perMillimetre) / 2
      // A finger covers a finer one together with its middle, where the stored line is found.
      if (half <= thin) continue
      const fromMiddle = Math.min(...this.#trails(i).map((trail) => awayFromTrail(trail, x, y)))
      const beside = Math.max(0, fromMiddle - half)
      if (beside <= reach) hits.push({ id: ids[i], isLine: true, beside, fromMiddle })
    }
    return hits
  }

  hides(point: ScreenPoint): boolean {
    const { x, y } = point
    // Regions are tested on the projected points, grains in map coordinates, which is why the
    // point is taken back through the camera.
    const position = toMap(this.#picture.camera, point)
    return (
      this.#regions.some((i) => isOpaque(this.#inks(i).fill) && isWithin(this.#trails(i), x, y)) ||
      this.#grains.some((i) => isOpaque(this.#inks(i).fill) && isOnGrain(this.#block, i, position))
    )
  }

  /**
   * The first position of the first part stands for the whole object.
   */
  #position(i: number): [x: number, y: number] {
    const n = this.#block.parts[this.#block.objects[i]]
    return [this.#points[2 * n], this.#points[2 * n + 1]]
  }

  /** The lines of an object, added to those of its neighbours. */
  #trails(i: number, trails: Trail[] = []): Trail[] {
    // Each trail points into the shared #points by position, with end exclusive; the array index
    // is twice that.
    const { objects, parts } = this.#block
    for (let part = objects[i]; part < objects[i + 1]; part++)
      trails.push({ points: this.#points, start: parts[part], end: parts[part + 1] })
    return trails
  }

  /** Long lines without what makes no difference in this picture. */
  #spared(trails: Trail[]): Trail[] {
    const { width, height } = this.#picture.camera
    return trails.map((trail) =>
      trail.end - trail.start < long ? trail : spared(trail, width, height, lineReach),
    )
  }

  #inkOfGrain(i: number): GrainInk {
    const inks = this.#inks(i)
    const known = this.#grainInks.get(inks)
    if (known) return known
    const made = grainInk(inks, this.#picture.ratio, this.#fixed)
    this.#grainInks.set(inks, made)
    return made
  }

  #drawGrains(context: Context): void {
    if (this.#grains.length === 0) return
    const { camera, ratio } = this.#picture
    const sheet = this.#newSheet()
    const painting = new GrainPainting(sheet, this.#block, this.#points, camera.resolution, ratio)
    for (const i of this.#grains) painting.draw(i, this.#inkOfGrain(i))
    sheet.drawOn(context, ratio)
  }

  #newSheet(): PixelSheet {
    const { camera, ratio } = this.#picture
    return new PixelSheet(Math.round(camera.width * ratio), Math.round(camera.height * ratio))
  }

  /** Draws thin plain lines by the thousand, of which none is seen by itself. False: these aren't such. */
  #drawQuickly(context: Context, places: number[], part: 'border' | 'line'): boolean {
    if (places.length <= many) return false
    const { ratio } = this.#picture
    const { objects, parts } = this.#block
    const sheet = this.#newSheet()
    const widest = places.length > crowd.lines ? crowd.width : thin
    let last: Style['line'] | undefined
    let pen: Pen | undefined
    for (const i of places) {
      const look = this.#inks(i)[part]
      if (look !== last) pen = penOf(look, ratio, widest)
      // The sheet hasn't touched the context yet, so giving up at any line leaves nothing behind
      // and #outline can start over with the brush.
      if (!pen) return false
      last = look
      for (let n = objects[i]; n < objects[i + 1]; n++)
        sheet.line(this.#points, parts[n], parts[n + 1], ratio, pen)
    }
    sheet.drawOn(context, ratio)
    return true
  }

  /** Neighbours of one look are drawn together, so that roads with edges open into each other where they meet. */
  #outline(context: Context, places: number[], part: 'border' | 'line'): void {
    if (this.#drawQuickly(context, places, part)) return
    const { width, height } = this.#picture.camera
    for (let from = 0; from < places.length; ) {
      const look = this.#inks(places[from])[part]
      const symbol = findSymbol('line', look.symbol)
      const trails: Trail[] = []
      let to = from
      // Looks are compared by identity and only along the list: A, A, B, A makes three calls of
      // drawLine, which keeps the order of objects.
      for (; to < places.length && this.#inks(places[to])[part] === look; to++)
        this.#trails(places[to], trails)
      drawLine(
        context,
        symbol,
        look,
        isPatterned(symbol)
          ? trails.flatMap((trail) => nearby(trail, width, height, lineReach))
          : this.#spared(trails),
        this.#fixed,
      )
      from = Math.max(to, from + 1)
    }
  }

  #fill(context: Context): void {
    const { ratio, camera } = this.#picture
    const origin = toScreen(camera, [0, 0])
    const alpha = context.globalAlpha
    let last: Style['fill'] | undefined
    let filled = false
    const patterns = new Map<Style['fill'], ReturnType<typeof fillPattern>>()
    for (const i of this.#regions) {
      const { fill } = this.#inks(i)
      if (fill !== last) {
        let pattern = patterns.get(fill)
        // null is a remembered answer, that this fill paints nothing; undefined means it hasn't
        // been asked for yet.
        if (pattern === undefined) {
          pattern = fillPattern(findSymbol('fill', fill.symbol), fill, ratio, origin, this.#fixed)
          patterns.set(fill, pattern)
        }
        last = fill
        filled = pattern !== null
        if (pattern) context.fillStyle = pattern
        context.globalAlpha = alpha * fill.opacity
      }
      if (!filled) continue
      const trails = this.#trails(i)
      // A gradient spans the box of its own region, so it is made anew for each even when the look
      // hasn't changed.
      if (fill.gradient) context.fillStyle = gradientFill(context, fill, boxOf(trails)) ?? 'transparent'
      context.beginPath()
      for (const trail of this.#spared(trails)) trace(context, trail)
      // Even-odd makes a ring inside another one a hole whichever way it runs; isWithin follows
      // the same rule.
      context.fill('evenodd')
    }
    context.globalAlpha = alpha
  }

  #plot(context: Context, i: number): void {
    const { color, width, opacity } = this.#inks(i).line
    const [start, end] = [0, 1].map((n) => this.#block.parts[this.#block.objects[i] + n])
    const points = Array.from({ length: end - start }, (_, n) => {
      const at = 2 * (start + n)
      // Upwards counts as positive here: a point at (120, 80) on screen becomes (120, -80), and
      // the translation below turns the sign back to put the origin at (120, 80).
      return [this.#points[at], -this.#points[at + 1]]
    })
    const { shape, moment } = this.#block.styles![i]!.plot!
    if (!color) return
    const rim = { color: moment?.rimColor ?? usualRim.color, width: moment?.rimWidth ?? usualRim.width }
    const [[left, up]] = points
    context.save()
    context.translate(left, -up)
    const ink = { color, width, opacity, edge: moment?.edge, rim }
    paintPlot(context, formOf(shape!, points, moment?.grown), ink)
    context.restore()
  }

  /** Draws each kind of marker once and stamps it wherever it stands: objects keep their order, whatever they look like. */
  #stamp(context: Context): void {
    const { camera, ratio } = this.#picture
    const { objects, parts } = this.#block
    const width = Math.round(camera.width * ratio)
    const height = Math.round(camera.height * ratio)
    const sheet = this.#places.length > many ? new PixelSheet(width, height) : null
    const stamps = new Map<
      ObjectStyle | null,
      { reach: number; picture: OffscreenCanvas; stamp: Stamp | null }
    >()
    // undefined differs from null, which stands for the common style, so the first object gets its
    // stamp made too.
    let last: ObjectStyle | null | undefined
    let made = { reach: 0, picture: new OffscreenCanvas(1, 1), stamp: null as Stamp | null }
    for (const i of this.#places) {
      const own = this.#own?.[i] ?? null
      if (own !== last) {
        last = own
        const known = stamps.get(own)
        if (known) made = known
        else {
          const { picture, reach } = this.#drawStamp(i, sheet !== null)
          // Pixels are read back only where a sheet takes them, so a stamp exists only together
          // with a sheet.
          const image = sheet && picture.getContext('2d')!.getImageData(0, 0, 2 * reach, 2 * reach)
          made = { reach, picture, stamp: image && cutStamp(image) }
          stamps.set(own, made)
        }
      }
      const { reach, picture, stamp } = made
      for (let n = parts[objects[i]]; n < parts[objects[i + 1]]; n++) {
        // On whole pixels a stamp stays as sharp as it was drawn.
        const left = Math.round(this.#points[2 * n] * ratio) - reach
        const top = Math.round(this.#points[2 * n + 1] * ratio) - reach
        // left and top are the corner of a square 2 * reach wide. With a reach of 10, -20 leaves
        // its last column at pixel -1, out of sight; -19 still shows one.
        if (left <= -2 * reach || top <= -2 * reach || left >= width || top >= height) continue
        if (stamp) sheet!.stamp(stamp, left, top)
        else context.drawImage(picture, left / ratio, top / ratio, (2 * reach) / ratio, (2 * reach) / ratio)
      }
    }
    sheet?.drawOn(context, ratio)
  }

  #symbolOf(i: number): MarkerSymbol | undefined {
    const { symbol } = this.#inks(i).marker
    return this.#block.styles?.[i]?.plot?.marker ?? findSymbol('marker', symbol) ?? signs.get(symbol)
  }

  #drawStamp(i: number, willReadFrequently: boolean): { picture: OffscreenCanvas; reach: number } {
    const { camera, ratio, look } = this.#picture
    const { marker } = this.#inks(i)
    const symbol = this.#symbolOf(i)
    // In canvas pixels, with one to spare for soft edges. A marker reaching 7.2 units at a ratio
    // of 2 gives 15 + 1 = 16, so a picture of 32 by 32 with the middle at 8 units.
    const reach = Math.ceil(markerReach(symbol, marker) * ratio) + 1
    const picture = new OffscreenCanvas(2 * reach, 2 * reach)
    const drawing = picture.getContext('2d', { willReadFrequently })!
    drawing.scale(ratio, ratio)
    const turn = look.fixedMarkers ? 0 : camera.rotation
    drawMarker(drawing, symbol, marker, reach / ratio, reach / ratio, turn, this.#fixed)
    return { picture, reach }
  }
}

/**
 * Any opacity below 1 lets something through. A fill with a symbol leaves gaps unless it has a
 * back colour; a plain one or a gradient only needs a colour.
 */
const isOpaque = ({ symbol, gradient, color, back, opacity }: Style['fill']) =>
  opacity === 1 && Boolean(findSymbol('fill', symbol)?.id && !gradient ? back : color)

/** In canvas pixels; undefined for lines that need a real brush. */
function penOf(look: Style['line'], ratio: number, widest: number): Pen | undefined {
  const width = look.width * perMillimetre * ratio
  if (findSymbol('line', look.symbol) || width > widest * ratio) return undefined
  const [red, green, blue] = parse(look.color ?? '#000000')
  // Without colour or width the pen is invisible rather than missing, so such lines don't force
  // the slow way for all.
  const alpha = look.color && width > 0 ? 255 * look.opacity : 0
  // Red takes the lowest byte: 255, 128, 0 becomes 255 + 128 * 256 = 33023.
  return { color: red | (green << 8) | (blue << 16), alpha, width }
}

/** How far a text turns with the map, beyond its own angle. */
export function textTurn({ look, camera }: Omit<Picture, 'layers'>, angle: number): number {
  if (look.fixedTexts) return 0
  // With a map turned by 100° and an angle of 0 the cosine is negative and the text would stand on
  // its head; half a turn more gives 280°, the same as -80°.
  const turned = Math.cos(camera.rotation - (angle * Math.PI) / 180) < 0
  return look.readable && turned ? camera.rotation + Math.PI : camera.rotation
}

function boxOf(trails: readonly Trail[]): [left: number, top: number, right: number, bottom: number] {
  const box: ReturnType<typeof boxOf> = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { points, start, end } of trails)
    for (let n = start; n < end; n++) {
      const [x, y] = [points[2 * n], points[2 * n + 1]]
      box[0] = Math.min(box[0], x)
      box[1] = Math.min(box[1], y)
      box[2] = Math.max(box[2], x)
      box[3] = Math.max(box[3], y)
    }
  return box
}

/** Map positions in layout units of the picture. */
export function project(camera: Camera, coordinates: ArrayLike<number>): Float32Array {
  const points = new Float32Array(coordinates.length)
  const cos = Math.cos(camera.rotation) / camera.resolution
  const sin = Math.sin(camera.rotation) / camera.resolution
  const [left, top] = camera.center
  const across = camera.width / 2
  const down = camera.height / 2
  for (let n = 0; n < coordinates.length; n += 2) {
    // The centre is taken off in double precision and only the small result is stored in 32 bits;
    // large map coordinates would lose detail if stored first.
    const x = coordinates[n] - left
    const y = coordinates[n + 1] - top
    // y runs up on the map and down in the picture. Unturned, at 800 by 600 and a resolution of
    // 10, a position 100 right of the centre and 50 above it lands at (410, 295).
    points[n] = across + x * cos + y * sin
    points[n + 1] = down + x * sin - y * cos
  }
  return points
}

/**
 * What the object says wins field by field. All four parts are new objects even where nothing
 * differs, hence the constructor puts the common line and border back.
 */
export function merged(style: Style, own: ObjectStyle): Style {
  return {
    marker: { ...style.marker, ...own.marker },
    line: { ...style.line, ...own.line },
    fill: { ...style.fill, ...own.fill },
    text: { ...style.text, ...own.text },
  }
}
