import { useState } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { type NavigationData, OMap } from '@/bridge/EngineBridge'
import { Button, Container } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { BottomRow } from '@/screens/mine/BottomRow'
import { color, size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { type NavigationDataSelection, routeOnMap } from '../routeOnMap'

interface NavigationDataChangePageProps extends NavigationDataSelection {
  data: readonly { title: string; data: readonly NavigationData[] }[]
}

const names = (entries: readonly NavigationData[]) => entries.map(({ name }) => name)
const toggled = (entries: NavigationData[], entry: NavigationData) =>
  names(entries).includes(entry.name)
    ? entries.filter(({ name }) => name !== entry.name)
    : [...entries, entry]

/**
 * Chooses the buildings and road networks in which routes are looked for. Nothing of it holds before it is confirmed. Whoever
 * confirms what a search has taken by itself, and changes nothing, goes on leaving it to the search.
 */
export function NavigationDataChangePage(params: NavigationDataChangePageProps) {
  const [[indoor, outdoor], setData] = useState(() => params.data.map(({ data }) => data))
  const [selection, setSelection] = useState<NavigationDataSelection>(() => ({
    selectedDatasources: params.selectedDatasources ?? [],
    selectedDatasets: params.selectedDatasets ?? [],
    currentDatasource: params.currentDatasource ?? [],
    currentDataset: params.currentDataset ?? {},
    isAutomatic: params.isAutomatic,
  }))
  // Whoever comes back from building a network finds it here.
  usePageFocus(() => {
    OMap.getAllNavData().then(
      (sections) => setData(sections.map(({ data }) => data)),
      (error: unknown) => console.error(`Navigation data can't be listed: ${error}`),
    )
  })
  const { Map_Main_Menu, Prompt } = words()
  const { selectedDatasources, selectedDatasets, currentDatasource, currentDataset } = selection

  const toggleIndoor = (entry: NavigationData) =>
    setSelection({
      ...selection,
      selectedDatasources: toggled(selectedDatasources, entry),
      isAutomatic: false,
      currentDatasource: currentDatasource.filter(({ name }) => name !== entry.name),
    })
  const toggleOutdoor = (entry: NavigationData) =>
    setSelection({
      ...selection,
      selectedDatasets: toggled(selectedDatasets, entry),
      isAutomatic: false,
      currentDataset: currentDataset.name === entry.name ? {} : currentDataset,
    })
  function confirm() {
    routeOnMap.setNavigationDatas(selection)
    NavigationService.goBack('NavigationDataChangePage')
  }
  return (
    <Container headerProps={{ title: Map_Main_Menu.SWITCH_DATA }}>
      <ScrollView style={styles.list}>
        <Head title={Map_Main_Menu.INDOOR_DATASOURCE} />
        {indoor?.map((entry) => (
          <Entry
            key={entry.name}
            entry={entry}
            isSelected={names(selectedDatasources).includes(entry.name)}
            isCurrent={names(currentDatasource).includes(entry.name)}
            toggle={() => toggleIndoor(entry)}
          />
        ))}
        <Head title={Map_Main_Menu.OUTDOOR_DATASETS}>
          <Pressable
            role="link"
            aria-label={Prompt.CREATE}
            onPress={() => NavigationService.navigate('CreateNavDataPage')}
            style={styles.link}
          >
            <Text style={[styles.linkText, { fontSize: size.fontSize.fontSizeMd }]}>{Prompt.CREATE}</Text>
          </Pressable>
        </Head>
        {outdoor?.map((entry) => (
          <Entry
            key={entry.name}
            entry={entry}
            isSelected={names(selectedDatasets).includes(entry.name)}
            isCurrent={currentDataset.name === entry.name}
            toggle={() => toggleOutdoor(entry)}
          />
        ))}
      </ScrollView>
      <BottomRow>
        <Button title={Prompt.CONFIRM} onPress={confirm} />
      </BottomRow>
    </Container>
  )
}

function Head({ title, children }: { title: string; children?: React.ReactNode }) {
  return (
    <View style={styles.head}>
      <Text role="heading" style={[styles.title, { fontSize: size.fontSize.fontSizeMd }]}>
        {title}
      </Text>
      {children}
    </View>
  )
}

interface EntryProps {
  entry: NavigationData
  isSelected: boolean
  /** The last route was found in it. */
  isCurrent: boolean
  toggle(): void
}

function Entry({ entry: { name, isIndoor }, isSelected, isCurrent, toggle }: EntryProps) {
  const { icon_check, icon_uncheck } = getPublicAssets().common
  const icon = isIndoor
    ? getPublicAssets().navigation.increment_indoor
    : getThemeAssets().functionBar.icon_tool_network
  return (
    <Pressable
      role="checkbox"
      aria-checked={isSelected}
      aria-label={name}
      onPress={toggle}
      style={[styles.row, isCurrent && styles.current]}
    >
      <Image source={isSelected ? icon_check : icon_uncheck} style={styles.icon} />
      <Image source={icon} style={styles.icon} />
      <Text
        numberOfLines={1}
        style={[styles.text, { fontSize: size.fontSize.fontSizeMd }, isCurrent && styles.linkText]}
      >
        {isolated(name)}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
  head: {
    minHeight: 52,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: look.held,
  },
  title: { flex: 1, minWidth: 0, color: look.ink, fontWeight: '600', textAlign: 'left' },
  link: { minWidth: 48, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  linkText: { color: color.accent, fontWeight: '600' },
  row: {
    minHeight: 52,
    gap: 12,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderStartWidth: 4,
    borderStartColor: 'transparent',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  current: { borderStartColor: color.accent },
  icon: { width: 26, height: 26 },
  text: { flex: 1, minWidth: 0, color: look.ink, textAlign: 'left' },
})
