/*
 * Draws the row of image buttons for the header of a map. A table gives each button its title,
 * image and action; the list of the map module for `type`, or the usual one where it gives none,
 * picks from that table. Cowork adds the button for members, and Share needs a team service or a
 * user for whom `isZandorUser` holds. What is left appears in the order of the table, not in that
 * of the module's list.
 */
import { StyleSheet } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { MTBtn } from '@/components'
import { isSmallPhone, useDevice } from '@/components/useDevice'
import { ChunkType } from '@/constants/ChunkType'
import { MapHeaderButton } from '@/constants/MapHeaderButton'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { hasTeamService } from '@/utils/teamService'
import { useMapModule } from './mapModule'
import { toolNamed } from './toolbar/toolNamed'

const usual: readonly MapHeaderButton[] = [
  MapHeaderButton.Share,
  MapHeaderButton.Search,
  MapHeaderButton.Undo,
  MapHeaderButton.Audio,
]

export interface HeaderButtonsProps {
  type: string
  /** Others work on the map, too. */
  isCowork?: boolean
  openUndo: () => void
}

/** The buttons that the map module wants in the header. */
export function HeaderButtons({ type, isCowork, openUndo }: HeaderButtonsProps) {
  const { Map_Attribute, Application, Friends, Profile } = words()
  const { icon_search, icon_undo, icon_audio, icon_nav_share } = getPublicAssets().common
  const user = useStore((state) => state.user.currentUser)
  const hasCloud = hasTeamService() || UserType.isZandorUser(user)
  const buttons = {
    [MapHeaderButton.Share]: {
      title: words().Map_Main_Menu.SHARE,
      image: icon_nav_share,
      // The tool is looked up at the press, not while drawing. Where none is found, the press does
      // nothing.
      action: async () =>
        (await toolNamed(type === ChunkType.MAP_3D ? 'share3DModule' : 'shareModule'))?.action(),
    },
    [MapHeaderButton.Search]: {
      title: Profile.SEARCH,
      image: icon_search,
      action: () => NavigationService.navigate('PointAnalyst', { type: 'pointSearch' }),
    },
    [MapHeaderButton.Undo]: { title: Map_Attribute.ATTRIBUTE_UNDO, image: icon_undo, action: openUndo },
    [MapHeaderButton.Audio]: {
      title: Application.SPEECH_INPUT,
      image: icon_audio,
      action: () => GLOBAL.AudioDialog?.setVisible(true),
    },
    members: {
      title: Friends.COWORK_MEMBER,
      image: getThemeAssets().tabBar.tab_friend,
      action: () => NavigationService.navigate('CoworkMember'),
    },
  }
  const isSmall = isSmallPhone(useDevice())
  // Only a missing list falls back to the usual one: a module with an empty list gets no buttons
  // of its own.
  const own: readonly string[] = useMapModule(type)?.ways.headerButtons ?? usual
  const wanted = isCowork ? [...own, 'members'] : own
  const offered = Object.entries(buttons).filter(
    ([key]) => wanted.includes(key) && (key !== MapHeaderButton.Share || hasCloud),
  )
  return offered.map(([key, { title, image, action }]) => (
    <MTBtn
      key={key}
      aria-label={title}
      image={image}
      onPress={action}
      style={[styles.button, offered.length > (isSmall ? 3 : 4) && styles.close]}
      imageStyle={styles.icon}
    />
  ))
}

/**
 * The usual four keep a width of 44 on a larger phone, as 4 > 4 fails, and shrink to 40 on a small
 * one, as 4 > 3 holds. Five of them take 200 units in place of 220.
 */
const styles = StyleSheet.create({
  button: { width: 44, height: 44 },
  // A phone has room for the title beside five of them, and a small one beside four.
  close: { width: 40 },
  icon: { width: 28, height: 28 },
})
