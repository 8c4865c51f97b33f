import { OScene } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { setAttributes, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { renamed, showOutcome, succeeds } from '@/utils/whyFailed'
import { forgetScene } from './openScene'

/** Saves the open scene; a new one once it has a name. False: it is as before. */
export async function saveScene(): Promise<boolean> {
  if (!GLOBAL.openWorkspace) return true
  return GLOBAL.sceneName ? told(OScene.save()) : saveNewScene()
}

async function told(saving: Promise<unknown>, wanted = ''): Promise<boolean> {
  const answered = saving.then((answer) => answer !== false)
  if (!(await succeeds(answered, words().Prompt.SAVE_FAILED))) return false
  showOutcome(words().Application.SCENE_SAVED, renamed(wanted, GLOBAL.sceneName ?? ''))
  return true
}

/** When that fails, the page stays open for another try. */
const saveNewScene = () =>
  new Promise<boolean>((resolve) => {
    const close = (isSaved: boolean) => {
      NavigationService.goBack('InputPage')
      resolve(isSaved)
    }
    NavigationService.navigate('InputPage', {
      headerTitle: words().Map_Setting.SCENE_NAME,
      value: words().Map_Label.SCENE,
      type: 'name',
      backcb: () => close(false),
      async cb(name: string) {
        const saving = OScene.saveAs(name).then((listed) => {
          GLOBAL.sceneName = listed
        })
        if (await told(saving, name)) close(true)
      },
    })
  })

export async function closeScene(): Promise<void> {
  if (GLOBAL.openWorkspace) await OScene.closeWorkspace().catch((error) => console.warn(String(error)))
  forgetScene()
}

/** Whether leaving it would lose marks or layers. */
export const isSceneChanged = () => OScene.sceneIsModified().catch(() => false)

/** Goes on with `next` once the open scene is saved or given up. Whoever cancels keeps it as it is. */
export async function askToSaveScene(next: () => unknown): Promise<void> {
  if (await isSceneChanged()) GLOBAL.SaveMapView?.setVisible(true, null, next)
  else await next()
}

let isLeaving = false

/** Closes the open scene and its screen, as it is. */
export async function leaveScene(): Promise<void> {
  if (isLeaving) return
  isLeaving = true
  GLOBAL.Loading?.setLoading(true, words().Prompt.CLOSING_3D)
  try {
    await closeScene()
    await store.dispatch(setAttributes([]))
  } finally {
    GLOBAL.Type = undefined
    GLOBAL.Loading?.setLoading(false)
    isLeaving = false
    NavigationService.goBack('Map3DStack')
  }
}
