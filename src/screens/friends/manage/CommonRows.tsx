/*
 * Draws two rows. The first depends on GLOBAL.coworkMode: in that mode it calls back() on the
 * current chat, if there is one, otherwise it opens SelectModule. The second opens the
 * conversation with targetId, a friend's or a group's.
 */
import { getThemeAssets } from '@/assets'
import { SettingRow } from '@/components/Row/SettingRow'
import { getFriend } from '@/conversation'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'

/** What the settings of friends and of groups begin with. */
export function CommonRows({ targetId }: { targetId: string }) {
  const { COWORK, EXIT_COWORK, SEND_MESSAGE } = words().Friends
  const { friend_map, friend_message } = getThemeAssets().friend
  // The mode is read while rendering, so the row shows what held at the last render.
  return (
    <>
      {GLOBAL.coworkMode ? (
        <SettingRow icon={friend_map} title={EXIT_COWORK} onPress={() => getFriend().curChat?.back()} />
      ) : (
        <SettingRow
          icon={friend_map}
          title={COWORK}
          onPress={() => NavigationService.navigate('SelectModule')}
        />
      )}
      <SettingRow
        icon={friend_message}
        title={SEND_MESSAGE}
        onPress={() => NavigationService.navigate('Chat', { targetId })}
      />
    </>
  )
}
