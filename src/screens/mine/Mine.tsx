/*
 * Draws the grid of buttons that leads from the user's page to their data, services and applets,
 * with the header above it and the tab bar below. The app's configuration names the entries and
 * their order, and a table built at each render gives every known key its title, picture and way
 * to go. The kind of user then decides what is left of them. Nothing is loaded here: a tap only
 * navigates.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { getThemeAssets } from '@/assets'
import { Container, MainTabBar } from '@/components'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { hasLargeLetters } from '@/platform/letters'
import { useStore } from '@/store'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { toPage } from '@/utils/navigation/toPage'
import type { MyDataListPage } from './list/MyData'
import { MineHeader } from './MineHeader'

/**
 * The picture's name also serves as the React key of its button, so two entries shown together
 * need different pictures.
 */
interface Entry {
  title: string
  image: keyof ReturnType<typeof getThemeAssets>['mine']
  open(): void
}

/**
 * Has to run at each render, since the titles are read from the language in use at that moment.
 * The user's name goes only to the import page.
 */
function entriesByKey(userName: string): Record<string, Entry> {
  const { Profile, Find } = words()
  // For the pages that list one sort of data: the text on the button is handed on as the page's
  // title too, so both read the same.
  const list = (title: string, image: Entry['image'], page: MyDataListPage): Entry => ({
    ...{ title, image },
    open: toPage(page, { title }),
  })
  // The keys are compared with those of the configuration letter by letter, so their mixed
  // spelling has to stay.
  return {
    IMPORT: { title: Profile.IMPORT, image: 'my_import', open: toPage('MyLocalData', { userName }) },
    MY_SERVICE: { title: Profile.MY_SERVICE, image: 'my_service', open: toPage('MyService') },
    DATA: list(Profile.DATA, 'my_data', 'MyDatasource'),
    MARK: list(Profile.MARK, 'my_plot', 'MyLabel'),
    MAP: list(Profile.MAP, 'my_map', 'MyMap'),
    SCENE: list(Profile.SCENE, 'my_scene', 'MyScene'),
    BASE_MAP: { title: Profile.BASEMAP, image: 'my_basemap', open: toPage('MyBaseMap') },
    SYMBOL: list(Profile.SYMBOL, 'my_symbol', 'MySymbol'),
    TEMPLATE: list(Profile.TEMPLATE, 'my_applets_default', 'MyTemplate'),
    MyColor: list(Profile.COLOR_SCHEME, 'my_color', 'MyColor'),
    MyApplet: { title: Find.APPLET, image: 'my_applets', open: toPage('AppletManagement') },
    AIModel: list(Profile.AIMODEL, 'my_ai', 'MyAIModel'),
  }
}

/** The door to the account and to everything that it keeps on the device. */
export function Mine() {
  // In another language every text here is another one.
  useStore(({ setting }) => setting.language)
  const user = useStore((state) => state.user.currentUser)
  const modules = useStore(({ appConfig }) => appConfig.mineModules ?? []) as { key: string }[]
  const across = isAcross(useDevice())

  const isGuest = UserType.isProbationUser(user)
  // A user of none of these three kinds gets an empty grid, whatever is configured.
  const isKnown = isGuest || UserType.isOnlineUser(user) || UserType.isZandorUser(user)
  // A guest goes by 'Customer' even if a name is stored. For others only a missing name is
  // replaced, not an empty one.
  const byKey = entriesByKey(isGuest ? 'Customer' : (user.userName ?? 'Customer'))
  // Keeps the configured order and drops keys that the table lacks. The own-key check also stops a
  // key like 'toString' from finding something inherited. For a guest, IMPORT, MY_SERVICE and an
  // unknown key leave IMPORT alone.
  const entries = modules.flatMap(({ key }) =>
    isKnown && Object.hasOwn(byKey, key) && !(isGuest && key === 'MY_SERVICE') ? [byKey[key]!] : [],
  )
  // Eight buttons fill a row across, four upright, three with large letters.
  return (
    <Container
      withoutHeader
      showFullInMap
      hideInBackground={false}
      bottomBar={<MainTabBar navigation={NavigationService} />}
    >
      <MineHeader />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.grid}>
        {entries.map(({ title, image, open }) => (
          <Pressable
            key={image}
            role="button"
            aria-label={title}
            onPress={open}
            style={({ pressed }) => [
              styles.entry,
              { width: across ? '12.5%' : hasLargeLetters ? '33.3%' : '25%' },
              pressed && styles.held,
            ]}
          >
            <Image source={getThemeAssets().mine[image]} style={styles.image} />
            <Text numberOfLines={3} style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>
              {title}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </Container>
  )
}

/**
 * The widths of a row add up to a full hundred percent (8 × 12.5 or 4 × 25), so a gap in the grid
 * would push the last button into the next row. Space between buttons comes from their own
 * padding.
 */
const styles = StyleSheet.create({
  grid: { paddingVertical: 12, flexDirection: 'row', flexWrap: 'wrap' },
  entry: {
    minHeight: 100,
    gap: 8,
    paddingVertical: 14,
    paddingHorizontal: 4,
    alignItems: 'center',
    borderRadius: 8,
  },
  held: { backgroundColor: look.held },
  image: { width: 44, height: 44 },
  title: { color: look.ink, textAlign: 'center' },
})
