/*
 * Builds the table of text effects, each of which acts on the current layer.
 */
import { getToolAssets } from '@/assets'
import { OCartography } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { store } from '@/store'
import type { ToolbarItem } from '../../FunctionModule'

/**
 * Each code goes to the engine as it is and also finds its words and picture: BOLD leads to
 * STYLE_BOLD and `bold`.
 */
const effects = ['BOLD', 'ITALIC', 'UNDERLINE', 'STRIKEOUT', 'SHADOW', 'OUTLINE'] as const

/** Effects of a text. A second tap takes one away again. */
export const fontTable = (): ToolbarItem[] =>
  effects.map((effect) => ({
    key: effect,
    title: words().Map_Main_Menu[`STYLE_${effect}`],
    image: getToolAssets().font[effect.toLowerCase() as Lowercase<typeof effect>],
    // The layer is read at the tap, not when the table is built.
    action: () => OCartography.setTextFontOfLayer(effect, store.getState().layers.currentLayer.name ?? ''),
  }))
