/*
 * Builds the list of entries that lead to published maps, data, articles and other sites. Some
 * entries depend on what has been read: articles on `useArticleNews`, sites on the address from
 * `siteOf`. Both are read again through `usePageFocus`, so the list can change while the app runs.
 * Entries that don't apply are false and are passed over in rendering.
 */
import { Image, type ImageSourcePropType, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { Container, MainTabBar } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { quietly, useReading } from '@/components/useRead'
import { words } from '@/language'
import { useStore } from '@/store'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { toPage } from '@/utils/navigation/toPage'
import { readSites, siteOf } from '@/utils/teamService'
import { type ArticleListType, articleNews, noteRead } from './articles'

/** The tab that leads to what others have published. What this edition has no address for isn't shown. */
export function Find() {
  // In another language every text here is another one.
  useStore(({ setting }) => setting.language)
  // Both hooks run on every render, whatever they return; the condition comes later, in the list,
  // because React needs the same hooks in the same order.
  const news = useArticleNews('OrvaneGroup')
  const know = useArticleNews('OrvaneKnow')
  // The result itself isn't used. The entries below ask `siteOf` while rendering, and an empty
  // address drops the entry.
  const [, readSitesAgain] = useReading(readSites, quietly('Nobody names other sites'))
  usePageFocus(readSitesAgain)
  const { Find: texts, Prompt, Navigator_Label } = words()
  const icons = getThemeAssets().find
  // Titles also serve as React keys, so no two entries may share one.
  const entries: (FindItemProps | false)[] = [
    {
      ...{ title: Prompt.PUBLIC_MAP, info: texts.PUBLIC_MAP_INFO, image: icons.public_map },
      action: toPage('PublicMap'),
    },
    {
      ...{ title: texts.PUBLIC_DATA, info: texts.PUBLIC_DATA_INFO, image: icons.public_data },
      action: toPage('PublicData'),
    },
    news && { ...news, title: Prompt.ORVANE_GROUP, info: texts.ORVANE_INFO, image: icons.orvane },
    know && { ...know, title: Prompt.ORVANE_KNOW, info: texts.ORVANE_KNOW_INFO, image: icons.orvanekonw },
    siteOf('forum') !== '' && {
      ...{ title: Prompt.ORVANE_FORUM, info: texts.ORVANE_FORUM_INFO, image: icons.forum },
      action: toPage('Protocol', { type: 'orvaneForum' }),
    },
    siteOf('academy') !== '' && {
      ...{ title: texts.GIS_ACADEMY, info: texts.GIS_ACADEMY_INFO, image: icons.college },
      action: toPage('Protocol', { type: 'GISAcademy' }),
    },
    {
      ...{ title: texts.ONLINE_COWORK, info: texts.ONLINE_COWORK_INFO, image: icons.onlineCowork },
      action: toPage('CoworkManagePage'),
    },
  ]
  return (
    <Container
      headerProps={{ title: Navigator_Label.EXPLORE, withoutBack: true }}
      bottomBar={<MainTabBar navigation={NavigationService} />}
      showFullInMap
      hideInBackground={false}
    >
      <ScrollView>{entries.map((entry) => entry && <FindItem key={entry.title} {...entry} />)}</ScrollView>
    </Container>
  )
}

/** How the entry of a list of articles behaves; false when there is no such list. */
function useArticleNews(type: ArticleListType) {
  // `setNews` is taken as well, so that the mark can be cleared without another reading.
  const [news, readAgain, setNews] = useReading(
    () => articleNews(type),
    quietly('Nobody knows of new articles'),
  )
  usePageFocus(readAgain)
  // Stands after the hooks on purpose, as an earlier return would change their number between
  // renders. The entry stays away until something has been read.
  if (!news) return false
  const callback = () => {
    // Clears the spot on this page at once, without waiting for `noteRead`.
    setNews({ ...news, isNew: false })
    // Notes the time that came with the news, not the moment of reading.
    void noteRead(type, news.time)
  }
  return {
    isInformSpot: news.isNew,
    // The callback goes along only if there is something new; spreading false adds nothing, so
    // otherwise the page gets just the type.
    action: () => NavigationService.navigate('OrvaneKnown', { type, ...(news.isNew && { callback }) }),
  }
}

/**
 * What one entry needs; the objects from `useArticleNews` fill in `isInformSpot` and `action`, and
 * the list adds the rest.
 */
interface FindItemProps {
  title: string
  info: string
  image: ImageSourcePropType
  /** There is something new behind it. */
  isInformSpot?: boolean
  action: () => void
}

/**
 * The spot is a plain coloured view without a text, so the label carries a "●" in its place for
 * screen readers.
 */
function FindItem({ title, info, image, isInformSpot = false, action }: FindItemProps) {
  return (
    <ListRow
      aria-label={isInformSpot ? `${title} ●` : title}
      aria-description={info}
      onPress={action}
      style={styles.row}
    >
      <View>
        <Image source={image} style={styles.image} />
        {isInformSpot && <View style={styles.spot} />}
      </View>
      <View style={styles.words}>
        <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
        <Text style={[styles.info, { fontSize: size.fontSize.fontSizeSm }]}>{info}</Text>
      </View>
      <Image source={getPublicAssets().common.icon_move} style={styles.arrow} />
    </ListRow>
  )
}

/**
 * The spot is placed by `end` instead of `right`, so it changes sides with the writing direction.
 */
const styles = StyleSheet.create({
  row: { minHeight: 76, gap: 16, paddingVertical: 12 },
  image: { width: 44, height: 44 },
  spot: {
    position: 'absolute',
    top: -2,
    end: -2,
    width: 12,
    height: 12,
    borderRadius: 6,
    backgroundColor: look.alarm,
  },
  words: { flex: 1, minWidth: 0, gap: 4 },
  title: { color: look.ink, textAlign: 'left' },
  info: { color: look.quiet, textAlign: 'left' },
  arrow: { width: 24, height: 24 },
})
