/*
 * Fetches the tool behind a code and lets it build the toolbar's content. Where there is no
 * getData to ask, one animation code gets play and pause buttons made here, and other codes get an
 * empty object.
 */
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import type { ToolbarContent, ToolCode } from './FunctionModule'
import { toolFor } from './toolFor'

/** What the toolbar shows for a code. A code that no tool serves shows nothing. */
export async function contentFor(code: ToolCode): Promise<ToolbarContent> {
  const tool = await toolFor(code)
  // A tool without getData falls through like a missing one, so its code can still reach the
  // animation buttons.
  if (tool?.getData) return tool.getData(code)
  return code === ConstToolType.MAP_PLOTTING_ANIMATION_ITEM ? animationButtons() : {}
}

function animationButtons(): ToolbarContent {
  const { COLLECTION_START, COLLECTION_PAUSE } = words().Map_Main_Menu
  const { icon_play, icon_pause } = getPublicAssets().common
  const start = { key: 'startFly', title: COLLECTION_START, image: icon_play, selectedImage: icon_play }
  const stop = { key: 'stop', title: COLLECTION_PAUSE, image: icon_pause, selectedImage: icon_pause }
  // The engine is called when a button is tapped, not while the content is built.
  return {
    data: [
      { ...start, action: () => OMap.animationPlay() },
      { ...stop, action: () => OMap.animationPause() },
    ],
    buttons: [ToolbarBtnType.END_ANIMATION],
  }
}
