/*
 * Shows the commands for one layer and carries them out, in a single panel whose content changes
 * by step: the commands, the choice of a base, or the caches that can be added. `content` holds
 * both the step and the layer it is about. Commands that change the scene read the layer list anew
 * afterwards, since the store doesn't follow the engine by itself.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { getThemeAssets, getToolAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { EmptyView, MTBtn, type PopViewHandle } from '@/components'
import { words } from '@/language'
import { LayerMenu, LayerMenuRow } from '@/screens/layers/manager/LayerMenu'
import { refreshLayer3dList, type SceneLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { flyTo } from './flyTo'
import { sceneLayerTitle } from './sceneLayerTitle'
import { type SceneCommand, sceneMenu } from './sceneMenu'

export interface SceneLayerMenuHandle {
  open(layer: SceneLayer): void
}

/** Where pictures and terrain come from, and how they come into the scene. */
const caches = {
  addImage: {
    title: 'IMAGE',
    list: OScene.getImageCacheNames,
    name: OScene.setImageCacheName,
    add: OScene.addImageCacheLayer,
  },
  addTerrain: {
    title: 'TERRAIN',
    list: OScene.getTerrainCacheNames,
    name: OScene.setTerrainCacheName,
    add: OScene.addTerrainCacheLayer,
  },
} as const

type CacheKind = keyof typeof caches
type Cache = Awaited<ReturnType<typeof OScene.getImageCacheNames>>[number]

/**
 * Only the two cache steps carry `found`, so a list of caches can't be shown before it has been
 * read.
 */
type Content =
  | { layer: SceneLayer; step: 'layer' | 'base' }
  | { layer: SceneLayer; step: CacheKind; found: readonly Cache[] }

const refresh = () => store.dispatch(refreshLayer3dList())

/** The menu of one layer of the scene. */
export function SceneLayerMenu({ ref }: { ref?: Ref<SceneLayerMenuHandle> }) {
  const panel = useRef<PopViewHandle>(null)
  const [content, setContent] = useState<Content>()
  useImperativeHandle(ref, () => ({
    open(layer) {
      // A reopened menu starts at the commands, whatever step it was left at.
      setContent({ layer, step: 'layer' })
      panel.current?.setVisible(true)
    },
  }))
  // Even before the first layer, a menu has to be mounted: `open` shows the panel through this
  // ref, which would otherwise be null.
  if (!content) return <LayerMenu ref={panel} title="" />

  const { layer, step } = content
  const { Map_Layer, Prompt, Application } = words()
  const close = () => panel.current?.setVisible(false)

  // The list is read before the step changes, so the former content stays until the new one is
  // there.
  async function showCaches(kind: CacheKind) {
    setContent({ layer, step: kind, found: await caches[kind].list() })
    panel.current?.setVisible(true)
  }
  const commands: Record<SceneCommand, () => unknown> = {
    scaleToLayer: () => flyTo(layer.name),
    async setLayerSelect() {
      const selectable = !layer.selectable
      if (!(await OScene.setSelectable(layer.name, selectable))) return Toast.show(Prompt.SETTING_FAILED)
      // `content` holds the layer as it was when the menu opened, and `refresh` changes only the
      // store. This copy turns the entry in the open menu from OPTIONAL to NOT_OPTIONAL, or back.
      setContent({ layer: { ...layer, selectable }, step: 'layer' })
      await refresh()
    },
    addImage: () => showCaches('addImage'),
    addTerrain: () => showCaches('addTerrain'),
    async remove() {
      const { removeTerrainCacheLayer, removeImageCacheLayer, removeSceneObjects } = OScene
      const removers = { Terrain: removeTerrainCacheLayer, IMAGEFILE: removeImageCacheLayer }
      // Any type without an entry above, KML for example, is removed as scene objects. The
      // functions are called apart from `OScene`, so they must not depend on `this`.
      const removeIt = removers[layer.type as keyof typeof removers] ?? removeSceneObjects
      if (await removeIt(layer.name)) await refresh()
    },
    switchBase: () => setContent({ layer, step: 'base' }),
  }
  // These go on inside the panel, with a new step or a changed entry. The others close it before
  // they run, so that `flyTo` isn't left with a menu over the scene.
  const staysOpen: readonly SceneCommand[] = ['setLayerSelect', 'addImage', 'addTerrain', 'switchBase']
  async function run(command: SceneCommand) {
    if (!staysOpen.includes(command)) close()
    await commands[command]()
  }

  if (step === 'layer')
    return (
      <LayerMenu ref={panel} title={sceneLayerTitle(layer)}>
        {sceneMenu(layer).map(({ command, title, image }) => (
          <LayerMenuRow
            key={command}
            title={Map_Layer[title]}
            image={image}
            onPress={() => void run(command)}
          />
        ))}
      </LayerMenu>
    )

  if (step === 'base') {
    const wear = async (kind: number) => {
      close()
      if (await OScene.changeBaseLayer(kind)) await refresh()
    }
    const image = getThemeAssets().layer3dType.layer3d_type_image
    return (
      <LayerMenu ref={panel} title={Map_Layer.BASEMAP_SWITH}>
        <LayerMenuRow title={Application.TIANDITU} image={image} onPress={() => void wear(1)} />
        <LayerMenuRow title={Application.WORLD_ON_DEVICE} image={image} onPress={() => void wear(0)} />
      </LayerMenu>
    )
  }

  // The other steps have returned by now, so `step` is a key of `caches`, and the rest serves
  // pictures and terrain alike.
  const { title, name, add } = caches[step]
  const askForAddress = () =>
    NavigationService.navigate('InputPage', {
      headerTitle: Map_Layer.ADD_LAYER_URL,
      placeholder: 'eg http://192.168.1.5:8090/tolvik/services/',
      async cb(typed: string) {
        GLOBAL.Loading?.setLoading(true, Prompt.LOADING)
        const isThere = await succeeds(name(typed), Prompt.NETWORK_REQUEST_FAILED)
        GLOBAL.Loading?.setLoading(false)
        // The page stays open with what was typed, for another try. Only an accepted address leads
        // back to the menu, with its list read anew.
        if (!isThere) return
        NavigationService.goBack('InputPage')
        await showCaches(step)
      },
    })
  async function take({ path, name: file }: Cache) {
    close()
    // The promise is kept because it is awaited twice, first for whether it succeeds, then for the
    // name to fly to. The layer is added only once.
    const adding = add(path, withoutEnding(file))
    if (!(await succeeds(adding, Prompt.ADD_FAILED))) return
    await refresh()
    const added = await adding
    if (added) await flyTo(added)
  }
  // Testing `step` doesn't narrow `content` for TypeScript, hence the check for `found`.
  const found = 'found' in content ? content.found : []
  return (
    <LayerMenu
      ref={panel}
      title={Map_Layer[title]}
      isEmpty={found.length === 0}
      button={
        <MTBtn
          aria-label={Map_Layer.ADD_LAYER_URL}
          image={getToolAssets().list.add}
          onPress={askForAddress}
          imageStyle={styles.icon}
        />
      }
    >
      {found.map((cache) => (
        <LayerMenuRow
          key={cache.path}
          title={sceneLayerTitle({ name: withoutEnding(cache.name) })}
          image={getThemeAssets().layer3dType.layer3d_type_image}
          onPress={() => void take(cache)}
        />
      ))}
      {found.length === 0 && <EmptyView style={styles.empty} />}
    </LayerMenu>
  )
}

const styles = StyleSheet.create({ empty: { minHeight: 96 }, icon: { width: 26, height: 26 } })

/**
 * Cuts from the last dot on: "hills.v2.sct" becomes "hills.v2", and a name without a dot stays as
 * it is.
 */
const withoutEnding = (name: string) => name.replace(/\.[^.]*$/, '')
