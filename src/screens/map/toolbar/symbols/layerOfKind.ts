import { type LayerRecord, ThemeType } from '@/bridge/EngineBridge'

/**
 * The layer that takes the features of a kind: one that shows each of them. The dataset that the template names may be called
 * otherwise by now; its layers keep the name that they got from it.
 */
export function layerOfKind(layers: readonly LayerRecord[], datasetName: unknown): LayerRecord | undefined {
  const showing = layers.filter(({ themeType }) => themeType === 0 || themeType === ThemeType.UNIQUE)
  return (
    showing.find((layer) => layer.datasetName === datasetName) ??
    showing.find(({ name }) => name.startsWith(`${datasetName}@`))
  )
}
