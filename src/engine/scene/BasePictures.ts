/*
 * Keeps up to two picture layers at the bottom of the globe: the bundled world at place 0 and,
 * where the document asks for a kind that has tiles, an online layer at place 1. `show` first
 * swaps the online layer if its kind has changed, then sets the visibility of both. When tiles
 * fail to load, the fault goes to the callback from the constructor.
 */
import * as Cesium from '@cesium/engine'
import { sceneTiles, type TileSource } from '../document/tileSources'
import type { SceneDocument, SceneFault } from './types'

/** What the globe wears below everything else: the world that comes along, and an online kind over it. */
export class BasePictures {
  readonly #widget: Cesium.CesiumWidget
  readonly #fail: (fault: SceneFault) => void
  readonly #world: Cesium.ImageryLayer
  #online: { kind: number; layer: Cesium.ImageryLayer } | undefined

  constructor(widget: Cesium.CesiumWidget, fail: (fault: SceneFault) => void) {
    this.#widget = widget
    this.#fail = fail
    const world = Cesium.TileMapServiceImageryProvider.fromUrl(
      Cesium.buildModuleUrl('Assets/Textures/NaturalEarthII'),
    )
    // The layer can take its place at once, while its provider is still loading.
    this.#world = Cesium.ImageryLayer.fromProviderAsync(world, {})
    widget.scene.imageryLayers.add(this.#world, 0)
  }

  show(kind: SceneDocument['base'], isVisible: boolean): void {
    this.#wear(kind)
    // Comes after the swap, so that a layer just made is hidden too if need be.
    for (const layer of [this.#world, this.#online?.layer]) if (layer) layer.show = isVisible
  }

  #wear(kind: SceneDocument['base']): void {
    const { imageryLayers } = this.#widget.scene
    // The same kind keeps its layer, and with it the tiles already loaded.
    if (this.#online?.kind === kind) return
    if (this.#online) imageryLayers.remove(this.#online.layer)
    this.#online = undefined
    const tiles = kind && sceneTiles(kind)
    if (!tiles) return
    const provider = onlinePictures(tiles)
    // Every tile that fails raises the event; one fault for each new layer is enough.
    let isTold = false
    provider.errorEvent.addEventListener(() => {
      if (!isTold) this.#fail({ kind: 'layer', reason: 'silent' })
      isTold = true
    })
    this.#online = { kind, layer: imageryLayers.addImageryProvider(provider, 1) }
  }
}

export function onlinePictures({ address, grid, deepest, credit }: TileSource): Cesium.ImageryProvider {
  // In degrees, `{z}` gives way to the custom tag `{level}`, which is one more than Cesium's own
  // level: its level 0, two tiles wide, is asked for as 1.
  const isDegrees = grid === 'degrees'
  return new Cesium.UrlTemplateImageryProvider({
    // Services that count in degrees begin with one tile more.
    url: isDegrees ? address.replace('{z}', '{level}') : address,
    customTags: { level: (_: unknown, _x: number, _y: number, level: number) => String(level + 1) },
    tilingScheme: isDegrees ? new Cesium.GeographicTilingScheme() : new Cesium.WebMercatorTilingScheme(),
    maximumLevel: deepest ?? 18,
    credit,
  })
}
