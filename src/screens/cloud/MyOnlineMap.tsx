/*
 * Lists the maps and scenes of a service and opens the one that is pressed in ScanOnlineMap. The
 * maps either come ready in `mapInfos` or are looked up once by mapsOfData when a `uri` is given;
 * scenes are always taken from the props. Until a lookup has settled, a loading bar stands in
 * place of the lists.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import type { OnlineMapInfo } from '@/bridge/EngineBridge'
import { Container, EmptyView } from '@/components'
import { look } from '@/components/look'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { mapsOfData, NoMaps } from './mapsOfData'
import { PictureRow } from './PictureRow'

interface MyOnlineMapProps {
  /** Of a data item's record, whose maps are to be looked for. */
  uri?: string | null
  /**
   * Shown when there is no `uri` to read from, because the read then gives undefined and the
   * default applies.
   */
  mapInfos?: OnlineMapInfo[]
  scenes?: OnlineMapInfo[]
}

/** The maps that a service shows. */
export function MyOnlineMap({ uri, mapInfos = [], scenes = [] }: MyOnlineMapProps) {
  // Also decides whether anything is read at all. The text "null" counts as no address: undefined,
  // null, '' and 'null' all start with false, while any other text starts the lookup. The flag is
  // cleared on success and on failure alike, so the loading bar can't outlast the request.
  const [isLoading, setLoading] = useState(Boolean(uri) && uri !== 'null')
  // biome-ignore lint/correctness/useExhaustiveDependencies: read once, when the page opens
  const [maps = mapInfos] = useRead(
    async () => (isLoading ? mapsOfData(uri!).finally(() => setLoading(false)) : undefined),
    [],
    (error) =>
      Toast.show(error instanceof NoMaps ? error.message : words().Prompt.NETWORK_ERROR, {
        duration: Toast.DURATION.TOAST_LONG,
      }),
  )

  const { Profile } = words()
  // A section without entries loses its heading too. With two maps and no scenes one section is
  // left; with neither, EmptyView is shown.
  const sections = [
    { title: Profile.MAP_2D, data: maps },
    { title: Profile.SCENE, data: scenes },
  ].filter(({ data }) => data.length > 0)
  return (
    <Container headerProps={{ title: Profile.MAP_ONLINE }}>
      {isLoading && <LoadingBar />}
      {!isLoading && sections.length === 0 && <EmptyView />}
      <ScrollView>
        {!isLoading &&
          sections.map(({ title, data }) => (
            <View key={title} role="group" aria-label={title}>
              <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>
                {title}
              </Text>
              {data.map(({ mapTitle, mapUrl, mapThumbnail }, place) =>
                mapTitle ? (
                  <PictureRow
                    key={mapUrl ?? place}
                    title={mapTitle}
                    picture={mapThumbnail}
                    onPress={() => NavigationService.navigate('ScanOnlineMap', { mapTitle, mapUrl })}
                  >
                    <Text style={[styles.browse, { fontSize: size.fontSize.fontSizeSm }]}>
                      {Profile.BROWSE_MAP}
                    </Text>
                  </PictureRow>
                ) : null,
              )}
            </View>
          ))}
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  title: {
    paddingVertical: 14,
    paddingHorizontal: 16,
    color: look.ink,
    fontWeight: 'bold',
    textAlign: 'left',
    backgroundColor: look.held,
  },
  browse: { alignSelf: 'flex-end', padding: 12, color: look.quiet },
})
