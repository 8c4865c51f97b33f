import type { Painting, PaintingTerms, PointCounts } from '../view/paint/picture'
import { placeImage } from '../view/paint/placeImage'
import { parse, toned } from '../view/paint/tone'
import { heatColors, warmth, warmthOfOne } from './heatPixels'
import type { HeatTheme } from './types'

/** So many points on one place are hot: fewer stay pale, also where nothing else is in view. */
const crowd = 4

/** The greatest heat that a layer has shown at a scale, so that colours stay what they are while the map moves. */
const hottest = new WeakMap<object, { scale: string; heat: number }>()

/** Where points lie close together. */
export function paintHeat(theme: HeatTheme, points: PointCounts, terms: PaintingTerms): Painting {
  const { camera, look } = terms.picture
  const { counts, width, height, bounds } = points
  return {
    draw(context) {
      if (!counts.length) return
      const reach = (theme.radius * camera.resolution * width) / (bounds.right - bounds.left)
      const heats = warmth(counts, width, height, reach)
      const scale = `${camera.resolution} ${theme.radius}`
      const before = hottest.get(terms.layer)
      let most = before?.scale === scale ? before.heat : crowd * warmthOfOne(reach)
      for (const heat of heats) if (heat > most) most = heat
      hottest.set(terms.layer, { scale, heat: most })
      const colors = heatColors(
        theme.scheme.colors.map((color) => parse(toned(color, 'fill', look.tone)!)),
        theme,
      )
      const image = new ImageData(width, height)
      const pixels = new Uint32Array(image.data.buffer)
      const share = (colors.length - 1) / most
      for (let i = 0; i < pixels.length; i++) pixels[i] = colors[Math.round(heats[i] * share)]
      placeImage(context, camera, image, bounds)
    },
  }
}
