/*
 * Lists the sample data offered for the current map module and fetches the ones that are tapped.
 * The page reads module and language from the store and asks for the published samples; every
 * offer then becomes a card that finds out for itself whether its data are on the device. Cards
 * also watch the downloads in the store, so one that is built while its sample is under way shows
 * that too.
 */
import { useState } from 'react'
import { ActivityIndicator, Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { Container, EmptyView } from '@/components'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { quietly, useRead } from '@/components/useRead'
import { words } from '@/language'
import { store, useStore } from '@/store'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { Module } from '../mapModules/Module'
import { fetchSample, hasSample, publishedSamples, type SampleOffer } from './sampleData'

interface SampleMapProps {
  /** Runs before the page goes back to whoever shows what was fetched. */
  refreshAction?: () => unknown
}

/** The sample data of the map module in use, to be fetched one by one. */
export function SampleMap({ refreshAction }: SampleMapProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: without a network the list of before stays
  const [offers, getData] = useRead(async (): Promise<readonly SampleOffer[]> => {
    const { mapModules, setting } = store.getState()
    // The cast admits that no module may be current; the names asked for are then an empty list.
    const module = mapModules.modules[mapModules.currentMapModule] as Module | undefined
    const found = await publishedSamples(module?.getExampleName(setting.language) ?? [])
    if (!found) Toast.show(words().Prompt.NETWORK_ERROR)
    // Only a missing answer counts as a failure, as an empty list is truthy and passes without a
    // message. When there is no earlier list either, `[]` still ends the waiting: `undefined`
    // shows the spinner, an empty list the empty view.
    return found ?? offers ?? []
  }, [])

  return (
    <Container
      headerProps={{
        title: words().Profile.SAMPLEDATA,
        backAction() {
          refreshAction?.()
          NavigationService.goBack()
        },
      }}
    >
      <ScrollView refreshControl={<RefreshControl onRefresh={getData} />} contentContainerStyle={styles.grid}>
        {offers === undefined && (
          <ActivityIndicator aria-label={words().Prompt.LOADING} style={styles.waiting} />
        )}
        {offers?.length === 0 && <EmptyView />}
        {offers?.map((offer) => (
          <View key={offer.id} style={styles.cell}>
            <SampleDataItem offer={offer} />
          </View>
        ))}
      </ScrollView>
    </Container>
  )
}

/**
 * Progress goes before everything else: the button is there only while neither the card nor the
 * store knows of a download, and it is disabled once the data are here. The size is divided by
 * 1024 twice, so 1572864 reads `1.50 MB`.
 */
function SampleDataItem({ offer }: { offer: SampleOffer }) {
  const isOnItsWay = useStore(({ down }) => down.downloads.some(({ id }) => id === offer.id))
  // Covers the time in which the store doesn't list the download; a card built anew starts with
  // false and relies on the store.
  const [isBusy, setBusy] = useState(false)
  const { name, thumbnail } = offer
  // A card that is built during a download learns of its end here.
  const [isHere, , setHere] = useRead(
    async () => !isOnItsWay && hasSample(name),
    [isOnItsWay, name],
    quietly('Nobody knows what was fetched'),
  )

  // Being busy is set before the first await, which replaces the button by the spinner and so
  // keeps a second tap from starting the same download. A result of false brings the button back,
  // enabled for another try, and no message of success appears.
  async function download() {
    const { DOWNLOAD, DOWNLOAD_SUCCESSFULLY } = words().Prompt
    setBusy(true)
    Toast.show(`${DOWNLOAD} ${name}`)
    const isDone = await fetchSample({ ...offer, moduleKey: GLOBAL.Type })
    setBusy(false)
    setHere(isDone)
    if (isDone) Toast.show(`${name} ${DOWNLOAD_SUCCESSFULLY}`)
  }
  const { Prompt } = words()
  return (
    <View role="group" aria-label={name} style={styles.card}>
      {thumbnail ? (
        <Image source={{ uri: thumbnail }} resizeMode="cover" style={styles.picture} />
      ) : (
        <View style={[styles.picture, styles.bare]}>
          <Image source={getThemeAssets().mine.my_map} style={styles.sign} />
        </View>
      )}
      <Text numberOfLines={1} style={[styles.name, { fontSize: size.fontSize.fontSizeLg }]}>
        {name}
      </Text>
      <View style={styles.foot}>
        <Text style={[styles.size, { fontSize: size.fontSize.fontSizeSm }]}>
          {`${(offer.size / 1024 / 1024).toFixed(2)} MB`}
        </Text>
        {isBusy || isOnItsWay ? (
          <View role="progressbar" aria-label={`${Prompt.DOWNLOADING} ${name}`} style={styles.button}>
            <ActivityIndicator aria-hidden />
          </View>
        ) : (
          <Pressable
            role="button"
            aria-label={`${isHere ? Prompt.DOWNLOAD_SUCCESSFULLY : Prompt.DOWNLOAD} ${name}`}
            disabled={isHere}
            onPress={() => void download()}
            style={({ pressed }) => [styles.button, pressed && styles.held]}
          >
            <Image
              source={
                isHere ? getPublicAssets().common.icon_complete : getPublicAssets().common.icon_download
              }
              style={styles.icon}
            />
          </Pressable>
        )}
      </View>
    </View>
  )
}

/**
 * Cells take half the row up to 260: a content width of 400 gives two of 200, and from 780 on
 * three fit side by side. `flexGrow` lets the grid fill the page when there are few cards or none.
 */
const styles = StyleSheet.create({
  grid: { flexGrow: 1, flexDirection: 'row', flexWrap: 'wrap', alignContent: 'flex-start', padding: 8 },
  waiting: { flex: 1, marginTop: 60 },
  cell: { width: '50%', maxWidth: 260, padding: 8 },
  card: {
    backgroundColor: look.surface,
    borderWidth: 1,
    borderColor: look.line,
    borderRadius: 12,
    overflow: 'hidden',
  },
  picture: { width: '100%', aspectRatio: 4 / 3 },
  bare: { alignItems: 'center', justifyContent: 'center', backgroundColor: look.held },
  sign: { width: 44, height: 44 },
  name: { paddingTop: 10, paddingHorizontal: 12, color: look.ink, fontWeight: '600', textAlign: 'left' },
  foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingStart: 12 },
  size: { color: look.quiet },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 24 },
  held: { backgroundColor: look.held },
  icon: { width: 24, height: 24 },
})
