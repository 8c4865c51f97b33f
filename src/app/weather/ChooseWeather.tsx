/*
 * Shows the weather effects as rows, each of which either switches to its effect or first fetches
 * the film for it. `findOffers` checks which films the device lacks and asks the online service
 * for those; the addresses it finds, by effect key, decide what a press on a row does. A download
 * runs through the store, where the row finds its progress, and a change in the number of
 * downloads has the offers read again. Switching sets the effect in the engine, tells the caller
 * and leaves the page.
 */
import { useEffect, useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { OARWeather } from '@/bridge/EngineBridge'
import { Button, Container, ListSeparator } from '@/components'
import { look } from '@/components/look'
import { quietly, useReading } from '@/components/useRead'
import { settings } from '@/constants/settings'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { onlineService } from '@/platform/onlineService'
import {
  effectFile,
  effectTitle,
  type WeatherEffect,
  weatherEffects,
} from '@/screens/ar/weather/weatherEffects'
import { deleteDownloadFile, downloadFile, store, useStore } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { publishedFiles } from '@/utils/publishedFiles'
import { tellFailure } from '@/utils/whyFailed'

interface ChooseWeatherProps {
  /** Of the effect that shows now. */
  currentItemKey: string
  /**
   * Called after the engine has taken the effect and before the page closes.
   */
  onSelectCallback(key: string): void
}

/** Films that the online service offers and this device lacks, by the keys of their effects. */
type Offers = Partial<Record<string, string>>

/** Chooses the weather over the camera's picture. What no service offers as a film is drawn by the device. */
export function ChooseWeather({ currentItemKey, onSelectCallback }: ChooseWeatherProps) {
  // Key of the film asked for last. It marks the row as loading while the store has no entry for
  // the download yet.
  const [asked, setAsked] = useState<string>()
  /** A film may still be on its way for a page that was open before. */
  const underWay = useStore(({ down }) => down.downloads.length)

  // Without a network the films of before stay, to be asked for again.
  const [offers = {}, readAgain, setOffers] = useReading(findOffers, quietly('No films of weather'))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a film that has come is no longer missing
  useEffect(() => void readAgain(), [underWay])

  // The order matters: if the engine rejects the effect, the caller isn't told of it and the page
  // stays open.
  async function choose({ key }: WeatherEffect) {
    await OARWeather.setWeather(effectFile(key))
    onSelectCallback(key)
    NavigationService.goBack('ChooseWeather')
  }
  // The effect's key is also the id of the download, by which the row finds its progress and the
  // entry is removed at the end. The film goes to the path that `findOffers` checks and `choose`
  // hands to the engine.
  async function fetchFilm({ key }: WeatherEffect, fromUrl: string) {
    setAsked(key)
    try {
      await store.dispatch(downloadFile({ key, fromUrl, toFile: effectFile(key), background: true }))
      // The row can switch to the effect at once, without waiting for the offers to be read again.
      // Building on the last state keeps what another download has changed meanwhile.
      setOffers((last) => ({ ...last, [key]: undefined }))
    } catch (error) {
      tellFailure(words().Prompt.DOWNLOAD_FAILED, error)
    } finally {
      // Runs after a failure too: the offer is still there then, so the row shows its download
      // button again.
      setAsked(undefined)
      await store.dispatch(deleteDownloadFile({ id: key }))
    }
  }
  return (
    <Container headerProps={{ title: words().Map_Main_Menu.MAP_AR_SELECT_EFFECT }} style={styles.page}>
      <ScrollView>
        {weatherEffects.map((effect) => {
          // Undefined both for a film that is on the device and for one that no service offers;
          // either way a press switches to the effect.
          const address = offers[effect.key]
          return (
            <View key={effect.key}>
              <WeatherEffectRow
                effect={effect}
                isCurrent={effect.key === currentItemKey}
                isAsked={effect.key === asked}
                isMissing={address !== undefined}
                onPress={() => void (address ? fetchFilm(effect, address) : choose(effect))}
              />
              <ListSeparator />
            </View>
          )
        })}
      </ScrollView>
    </Container>
  )
}

async function findOffers(): Promise<Offers> {
  // Each check gives a list of one name or none, so that `flat` leaves just the names of missing
  // films.
  const missing = await Promise.all(
    weatherEffects.map(async ({ key }) =>
      (await FileTools.fileIsExist(effectFile(key))) ? [] : [`${key}.mp4`],
    ),
  )
  const films = await publishedFiles(onlineService, settings.weatherPublisher, missing.flat())
  // The rows look offers up by effect key, so the ending is taken off again: `snow.mp4` would be
  // kept under `snow`.
  return Object.fromEntries(films.map(({ fileName, url }) => [fileName.replace('.mp4', ''), url]))
}

interface RowProps {
  effect: WeatherEffect
  isCurrent: boolean
  /** Its film was asked for just now. */
  isAsked: boolean
  /**
   * The service offers its film and the device lacks it. False for an effect without a film on
   * offer.
   */
  isMissing: boolean
  onPress(): void
}

/**
 * The current effect has a tick in place of the button, so it can't be chosen or fetched again
 * from here.
 */
function WeatherEffectRow({ effect, isCurrent, isAsked, isMissing, onPress }: RowProps) {
  const download = useStore(({ down }) => down.downloads.find(({ id }) => id === effect.key))
  // Without the check of `isMissing`, a row whose film has just arrived would go on loading until
  // its entry has left the store.
  const isLoading = isMissing && (isAsked || download !== undefined)
  const { Prompt, Profile } = words()
  // A percentage needs the store's entry; before there is one, the plain word stands in for it.
  const label = isLoading
    ? download
      ? `${download.progress}%`
      : Prompt.DOWNLOADING
    : isMissing
      ? Prompt.DOWNLOAD
      : Profile.SWITCH
  const title = effectTitle(effect)
  return (
    <View aria-current={isCurrent} style={styles.row}>
      <Text style={styles.title}>{title}</Text>
      {isCurrent ? (
        <Image source={picture('check blue')} style={styles.tick} />
      ) : (
        <Button
          title={label}
          aria-label={`${label} ${title}`}
          isReady={!isLoading}
          onPress={isLoading ? undefined : onPress}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  page: { backgroundColor: look.surface },
  row: { minHeight: 64, paddingHorizontal: 20, gap: 16, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, fontSize: letters(17), color: look.ink, textAlign: 'left' },
  tick: { width: 32, height: 32, marginEnd: 20 },
})
