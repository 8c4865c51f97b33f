/*
 * Shows the account's published services in two foldable sections, private and public, and lets
 * the user open, delete or change the visibility of each. The list and the calls that change it
 * come from useServices; this component holds only what concerns the display: folded sections, the
 * service whose menu is open, and whether the first request is still running. Further services are
 * loaded as the user nears the end of the list.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import type { PublishedService } from '@/bridge/EngineBridge'
import { Container, PopMenu, type PopMenuHandle } from '@/components'
import { NearEnd } from '@/components/List/NearEnd'
import { look } from '@/components/look'
import { IndicatorLoading } from '@/components/Progress/IndicatorLoading'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { RefreshControl } from '@/components/RefreshControl'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { toggled } from '@/utils/toggled'
import { PictureRow } from './PictureRow'
import { isPublic, useServices } from './useServices'

/** The map services that the account has published: those that it alone sees, and those for everybody. */
export function MyService() {
  // `services` is undefined as long as no list has been had, which differs from an empty one: the
  // first leads to the loading bar or the network message, the second to NO_SERVICE in each open
  // section.
  const { services, isWhole, reload, loadMore, turnPublic, remove } = useServices()
  // Titles of the folded sections. Both begin unfolded.
  const [folded, setFolded] = useState<readonly string[]>([])
  // One menu serves all rows, so the service it was opened for has to be remembered.
  const [chosen, setChosen] = useState<PublishedService>()
  // Falls to false when the first request ends, however it ends, and isn't raised again. A later
  // reload by pulling down therefore doesn't bring back the loading bar.
  const [isAsking, setAsking] = useState(true)
  const menu = useRef<PopMenuHandle>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: read when the page opens, and then when asked
  useEffect(() => void reload().finally(() => setAsking(false)), [])

  const { Find, Profile, Prompt } = words()
  const line = (text: string) => (
    <Text style={[styles.line, { fontSize: size.fontSize.fontSizeLg }]}>{text}</Text>
  )
  // Both lists are filtered from the same array, so a service changes sections as soon as isPublic
  // answers differently for it.
  const sections = [
    { title: Profile.PRIVATE_SERVICE, data: services?.filter((each) => !isPublic(each)) ?? [] },
    { title: Profile.PUBLIC_SERVICE, data: services?.filter(isPublic) ?? [] },
  ]
  const fold = (title: string) => setFolded(toggled(folded, title))
  // Comparing counts is enough, because only titles of these sections get into `folded`. When both
  // are folded, the end of the list is in view at once, and NearEnd would ask for more that nobody
  // sees; it is left out then. Otherwise its key, the number of services, mounts it anew after
  // each addition, so it can report the end again.
  const isAllFolded = folded.length === sections.length

  // Built from the service as it is now: the first entry offers the opposite of its present
  // visibility.
  const entriesOf = (service: PublishedService) => [
    {
      title: isPublic(service) ? Profile.SET_AS_PRIVATE_SERVICE : Profile.SET_AS_PUBLIC_SERVICE,
      action: () => void turnPublic(service),
    },
    {
      title: Profile.DELETE,
      async action() {
        GLOBAL.Loading?.setLoading(true, Prompt.DELETING_SERVICE)
        await remove(service)
        GLOBAL.Loading?.setLoading(false)
      },
    },
  ]
  return (
    <Container headerProps={{ title: Profile.MY_SERVICE }}>
      {isAsking && !services && <LoadingBar />}
      <ScrollView refreshControl={<RefreshControl onRefresh={reload} />}>
        {!isAsking && !services && line(Find.NETWORK_ERROR)}
        {services &&
          sections.map(({ title, data }) => (
            <View key={title} role="group" aria-label={title}>
              <FoldingTitle title={title} isFolded={folded.includes(title)} onPress={() => fold(title)} />
              {!folded.includes(title) &&
                data.map((service) => (
                  <PictureRow
                    key={service.id}
                    title={service.resTitle}
                    picture={service.thumbnail}
                    onPress={() => open(service)}
                  >
                    <Pressable
                      role="button"
                      aria-label={`${words().Application.MENU}: ${service.resTitle}`}
                      onPress={({ nativeEvent }) => {
                        // The menu takes its title and entries from `chosen`, so this goes along
                        // with opening it at the point that was pressed.
                        setChosen(service)
                        menu.current?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
                      }}
                      style={({ pressed }) => [styles.more, pressed && styles.held]}
                    >
                      <Image source={getPublicAssets().common.icon_more_v} style={styles.icon} />
                    </Pressable>
                  </PictureRow>
                ))}
              {!folded.includes(title) && data.length === 0 && line(Profile.NO_SERVICE)}
            </View>
          ))}
        {services && !isWhole && !isAllFolded && (
          <>
            <NearEnd key={services.length} onReach={loadMore} />
            <IndicatorLoading title={Prompt.LOADING} />
          </>
        )}
      </ScrollView>
      <PopMenu
        ref={menu}
        title={chosen?.resTitle}
        hasCancel={false}
        getData={() => (chosen ? entriesOf(chosen) : [])}
      />
    </Container>
  )
}

/**
 * Scenes or maps alone are enough to open the page. A missing list counts like an empty one, and
 * with neither the user gets a message instead of an empty page.
 */
function open({ scenes, mapInfos }: PublishedService): void {
  if (scenes?.length || mapInfos?.length) NavigationService.navigate('MyOnlineMap', { scenes, mapInfos })
  else Toast.show(words().Application.SERVICE_WITHOUT_MAP)
}

const styles = StyleSheet.create({
  more: { width: 56, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
  line: { padding: 20, color: look.quiet, textAlign: 'center' },
})
