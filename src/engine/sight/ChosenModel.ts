import type { FileService } from '@/platform/files/files'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { builtInLabels, labelsIn } from './labels'
import type { OwnModel } from './sight.worker'

/** Which model is in use. Both paths are empty for the one that comes with the application. */
export interface AiModelInfo {
  ModelType: 'ASSETS_FILE' | 'ABSOLUTE_FILE_PATH'
  ModelPath: string
  LabelPath: string
}

const builtIn: AiModelInfo = { ModelType: 'ASSETS_FILE', ModelPath: '', LabelPath: '' }

/** The model for one kind of looking: the built-in one, or one of the user's own. */
export class ChosenModel {
  info = builtIn
  language = 'EN'
  own: OwnModel | undefined
  #labels: string[] | undefined

  /** `name`: the record that outlives the application. */
  constructor(
    private readonly name: string,
    private readonly files: FileService,
    private readonly check: (own: OwnModel) => Promise<void>,
    private readonly records = browserKeyValueStore('device'),
  ) {}

  /** False when it doesn't load: then the last one stays in use. */
  async use(info: AiModelInfo): Promise<boolean> {
    if (!(await this.#take(info, this.check))) return false
    await this.records
      .set(this.name, info)
      .catch((error: unknown) => console.warn(`The chosen model will be forgotten: ${error}`))
    return true
  }

  /** The one that was in use when the application ended. Where its files are gone, the built-in one is. */
  async restore(): Promise<void> {
    const info = await this.records.get<AiModelInfo>(this.name).catch(() => undefined)
    // It was tried when it was chosen.
    if (info) await this.#take(info, async () => undefined)
  }

  /** Has the model in use look at something; the built-in one from then on where its file was deleted. */
  async look<Seen>(by: (own?: OwnModel) => Promise<Seen>): Promise<Seen> {
    const { own } = this
    try {
      return await by(own)
    } catch (error) {
      if (!own || (await this.files.exists(own.path))) throw error
      await this.use(builtIn)
      return by()
    }
  }

  async #take(info: AiModelInfo, check: (own: OwnModel) => Promise<void>): Promise<boolean> {
    if (info.ModelType === 'ASSETS_FILE') {
      this.own = undefined
      this.#labels = undefined
    } else
      try {
        const own = { path: info.ModelPath, file: await this.files.content(info.ModelPath) }
        const labels = labelsIn(await this.files.readText(info.LabelPath))
        await check(own)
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
