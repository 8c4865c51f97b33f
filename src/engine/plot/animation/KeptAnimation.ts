import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { createQueue } from '@/platform/queue'
import type { Session } from '../../session'
import { animationText, nodesFrom } from './animationFile'
import type { AnimationNode } from './types'

export type AnimationFiles = Pick<FileService, 'write' | 'readText' | 'exists' | 'remove'>

/** Keeps an animation that nobody has saved yet beside the saved ones of its map, for whoever opens the map again. */
export class KeptAnimation {
  readonly #session: Session
  readonly #files: AnimationFiles
  readonly #inTurn = createQueue()

  constructor(session: Session, files: AnimationFiles) {
    this.#session = session
    this.#files = files
  }

  /** Without nodes there is nothing to keep. */
  keep(nodes: readonly AnimationNode[]): void {
    const file = this.#file
    if (!file) return
    this.#inTurn(() =>
      nodes.length > 0 ? this.#files.write(file, animationText(nodes)) : this.#files.remove(file),
    ).catch((error: unknown) => console.error('The unsaved animation could not be kept', error))
  }

  /** What was kept for the open map. */
  read(): Promise<AnimationNode[]> {
    const file = this.#file
    return this.#inTurn(async () =>
      file && (await this.#files.exists(file)) ? nodesFrom(await this.#files.readText(file)) : [],
    ).catch((error: unknown) => {
      console.error('The unsaved animation could not be read', error)
      return []
    })
  }

  /** Empty for a map that has no file yet. */
  get #file(): string {
    const { mapPath, account } = this.#session
    const map = lastName(mapPath).replace(/\.xml$/i, '')
    return map && `${account}/Data/Animation/${map}/unsaved/animation.json`
  }
}
