/*
 * Puts a finished theme on the map as a new layer, and lets it replace the old layer if that one
 * was thematic already. Nothing is removed until the new layer exists, so a failed start leaves
 * the map as it was.
 */
import { Action, type Dataset, type Map as OpenMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { allLayers } from '../mapLayers'
import type { ThemeParams } from './themeForm'

type Theme = Parameters<OpenMap['addThemeLayer']>[1]

/** Shows a theme on the map, in the place of the layer that it was made from. */
export async function commitTheme(
  { layer, map, mapControl, isThemeLayer }: ThemeParams,
  theme: Theme | undefined,
): Promise<void> {
  const { Prompt } = words()
  const dataset = (await layer.getDataset()) as Dataset | undefined
  const made = dataset && theme && (await map.addThemeLayer(dataset, theme, true))
  if (!made) return Toast.show(Prompt.SETTING_FAILED)
  if (isThemeLayer) {
    const name = await layer.getName()
    const caption = await layer.getCaption()
    const madeName = await made.getName()
    // Read after the adding, so that the places of both layers count the new one.
    const all = await allLayers(map)
    const old = all.find((each) => each.name === name)
    const place = all.find((each) => each.name === madeName)?.place ?? 0
    if (old) {
      // Removal moves the layers behind it up by one. With the new layer at 0 and the old at 3,
      // the target is therefore 2; with the old at 1, the new one already stands right. Inside a
      // group it is inserted at the old place instead.
      await map.removeLayer(old.name)
      if (caption) await made.setCaption(caption)
      if (old.group) await old.group.insert(made, old.place)
      else if (old.place > place + 1) await map.moveTo(place, old.place - 1)
    }
  }
  await map.refresh()
  await mapControl.setAction(Action.PAN)
  NavigationService.goBack('ThemeEdit')
  Toast.show(Prompt.SETTING_SUCCESS)
}
