import type { FileService } from '@/platform/files/files'
import { builtInLabels, labelsIn } from './labels'
import type { OwnModel } from './sight.worker'

/** Which model is in use. Both paths are empty for the one that comes with the application. */
export interface AiModelInfo {
  ModelType: 'ASSETS_FILE' | 'ABSOLUTE_FILE_PATH'
  ModelPath: string
  LabelPath: string
}

/** The model for one kind of looking: the built-in one, or one of the user's own. */
export class ChosenModel {
  info: AiModelInfo = { ModelType: 'ASSETS_FILE', ModelPath: '', LabelPath: '' }
  language = 'EN'
  own: OwnModel | undefined
  #labels: string[] | undefined

  constructor(
    private readonly files: FileService,
    private readonly check: (own: OwnModel) => Promise<void>,
  ) {}

  /** False when it doesn't load: then the last one stays in use. */
  async use(info: AiModelInfo): Promise<boolean> {
    if (info.ModelType === 'ASSETS_FILE') {
      this.own = undefined
      this.#labels = undefined
    } else
      try {
        const own = { path: info.ModelPath, file: await this.files.content(info.ModelPath) }
        const labels = labelsIn(await this.files.readText(info.LabelPath))
        await this.check(own)
        this.own = own
        this.#labels = labels
      } catch (error) {
        console.warn(`${info.ModelPath} can't be used: ${error}`)
        return false
      }
    this.info = info
    return true
  }

  /** In the user's language, where the model comes with the application. */
  nameOf(label: number): string {
    return (this.#labels ?? builtInLabels(this.language))[label] ?? String(label + 1)
  }
}
