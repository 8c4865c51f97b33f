/*
 * Builds the toolbar items for the font styles of a text mark, from rows that pair the engine's
 * font name with a title and a picture.
 */
import { getToolAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { ToolbarItem } from '../../FunctionModule'
import { markNotes } from './markNotes'

const fonts = [
  ['BOLD', 'STYLE_BOLD', 'bold'],
  ['ITALIC', 'STYLE_ITALIC', 'italic'],
  ['UNDERLINE', 'STYLE_UNDERLINE', 'underline'],
  ['STRIKEOUT', 'STYLE_STRIKEOUT', 'strikeout'],
  ['SHADOW', 'STYLE_SHADOW', 'shadow'],
  ['OUTLINE', 'STYLE_OUTLINE', 'outline'],
] as const

/** Each switches one kind of font of the text on or off. */
export const fontItems = (): ToolbarItem[] =>
  fonts.map(([font, title, image]) => ({
    key: font,
    title: words().Map_Main_Menu[title],
    image: getToolAssets().font[image],
    size: 'large',
    action() {
      // Read at the tap, not when the items are built, so the mark selected last is changed.
      // Without one, nothing happens.
      const { mark } = markNotes
      return mark && OMap.setTaggingTextFont(font, mark.layerInfo.path, mark.id)
    },
  }))
