/*
 * Shows a menu of what can be put into the scene and carries the choice through. Opening reads the
 * list first and only then shows the panel. A tap leads to `put`, for areas by way of a second
 * list of heights, while a picked file goes through `choose`, which waits for the outcome so that
 * it can clear up after itself. Both ways end in `putObjects`.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { getThemeAssets, getToolAssets } from '@/assets'
import { type HouseHeight, OScene, type SceneObjects } from '@/bridge/EngineBridge'
import type { PopViewHandle } from '@/components'
import { words } from '@/language'
import { pickFiles } from '@/platform/files/doors'
import { parentFolder } from '@/platform/files/path'
import { LayerMenu, LayerMenuRow } from '@/screens/layers/manager/LayerMenu'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotImported } from '@/utils/whyFailed'
import { putObjects } from './putObjects'
import { NoObjects, takeObjects } from './takeObjects'

export interface AddObjectsHandle {
  open(): Promise<void>
}

/** Offers what can stand in the scene: the account's areas as houses, models and 3D tiles. */
export function AddObjects({ ref }: { ref?: Ref<AddObjectsHandle> }) {
  const panel = useRef<PopViewHandle>(null)
  const [found, setFound] = useState<readonly SceneObjects[]>([])
  // Set while a height is being chosen for these areas; undefined shows the first list.
  const [houses, setHouses] = useState<SceneObjects>()
  useImperativeHandle(ref, () => ({
    async open() {
      GLOBAL.Loading?.setLoading(true, words().Prompt.LOADING)
      try {
        setFound(await OScene.getSceneObjects())
        // `put` hides the panel but leaves the areas chosen, so without this the menu would open
        // again at their heights.
        setHouses(undefined)
        panel.current?.setVisible(true)
      } finally {
        GLOBAL.Loading?.setLoading(false)
      }
    },
  }))
  const { Application, Prompt } = words()
  const { layer3d_type_normal: image } = getThemeAssets().layer3dType
  const { add } = getToolAssets().list

  // Nobody waits for the outcome here: `putObjects` shows its own progress and tells a failed
  // adding itself.
  function put(objects: SceneObjects, height?: HouseHeight) {
    panel.current?.setVisible(false)
    void putObjects(objects, height)
  }
  async function choose() {
    const [file] = await pickFiles({ accept: '.glb,.zip' })
    if (!file) return
    panel.current?.setVisible(false)
    GLOBAL.Loading?.setLoading(true, Prompt.LOADING)
    try {
      // Two steps that fail differently: `takeObjects` throws, while `putObjects` tells a failed
      // adding itself and answers false, by which time a copy is already kept.
      const taken = await takeObjects(file)
      // What can't be drawn would only take room.
      if (!(await putObjects(taken))) await FileTools.deleteFile(parentFolder(taken.path))
    } catch (error) {
      const failure = error instanceof NoObjects ? Application.FILE_WITHOUT_OBJECTS : Prompt.ADD_FAILED
      tellFailure(failure, error, whyNotImported(error))
    } finally {
      GLOBAL.Loading?.setLoading(false)
    }
  }
  const askForMetres = (objects: SceneObjects) =>
    NavigationService.navigate('InputPage', {
      headerTitle: Application.HOUSE_HEIGHT,
      value: '10',
      type: 'number',
      cb(typed: string) {
        const height = Number(typed)
        // Written this way round to catch NaN too: "abc" gives NaN and "" gives 0, and both are
        // refused, while "12.5" passes. After a refusal the input page stays open.
        if (!(height > 0)) return Toast.show(Application.HOUSE_METRES)
        NavigationService.goBack('InputPage')
        put(objects, { height })
      },
    })

  // Both returns have a `LayerMenu` at the root, so React keeps the same one, and the open panel
  // only changes its rows.
  if (houses)
    return (
      <LayerMenu ref={panel} title={Application.HOUSE_HEIGHT}>
        {houses.heights.map((height) => (
          <LayerMenuRow
            key={height.height}
            title={titleOf(height)}
            image={image}
            onPress={() => put(houses, height)}
          />
        ))}
        <LayerMenuRow title={Application.HOUSE_METRES} image={add} onPress={() => askForMetres(houses)} />
      </LayerMenu>
    )
  return (
    <LayerMenu ref={panel} title={Application.ADD_OBJECTS}>
      <LayerMenuRow title={Application.OBJECT_FILE} image={add} onPress={() => void choose()} />
      {found.map((objects) => {
        const areHouses = objects.kind === 'regions'
        // Areas without a single height would lead to an empty second list.
        const missing = areHouses && objects.heights.length === 0 ? Application.NO_AREAS : undefined
        return (
          <LayerMenuRow
            key={objects.path}
            title={objects.name}
            image={image}
            missing={missing}
            onPress={() => (areHouses ? setHouses(objects) : put(objects))}
          />
        )
      })}
    </LayerMenu>
  )
}

/**
 * A number is a height in metres, 10 giving "10 m". A text with a floor height of 3 gives the
 * text, "× 3 m" after it; without a floor height, the text stands alone.
 */
function titleOf({ height, floorHeight }: HouseHeight): string {
  if (typeof height === 'number') return `${height} m`
  return floorHeight ? `${isolated(height)} × ${floorHeight} m` : height
}
