/*
 * Lets the user collect features of the kinds that the map's template names, with a grid of kinds
 * on one page and the template's tree on the other. Opening a group stores its kinds and turns to
 * the grid. Tapping a kind looks up the layer that takes it, stores the kind with that layer's
 * path and begins collecting, by way of a menu of shapes when the type doesn't settle how to draw.
 */
import { useRef } from 'react'
import { Image, StyleSheet } from 'react-native'
import { DatasetType, OVCollectorType } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle, TreeList } from '@/components'
import { layerIcon } from '@/components/layerIcon'
import { words } from '@/language'
import { type PickedKind, setCurrentTemplateInfo, setCurrentTemplateList, store, useStore } from '@/store'
import type { TemplateFeatureNode } from '@/store/templateTree'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../ToolbarDispatcher'
import { KindGrid } from './KindGrid'
import { layerOfKind } from './layerOfKind'
import type { TabPageProps } from './SymbolTabs'
import { tellSelection } from './tellSelection'

/** How each type of feature is drawn by hand, and the kind of layer whose picture it bears. */
const types: Record<string, { collector?: number; layer: number }> = {
  Point: { collector: OVCollectorType.POINT_HAND, layer: DatasetType.POINT },
  Line: { collector: OVCollectorType.LINE_HAND_POINT, layer: DatasetType.LINE },
  Region: { collector: OVCollectorType.REGION_HAND_POINT, layer: DatasetType.REGION },
  // A drawing takes every shape.
  CAD: { layer: DatasetType.CAD },
}

/**
 * The type may stand on the kind itself or within its $, and the former wins. A type that the
 * table lacks gives undefined: the cell then has no picture, and a tap asks for the shape.
 */
const typeOf = (kind: PickedKind) => types[String(kind.type ?? kind.$?.type)]

/**
 * Reads the store at the moment of the call, not through a hook, so a tap works with the layers as
 * they are then.
 */
const layerFor = (datasetName: unknown) => layerOfKind(store.getState().layers.layers, datasetName)

/** The kinds of the map's template. A tap begins to collect one. */
export function TemplateSymbolPage({ shell, isRecent = false }: TabPageProps & { isRecent?: boolean }) {
  const kinds = useStore(({ template }): readonly PickedKind[] =>
    isRecent ? template.latestTemplateSymbols : template.currentTemplateList,
  )
  const shapes = useRef<PopMenuHandle>(null)
  const { POINT, LINE, REGION } = words().Application
  const begin = (collector?: number) => ToolbarDispatcher.getData().actions?.showCollection?.(collector)
  const shape = (title: string, type: string) => ({
    title,
    action: () => void shell.tap(type, () => begin(types[type]?.collector)),
  })
  async function pick(kind: PickedKind) {
    const layer = layerFor(kind.datasetName)
    // Leaves before anything is stored, so the current kind stays as it was.
    if (!layer) return Toast.show(words().Prompt.THE_LAYER_DOES_NOT_EXIST)
    tellSelection(kind)
    // This has to be done before the menu opens: its actions pass on a collector alone, and the
    // kind and its layer path are handed over through the store.
    await store.dispatch(setCurrentTemplateInfo({ ...kind, layerPath: layer.path }))
    const collector = typeOf(kind)?.collector
    if (collector === undefined) shapes.current?.setVisible(true)
    else await begin(collector)
  }
  return (
    <>
      <KindGrid
        kinds={kinds}
        isRecent={isRecent}
        showsCode
        renderPicture={(kind) => {
          const type = typeOf(kind)
          return type && <Image source={layerIcon(type.layer)} style={styles.picture} />
        }}
        onPress={(kind) => void shell.tap('kind', () => pick(kind))}
      />
      <PopMenu ref={shapes} data={[shape(POINT, 'Point'), shape(LINE, 'Line'), shape(REGION, 'Region')]} />
    </>
  )
}

/** The template as a tree. A tap lists the kinds of a group. */
export function TemplateGroupPage({ shell, goToPage }: TabPageProps) {
  const nodes = useStore(({ template }) => template.template.symbols ?? none)
  async function open(node: TemplateFeatureNode) {
    tellSelection(node.$)
    // A missing layer doesn't stop the tap here as it does for a kind; the group opens all the
    // same.
    const layerPath = layerFor(node.$.datasetName)?.path ?? ''
    await store.dispatch(setCurrentTemplateList(node))
    await store.dispatch(
      setCurrentTemplateInfo({ $: node.$, field: node.fields?.[0]?.field ?? [], layerPath }),
    )
    goToPage(1)
  }
  return <TreeList data={nodes} onPress={({ data }) => void shell.tap('group', () => open(data))} />
}

/**
 * One shared array, so that the selector returns the same reference each time. A fresh one at
 * every call would look like a new value to a comparison by reference.
 */
const none: readonly TemplateFeatureNode[] = []

const styles = StyleSheet.create({ picture: { width: 36, height: 36 } })
