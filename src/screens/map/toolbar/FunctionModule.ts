import type { ReactNode } from 'react'
import type { ImageSourcePropType } from 'react-native'
import type { SelectionHandlers } from '@/bridge/EngineBridge'
import type { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import type { ToolbarType } from '@/constants/ToolbarType'
import type { ToolbarListSection, ToolbarRow } from './list/section'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** What the toolbar is open for: a code of `ConstToolType`; while features are collected, the engine's collector type. */
export type ToolCode = string | number

/** One button of a table. */
export interface ToolbarItem {
  /** Tells it from the others of its tool. */
  key: string
  title?: string
  image?: ImageSourcePropType
  selectedImage?: ImageSourcePropType
  /** Why it can do nothing now: it is dim, and a tap says this. */
  disable?: string
  background?: string
  /** It says what the next tap on the map means. */
  selected?: boolean
  size?: 'large'
  action?(item: ToolbarItem): unknown
}

/** A colour to choose, alone or with a text on it. */
export type ColorItem = string | { key: string; text?: string; action?(item: unknown): unknown }

/** One choice of a picker; its children fill the second wheel. */
export interface PickerItem {
  key: string
  value: string
  children?: readonly { key: string; value: string }[]
}

/** What the box shows: it depends on the kind of container. */
export type ToolbarData =
  readonly ToolbarItem[] | readonly ToolbarListSection[] | readonly ColorItem[] | readonly PickerItem[]

/** A button below the box: a known key, or one of the tool's own. The title is read out and never drawn. */
export type ToolbarButton =
  | ToolbarBtnType
  | {
      type: string
      title?: string
      image?: ImageSourcePropType
      action?(type: ToolCode): unknown
    }

export interface ToolbarContent {
  data?: ToolbarData
  buttons?: readonly ToolbarButton[]
  /** Drawn in place of the usual content. */
  customView?: () => ReactNode
}

/** An entry of the menu from which the parameter to change is dragged. */
export interface ToolbarMenuItem {
  /** The text shown. */
  key: string
  /** Stays the same in every language. */
  selectKey: string
  selectName?: string
  action(item: ToolbarMenuItem): unknown
}

/** The number that the slider over the map changes. */
export interface TouchProgressInfo {
  value: number
  /** Lowest and highest value. */
  range: readonly [number, number]
  /** The text beside the value. */
  title: string
  unit?: string
  step?: number
}

export interface BoxSize {
  /** Of the box above the buttons; when the device lies across, its width beside them. */
  height?: number
  column?: number
  row?: number
  /** In ms. */
  animationTime?: number
}

export interface BoxSizeOptions {
  data?: readonly unknown[]
  height?: number
  column?: number
  row?: number
}

/** What a hook can do with the toolbar that asked it. */
export interface MenuCallbacks {
  /** Folds the box or unfolds it, to a height of its own if one is given. */
  showBox(changes?: { height?: number } & Partial<ToolbarChanges>): void
  setData(changes?: Partial<ToolbarChanges>): void
}

/** What a tool may change in the open toolbar without opening it anew. */
export interface ToolbarChanges {
  type: ToolCode
  containerType: ToolbarType
  isFullScreen: boolean
  data: ToolbarData
  buttons: readonly ToolbarButton[]
  customView: (() => ReactNode) | undefined
  isTouchProgress: boolean
  showMenuDialog: boolean
  selectKey: string
  selectName: string | readonly string[]
  themeType: string
}

export interface ListTap {
  item: ToolbarRow
  index: number
  section: ToolbarListSection
  /** Title of a section → names of its chosen rows; only in a list of many choices. */
  selectList?: SelectList
  /** Marks the row with this expression as the chosen one. */
  refreshList(expression: string): void
}

export type SelectList = Readonly<Record<string, readonly string[]>>

/**
 * What the toolbar, its contents and the map tell the current tool. All are optional. Whatever one throws, the tool
 * stays open and the user is told that it failed.
 */
export interface ToolHooks extends Partial<SelectionHandlers> {
  /**
   * The tool's work is to be kept. False closes the toolbar, and so does a tool without this hook: all that it changes
   * shows on the map at once, and beside a Commit button Cancel gives the map back as the tool has found it.
   */
  commit?(type: ToolCode): unknown
  /**
   * The tool ends and leaves nothing behind: by Cancel, by the back key, by a tap beside a full-screen panel, or
   * because the map is left. False closes the toolbar, and so does a tool without this hook. A tool that answers
   * "asks" goes on until the user has said what becomes of unsaved work.
   */
  close?(type: ToolCode): unknown
  menu?(type: ToolCode, selectKey: string, callbacks: MenuCallbacks): unknown
  showMenuBox?(type: ToolCode, selectKey: string, callbacks: MenuCallbacks): unknown
  toolbarBack?(type: ToolCode): unknown
  /** A tap on the map at a point of the screen, while the tool waits for a place. */
  mapTouched?(point: { x: number; y: number }): unknown
  /** The user is back from a page about what is selected: fingers select again. */
  select?(type: ToolCode): unknown
  /** A tap on the dimmed map. True: that was all, the toolbar stays as the tool has left it. */
  overlayOnPress?(): unknown
  /** Takes the taps on items of a table in place of their own `action`. */
  tableAction?(item: ToolbarItem | ChosenColor): unknown
  colorAction?(color: ChosenColor): unknown
  pickerConfirm?(choice: PickerChoice): unknown
  pickerCancel?(): unknown
  listAction?(type: ToolCode, tap: ListTap): unknown
  listSelectableAction?(change: { selectList: SelectList }): unknown
  headerAction?(type: ToolCode, section: ToolbarListSection): unknown
  refreshModels?(value: string): readonly ToolbarListSection[]
  /**
   * A symbol, a kind of a template or a plot symbol was picked and is the current one in the store. Drawing with it
   * begins by hand; a symbol that can't be drawn has no collector type.
   */
  showCollection?(type: number | undefined, plot?: { libId: number; symbolCode: number }): unknown
  /** A collection template was chosen. */
  openTemplate?(type: ToolCode): unknown
  /** The id of the symbol or the colour that is in use now, for the panel that offers others. */
  getChosen?(type: ToolCode): Chosen | Promise<Chosen>
  /** Nothing when the chosen parameter isn't a number that the slider changes. */
  getTouchProgressInfo?(
    selectKey: string,
  ): TouchProgressInfo | undefined | Promise<TouchProgressInfo | undefined>
  /** The finger passes this value: the map shows it, and nothing is kept yet. */
  tryTouchProgressInfo?(value: number, selectKey: string): unknown
  /**
   * The finger was lifted at this value. After trials it is told also when that is where the finger began. A tool that
   * can't take the value answers the one that it has kept.
   */
  setTouchProgressInfo?(value: number, selectKey: string): unknown
}

export type Chosen = string | number | null | undefined

export interface ChosenColor {
  type: ToolCode
  /** The colour. */
  key: string
  /** Of the current layer; empty without one. */
  layerName: string
}

export interface PickerChoice {
  /** Keys of the first and of the second wheel. */
  selectKey: readonly string[]
  selectName: readonly string[]
}

export interface ModuleRecord {
  /** The code that the tool opens first. */
  type?: string
  /** The text on its button, where the table of tools says none. */
  title?: string
  image?: ImageSourcePropType
  /** What the toolbar shows for one of the tool's codes. */
  getData?(type: ToolCode, params?: unknown): ToolbarContent | Promise<ToolbarContent>
  getMenuData?(
    type: ToolCode,
    ...more: unknown[]
  ): readonly ToolbarMenuItem[] | Promise<readonly ToolbarMenuItem[]>
  actions?: ToolHooks
  /** What a tap on the tool's button does, once the tool is the current one. */
  action?(this: FunctionModule, type?: string): unknown
  /** Sizes of the box that differ from the usual ones. */
  getToolbarSize?(container: ToolbarType, orientation: string, options: BoxSizeOptions): BoxSize | undefined
}

export interface OpenOptions extends ToolbarContent {
  containerType?: ToolbarType
  /** The map is dimmed until something is chosen. */
  isFullScreen?: boolean
}

/** One tool of the map: its button, what the toolbar shows for it, and what it does when something is tapped there. */
export class FunctionModule {
  readonly type: string | undefined
  /** The text on its button. */
  title: string
  readonly size = 'large'
  readonly image: ImageSourcePropType | undefined
  readonly getData: ModuleRecord['getData']
  readonly getMenuData: ModuleRecord['getMenuData']
  readonly actions: ToolHooks

  constructor(readonly props: ModuleRecord) {
    this.type = props.type
    this.title = props.title ?? ''
    this.image = props.image
    this.getData = props.getData
    this.getMenuData = props.getMenuData
    this.actions = props.actions ?? {}
  }

  /** Tells its button from the others. */
  get key(): string {
    return this.title
  }

  getToolbarSize(container: ToolbarType, orientation: string, options: BoxSizeOptions): BoxSize | undefined {
    return this.props.getToolbarSize?.(container, orientation, options)
  }

  /** Makes this the current tool: the one whose hooks are called. What the last one had noted is dropped. */
  setModuleData(type: ToolCode | undefined = this.type): void {
    ToolbarDispatcher.setData({
      type,
      getData: this.getData,
      actions: this.actions,
      getToolbarSize: (...size) => this.getToolbarSize(...size),
    })
  }

  action(type?: string): unknown {
    this.setModuleData(type)
    return this.props.action?.call(this, type)
  }

  /** Makes this the current tool and slides the toolbar in with what `getData` has for the type. */
  async open(type: string | undefined = this.type, options: OpenOptions = {}): Promise<void> {
    this.setModuleData(type)
    const content = { ...(await this.getData?.(type ?? '')), ...options }
    const params = ToolbarDispatcher.getParams()
    params.showFullMap?.(true)
    await params.setToolbarVisible?.(true, type, {
      ...content,
      data: content.data ?? [],
      buttons: content.buttons ?? [],
    })
  }
}
