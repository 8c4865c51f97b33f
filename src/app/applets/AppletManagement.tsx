/*
 * Shows the account's map modules on two cards: the enabled ones, and below them what could be
 * added, which mixes modules that are left out with packages from the server. Two separate reads
 * feed the page, and `load` repeats both after a pull on the page or after a module has been
 * enabled. A tap on a package goes to `fetchPackage`, and its progress comes back to the tile
 * through `usePackageState`.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { Container, EmptyView } from '@/components'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { whyNotOnline } from '@/utils/whyNotOnline'
import { appletsOfAccount, enableApplets } from './enabledApplets'
import { fetchPackage, findPackages, type Package } from './packages'
import { usePackageState } from './usePackageState'

/** Where there are none, perhaps the reason. */
async function offeredPackages(): Promise<{ found: Package[]; whyNone?: string }> {
  // A failure becomes an ordinary result, so the page still gets an empty list and can show
  // `whyNone` in place of the usual text for no applets.
  try {
    return { found: (await findPackages()).content }
  } catch (error) {
    console.warn(`Packages can't be listed: ${error}`)
    return { found: [], whyNone: whyNotOnline(error) }
  }
}

/** Map modules of the account's own choice, and newer scripts that bring more of them. */
export function AppletManagement() {
  // The default stands in while nothing has been read, so both lists can be mapped from the first
  // render on.
  const [applets = { enabled: [], others: [] }, readApplets] = useRead(appletsOfAccount, [])
  const [offers, findOffers] = useRead(offeredPackages, [])
  // Modules that are left out count as known too. With "Forest" among `others`, a package for
  // "Forest" isn't offered a second time beside it.
  const known = [...applets.enabled, ...applets.others]
  // Undefined until the offers have come, which holds back both empty views below. An empty array
  // means that there is really nothing to offer.
  const packages = offers?.found.filter(({ key }) => !known.includes(key))
  const load = () => Promise.all([readApplets(), findOffers()])

  const { Application, Profile, Find } = words()
  // The other page gets the enabled keys as they are at the tap, and `load` as `refresh`, with
  // which it can have this page read again.
  const manage = () => NavigationService.navigate('AppletList', { data: applets.enabled, refresh: load })
  return (
    <Container headerProps={{ title: Find.APPLET }}>
      <ScrollView refreshControl={<RefreshControl onRefresh={load} />}>
        <View role="group" aria-label={Profile.MY_APPLET} style={styles.card}>
          <View style={styles.head}>
            <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>
              {Profile.MY_APPLET}
            </Text>
            <Pressable
              role="button"
              aria-label={`${Application.MENU}: ${Profile.MY_APPLET}`}
              onPress={manage}
              style={({ pressed }) => [styles.manage, pressed && styles.held]}
            >
              <Image source={getThemeAssets().find.list} style={styles.icon} />
            </Pressable>
          </View>
          <View style={styles.tiles}>
            {applets.enabled.map((key) => (
              <Tile key={key} title={key} />
            ))}
          </View>
          {packages && applets.enabled.length === 0 && <EmptyView />}
        </View>
        <View role="group" aria-label={Profile.UN_DOWNLOADED_APPLET} style={styles.card}>
          <Text role="heading" style={[styles.title, styles.head, { fontSize: size.fontSize.fontSizeLg }]}>
            {Profile.UN_DOWNLOADED_APPLET}
          </Text>
          <View style={styles.tiles}>
            {applets.others.map((key) => (
              <Tile
                key={key}
                title={key}
                onPress={() => void enableApplets([...applets.enabled, key]).then(load)}
              />
            ))}
            {packages?.map((item) => (
              <AppletItem key={item.id} item={item} />
            ))}
          </View>
          {packages?.length === 0 && applets.others.length === 0 && (
            <EmptyView title={offers?.whyNone || Application.NO_APPLETS} />
          )}
        </View>
      </ScrollView>
    </Container>
  )
}

/** A package, which is fetched by a tap. */
function AppletItem({ item }: { item: Package }) {
  // This has to be a component of its own: the hook is needed once for each package, and hooks
  // can't be called in a `map` whose length changes.
  const { state, isOnItsWay } = usePackageState(item)
  // The tile can still be tapped during the download. `fetchPackage` answers a second tap with a
  // message and starts nothing.
  return (
    <Tile title={item.key} state={state} isOnItsWay={isOnItsWay} onPress={() => void fetchPackage(item)} />
  )
}

interface TileProps {
  /**
   * The key of a map module, shown as it is.
   */
  title: string
  /** How far its download is. */
  state?: string
  /**
   * Lays a veil with the download icon over the image and marks the tile as busy. It doesn't
   * disable the tile.
   */
  isOnItsWay?: boolean
  /**
   * Without it the tile is disabled, as those of the enabled modules are.
   */
  onPress?: () => void
}

/**
 * The spoken name puts the state before the title, such as "40% Forest". A tile without a state is
 * named by its title alone.
 */
function Tile({ title, state, isOnItsWay = false, onPress }: TileProps) {
  // Read in each render, because `styles` is made once when the module loads and would keep the
  // size of that moment.
  const small = { fontSize: size.fontSize.fontSizeSm }
  return (
    <Pressable
      role="button"
      aria-label={state ? `${state} ${title}` : title}
      aria-busy={isOnItsWay}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, pressed && styles.held]}
    >
      <View>
        <Image source={getThemeAssets().mine.my_applets_default} style={styles.image} />
        {isOnItsWay && (
          <View style={styles.veil}>
            <Image source={getPublicAssets().common.icon_download} style={styles.icon} />
          </View>
        )}
      </View>
      <Text numberOfLines={2} style={[styles.ink, small]}>
        {title}
      </Text>
      {state && <Text style={[styles.quiet, small]}>{state}</Text>}
    </Pressable>
  )
}

/**
 * A tile takes a quarter of the width, so four stand in a row. The veil's radius of 26 is half of
 * the image's 52, which makes it a circle over the image. The casts to `object` let `overflowWrap`
 * through, which React Native's own style types don't know.
 */
const styles = StyleSheet.create({
  card: { borderBottomWidth: 8, borderBottomColor: look.held },
  head: { minHeight: 52, paddingHorizontal: 16, flexDirection: 'row', alignItems: 'center' },
  title: {
    flex: 1,
    color: look.ink,
    fontWeight: 'bold',
    textAlign: 'left',
    alignContent: 'center',
  } as object,
  manage: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
  tiles: { minHeight: 24, flexDirection: 'row', flexWrap: 'wrap' },
  tile: {
    width: '25%',
    minHeight: 112,
    gap: 4,
    paddingVertical: 8,
    paddingHorizontal: 4,
    alignItems: 'center',
  },
  image: { width: 52, height: 52 },
  veil: {
    position: 'absolute',
    inset: 0,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#fffc',
  },
  ink: { color: look.ink, textAlign: 'center', overflowWrap: 'anywhere' } as object,
  quiet: { color: look.quiet, textAlign: 'center', overflowWrap: 'anywhere' } as object,
})
