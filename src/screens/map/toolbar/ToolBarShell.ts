import { Action, OMap } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { Const } from '@/constants/Const'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import type { ToolbarType } from '@/constants/ToolbarType'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { inTurn } from '@/platform/inTurn'
import { createListeners } from '@/platform/listeners'
import { GLOBAL } from '@/utils/GLOBAL'
import { tellFailure } from '@/utils/whyFailed'
import type { MapScreen } from '../MapScreen'
import { besideTap } from './besideTap'
import { contentFor } from './contentFor'
import type { BoxSize, ToolbarChanges, ToolbarContent, ToolCode, ToolHooks } from './FunctionModule'
import { ToolbarDispatcher } from './ToolbarDispatcher'
import { toolFor } from './toolFor'
import { toolNamed } from './toolNamed'

/** What the toolbar is opened with. All that is missing is asked of the tool behind the code, or takes its usual value. */
export interface ToolbarVisibleParams extends ToolbarContent, BoxSize {
  containerType?: ToolbarType
  /** The map is dimmed, and a tap on it ends the tool; so it is unless this is false. */
  isFullScreen?: boolean
  isTouchProgress?: boolean
  showMenuDialog?: boolean
  selectKey?: string
  selectName?: string | readonly string[]
  themeType?: string
  touchType?: TouchType
  /** Makes the tool behind a new code the current one. */
  resetToolModuleData?: boolean
  /** Runs once the toolbar has moved. */
  cb?(): void
}

export interface ToolbarState extends ToolbarChanges {
  /** It has slid in. */
  isShow: boolean
  /** Of the unfolded box. */
  height: number
  /** Of the box as it is now: 0 when it is folded. */
  boxHeight: number
  column: number
  row: number
  /** In ms. */
  animationTime: number
}

/** What tools may ask of the toolbar. */
export interface ToolbarOperations {
  /** The code that it is open for; empty when it is closed. */
  type: ToolCode
  setToolbarVisible: ToolBarShell['setVisible']
  setLastState: ToolBarShell['setLastState']
  showMenuBox: ToolBarShell['showMenuBox']
  mapMoveToCurrent: ToolBarShell['mapMoveToCurrent']
  /** Another tool. Tools ask for it here, so that they needn't know each other. */
  toolNamed: typeof toolNamed
  toolFor: typeof toolFor
  contentFor: typeof contentFor
  contentView: { changeHeight(size: number | BoxSize): void }
}

const closed = {
  type: '',
  data: [],
  buttons: [],
  customView: undefined,
  isTouchProgress: false,
  showMenuDialog: false,
} as const

const initial: ToolbarState = {
  ...closed,
  containerType: 'table',
  isFullScreen: true,
  selectKey: '',
  selectName: '',
  themeType: '',
  isShow: false,
  height: 0,
  boxHeight: 0,
  column: 4,
  row: -1,
  animationTime: Const.ANIMATED_DURATION,
}

/** Where the map is shown when the device doesn't know where it is. */
const fallback = { x: 116.21, y: 39.42 }
const closeUp = 0.000006063555655685958

const keepsMenu = /MAP_MARKS_TAGGING_(EDIT|STYLE)/

/** The toolbar of one map: what it shows, and how it deals with the current tool. The view only draws `state`. */
export class ToolBarShell {
  state: ToolbarState = initial
  /** As somebody has noted it, to come back to. */
  lastState: ToolbarState = initial
  readonly #listeners = createListeners()
  readonly #pending = new Set<string>()
  #screen: Partial<MapScreen> = {}
  /** Counts what opens and closes it. What was asked for first and comes last must not win. */
  #turn = 0

  readonly subscribe = this.#listeners.add

  setState(changes: Partial<ToolbarState>): void {
    this.state = { ...this.state, ...changes }
    this.#publish()
    this.#listeners.tell()
  }

  /** The screen that the toolbar is on. */
  attach(screen: Partial<MapScreen>): void {
    this.#screen = screen
    this.#publish()
  }

  #publish(): void {
    ToolbarDispatcher.setParams({
      ...this.#screen,
      type: this.state.type,
      setToolbarVisible: this.setVisible,
      setLastState: this.setLastState,
      showMenuBox: this.showMenuBox,
      mapMoveToCurrent: this.mapMoveToCurrent,
      toolNamed,
      toolFor,
      contentFor,
      contentView: { changeHeight: this.changeHeight },
    })
  }

  getState() {
    const { type, containerType, isFullScreen, isShow } = this.state
    return { type, containerType, isFullScreen, isShow }
  }

  /** Opens the toolbar for a code, changes it or hides it. */
  readonly setVisible = async (
    show: boolean,
    type: ToolCode = '',
    params: ToolbarVisibleParams = {},
  ): Promise<void> => {
    const turn = ++this.#turn
    GLOBAL.TouchType = params.touchType ?? (show ? TouchType.NULL : TouchType.NORMAL)
    if (!show) {
      this.#hide()
      return this.#follow(params.cb)
    }
    GLOBAL.bubblePane?.reset()
    if (!this.state.isShow) void OMap.noteMap()
    const content = await this.#contentFor(type, params)
    if (turn !== this.#turn) return
    const containerType = params.containerType ?? 'table'
    const data = content.data ?? []
    const size = ToolbarDispatcher.getToolbarSize(containerType, { data })
    const height = params.height ?? size.height ?? this.state.height
    this.setState({
      type,
      containerType,
      data,
      buttons: content.buttons ?? [],
      customView: content.customView,
      isFullScreen: params.isFullScreen ?? true,
      isTouchProgress: params.isTouchProgress ?? false,
      showMenuDialog: params.showMenuDialog ?? false,
      selectKey: params.selectKey ?? '',
      selectName: params.selectName ?? '',
      themeType: params.themeType ?? this.state.themeType,
      isShow: true,
      height,
      boxHeight: height,
      column: size.column ?? -1,
      row: size.row ?? -1,
      animationTime: size.animationTime ?? Const.ANIMATED_DURATION,
    })
    this.#follow(params.cb)
  }

  async #contentFor(type: ToolCode, params: ToolbarVisibleParams): Promise<ToolbarContent> {
    const { data, buttons, customView } = params
    const isNew = type !== this.state.type
    const found = data && buttons ? undefined : await contentFor(type)
    if (isNew && params.resetToolModuleData) await ToolbarDispatcher.setToolBarData(type)
    return {
      data: data ?? found?.data,
      buttons: buttons ?? found?.buttons,
      customView: customView ?? found?.customView,
    }
  }

  #follow(next?: () => void): void {
    if (next) setTimeout(next, Const.ANIMATED_DURATION_2)
  }

  #hide(): void {
    this.#pending.clear()
    this.#screen.existFullMap?.()
    this.setState({ ...closed, selectKey: '', selectName: '', themeType: '', isShow: false, height: 0 })
  }

  /** Hides the toolbar and gives the map back to the fingers. The tool isn't told: `cancel` does that. */
  readonly close = (): void => {
    this.#turn++
    this.#hide()
    GLOBAL.TouchType = TouchType.NORMAL
    void OMap.setAction(Action.PAN)
  }

  /** The tool asks what becomes of its work, and ends with the answer. */
  #isAsking = false

  /** Ends the tool as its Cancel button does: the back key and leaving the map come here, too. */
  readonly cancel = (): Promise<void> =>
    this.#once('close', async () => {
      const { close, commit } = this.#hooks
      const isTried = !commit && this.state.buttons.includes(ToolbarBtnType.TOOLBAR_COMMIT)
      let answer: unknown = false
      try {
        if (close) answer = await close(this.state.type)
        if (isTried && answer === false) await OMap.giveMapBack()
      } catch (error) {
        // Nobody is held in a tool that can't clean up.
        console.error(`The tool ${this.state.type} didn't end cleanly: ${error}`)
      }
      this.#isAsking = answer === 'asks'
      if (this.#isAsking) return
      if (answer === false) this.close()
      GLOBAL.TouchType = TouchType.NORMAL
    })

  /** Ends the tool however many steps it is deep. Call it before the map goes; after false, the map has to stay. */
  readonly end = async (): Promise<boolean> => {
    for (let step = 0; this.state.isShow && step < 5; step++) {
      await this.cancel()
      if (this.#isAsking) return false
    }
    if (this.state.isShow) this.close()
    return true
  }

  readonly commit = (): Promise<void> =>
    this.#once('commit', async () => {
      const { commit } = this.#hooks
      if (commit && (await commit(this.state.type)) !== false) return
      this.close()
      ToolbarDispatcher.setData()
    })

  readonly back = (type: ToolCode = this.state.type): Promise<void> =>
    this.#once('back', () => this.#hooks.toolbarBack?.(type))

  /** Runs what a tool's own button asks for. A tool that can't begin gives the map its buttons back, and the user hears why. */
  readonly begin = async (work: () => unknown): Promise<void> => {
    try {
      await inTurn.press(work)
    } catch (error) {
      if (await this.end()) this.close()
      tellFailure(words().Prompt.EDIT_FAILED, error)
    }
  }

  /** The last button, and how often the map had been tapped before. */
  #lastTap = ''
  #tapCount = 0

  /**
   * Runs what a tap asks for. When it fails, the tool stays open and the user hears of it. The same tap again does
   * nothing while that lasts, unless something else was touched in between: then there is another object to submit.
   * Taps on the map that come meanwhile are for whatever the work leads to.
   */
  readonly tap = (key: string, work: () => unknown): Promise<void> => {
    const tap = `${this.state.type} ${key} ${inTurn.taps}`
    if (tap !== this.#lastTap) this.#tapCount++
    this.#lastTap = tap
    return this.#once(`tap ${this.#tapCount}`, async () => {
      GLOBAL.OverlayView?.letThrough(true)
      await inTurn.press(work).finally(() => GLOBAL.OverlayView?.letThrough(false))
    })
  }

  async #once(key: string, work: () => unknown): Promise<void> {
    if (this.#pending.has(key)) return
    this.#pending.add(key)
    try {
      await work()
    } catch (error) {
      tellFailure(words().Prompt.EDIT_FAILED, error)
    } finally {
      this.#pending.delete(key)
    }
  }

  get #hooks(): ToolHooks {
    return ToolbarDispatcher.getData().actions ?? {}
  }

  readonly menu = ({ type = this.state.type, selectKey = this.state.selectKey } = {}): Promise<void> =>
    this.#once('menu', () =>
      this.#hooks.menu?.(type, selectKey, {
        showBox: () => this.changeHeight(this.state.showMenuDialog ? this.state.height : 0),
        setData: (changes = {}) => this.setState(changes),
      }),
    )

  readonly showMenuBox = ({ type = this.state.type, selectKey = this.state.selectKey } = {}): Promise<void> =>
    this.#once('showMenuBox', async () => {
      const { showMenuBox, getTouchProgressInfo } = this.#hooks
      if (showMenuBox)
        return showMenuBox(type, selectKey, {
          showBox: ({ height = this.state.height, ...changes } = {}) => {
            this.setState(changes)
            this.#toggleBox(height)
          },
          setData: (changes = {}) => this.setState(changes),
        })
      if (await getTouchProgressInfo?.(selectKey)) {
        const isTouchProgress = !this.state.isTouchProgress
        return this.setState({ isTouchProgress, isFullScreen: isTouchProgress, showMenuDialog: false })
      }
      this.setState({ showMenuDialog: false, isFullScreen: false })
      this.#toggleBox()
    })

  #toggleBox(height = this.state.height): void {
    this.changeHeight(this.state.boxHeight > 0 ? 0 : height)
  }

  /** Folds the box or unfolds it. With `full` the map is dimmed while it is open. */
  readonly showBox = (full = false): void => {
    if (full) this.setState({ isFullScreen: this.state.boxHeight === 0 })
    else this.#swapMenu()
    this.#toggleBox()
  }

  /**
   * In the map editor a folded box has no menu: its button goes, and comes back with the box. Marks keep theirs, and so
   * does a row that has no button to unfold the box.
   */
  #swapMenu(): void {
    const { type, buttons } = this.state
    const { FLEX, MENU, PLACEHOLDER } = ToolbarBtnType
    if (GLOBAL.Type !== ChunkType.MAP_EDIT || !buttons.includes(FLEX) || keepsMenu.test(String(type))) return
    const [now, next] = this.getBoxShow() ? [MENU, PLACEHOLDER] : [PLACEHOLDER, MENU]
    this.setState({ buttons: buttons.map((button) => (button === now ? next : button)) })
  }

  readonly getBoxShow = () => this.state.boxHeight > 0

  readonly changeHeight = (size: number | BoxSize): void => {
    const { height, column, row, animationTime } =
      typeof size === 'number' ? ({ height: size } as BoxSize) : size
    this.setState({
      boxHeight: height ?? this.state.boxHeight,
      column: column ?? this.state.column,
      row: row ?? this.state.row,
      animationTime: animationTime ?? Const.ANIMATED_DURATION,
    })
  }

  /** The device was turned: the content has another shape now. A folded box stays folded. */
  readonly turn = (): void => {
    const { containerType, data, boxHeight, isShow } = this.state
    if (!isShow) return
    const { height = 0, column, row } = ToolbarDispatcher.getToolbarSize(containerType, { data })
    this.setState({ height })
    this.changeHeight({ height: boxHeight && height, column, row, animationTime: 0 })
  }

  /** The map is dimmed only behind a panel from which something is to be chosen. */
  get isDimmed(): boolean {
    const { isShow, isFullScreen, isTouchProgress, showMenuDialog } = this.state
    return isShow && isFullScreen && !isTouchProgress && !showMenuDialog
  }

  /** A tap on the dimmed map. */
  readonly overlayOnPress = (): Promise<void> =>
    this.#once('overlay', async () => {
      const what = besideTap(this.state.type)
      // The tool may be on its way to a bar that lets fingers through to the map.
      const isBusy = this.#pending.size > 1
      if (!this.isDimmed || isBusy || what === 'ignored') return
      GLOBAL.TouchType = TouchType.NORMAL
      const hook = this.#hooks.overlayOnPress
      const isDone = (await hook?.()) === true
      if (isDone || what === 'stays') return
      if (what === 'folds') {
        this.setState({ isFullScreen: false })
        this.changeHeight(0)
      } else if (hook) await this.setVisible(false)
      else await this.end()
    })

  readonly mapMoveToCurrent = async (): Promise<void> => {
    const isThere = await OMap.moveToCurrent().catch(() => false)
    await Promise.all([!isThere && OMap.moveToPoint(fallback), OMap.setScale(closeUp)])
  }

  readonly showFullMap = () => this.#screen.showFullMap?.(true)
  readonly existFullMap = () => this.#screen.existFullMap?.()
  readonly switchAr = (on?: boolean) => this.#screen.switchAr?.(on)
  readonly removeAIDetect = (gone: boolean) => this.#screen.removeAIDetect?.(gone)
  readonly getToolbarModule = () => ToolbarDispatcher
  readonly setLastState = () => {
    this.lastState = { ...this.state }
  }
  /** Dims the map while a panel waits for an answer. */
  readonly updateOverlayView = () => GLOBAL.OverlayView?.setVisible(this.isDimmed)
}
