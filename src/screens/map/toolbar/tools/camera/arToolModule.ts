/*
 * Lists what can be placed in the camera's picture, less on iOS what notOnIos names. The model
 * opens its page directly, while the others first go to the datum point and take their own key
 * along as the purpose. On both ways arHere is asked first, and a refusal leaves the toolbar as it
 * is.
 */
import { getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { platform } from '@/platform/platform'
import { FunctionModule, type ToolbarItem } from '../../FunctionModule'
import { openAtDatum, openInCamera } from './openInCamera'

/** Places films, pictures, web pages, texts and a model in the camera's picture. */
export const arToolModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_AR_TOOL,
    image: getThemeAssets().functionBar.icon_tool_tools,
    getData: () => ({ data: arToolData() }),
    action() {
      return this.open()
    },
  })

/**
 * Must match the `key` of the items letter by letter. Of the five items, arVideo and arImage
 * remain on iOS.
 */
const notOnIos = ['arCastModelOperate', 'arWebView', 'arText']

function arToolData(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getThemeAssets().ar.functiontoolbar
  const items: ToolbarItem[] = [
    {
      key: 'arCastModelOperate',
      title: texts.MAP_AR_AI_ASSISTANT_CAST_MODEL_OPERATE,
      image: icons.ar_sandtable,
      action: () => openInCamera('ARProjectModeView'),
    },
    {
      key: 'arVideo',
      title: texts.MAP_AR_VIDEO,
      image: icons.ar_video,
      action: () => openAtDatum('arVideo'),
    },
    {
      key: 'arImage',
      title: texts.MAP_AR_IMAGE,
      image: icons.ar_picture,
      action: () => openAtDatum('arImage'),
    },
    {
      key: 'arWebView',
      title: texts.MAP_AR_WEBVIEW,
      image: icons.ar_webpage,
      action: () => openAtDatum('arWebView'),
    },
    { key: 'arText', title: texts.MAP_AR_TEXT, image: icons.ar_text, action: () => openAtDatum('arText') },
  ]
  return platform.os === 'ios' ? items.filter(({ key }) => !notOnIos.includes(key)) : items
}
