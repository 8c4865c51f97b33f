/*
 * Shows the panel that edits a search it does not own: each input, order button and checkbox turns
 * into a partial change for setParams, and the new search comes back as a prop. Nothing is held
 * back until the panel closes, so confirming merely hides it. Checkboxes stand for groups of
 * types, and the row for all of them is handled as one more group.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { Button, Input } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { size } from '@/styles'
import type { PublicSearch } from './usePublicData'

/** Kinds of data as people name them, and what the service calls them. */
const groups = [
  { title: 'ONLINE_WORKSPACE', types: ['WORKSPACE'] },
  { title: 'ONLINE_DATASOURCE', types: ['PQB'] },
  { title: 'ONLINE_SYMBOL', types: ['MARKERSYMBOL', 'LINESYMBOL', 'FILLSYMBOL'] },
  { title: 'ONLINE_COLORSCHEME', types: ['COLORSCHEME'] },
] as const

/**
 * The values of orderBy go into the search as they are, in their mixed spelling; title and icon
 * are keys into the words and the theme's pictures.
 */
const orders = [
  { orderBy: 'fileName', title: 'SORT_BY_NAME', icon: 'sort_name' },
  { orderBy: 'LASTMODIFIEDTIME', title: 'SORT_BY_TIME', icon: 'sort_time' },
] as const

/**
 * Flattened from the groups, so a type added there joins the row for all and the initial search by
 * itself. The wider annotation lets it stand wherever a search's list of plain strings is
 * expected.
 */
const allTypes: readonly string[] = groups.flatMap(({ types }) => types)

/**
 * The search a page starts with: each type of the groups, ordered by time of change and
 * descending.
 */
export const wholeSearch: PublicSearch = { types: allTypes, orderBy: 'LASTMODIFIEDTIME', orderType: 'DESC' }

interface PublicDataSearchMenuProps {
  search: PublicSearch
  /**
   * Takes only the fields that change, and the owner merges them into the search. Keywords given
   * as undefined therefore overwrite the earlier ones, while a field left out keeps its value.
   */
  setParams: (changes: Partial<PublicSearch>) => void
  close: () => void
}

/** Narrows and sorts what others have published. Every change counts at once. */
export function PublicDataSearchMenu({ search, setParams, close }: PublicDataSearchMenuProps) {
  const across = isAcross(useDevice())
  const { Find, Profile } = words()
  // Absent keywords become an empty text here, which keeps the input controlled; on the way back
  // the input turns an empty text into undefined again.
  const { types, orderBy, orderType, keywords = '' } = search
  const text = [styles.text, { fontSize: size.fontSize.fontSizeLg }]

  // A group counts as chosen only when all its types are: with MARKERSYMBOL and LINESYMBOL but no
  // FILLSYMBOL, the symbols stay unchecked.
  const isChosen = (group: readonly string[]) => group.every((type) => types.includes(type))
  // Takes a fully chosen group out, and otherwise adds it whole. Removing its types before
  // appending them prevents duplicates: with only PQB chosen, the row for all first drops PQB and
  // then adds all six types, so PQB is there once. Tapping that row again leaves an empty list.
  const toggle = (group: readonly string[]) =>
    setParams({
      types: isChosen(group)
        ? types.filter((type) => !group.includes(type))
        : [...types.filter((type) => !group.includes(type)), ...group],
    })
  // A tap on the field in use turns a descending order round; any other tap starts descending.
  // From LASTMODIFIEDTIME DESC, the time button gives ASC, and the name button then gives fileName
  // DESC.
  const order = (wanted: PublicSearch['orderBy']) =>
    setParams({ orderBy: wanted, orderType: wanted === orderBy && orderType === 'DESC' ? 'ASC' : 'DESC' })

  return (
    <View
      role="dialog"
      aria-label={Find.CONFIRM}
      style={[styles.panel, across ? styles.beside : styles.above]}
    >
      <Input
        value={keywords}
        placeholder={Profile.SEARCH}
        returnKeyType="search"
        keyboardAppearance="default"
        showClear
        onChangeText={(typed) => setParams({ keywords: typed || undefined })}
        onClear={() => setParams({ keywords: undefined })}
        onSubmitEditing={close}
        style={styles.field}
      />
      <View style={styles.orders}>
        {orders.map(({ orderBy: field, title, icon }) => (
          <Pressable
            key={field}
            role="button"
            aria-label={Find[title]}
            aria-pressed={field === orderBy}
            onPress={() => order(field)}
            style={({ pressed }) => [styles.order, pressed && styles.held]}
          >
            <Image source={getThemeAssets().find[icon]} style={styles.icon} />
            <Text style={[styles.text, styles.shrinking, { fontSize: size.fontSize.fontSizeMd }]}>
              {Find[title]}
              {field === orderBy && (orderType === 'ASC' ? '\u00a0↑' : '\u00a0↓')}
            </Text>
          </Pressable>
        ))}
      </View>
      <ScrollView style={styles.types}>
        {[{ title: 'ALL', types: allTypes } as const, ...groups].map((group) => (
          <ListRow
            key={group.title}
            role="checkbox"
            aria-checked={isChosen(group.types)}
            aria-label={Find[group.title]}
            onPress={() => toggle(group.types)}
            style={styles.type}
          >
            <Text style={text}>{Find[group.title]}</Text>
            <Image
              source={getPublicAssets().common[isChosen(group.types) ? 'icon_check' : 'icon_uncheck']}
              style={styles.icon}
            />
          </ListRow>
        ))}
      </ScrollView>
      <View style={styles.buttons}>
        <Button
          title={Find.RESET}
          type="GRAY"
          onPress={() => keywords && setParams({ keywords: undefined })}
          style={styles.button}
        />
        <Button title={Find.CONFIRM} onPress={close} style={styles.button} />
      </View>
    </View>
  )
}

/**
 * Above the page the panel may take 65% of the height, beside it half the width. The list of types
 * is allowed to shrink and scroll, so that the buttons under it keep their place on a low screen.
 */
const styles = StyleSheet.create({
  panel: { position: 'absolute', top: 0, end: 0, backgroundColor: look.surface },
  above: { width: '100%', maxHeight: '65%' },
  beside: { width: '50%', height: '100%' },
  field: { margin: 16 },
  orders: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: look.line },
  order: {
    flex: 1,
    minHeight: 52,
    gap: 6,
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
  text: { color: look.ink, textAlign: 'left' },
  shrinking: { flexShrink: 1 },
  types: { flexShrink: 1 },
  type: { justifyContent: 'space-between' },
  buttons: { gap: 16, padding: 16, flexDirection: 'row' },
  button: { flex: 1 },
})
