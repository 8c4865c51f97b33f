import { EngineType } from '../codes/EngineType'
import { allLayers } from './layerTree'
import type { DatasourceLink, MapDocument } from './types'

export interface ShownSource {
  link: DatasourceLink
  /** Its maps that layers show, each once. */
  datasets: string[]
}

/** The online sources of a map, as far as it shows anything of them. */
export function onlineMaps(document: MapDocument | null): ShownSource[] {
  if (!document) return []
  const layers = allLayers(document.layers).map(({ layer }) => layer)
  return document.datasources
    .filter(({ engineType }) => engineType !== EngineType.PQB)
    .map((link) => {
      const shown = layers.flatMap((layer) =>
        layer.kind === 'tiles' && layer.alias === link.alias ? [layer.dataset] : [],
      )
      return { link, datasets: [...new Set(shown)] }
    })
    .filter(({ datasets }) => datasets.length > 0)
}
