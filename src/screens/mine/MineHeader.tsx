/*
 * Draws the top of the user's page: a picture with either the configured logos or the account on
 * it, and a button that leads to the search. One logo is enough to take the account's place, and
 * with it go the ways to login, profile and change of account. How the device is held decides the
 * background, its height and where the search button stands. User and logos come from the store,
 * so the header follows their changes.
 */
import { Image, ImageBackground, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { useStore } from '@/store'
import { color, size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'

/** Who is at work, and the way to a search through their data. */
export function MineHeader() {
  const user = useStore((state) => state.user.currentUser)
  const across = isAcross(useDevice())
  const { mine } = getThemeAssets()
  // All three are optional. With only the first one set, the row shows that logo, then the avatar
  // in the middle, and nothing in third place.
  const { logo1, logo2, logo3 } = useStore(({ appConfig }) => appConfig)
  const hasLogos = Boolean(logo1 || logo2 || logo3)
  // Made once and put in one of two places: upright below the picture, across beside the account.
  // Across with logos, neither place draws it.
  const search = <SearchButton />
  return (
    <View role="banner">
      <ImageBackground
        source={across ? mine.bg_my_transverse : mine.bg_my}
        resizeMode="cover"
        style={[styles.ground, { minHeight: across ? 84 : 150 }]}
      >
        {hasLogos ? <Logos pictures={[logo1, logo2 ?? 'avatar', logo3]} /> : <Account user={user} />}
        {across && !hasLogos && <View style={styles.beside}>{search}</View>}
      </ImageBackground>
      {!across && <View style={styles.below}>{search}</View>}
    </View>
  )
}

/**
 * Shared by the logos and the account. The white disc is 60 wide with a radius of 30, which makes
 * it round.
 */
const Avatar = () => (
  <View style={styles.head}>
    <Image source={getPublicAssets().common.icon_avatar} style={styles.avatar} />
  </View>
)

/**
 * The word 'avatar' is a marker here, not an address, and a missing logo draws nothing. The places
 * are fixed, so the index is a steady key.
 */
const Logos = ({ pictures }: { pictures: readonly (string | undefined)[] }) =>
  pictures.map((uri, place) =>
    uri === 'avatar' ? (
      <Avatar key={place} />
    ) : (
      uri && <Image key={place} source={{ uri }} resizeMode="contain" style={styles.logo} />
    ),
  )

/**
 * Returns two siblings without a view around them, so that both become items of the row that the
 * background lays out. A guest gets only the first, which then leads to the login instead of the
 * profile.
 */
function Account({ user }: { user: { userName?: string; userType?: string } }) {
  const { Profile } = words()
  const isGuest = UserType.isProbationUser(user)
  // An empty name falls back to 'Customer' as well as a missing one.
  const name = isGuest ? Profile.LOGIN_NOW : user.userName || 'Customer'
  // The first match wins. Where neither fits, the second line is left out altogether.
  const kind = UserType.isOnlineUser(user) ? 'Online' : UserType.isZandorUser(user) ? 'Zandor' : undefined
  return (
    <>
      <Pressable
        role="button"
        aria-label={name}
        onPress={() => NavigationService.navigate(isGuest ? 'Login' : 'Personal')}
        style={styles.account}
      >
        <Avatar />
        <View style={styles.words}>
          <Text numberOfLines={2} style={[styles.name, { fontSize: size.fontSize.fontSizeXl }]}>
            {name}
          </Text>
          {kind && <Text style={[styles.kind, { fontSize: size.fontSize.fontSizeSm }]}>{kind}</Text>}
        </View>
      </Pressable>
      {!isGuest && (
        <Pressable
          role="button"
          onPress={() => NavigationService.navigate('ToggleAccount')}
          style={styles.change}
        >
          <Text style={[styles.kind, { fontSize: size.fontSize.fontSizeSm }]}>{Profile.SWITCH_ACCOUNT}</Text>
        </Pressable>
      )}
    </>
  )
}

/**
 * Only looks like a field: the typing happens on the page that it opens, which is called without a
 * text to start from.
 */
function SearchButton() {
  const { SEARCH } = words().Profile
  return (
    <Pressable
      role="button"
      aria-label={SEARCH}
      onPress={() => NavigationService.navigate('SearchMine')}
      style={styles.search}
    >
      <Image source={getPublicAssets().common.icon_search_a0} style={styles.glass} />
      <Text style={[styles.hint, { fontSize: size.fontSize.fontSizeMd }]}>{SEARCH}</Text>
    </Pressable>
  )
}

/**
 * Logos share the width equally by their flex. The account may shrink, so a long name wraps to its
 * two lines instead of pushing the change button out, and that button's automatic margin moves it
 * to the far end. The search button's radius is half its least height, 23 of 46, for round ends.
 */
const styles = StyleSheet.create({
  ground: { paddingHorizontal: 20, gap: 16, flexDirection: 'row', alignItems: 'center' },
  account: { minHeight: 64, gap: 14, flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
  head: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.white,
  },
  avatar: { width: 40, height: 40 },
  logo: { flex: 1, height: 60 },
  words: { flexShrink: 1, gap: 2 },
  name: { color: color.white, fontWeight: 'bold', textAlign: 'left' },
  kind: { color: color.white, textAlign: 'left' },
  change: { minHeight: 44, maxWidth: 110, marginLeft: 'auto', justifyContent: 'center' },
  beside: { flex: 1 },
  below: { paddingTop: 14, paddingHorizontal: 20 },
  search: {
    minHeight: 46,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 23,
    backgroundColor: look.surface,
  },
  glass: { width: 22, height: 22 },
  hint: { color: look.quiet },
})
