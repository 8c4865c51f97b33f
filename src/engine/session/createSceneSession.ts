import type { SceneDocument, SceneFault, SceneSession, SceneStage } from '../scene/types'

/** Ms for a screen to come up before a scene that waits for it gives up. */
const patience = 30_000

export function createSceneSession(): SceneSession {
  const documents = new Set<(document: SceneDocument | null) => void>()
  const stages = new Set<(stage: SceneStage | null) => void>()
  const faults = new Set<(fault: SceneFault) => void>()
  let document: SceneDocument | null = null
  let saved: SceneDocument | null = null
  let workspace = ''
  let opening = 0
  let stage: SceneStage | null = null
  let failure: Error | undefined

  const subscribe = <T>(listeners: Set<T>, listener: T) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  const show = () => {
    for (const listener of [...documents]) listener(document)
  }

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
      if (silent && saved) saved = before === saved ? document : next(saved)
      show()
    },
    replace(next, path = '') {
      document = next
      saved = next
      workspace = path
      opening++
      show()
    },
    markSaved(written, path = workspace) {
      saved = written
      workspace = path
    },
    onDocument: (listener) => subscribe(documents, listener),

    get stage() {
      return stage
    },
    setStage(next, reason) {
      stage = next
      failure = reason
      for (const listener of [...stages]) listener(stage)
    },
    shown() {
      if (stage) return Promise.resolve(stage)
      if (failure) return Promise.reject(failure)
      return new Promise((resolve, reject) => {
        const settle = () => {
          if (!stage && !failure) return
          stop()
          clearTimeout(timer)
          if (stage) resolve(stage)
          else reject(failure)
        }
        const stop = subscribe(stages, settle)
        const timer = setTimeout(() => {
          stop()
          reject(new Error('No screen shows the scene'))
        }, patience)
      })
    },
    onStage(listener) {
      if (stage) listener(stage)
      return subscribe(stages, listener)
    },
    fail(fault) {
      for (const listener of [...faults]) listener(fault)
    },
    onFault: (listener) => subscribe(faults, listener),
  }
  return session
}
