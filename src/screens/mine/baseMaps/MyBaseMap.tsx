/*
 * Lists the account's base maps, opens one on a tap and offers to delete one through a menu. The
 * list is read from the store, so a map added or removed elsewhere shows up here by itself. One
 * menu serves all rows, and the chosen map ties it to the row it was opened from.
 */
import { useRef, useState } from 'react'
import { type GestureResponderEvent, ScrollView } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { isNamed } from '@/bridge/engine'
import { Container, HeaderButton, PopMenu, type PopMenuHandle } from '@/components'
import { type BaseMap, ConstOnline, isOwn } from '@/constants/ConstOnline'
import { words } from '@/language'
import { accountBaseMaps, setBaseMap, store, useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { MineItem } from '../list/MineItem'
import { baseMapTitle } from './baseMapTitle'

/**
 * Keyed by the map's name, not by its alias or translated title.
 */
const pictures: Record<string, string> = {
  [ConstOnline.Baidu.mapName]: 'map_baidu',
  [ConstOnline.Google.mapName]: 'map_google',
  [ConstOnline.OSM.mapName]: 'map_osm',
  [ConstOnline.OrvaneCloud.mapName]: 'map_orvane',
}
/**
 * Users name maps freely. The own-key check gives one called 'constructor' the general picture
 * instead of something inherited.
 */
const pictureOf = ({ mapName }: BaseMap) =>
  Object.hasOwn(pictures, mapName) ? picture(`scene:${pictures[mapName]}`) : getThemeAssets().mine.my_basemap

/** The online maps of the account. A tap looks at one alone. */
export function MyBaseMap() {
  const baseMaps = useStore(accountBaseMaps)
  const menu = useRef<PopMenuHandle>(null)
  // Stays set after the menu has closed, and is replaced when it opens for another row.
  const [chosen, setChosen] = useState<BaseMap>()
  const { Profile, Application } = words()

  // Hands over the whole entry, and the title in the user's language.
  const open = (map: BaseMap) =>
    NavigationService.navigate('MapView', {
      wsData: map,
      isExample: true,
      mapTitle: baseMapTitle(map),
      noLegend: true,
    })
  // The map has to be chosen along with opening, as title and deletion both refer to it. The menu
  // appears where the finger was.
  function openMenu(map: BaseMap, { nativeEvent }: GestureResponderEvent) {
    setChosen(map)
    menu.current?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
  }
  // Compares objects, not names, so of two maps with the same name only the chosen one goes.
  const remove = () =>
    void store.dispatch(setBaseMap({ baseMaps: baseMaps.filter((each) => each !== chosen) }))

  // Called without a map, so the form adds one and replaces none.
  const add = (
    <HeaderButton
      icon={getPublicAssets().common.icon_add}
      aria-label={Profile.SERVICE_ADDRESS}
      onPress={() => NavigationService.navigate('LoadServer')}
    />
  )
  return (
    <Container headerProps={{ title: Profile.BASEMAP, headerRight: add }}>
      <ScrollView>
        {baseMaps.map((map, place) => (
          <MineItem
            key={place}
            image={pictureOf(map)}
            text={baseMapTitle(map)}
            whyNot={isNamed(map.DSParams, map.layerIndex) ? undefined : Application.MAP_UNNAMED}
            showRight={isOwn(map)}
            onPress={() => open(map)}
            onPressMore={(event) => openMenu(map, event)}
          />
        ))}
      </ScrollView>
      <PopMenu
        ref={menu}
        title={chosen && baseMapTitle(chosen)}
        getData={() => [{ title: Profile.DELETE_DATA, action: remove }]}
      />
    </Container>
  )
}
