import type { SceneLayer, SceneSession } from '../scene/types'

/** A layer of the scene as lists show it. */
export interface SceneLayerRecord {
  name: string
  type: string
  visible: boolean
  selectable: boolean
}

/** What the layers of each kind are called to others. */
const types: Record<SceneLayer['kind'], string> = {
  terrain: 'Terrain',
  image: 'IMAGEFILE',
  regions: 'DATASET',
  tiles: 'MODEL',
  model: 'MODEL',
}

/** What the globe wears below all layers, by its kind. */
const bases = ['World', 'TianDiTu', 'BingMap'] as const

/** The layers of the open scene: what is seen of them, and what can be touched. */
export function createSceneLayerOperations(scene: SceneSession) {
  const listed = (isWanted: (layer: SceneLayer) => boolean): SceneLayerRecord[] =>
    (scene.document?.layers ?? []).filter(isWanted).map((layer) => ({
      name: layer.name,
      type: types[layer.kind],
      visible: layer.visible,
      selectable: 'selectable' in layer && layer.selectable,
    }))
  const change = (name: string, next: (layer: SceneLayer) => SceneLayer): boolean => {
    const layers = scene.document?.layers ?? []
    if (!layers.some((layer) => layer.name === name)) return false
    scene.change((document) => ({
      ...document,
      layers: document.layers.map((layer) => (layer.name === name ? next(layer) : layer)),
    }))
    return true
  }
  const setVisible = async (name: string, visible: boolean): Promise<boolean> => {
    if (change(name, (layer) => ({ ...layer, visible }))) return true
    if (!scene.document || bases[scene.document.base] !== name) return false
    scene.change((document) => ({ ...document, isBaseHidden: visible ? undefined : true }))
    return true
  }

  return {
    /** What the globe wears comes last. */
    async getLayerList(): Promise<SceneLayerRecord[]> {
      const { document } = scene
      const base = document && {
        name: bases[document.base],
        type: types.image,
        visible: !document.isBaseHidden,
        selectable: false,
      }
      return [...listed(({ kind }) => kind !== 'terrain'), ...(base ? [base] : [])]
    },
    getTerrainLayerList: async () => listed(({ kind }) => kind === 'terrain'),
    setVisible,
    setTerrainLayerListVisible: setVisible,
    setSelectable: async (name: string, selectable: boolean) =>
      change(name, (layer) => ('selectable' in layer ? { ...layer, selectable } : layer)),
    async ensureVisibleLayer(name: string) {
      await scene.stage?.built()
      return (await scene.stage?.see(name)) ?? false
    },
    /** 0: the world that comes along; 1 and 2: the online kinds. They lie over it, so without a network it stays. */
    async changeBaseLayer(kind: number) {
      if (!scene.document || (kind !== 0 && kind !== 1 && kind !== 2)) return false
      const { base, isBaseHidden } = scene.document
      // Whoever chooses one wants to see it.
      if (base !== kind || isBaseHidden)
        scene.change((document) => ({ ...document, base: kind, isBaseHidden: undefined }))
      return true
    },
  }
}
