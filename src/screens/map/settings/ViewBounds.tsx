/*
 * Lists the four edges of the map's view as rows to read, edit and copy. useSettings fills the
 * rows through `read`, and `enter` leads to enterSide, which sends all four edges to the map
 * together and answers with the text for the edited row. Row, setting and edge are linked by
 * nothing but their place in `sides`.
 */
import { type ViewBounds as Bounds, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { clipboard } from '@/platform/clipboard'
import { fourRanges } from '@/store/settingMenus'
import { Toast } from '@/utils/toast'
import { attempt } from './attempt'
import { digitsOnMap } from './digitsOnMap'
import { formatCoordinate, formatStringToNumber, formatTyped, isNumber } from './numberText'
import type { Setting, SettingsList } from './Setting'
import { SettingList } from './SettingList'
import { SettingsFrame, type SettingsParams } from './SettingsFrame'
import { useSettings } from './useSettings'

/**
 * The rows of fourRanges have to come in this order, or a title would stand beside the value of
 * another edge.
 */
const sides = ['left', 'bottom', 'right', 'top'] as const

const settings: readonly Setting[] = sides.map((side) => ({
  // The decimals follow from the map at the time of reading: with two for metres, 4416836.3512345
  // reads 4,416,836.35.
  read: async () => formatCoordinate((await OMap.getMapViewBounds())[side], await digitsOnMap()),
  enter: enterSide,
}))

/** How far the map shows in each direction. */
export function ViewBounds({ title, rightBtn }: SettingsParams) {
  // Both arguments live outside the component, so they stay the same from one drawing to the next.
  const list = useSettings(fourRanges, settings)
  const copy = () =>
    attempt(async () => {
      // Whoever copies them goes on with them, so these aren't rounded for the eye.
      const bounds = await OMap.getMapViewBounds()
      // Without a number of digits formatCoordinate keeps seven decimals, in metres too:
      // 4416836.3512345 is copied as 4,416,836.3512345.
      const lines = sides.map(
        (side, place) => `${list.rows?.[place]?.title}:${formatCoordinate(bounds[side])}\n`,
      )
      await clipboard.write(lines.join(''))
      Toast.show(words().Prompt.COPY_SUCCESS)
    })
  return (
    <SettingsFrame title={title} rightBtn={rightBtn} onButton={copy}>
      <SettingList list={list} settings={settings} />
    </SettingsFrame>
  )
}

async function enterSide([text = '']: readonly string[], { rows = [] }: SettingsList, index: number) {
  const { VIEW_BOUNDS_ERROR, VIEW_BOUNDS_RANGE_ERROR } = words().Prompt
  // Empty text, "1,000" and "1e3" end here, before anything reaches the map.
  if (!isNumber(text)) {
    Toast.show(VIEW_BOUNDS_ERROR)
    return undefined
  }
  // The map takes four edges at once, so the three that weren't edited are read back from their
  // rows: "4,416,836.35" becomes 4416836.35.
  const shown = rows.map(({ value }) => String(value))
  const bounds = sides.map((side, place) => [
    side,
    place === index ? Number(text) : formatStringToNumber(shown[place] ?? ''),
  ])
  // A range that the map turns down leaves the row with its former text; one that it takes shows
  // as typed, so "12.5" becomes "12.500000".
  if (await OMap.setMapViewBounds(Object.fromEntries(bounds) as Bounds)) return formatTyped(text)
  Toast.show(VIEW_BOUNDS_RANGE_ERROR)
  return shown[index]
}
