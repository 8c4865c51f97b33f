/*
 * Shows the menu of one layer in a panel that its owner opens through a ref. Depending on the menu
 * asked for, the panel offers limits of scale, or switches for the state of the layer with
 * commands below them. It keeps its own copy of the layer, which is replaced after a switch has
 * worked. Commands close the panel before they run; only the change of base map stays inside and
 * swaps the rows.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getToolAssets } from '@/assets/getToolAssets'
import { OMap } from '@/bridge/EngineBridge'
import type { PopViewHandle } from '@/components'
import { look } from '@/components/look'
import { whyNot } from '@/components/whyNot'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { layerTitle } from '@/screens/map/layerTitle'
import { mapWays } from '@/screens/map/mapModule'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'
import { baseMapChoices } from './baseMapChoices'
import { LayerMenu, LayerMenuRow } from './LayerMenu'
import { runCommand, setScaleLimit } from './layerCommands'
import {
  canSwitch,
  commandImages,
  type LayerState,
  type MenuEntry,
  menuOf,
  mscaleData,
  type ScaleMenu,
  statesOf,
} from './layerMenus'
import type { LayerRow, LayerSections } from './sections'

export interface LayerToolbarHandle {
  /**
   * The menu is either the section that the layer stands in or one of the two limits of scale.
   */
  open(layer: LayerRow, menu: keyof LayerSections | ScaleMenu): void
}

export interface LayerToolbarProps {
  ref?: Ref<LayerToolbarHandle>
  /** Reads the layers anew, and answers this one. */
  refresh(layer?: LayerRow): Promise<LayerRow | undefined>
}

/** The menu of one layer: how it behaves on the map, and what can be done with it. */
export function LayerManager_tolbar({ ref, refresh }: LayerToolbarProps) {
  const panel = useRef<PopViewHandle>(null)
  // A copy from the moment of opening. It doesn't follow the store, so toggle has to renew it.
  const [shown, setShown] = useState<{ layer: LayerRow; menu: keyof LayerSections | ScaleMenu }>()
  // True while the rows are the base maps to choose from, in place of the commands.
  const [isSwitching, setSwitching] = useState(false)
  useImperativeHandle(ref, () => ({
    open(layer, menu) {
      setShown({ layer, menu })
      // Without this, a panel closed amid the choice of a base map would open with that choice for
      // the next layer.
      setSwitching(false)
      panel.current?.setVisible(true)
    },
  }))
  const close = () => panel.current?.setVisible(false)

  // Before the first opening there is no layer yet, but the empty panel must be mounted already,
  // because open reaches it through the ref.
  if (!shown) return <LayerMenu ref={panel} title="" />
  const { layer, menu } = shown
  const { Map_Layer, Prompt } = words()

  // Both limits share one list of scales and differ only in the title and in the limit that is
  // set. After this branch, menu can only be a section.
  if (menu === 'MAP_MIN_SCALE' || menu === 'MAP_MAX_SCALE')
    return (
      <LayerMenu
        ref={panel}
        title={Map_Layer[menu === 'MAP_MIN_SCALE' ? 'LAYERS_MINIMUM' : 'LAYERS_MAXIMUM']}
      >
        {mscaleData.map(({ title, scale }) => (
          <LayerMenuRow
            key={title}
            title={title}
            onPress={() => {
              // The panel goes away at once and doesn't wait for the engine.
              close()
              void setScaleLimit(layer, menu, scale)
            }}
          />
        ))}
      </LayerMenu>
    )

  async function toggle({ key, operation }: LayerState) {
    // Asks for the opposite of what is shown: a visible layer is called with false. When that
    // fails, the switch stays as it was and nothing is read.
    if (!(await succeeds(OMap[operation](layer.path, !layer[key]), Prompt.SETTING_FAILED))) return
    const changed = await refresh(layer)
    // What was read is laid over the old copy, so properties that the new record lacks survive. If
    // the layer wasn't found again, the old copy stays on show.
    if (changed) setShown({ menu, layer: { ...layer, ...changed } })
    Toast.show(Prompt.SETTING_SUCCESS)
  }
  function run({ command }: MenuEntry) {
    // Must come before close, since the choices appear in this same panel.
    if (command === 'switchBaseMap') return setSwitching(true)
    close()
    // The command gets a way to refresh that answers nothing, as the layer itself isn't needed
    // here.
    void runCommand(command, layer, async () => void (await refresh()))
  }

  const images = commandImages()
  return (
    <LayerMenu
      ref={panel}
      title={menu === 'baseMap' ? Map_Layer.BASEMAP : layerTitle(layer)}
      aria-label={layerTitle(layer)}
    >
      <View style={styles.states}>
        {statesOf(layer, menu, mapWays()).map((state) => (
          <Switch
            key={state.key}
            state={state}
            isOn={canSwitch(layer, state) && layer[state.key]}
            disabled={!canSwitch(layer, state)}
            onPress={() => void toggle(state)}
          />
        ))}
      </View>
      {isSwitching
        ? baseMapChoices().map(({ title, image, isNamed, action }) => {
            // The panel closes and the layers are read only when the action calls back, not at the
            // tap.
            const choose = () =>
              action(() => {
                close()
                void refresh()
              })
            // A choice without a name stays in the list, but a tap on it tells the reason instead
            // of choosing it.
            const missing = isNamed ? undefined : words().Application.MAP_UNNAMED
            return <LayerMenuRow key={title} {...{ title, image, missing }} onPress={choose} />
          })
        : menuOf(layer, menu, mapWays()).map((entry) => (
            <LayerMenuRow
              key={entry.command}
              title={Map_Layer[entry.title]}
              image={images[entry.command]}
              onPress={() => run(entry)}
            />
          ))}
    </LayerMenu>
  )
}

interface SwitchProps {
  state: LayerState
  /**
   * False also for a layer that can't be switched, whatever its record says, so the switch then
   * shows the picture and words for off.
   */
  isOn: boolean
  disabled: boolean
  onPress(): void
}

/** Says how the layer is now; a tap turns it round. */
function Switch({ state, isOn, disabled, onPress }: SwitchProps) {
  const { layer } = getToolAssets()
  // Each pair holds the picture for on first and for off second; the index below relies on that
  // order.
  const images = {
    isVisible: [layer.visible, layer.notVisible],
    isSelectable: [layer.selectable, layer.notSelectable],
    isEditable: [layer.editable, layer.notEditable],
    isSnapable: [layer.snapable, layer.notSnapable],
  }[state.key]
  // A disabled switch gets the properties from whyNot in place of its own onPress, so a tap can't
  // reach toggle.
  return (
    <Pressable
      role="menuitem"
      {...(disabled ? whyNot(words().Application.NO_OBJECTS) : { onPress })}
      style={({ pressed }) => [styles.state, pressed && styles.held, disabled && styles.off]}
    >
      <Image source={images[isOn ? 0 : 1]} style={styles.icon} />
      <Text numberOfLines={2} style={[styles.stateName, isOn && styles.on]}>
        {words().Map_Layer[isOn ? state.on : state.off]}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  states: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 12, gap: 8, paddingBottom: 6 },
  state: {
    flex: 1,
    // As wide as its longest word: where the words of a row don't fit, the last ones take another.
    minWidth: 'auto',
    minHeight: 68,
    padding: 6,
    gap: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 10,
  },
  stateName: { fontSize: letters(13), color: look.quiet, textAlign: 'center' },
  on: { color: look.ink },
  off: { opacity: 0.4 },
  held: { backgroundColor: look.held },
  icon: { width: 26, height: 26 },
})
