/*
 * Lists the tools that recognise things in the camera's picture and starts the one that is tapped.
 * Classifying, parking and poses hand the camera to a page of their own through openWithCamera.
 * The two collecting tools stay with the map instead: they tell the detection view whether to
 * group objects, set the toolbar and then call switchAr.
 */
import { getThemeAssets } from '@/assets'
import { OAIDetectView } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { isMotionAllowed } from '@/platform/motion'
import { platform } from '@/platform/platform'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolbarItem } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { openWithCamera } from './openInCamera'
import { chooseTaggingTarget, hasTaggingLayer } from './taggingTarget'

/** Recognises what the camera sees. */
export const aiModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_AR_AI_ASSISTANT,
    image: getThemeAssets().functionBar.icon_tool_ar_analysis,
    getData: () => ({ data: aiData(), buttons: [] }),
    actions: {
      // Hides the view that collectTargets has shown.
      close() {
        GLOBAL.AIDETECTCHANGE?.setVisible(false)
        return false
      },
    },
    action() {
      return this.open()
    },
  })

function aiData(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getThemeAssets().ar.functiontoolbar
  const poses: ToolbarItem = {
    key: 'poseEstimation',
    title: texts.MAP_AI_POSE_ESTIMATION,
    image: icons.ar_bodyposture,
    action: () => openWithCamera('AIPoseEstimationView'),
  }
  // Four entries on iOS; elsewhere the poses follow as the fifth.
  return [
    {
      key: 'aiClassify',
      title: texts.MAP_AR_AI_ASSISTANT_CLASSIFY,
      image: icons.rightbar_ai_classify_light,
      // The argument is worked out first, so the layer for the marks is settled before
      // openWithCamera hides the toolbar.
      action: async () => openWithCamera('ClassifyView', await chooseTaggingTarget()),
    },
    {
      key: 'aiDetect',
      title: texts.MAP_AR_AI_ASSISTANT_TARGET_COLLECT,
      image: icons.rightbar_ai_collect_light,
      action: collectTargets,
    },
    {
      key: 'polymerizeCollect',
      title: texts.MAP_AR_AI_ASSISTANT_AGGREGATE_COLLECT,
      image: icons.rightbar_ai_aggregate_collect_light,
      action: collectGroups,
    },
    {
      key: 'illegallyParkCollect',
      title: texts.MAP_AR_AI_ASSISTANT_VIOLATION_COLLECT,
      image: icons.rightbar_ai_violation_light,
      action: watchParking,
    },
    ...(platform.os === 'ios' ? [] : [poses]),
  ]
}

/** Each object in the camera's picture can be tapped, and is put on the map. */
export async function collectTargets(): Promise<void> {
  // Nothing may come before it in the tap: on iPhones it tells where things stand.
  void isMotionAllowed().catch(() => false)
  // Goes on without the answer about motion, which is asked for above but not waited for. From
  // here on the tap's own turn is over.
  await chooseTaggingTarget()
  // collectGroups sets the same switch to true, so it has to be put back before the view is shown.
  await OAIDetectView.setIsPolymerize!(false)
  const { setToolbarVisible, switchAr } = ToolbarDispatcher.getParams()
  // No items and no height: the bar consists of its buttons, with two placeholders ahead of the
  // settings.
  await setToolbarVisible?.(true, ConstToolType.AIDETECT, {
    isFullScreen: false,
    height: 0,
    data: [],
    buttons: [
      ToolbarBtnType.PLACEHOLDER,
      ToolbarBtnType.PLACEHOLDER,
      {
        type: ToolbarBtnType.SETTIING,
        title: words().Prompt.CHOOSE_CLASSIFY_MODEL,
        image: getThemeAssets().ar.toolbar.ai_setting,
        action: () => NavigationService.navigate('AIDetecSettingsView'),
      },
    ],
  })
  // The view is shown once the bar stands, and the camera is switched on last.
  GLOBAL.AIDETECTCHANGE?.setVisible(true)
  await switchAr?.(true)
}

/** Objects that stand together count as one. */
async function collectGroups(): Promise<void> {
  // Set before the camera starts, so that grouping holds from the first picture.
  await OAIDetectView.setIsPolymerize!(true)
  const { setToolbarVisible, switchAr } = ToolbarDispatcher.getParams()
  await setToolbarVisible?.(false)
  await switchAr?.(true)
}

async function watchParking(): Promise<void> {
  // The question comes first because chooseTaggingTarget would make the usual marks itself if they
  // were missing. Without any layer of marks the user is told so and is taken to the layer
  // manager.
  if (await hasTaggingLayer()) return openWithCamera('IllegallyParkView', await chooseTaggingTarget())
  Toast.show(words().Prompt.PLEASE_NEW_PLOT_LAYER)
  await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
  NavigationService.navigate('LayerManager')
}
