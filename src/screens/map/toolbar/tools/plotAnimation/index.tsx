/*
 * Runs the tool that animates plot symbols: it switches the toolbar between the open map, the
 * panel for a new node, the map on which a way is tapped, the player, the node list and the saved
 * animations. Each state is entered through `show`, and the engine's touch action is set to match
 * it. The chosen symbol lives in the toolbar's data, and unfinished wishes in
 * `GLOBAL.animationWayData`, since both must outlast a change of view. Whoever adds a way out of
 * the tool has to clear the wishes and the tapped points, as `leaveNewNode` and `close` do.
 */
import { getPublicAssets, getThemeAssets, getToolAssets } from '@/assets'
import { Action, OMap, type SelectedObject } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { screen } from '@/utils/screen'
import { Toast } from '@/utils/toast'
import { sayPlots } from '../../../strip/sayPlots'
import { FunctionModule, type ToolbarButton, type ToolbarItem, type ToolCode } from '../../FunctionModule'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { AnimationNodeListView } from './AnimationNodeListView'
import type { Kind } from './kinds'
import { nameFor } from './nameFor'
import { PlayPanel } from './PlayPanel'
import { type NodeWishes, PlotAnimationView } from './PlotAnimationView'
import { openAnimation, saveAnimation, savedAnimations } from './savedAnimations'

const {
  PLOTTING_ANIMATION,
  PLOT_ANIMATION_START,
  PLOT_ANIMATION_NODE_CREATE,
  PLOT_ANIMATION_PLAY,
  PLOT_ANIMATION_GO_OBJECT_LIST,
  PLOT_ANIMATION_XML_LIST,
  PLOT_ANIMATION_WAY,
} = ConstToolType

/**
 * Written by `geometrySelected` and read by `showNewNode` and `createNode`, which both have to
 * cope with it being absent.
 */
interface Notes {
  /** The plot symbol that gets new nodes. */
  chosen?: { layerName: string; geoId: number }
}

/** Makes the plot symbols of a map move, and plays it. */
export const plotAnimationModule = () =>
  new FunctionModule({
    type: PLOTTING_ANIMATION,
    image: getThemeAssets().functionBar.icon_tool_deduction,
    // On the map for tapping a way the usual buttons are left out, as they lead to other states in
    // the middle of the input.
    getData: (type) => ({ data: [], buttons: type === PLOT_ANIMATION_WAY ? [] : buttons() }),
    // Gives a height for two cases only and undefined for the rest. The node list is recognised by
    // its single data section, which is why `showNodes` passes one although it is empty. The
    // player gets the same `playSize` that `showPlay` passes, so both places agree after the
    // device is turned.
    getToolbarSize(container, orientation, { data }) {
      const across = orientation.startsWith('LANDSCAPE')
      if (container === 'animationNode' && data?.length === 1)
        return { height: ConstToolType.TOOLBAR_HEIGHT[0] * (across ? 6 : 8) }
      const isPlaying = container === 'table' && ToolbarDispatcher.getParams().type === PLOT_ANIMATION_PLAY
      return isPlaying ? { height: playSize(across) } : undefined
    },
    actions: {
      geometrySelected,
      // The player opens only if the animation could be opened; otherwise the list stays.
      listAction: async (_, { item }) => {
        if (await openAnimation(String(item.path))) await showPlay()
      },
      overlayOnPress,
      close,
    },
    // The engine is opened first, because the bar and the node list depend on it. The hint to pick
    // a symbol appears only while there are no nodes yet.
    async action() {
      const path = await OMap.animationOpen()
      if (path) await sayPlots(PLOT_ANIMATION_START, path)
      await showBar()
      if ((await OMap.getAnimationNodeList()).length === 0)
        Toast.show(words().Prompt.PLEASE_SELECT_PLOT_SYMBOL)
    },
  })

/** In layout units: the clock, the bars and one row of buttons; a strip wide enough for their titles. */
const playSize = (across: boolean) => (across ? 220 : 180)

/**
 * `params` is spread last, so a caller's `data` and `buttons` replace the defaults: the new-node
 * panel shows just the cancel button instead of all five.
 */
async function show(type: string, params: ToolbarVisibleParams): Promise<void> {
  const toolbar = ToolbarDispatcher.getParams()
  toolbar.showFullMap?.(true)
  await toolbar.setToolbarVisible?.(true, type, { data: [], buttons: buttons(), ...params })
}

function buttons(): ToolbarButton[] {
  const { Map_Main_Menu, Map_Plotting } = words()
  const { plot_animation_list, plot_play } = getPublicAssets().plot
  return [
    ToolbarBtnType.CANCEL,
    {
      type: ToolbarBtnType.SHOW_LIST,
      title: Map_Main_Menu.PLOTTING_ANIMATION_DEDUCTION,
      image: plot_animation_list,
      action: showSaved,
    },
    {
      type: ToolbarBtnType.PLAY,
      title: Map_Main_Menu.PLOTTING_ANIMATION,
      image: plot_play,
      action: showPlay,
    },
    {
      type: ToolbarBtnType.SHOW_NODE_LIST,
      title: Map_Plotting.ANIMATION_NODE_EDIT,
      image: getToolAssets().buttons.timeline,
      action: showNodes,
    },
    {
      type: ToolbarBtnType.SAVE,
      title: Map_Main_Menu.PLOT_SAVE_ANIMATION,
      image: getThemeAssets().ar.toolbar.icon_save,
      action: saveAnimation,
    },
  ]
}

/** The map lies open: a tap on a plot symbol chooses it. */
async function showBar(): Promise<void> {
  // A height of 0 leaves the map free. Selecting is switched on afterwards, since the player and
  // the way input leave the engine in the pan action.
  await show(PLOT_ANIMATION_START, { isFullScreen: false, height: 0 })
  await OMap.setAction(Action.SELECT, 'plot')
}

async function geometrySelected({ layerInfo, id }: SelectedObject): Promise<void> {
  // -1 means the tapped object isn't a plot symbol. The hint is shown and an earlier choice stays
  // as it was.
  if ((await OMap.getGeometryTypeById(layerInfo.name, id)) === -1)
    return Toast.show(words().Prompt.PLEASE_SELECT_PLOT_SYMBOL)
  // Has to be stored before the panel opens, because `showNewNode` reads the symbol from there.
  ToolbarDispatcher.addData<Notes>({ chosen: { layerName: layerInfo.name, geoId: id } })
  await showNewNode()
}

async function showNewNode(): Promise<void> {
  const { chosen } = ToolbarDispatcher.getData<Notes>()
  if (!chosen) return showBar()
  await show(PLOT_ANIMATION_NODE_CREATE, {
    containerType: 'createPlotAnimation',
    buttons: [ToolbarBtnType.CANCEL],
    // The view holds on to `chosen` as it was on opening, so it keeps showing the same symbol.
    customView: () => (
      <PlotAnimationView {...chosen} create={createNode} leave={leaveNewNode} enterWay={enterWay} />
    ),
  })
}

async function createNode(wishes: NodeWishes): Promise<void> {
  const { chosen } = ToolbarDispatcher.getData<Notes>()
  if (!chosen) return
  if (wishes.animationMode === -1) return Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
  const name = await nameFor(chosen, wishes.animationMode as Kind)
  // `wishes` carries mode, times and way points, and `chosen` adds the layer and the id of the
  // symbol. The engine gets a new object, so the panel's state isn't handed out.
  await OMap.createAnimationGo({ ...wishes, ...chosen, name })
}

/**
 * Drops the tapped points, the selection and the stored wishes before the bar returns, so that the
 * next symbol starts from the defaults.
 */
async function leaveNewNode(): Promise<void> {
  await OMap.cancelAnimationWayPoint()
  // The plan shows its own colours again.
  await OMap.clearSelection()
  GLOBAL.animationWayData = null
  await showBar()
}

/** Each tap on the map now adds a point to the way. */
async function enterWay(wishes: NodeWishes): Promise<void> {
  // Stored before the view changes, because the panel and its state go away with it. The panel
  // opened afterwards starts from these wishes.
  GLOBAL.animationWayData = wishes
  await show(PLOT_ANIMATION_WAY, {
    isFullScreen: false,
    data: wayItems(),
    buttons: [],
    touchType: TouchType.ANIMATION_WAY,
  })
  // With the pan action a tap doesn't select another symbol; the touch type passed above is what
  // makes it count as a point of the way.
  await OMap.setAction(Action.PAN)
}

function wayItems(): ToolbarItem[] {
  const { Map_Plotting, Map_Main_Menu } = words()
  const { common } = getPublicAssets()
  return [
    {
      key: 'CANCEL',
      title: Map_Plotting.PLOTTING_ANIMATION_BACK,
      image: common.icon_close,
      action: leaveWay,
    },
    {
      key: 'UNDO',
      title: Map_Main_Menu.COLLECTION_UNDO,
      image: getThemeAssets().publicAssets.icon_undo,
      // Undo uses the same call as adding a point, with null in place of the position.
      action: () => OMap.addAnimationWayPoint(null, false),
    },
    {
      key: 'SUBMIT',
      title: Map_Plotting.PLOTTING_ANIMATION_SAVE,
      image: common.icon_confirm,
      async action() {
        // Ends the input and returns the points, which replace those in the stored wishes. The
        // rest of the wishes is copied, and the panel then opens with them. No node is made at
        // this step.
        const wayPoints = await OMap.endAnimationWayPoint(true)
        if (GLOBAL.animationWayData) GLOBAL.animationWayData = { ...GLOBAL.animationWayData, wayPoints }
        await showNewNode()
      },
    },
  ]
}

/**
 * Leaves the stored wishes alone, so the panel comes back with the way points it had before the
 * map was opened.
 */
async function leaveWay(): Promise<void> {
  await OMap.refreshAnimationWayPoint()
  await showNewNode()
}

/** Taps on the map start what waits for them, so they choose nothing meanwhile. */
async function showPlay(): Promise<void> {
  // The same items go to the toolbar as data and to the panel as buttons.
  const items = playItems()
  await OMap.setAction(Action.PAN)
  await show(PLOT_ANIMATION_PLAY, {
    isFullScreen: false,
    data: items,
    height: playSize(screen.getOrientation().startsWith('LANDSCAPE')),
    customView: () => <PlayPanel items={items} />,
  })
}

function playItems(): ToolbarItem[] {
  const { COLLECTION_START, COLLECTION_PAUSE, PLOTTING_ANIMATION_RESET } = words().Map_Main_Menu
  const { icon_play, icon_pause } = getPublicAssets().common
  return [
    { key: 'startFly', title: COLLECTION_START, image: icon_play, action: start },
    { key: 'stop', title: COLLECTION_PAUSE, image: icon_pause, action: () => OMap.animationPause() },
    {
      key: 'reset',
      title: PLOTTING_ANIMATION_RESET,
      image: getThemeAssets().publicAssets.icon_revert,
      // Besides resetting the play this leaves the player, and the bar makes symbols selectable
      // again.
      async action() {
        await OMap.animationReset()
        await showBar()
      },
    },
  ]
}

async function start(): Promise<void> {
  // With nothing to play the user is led to the saved animations instead.
  if ((await OMap.getAnimationNodeList()).length === 0) return showSaved()
  // Must finish before the play begins. It reports the nodes whose objects no longer exist; they
  // are named in a message, but the others still play.
  const gone = await OMap.initAnimation()
  if (gone.length > 0) Toast.show(`${words().Application.OBJECT_DELETED}: ${gone.join(', ')}`)
  await OMap.animationPlay()
}

async function showNodes(): Promise<void> {
  // A play under way is reset first, so the nodes aren't moved or deleted while it runs.
  await OMap.animationReset()
  await show(PLOT_ANIMATION_GO_OBJECT_LIST, {
    containerType: 'animationNode',
    data: [{ title: words().Map_Plotting.ANIMATION_NODE_EDIT, data: [] }],
    customView: () => <AnimationNodeListView />,
  })
}

async function showSaved(): Promise<void> {
  const data = await savedAnimations()
  // The empty list is opened all the same, along with the message.
  if (data.length === 0) Toast.show(words().Prompt.NO_PLOTTING_DEDUCTION)
  await show(PLOT_ANIMATION_XML_LIST, {
    containerType: 'list',
    data: [{ title: words().Map_Main_Menu.PLOTTING_ANIMATION_DEDUCTION, data }],
  })
}

/** A new node isn't lost by a tap beside its panel. */
async function overlayOnPress(): Promise<boolean> {
  // `type` is read once, before `showBar` changes it. A tap beside the node list returns to the
  // bar, and beside the saved animations it cancels. In other states nothing happens, yet the
  // result is still true.
  const { type } = ToolbarDispatcher.getParams()
  if (type === PLOT_ANIMATION_GO_OBJECT_LIST) await showBar()
  if (type === PLOT_ANIMATION_XML_LIST) await GLOBAL.toolBox?.cancel()
  return true
}

/** From the map on which a way is tapped it leads back to the panel, else it ends the tool. */
async function close(type: ToolCode): Promise<unknown> {
  // While a way is being tapped, only that input ends and the wishes survive. Otherwise the
  // animation is closed, and the points and wishes are dropped so that they don't turn up when the
  // tool is opened again.
  if (type === PLOT_ANIMATION_WAY) return leaveWay()
  await OMap.animationClose()
  await OMap.endAnimationWayPoint(false)
  GLOBAL.animationWayData = null
  return false
}
