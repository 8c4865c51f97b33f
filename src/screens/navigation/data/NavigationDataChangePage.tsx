/*
 * Lists the buildings and road networks with checkboxes and hands the selection to routeOnMap on
 * confirming. The page works on a copy in its state, taken once from the parameters. The lists
 * begin with those passed in and give way to what the engine reports, which is read again when the
 * page gets the focus. Ticking an entry clears isAutomatic, and by that flag the next search tells
 * a choice of the user from one it made itself.
 */
import { useState } from 'react'
import { Image, ScrollView, StyleSheet, Text } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { type NavigationData, OMap } from '@/bridge/EngineBridge'
import { Button, Container, EmptyView, UsualTitle } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useReading } from '@/components/useRead'
import { words } from '@/language'
import { BottomRow } from '@/screens/mine/BottomRow'
import { color, size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus } from '@/utils/navigation/page'
import { noData } from '@/utils/whyEmpty'
import { type NavigationDataSelection, routeOnMap } from '../routeOnMap'

interface NavigationDataChangePageProps extends NavigationDataSelection {
  data: readonly { title: string; data: readonly NavigationData[] }[]
}

/**
 * Entries are compared by name, because a new reading brings new objects for the same data.
 */
const names = (entries: readonly NavigationData[]) => entries.map(({ name }) => name)
/**
 * Builds a new array, so the state is not changed in place: [A, B] becomes [B] with A, and [A, B,
 * C] with C.
 */
const toggled = (entries: NavigationData[], entry: NavigationData) =>
  names(entries).includes(entry.name)
    ? entries.filter(({ name }) => name !== entry.name)
    : [...entries, entry]

/**
 * Chooses the buildings and road networks in which routes are looked for. Nothing of it holds before it is confirmed. Whoever
 * confirms what a search has taken by itself, and changes nothing, goes on leaving it to the search.
 */
export function NavigationDataChangePage(params: NavigationDataChangePageProps) {
  const [sections = params.data, readAgain] = useReading(() => OMap.getAllNavData())
  // Rests on the order of the sections, buildings first and networks second, as the route search
  // does. A missing section draws neither rows nor the hint that it is empty.
  const [indoor, outdoor] = sections.map(({ data }) => data)
  // The initialiser runs once, so later parameters do not overwrite ticks already made. Missing
  // lists become empty ones, which the filters below need.
  const [selection, setSelection] = useState<NavigationDataSelection>(() => ({
    selectedDatasources: params.selectedDatasources ?? [],
    selectedDatasets: params.selectedDatasets ?? [],
    currentDatasource: params.currentDatasource ?? [],
    currentDataset: params.currentDataset ?? {},
    isAutomatic: params.isAutomatic,
  }))
  // Whoever comes back from building a network finds it here.
  usePageFocus(readAgain)
  const { Application, Map_Main_Menu, Profile, Prompt } = words()
  const { selectedDatasources, selectedDatasets, currentDatasource, currentDataset } = selection

  // The tick also takes this entry's mark of the last route away, whether it is switched on or
  // off; the marks of other buildings stay.
  const toggleIndoor = (entry: NavigationData) =>
    setSelection({
      ...selection,
      selectedDatasources: toggled(selectedDatasources, entry),
      isAutomatic: false,
      currentDatasource: currentDatasource.filter(({ name }) => name !== entry.name),
    })
  // One network at most is current, so its mark is removed with an empty object, whose missing
  // name matches no entry.
  const toggleOutdoor = (entry: NavigationData) =>
    setSelection({
      ...selection,
      selectedDatasets: toggled(selectedDatasets, entry),
      isAutomatic: false,
      currentDataset: currentDataset.name === entry.name ? {} : currentDataset,
    })
  // The selection is stored before the page closes, so whoever is behind it finds the new one. An
  // empty selection can be confirmed, too: a new search then uses whatever data lie around both
  // points.
  function confirm() {
    routeOnMap.setNavigationDatas(selection)
    NavigationService.goBack('NavigationDataChangePage')
  }
  return (
    <Container headerProps={{ title: Map_Main_Menu.SWITCH_DATA }}>
      <ScrollView style={styles.list}>
        <UsualTitle title={Map_Main_Menu.INDOOR_DATASOURCE} themeColor={look.held} />
        {indoor?.length === 0 && <EmptyView title={noData(Profile.IMPORT, Application.ADD_FILES)} />}
        {indoor?.map((entry) => (
          <Entry
            key={entry.name}
            entry={entry}
            isSelected={names(selectedDatasources).includes(entry.name)}
            isCurrent={names(currentDatasource).includes(entry.name)}
            toggle={() => toggleIndoor(entry)}
          />
        ))}
        <UsualTitle
          title={Map_Main_Menu.OUTDOOR_DATASETS}
          themeColor={look.held}
          isRightBtn
          btnText={Prompt.CREATE}
          btnClick={() => NavigationService.navigate('CreateNavDataPage')}
        />
        {outdoor?.length === 0 && <EmptyView title={noData(Map_Main_Menu.OUTDOOR_DATASETS, Prompt.CREATE)} />}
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

/**
 * Being selected and being current are independent: the first shows in the checkbox, the second in
 * the coloured edge and text.
 */
interface EntryProps {
  entry: NavigationData
  isSelected: boolean
  /** The last route was found in it. */
  isCurrent: boolean
  toggle(): void
}

function Entry({ entry: { name, isIndoor }, isSelected, isCurrent, toggle }: EntryProps) {
  const { icon_check, icon_uncheck } = getPublicAssets().common
  // Decided by the entry itself and not by the section in which it stands.
  const icon = isIndoor
    ? getPublicAssets().navigation.increment_indoor
    : getThemeAssets().functionBar.icon_tool_network
  return (
    <ListRow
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
        style={[styles.text, { fontSize: size.fontSize.fontSizeMd }, isCurrent && styles.currentText]}
      >
        {isolated(name)}
      </Text>
    </ListRow>
  )
}

/**
 * Each row has the edge, transparent at first, so the content does not shift when a row becomes
 * current.
 */
const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
  row: { borderStartWidth: 4, borderStartColor: 'transparent' },
  current: { borderStartColor: color.accent },
  currentText: { color: color.accent, fontWeight: '600' },
  icon: { width: 26, height: 26 },
  text: { flex: 1, minWidth: 0, color: look.ink, textAlign: 'left' },
})
