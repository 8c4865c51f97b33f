/*
 * Keeps the open scene, the document last saved and the stage that shows the scene, and tells
 * listeners when the document or the stage changes. The scene counts as modified while the
 * document and the saved one are two different objects, whatever they contain. Document and stage
 * come independently, so shown waits until setStage brings a stage or a reason for its absence.
 */
import { createListeners } from '@/platform/listeners'
import type { SceneDocument, SceneFault, SceneSession, SceneStage } from '../scene/types'

/** Ms for a screen to come up before a scene that waits for it gives up. */
const timeLimit = 30_000

export function createSceneSession(): SceneSession {
  // One of them may change the scene itself: the others then hear what it has become.
  const documents = createListeners('the open scene')
  const stages = createListeners('what shows the scene')
  const faults = createListeners<SceneFault>('faults of the scene')
  let document: SceneDocument | null = null
  let saved: SceneDocument | null = null
  let workspace = ''
  let opening = 0
  let stage: SceneStage | null = null
  let failure: Error | undefined

  const session: SceneSession = {
    get document() {
      return document
    },
    get saved() {
      return saved
    },
    get workspace() {
      return workspace
    },
    get modified() {
      return document !== saved
    },
    get opening() {
      return opening
    },
    change(next, { silent = false } = {}) {
      if (!document) throw new Error('No scene is open')
      const before = document
      document = next(before)
      if (document === before) return
      // The saved document takes the silent change too, or the scene would turn modified. Where
      // both are one object the result is shared, since running next twice could give two objects
      // that no longer compare as the same.
      if (silent && saved) saved = before === saved ? document : next(saved)
      documents.tell()
    },
    replace(next, path = '') {
      document = next
      saved = next
      workspace = path
      opening++
      documents.tell()
    },
    markSaved(written, path = workspace) {
      saved = written
      workspace = path
    },
    onDocument: (listener) => documents.add(() => listener(document)),

    get stage() {
      return stage
    },
    setStage(next, reason) {
      stage = next
      failure = reason
      stages.tell()
    },
    shown() {
      if (stage) return Promise.resolve(stage)
      if (failure) return Promise.reject(failure)
      return new Promise((resolve, reject) => {
        // A call of setStage with neither stage nor reason leaves the promise waiting; the first
        // of either ends both the listening and the timer.
        const settle = () => {
          if (!stage && !failure) return
          stop()
          clearTimeout(timer)
          if (stage) resolve(stage)
          else reject(failure)
        }
        const stop = stages.add(settle)
        const timer = setTimeout(() => {
          stop()
          reject(new Error('No screen shows the scene'))
        }, timeLimit)
      })
    },
    onStage(listener) {
      if (stage) listener(stage)
      return stages.add(() => listener(stage))
    },
    fail: faults.tell,
    onFault: faults.add,
  }
  return session
}
