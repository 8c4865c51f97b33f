/*
 * Draws the toolbar's buttons as a row, or as a column when the device lies across. Each entry is
 * a bare key or an object with a key; the key finds title, picture and action in a table that is
 * built anew at each render, and the object's own fields go over those. A press goes through
 * `shell.tap` with the key, and the action, if there is one, runs inside that call with the tool
 * code that `shell.state` holds at that moment.
 */
import { type ImageSourcePropType, StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets, getToolAssets } from '@/assets'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { Height } from '@/constants/Height'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import type { ToolbarStatus } from '@/store'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { ToolbarButton, ToolCode } from './FunctionModule'
import type { ToolBarShell } from './ToolBarShell'

/**
 * Without an `image` the button isn't drawn at all. Without an `action` it is drawn, and its press
 * still reaches `shell.tap` with the key, as for UNDO and REDO.
 */
interface Drawn {
  title: string
  image?: ImageSourcePropType
  whyNot?: string
  action?(type: ToolCode): unknown
}

/** The buttons that every tool can name by their key alone. */
function knownButtons(shell: ToolBarShell, { canUndo, canRedo }: ToolbarStatus): Record<string, Drawn> {
  const { COMMIT, CANCEL, COMPLETE, UNDO, REDO } = words().Prompt
  const { MENU, FOLD, NOTHING_TO_UNDO, NOTHING_TO_REDO } = words().Application
  const { STYLE } = words().Map_Main_Menu
  const { BACK } = words().Find
  const { ATTRIBUTE } = words().Map_Label
  const { common } = getPublicAssets()
  const { publicAssets } = getThemeAssets()
  const { cancel, back, menu, fold, style, attribute } = getToolAssets().buttons
  // `commit`, `close`, `cancel` and `back` are handed over bare and later called with the tool
  // code, so they have to work without a `this` and put up with that argument.
  return {
    [ToolbarBtnType.TOOLBAR_COMMIT]: { title: COMMIT, image: common.icon_confirm, action: shell.commit },
    [ToolbarBtnType.TOOLBAR_DONE]: { title: COMPLETE, image: publicAssets.tab_done, action: shell.commit },
    [ToolbarBtnType.COMPLETE]: { title: COMPLETE, image: common.icon_confirm, action: shell.close },
    [ToolbarBtnType.CANCEL]: { title: CANCEL, image: cancel, action: shell.cancel },
    [ToolbarBtnType.CANCEL_2]: { title: CANCEL, image: cancel, action: shell.close },
    [ToolbarBtnType.TOOLBAR_BACK]: { title: BACK, image: back, action: shell.back },
    [ToolbarBtnType.MENU]: { title: MENU, image: menu, action: (type) => shell.menu({ type }) },
    [ToolbarBtnType.MENU_FLEX]: {
      title: STYLE,
      image: style,
      action: (type) => shell.showMenuBox({ type }),
    },
    [ToolbarBtnType.FLEX]: { title: FOLD, image: style, action: () => shell.showBox() },
    [ToolbarBtnType.FLEX_FULL]: {
      title: FOLD,
      image: fold,
      // Wrapped, as in FLEX, because the tool code would otherwise arrive as the first argument of
      // `showBox`.
      action: () => shell.showBox(true),
    },
    [ToolbarBtnType.UNDO]: {
      title: UNDO,
      image: publicAssets.icon_undo_dark,
      whyNot: canUndo ? undefined : NOTHING_TO_UNDO,
    },
    [ToolbarBtnType.REDO]: {
      title: REDO,
      image: publicAssets.icon_redo_dark,
      whyNot: canRedo ? undefined : NOTHING_TO_REDO,
    },
    [ToolbarBtnType.SHOW_MAP3D_ATTRIBUTE]: {
      title: ATTRIBUTE,
      image: attribute,
      action: () => NavigationService.navigate('LayerAttribute3D', { type: 'MAP_3D' }),
    },
  }
}

interface Props {
  shell: ToolBarShell
  buttons: readonly ToolbarButton[]
}

/** How high the row is, or how wide the column. */
export const edgeSize = () => Math.max(56, Height.TOOLBAR_BUTTONS)

/** The row below the box; a column at the edge when the device lies across. */
export function ToolbarBottomButtons({ shell, buttons }: Props) {
  const across = isAcross(useDevice())
  const status = useStore(({ toolbarStatus }) => toolbarStatus)
  // Stands after the hooks, since React needs the same hooks in each render, with buttons or
  // without.
  if (buttons.length === 0) return null
  const known = knownButtons(shell, status)
  // At least 56, so that a button of 52 fits beside the border of 1.
  const edge = edgeSize()

  function draw(button: ToolbarButton, place: number) {
    const own = typeof button === 'string' ? { type: button } : button
    // Takes up the room of a button. With a placeholder before it, a single button stands at the
    // far end; alone, `space-between` would put it at the start.
    if (own.type === ToolbarBtnType.PLACEHOLDER) return <View key={place} style={styles.button} />
    // The later spread wins: CANCEL with a title of its own keeps the known picture and action. A
    // key that isn't in the table spreads nothing, so such a button has to bring its own picture.
    const { title, image, whyNot, action } = { ...known[own.type], ...own }
    if (!image) return null
    return (
      <MTBtn
        key={`${own.type} ${place}`}
        aria-label={title}
        image={image}
        whyNot={whyNot}
        onPress={() => void shell.tap(own.type, () => action?.(shell.state.type))}
        style={styles.button}
        imageStyle={styles.icon}
      />
    )
  }
  return (
    <View
      role="toolbar"
      style={[styles.bar, across ? [styles.column, { width: edge }] : [styles.row, { height: edge }]]}
    >
      {buttons.map(draw)}
    </View>
  )
}

/**
 * `column-reverse` puts the first button at the bottom of the column, where the row has it at the
 * left.
 */
const styles = StyleSheet.create({
  bar: { alignItems: 'center', borderColor: look.line, backgroundColor: look.surface },
  row: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 16, borderTopWidth: 1 },
  column: {
    height: '100%',
    flexDirection: 'column-reverse',
    justifyContent: 'space-between',
    paddingVertical: 16,
    borderLeftWidth: 1,
  },
  button: { width: 52, height: 52 },
  icon: { width: 30, height: 30 },
})
