import { OMap } from '@/bridge/EngineBridge'
import { colorMode } from '@/store/settingMenus'

const modes = ['DEFAULT', 'BLACKWHITE', 'GRAY', 'BLACK_WHITE_REVERSE', 'ONLY_BLACK_WHITE_REVERSE']

/** What the map's colour mode is called in the language in use. */
export async function colorModeName(): Promise<string | undefined> {
  const mode = await OMap.getMapColorMode()
  return colorMode()[modes.indexOf(mode ?? '')]?.value
}
