/*
 * Edits how a scene is cut, on pages of rows with check boxes, switches and counters. Settings and
 * layers are copied from the props into state, so that a row answers at once. `change` shows an
 * edit, waits for a pause and then sends the box with the checked layers to `dataChangeCall`; the
 * answer replaces what is shown unless a newer cut has been scheduled. New `data` or `clipSetting`
 * props replace the local state.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Image, ScrollView, StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets, getToolAssets } from '@/assets'
import { CheckBox, MTBtn } from '@/components'
import { look } from '@/components/look'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { NumberCounter } from '@/components/Row/NumberCounter'
import { SettingRow } from '@/components/Row/SettingRow'
import { SwitchRow } from '@/components/Row/SwitchRow'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { limits } from '@/screens/map/toolbar/tools/scene/clipSetting'

export interface MenuListRow {
  title: string
  iconType: 'Arrow' | 'Input' | 'Text' | 'Switch' | 'Select'
  /**
   * Shown only while the box setting has nothing under the row's name.
   */
  value?: unknown
  /** Of a layer. */
  type?: string
  /** The layer is cut. */
  isChecked?: boolean
}

export interface MenuListPage {
  title: string
  data: readonly MenuListRow[]
}

/** How a scene is cut: the numbers of the box, and whatever else the engine has answered. */
type BoxSetting = Readonly<Record<string, unknown>>

interface MenuListProps {
  /** The first page lists the layers. */
  data: readonly MenuListPage[]
  clipSetting: BoxSetting
  device?: { width: number }
  /** The panel needs this height, folded or unfolded. */
  changeHeight(height: number): void
  /** Cuts the scene, and answers the box that came of it. */
  dataChangeCall(setting: BoxSetting): Promise<BoxSetting>
}

/** Whoever presses a button many times is waited for, in ms. */
const pause = 400

/** What a row with this title changes. */
function nameOf(title: string): string {
  // Rows carry translated titles, so the names are found through the texts of the present
  // language. A title not listed here serves as its own name.
  const texts = words().Map_Main_Menu
  const names: Record<string, string> = {
    [texts.CLIP_AREA_SETTINGS_XROT]: 'xRot',
    [texts.CLIP_AREA_SETTINGS_YROT]: 'yRot',
    [texts.CLIP_AREA_SETTINGS_ZROT]: 'zRot',
    [texts.CLIP_AREA_SETTINGS_LENGTH]: 'length',
    [texts.CLIP_AREA_SETTINGS_WIDTH]: 'width',
    [texts.CLIP_AREA_SETTINGS_HEIGHT]: 'height',
    [texts.CLIP_INNER]: 'clipInner',
  }
  return names[title] ?? title
}

/**
 * Names listed in `limits` have their own bounds, `xRot` and `yRot` otherwise borrow those of
 * `zRot`, and the rest gets undefined, which leaves its counter without bounds.
 */
const limitOf = (name: string) =>
  name in limits ? limits[name as keyof typeof limits] : /^[xy]Rot$/.test(name) ? limits.zRot : undefined

/** Neither flat, nor with a number that is still being typed. */
const isBox = (setting: BoxSetting) =>
  Object.keys(limits).every((name) => setting[name] !== '') &&
  ['length', 'width', 'height'].every((side) => setting[side] !== 0)

/**
 * The type is asked first; the title counts only for types not named here.
 */
function layerImage({ type, title }: MenuListRow) {
  const { layer3d_type_normal, layer3d_type_image, layer3d_type_kml } = getThemeAssets().layer3dType
  if (type === 'IMAGEFILE') return layer3d_type_image
  if (type === 'KML') return layer3d_type_kml
  if (type === 'Terrain') return getToolAssets().layer.terrain
  return title === 'BingMap' || title === 'TianDiTu' ? layer3d_type_image : layer3d_type_normal
}

/** The box that cuts a scene, page by page: its layers, its numbers, and which side of it stays. */
export function MenuList({ data, device, changeHeight, dataChangeCall, ...props }: MenuListProps) {
  const [index, setIndex] = useState(0)
  const [isFolded, setFolded] = useState(false)
  // The props from which the state was last taken. They are compared by identity, so a parent
  // should keep the same objects between renders: equal but new ones discard the local edits.
  const [given, setGiven] = useState({ data, setting: props.clipSetting })
  const [layers, setLayers] = useState(data[0]?.data ?? [])
  const [setting, setSetting] = useState(props.clipSetting)
  // Setting state during render makes React start over before the old values are drawn. `given` is
  // renewed as well, otherwise the condition would hold again and again.
  if (given.data !== data || given.setting !== props.clipSetting) {
    setGiven({ data, setting: props.clipSetting })
    setLayers(data[0]?.data ?? [])
    setSetting(props.clipSetting)
  }
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // When the panel goes, an edit still within its pause is dropped and not sent.
  useEffect(() => () => clearTimeout(timer.current), [])

  // Each call cancels the cut that is still waiting: edits at 0, 200 and 300 ms lead to one cut at
  // 700 ms. Choosing a layer passes a delay of 0 instead.
  function change(next: BoxSetting, nextLayers = layers, delay = pause) {
    setSetting(next)
    setLayers(nextLayers)
    clearTimeout(timer.current)
    // The waiting timer is cleared by now, so a length of '' or 0 is shown but also calls off the
    // cut before it. Nothing is sent until another edit makes the box whole.
    if (!isBox(next)) return
    const run = setTimeout(async () => {
      try {
        // `layers` stands last, so that it wins over an entry of that name in the setting.
        const box = await dataChangeCall({ ...next, layers: nextLayers.filter(({ isChecked }) => isChecked) })
        // What was changed meanwhile is on its way, too.
        if (timer.current === run) setSetting({ ...box, isCliped: true })
      } catch (error) {
        console.warn(`The scene can't be cut: ${error}`)
      }
    }, delay)
    // The id stays here after the timer has fired; the check behind the `await` relies on that to
    // see whether this cut is still the newest.
    timer.current = run
  }

  const page = data[index]
  if (!page?.data.length) return null

  function row({ title, iconType, value: own }: MenuListRow, place: number): ReactNode {
    const name = nameOf(title)
    // With `??` a false, 0 or '' in the setting stands; only null or undefined falls back to the
    // row's own value.
    const value = setting[name] ?? own
    if (iconType === 'Arrow')
      return <SettingRow key={title} title={title} right={<Image source={arrow} style={styles.icon} />} />
    if (iconType === 'Switch')
      return (
        <SwitchRow
          key={title}
          title={title}
          value={value === true}
          onChange={(on) => change({ ...setting, [name]: on })}
        />
      )
    if (iconType === 'Select') {
      // Found by place, since `layers` was copied from the first page in the same order and only
      // the copy holds the present `isChecked`.
      const layer = layers[place]
      if (!layer) return null
      const choose = (isChecked: boolean) =>
        change(
          setting,
          layers.map((each) => (each === layer ? { ...each, isChecked } : each)),
          0,
        )
      return (
        <SettingRow
          key={title}
          icon={layerImage(layer)}
          title={layer.title}
          right={<CheckBox aria-label={layer.title} checked={layer.isChecked ?? false} onChange={choose} />}
        />
      )
    }
    const { least, most, step } = limitOf(name) ?? {}
    return (
      <SettingRow
        key={title}
        title={title}
        right={
          <NumberCounter
            type="input"
            aria-label={title}
            value={value as number | string}
            minValue={least}
            maxValue={most}
            commonDifference={step}
            valueStyle={styles.value}
            // An emptied field is on its way to another number.
            getValue={(next) => change({ ...setting, [name]: next === '' ? '' : Number(next) })}
          />
        }
      />
    )
  }
  function fold() {
    // `isFolded` still has its old value here, so true means that the panel is about to unfold.
    // Folded, it asks for at least 52.
    changeHeight(isFolded ? ConstToolType.TOOLBAR_HEIGHT[5]! : Math.max(52, ConstToolType.HEIGHT[5]!))
    setFolded(!isFolded)
  }
  const { icon_slide_left, icon_slide_right, icon_move: arrow } = getPublicAssets().common
  const { PREVIOUS, NEXT } = words().Analyst_Labels
  return (
    <View style={[styles.panel, device && { width: device.width }]}>
      <View style={styles.head}>
        <View style={styles.title}>
          <FoldingTitle title={page.title} isFolded={isFolded} onPress={fold} />
        </View>
        {index > 0 && (
          <MTBtn
            aria-label={PREVIOUS}
            image={icon_slide_left}
            {...turn}
            onPress={() => setIndex(index - 1)}
          />
        )}
        {index < data.length - 1 && (
          <MTBtn aria-label={NEXT} image={icon_slide_right} {...turn} onPress={() => setIndex(index + 1)} />
        )}
      </View>
      {!isFolded && <ScrollView key={index}>{page.data.map(row)}</ScrollView>}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: { maxWidth: '100%', maxHeight: '100%', backgroundColor: look.surface },
  head: { flexDirection: 'row', alignItems: 'center', backgroundColor: look.held },
  title: { flex: 1 },
  icon: { width: 22, height: 22 },
  turn: { width: 48, height: 48 },
  // Angles have many digits.
  value: { width: 112 },
})

/**
 * Must stay below `styles`, which it reads while the module loads. `MenuList` reads it only when
 * rendering, so it may stand further up.
 */
const turn = { style: styles.turn, imageStyle: styles.icon }
