import type { FileService } from '@/platform/files/files'
import { isInside } from '@/platform/files/path'
import { createQueue } from '@/platform/queue'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import type { DeviceSession } from '../session'
import { users } from '../workspace/usersFolder'
import { builtInLabels, labelsIn } from './labels'
import type { OwnModel } from './sight.worker'

/** Which model is in use. Both paths are empty for the one that comes with the application. */
export interface AiModelInfo {
  ModelType: 'ASSETS_FILE' | 'ABSOLUTE_FILE_PATH'
  ModelPath: string
  LabelPath: string
}

const builtIn: AiModelInfo = { ModelType: 'ASSETS_FILE', ModelPath: '', LabelPath: '' }

/** The model for one kind of looking: the built-in one, or one that the account at work has chosen. */
export class ChosenModel {
  language = 'EN'
  own: OwnModel | undefined
  #info = builtIn
  #labels: string[] | undefined
  /** Whose choice is in use. */
  #account = ''
  readonly #inTurn = createQueue()

  /** `name`: the records that outlive the application, one for each account. */
  constructor(
    private readonly name: string,
    private readonly session: Pick<DeviceSession, 'account'>,
    private readonly files: FileService,
    private readonly check: (own: OwnModel) => Promise<void>,
    private readonly records = browserKeyValueStore('device'),
  ) {}

  /** False when it doesn't load: then the last one stays in use. */
  use(info: AiModelInfo, account = this.session.account): Promise<boolean> {
    return this.#inTurn(async () => {
      await this.#follow(account)
      if (!(await this.#take(info, this.check))) return false
      await this.#keep(new Map([[this.#recordOf(account), info]]))
      return true
    })
  }

  inUse(): Promise<AiModelInfo> {
    return this.#inTurn(async () => {
      await this.#follow(this.session.account)
      return this.#info
    })
  }

  /** Has the model in use look at something; the built-in one from then on where its file was deleted. */
  async look<Seen>(by: (own?: OwnModel) => Promise<Seen>): Promise<Seen> {
    await this.inUse()
    const { own } = this
    const account = this.#account
    try {
      return await by(own)
    } catch (error) {
      if (!own || (await this.files.exists(own.path))) throw error
      await this.use(builtIn, account)
      return by()
    }
  }

  /** Takes what this account has chosen. Where that is nothing, or its files are gone, the built-in one is in use. */
  async #follow(account: string): Promise<void> {
    if (account === this.#account) return
    this.#account = account
    const info = await this.#choiceOf(account).catch(() => undefined)
    // It was tried when it was chosen.
    const untried = async () => undefined
    if (!info || !(await this.#take(info, untried))) await this.#take(builtIn, untried)
  }

  async #choiceOf(account: string): Promise<AiModelInfo | undefined> {
    const chosen = await this.records.get<AiModelInfo>(this.#recordOf(account))
    if (chosen) return chosen
    // Earlier versions kept one choice for all. It is theirs in whose folder the model lies; of a model that lies there
    // for everybody, theirs who come first.
    const shared = await this.records.get<AiModelInfo>(this.name)
    if (!shared || (isInside(shared.ModelPath, users) && !isInside(shared.ModelPath, account)))
      return undefined
    await this.#keep(
      new Map([
        [this.#recordOf(account), shared],
        [this.name, undefined],
      ]),
    )
    return shared
  }

  #recordOf(account: string): string {
    return `${this.name} of ${account}`
  }

  async #keep(choices: ReadonlyMap<string, AiModelInfo | undefined>): Promise<void> {
    await this.records
      .setAll(choices)
      .catch((error: unknown) => console.warn(`The chosen model will be forgotten: ${error}`))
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
    this.#info = info
    return true
  }

  /** In the user's language, where the model comes with the application. */
  nameOf(label: number): string {
    return (this.#labels ?? builtInLabels(this.language))[label] ?? String(label + 1)
  }
}
