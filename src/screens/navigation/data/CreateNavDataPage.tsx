/*
 * Takes one dataset of lines and a target datasource from the user, asks for a name, and has the
 * engine build a road network into an .onm file. The lines come from useLineSources in radio mode;
 * the datasources are read when the page opens, and where none is usable the user is asked for a
 * new one, after which the list is read again. One dialog serves both questions. The build is
 * started without waiting for it and tells its outcome in a toast.
 */
import { useRef, useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { EngineType, OMap, ownRoads } from '@/bridge/EngineBridge'
import { Button, Container, CustomInputDialog, type CustomInputDialogHandle, UsualTitle } from '@/components'
import { longWork } from '@/components/longWork'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { BottomRow } from '@/screens/mine/BottomRow'
import { store } from '@/store'
import { color, size } from '@/styles'
import { accountFolder } from '@/utils/accountFolder'
import { isLegalName, proposedName } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { succeeds, tellFailure } from '@/utils/whyFailed'
import { datasetTitle } from '../../map/datasetTitle'
import { LineSections } from './LineSections'
import { useLineSources } from './useLineSources'

/** Datasources that the application keeps for itself: marks, and collected roads. */
const isKept = (alias: string) => alias.startsWith('Label_') || alias.startsWith(ownRoads)

/**
 * Worked out at each call, so it follows the user of that moment. It ends in a slash because
 * callers append the bare file name.
 */
const folder = () =>
  FileTools.appendingHomeDirectory(
    `${accountFolder(store.getState().user.currentUser.userName)}Data/Datasource/`,
  )

/** Builds a road network out of lines. */
export function CreateNavDataPage() {
  const lines = useLineSources('radio')
  const [target, setTarget] = useState('')
  const dialog = useRef<CustomInputDialogHandle>(null)
  const { Map_Main_Menu, Prompt } = words()

  // Both questions go through here, so the handler passed as take sees a name only after it was
  // found legal and its blanks were removed. The dialog gets back what the handler returns, which
  // is true once the work was done or started.
  function ask(title: string, value: string, take: (name: string) => unknown) {
    const { CONFIRM, CANCEL } = words().Prompt
    dialog.current?.setDialogVisible(true, {
      title,
      value,
      returnKeyType: 'done',
      keyboardAppearance: 'dark',
      confirmBtnTitle: CONFIRM,
      cancelBtnTitle: CANCEL,
      confirmAction(typed) {
        // The check sees the text as typed, before withoutBlanks changes it.
        const { error } = isLegalName(typed, GLOBAL.language)
        return error ? Toast.show(error) : take(withoutBlanks(typed))
      },
    })
  }
  // Uses listAgain, which is declared further down. That works because it is touched only after
  // the user has confirmed, when the whole component body has run.
  function askForDatasource() {
    Toast.show(Prompt.NO_DATASOURCE)
    ask(Map_Main_Menu.NEW_DATASOURCE, 'default_roadnet_datasource', async (name) => {
      const isMade = await succeeds(createDatasource(name), Prompt.CREATE_FAILED)
      // After a failure nothing is read again: the list would still be empty, and the read would
      // open this dialog once more.
      if (isMade) await listAgain()
      return isMade
    })
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: read when the page opens, and when one was made
  const [datasources = [], listAgain] = useRead<string[]>(async () => {
    const all = await OMap.getDatasources()
    // A target has to be a PQB datasource that is not one of the application's own.
    const free = all.filter(({ engineType, alias }) => engineType === EngineType.PQB && !isKept(alias))
    if (free.length === 0) askForDatasource()
    return free.map(({ alias }) => alias)
  }, [])

  // Repeats the conditions of the button's isReady, with a toast for the first one that is not
  // met. A new condition belongs in both places.
  function confirm() {
    // In radio mode choosing one dataset clears the others, so the first is the only one.
    const [source] = lines.chosen
    if (!source) return Toast.show(Prompt.SELECT_LINE_DATASET)
    if (lines.lacksNames) return Toast.show(Map_Main_Menu.SELECT_ROADNAME_FIELD)
    if (!target) return Toast.show(Prompt.SELECT_DESTINATION_DATASOURCE)
    ask(
      Prompt.INPUT_MODEL_FILE_NAME,
      proposedName(datasetTitle(source.datasetName, source.datasourceName)),
      async (name) => {
        // A name in use is refused here, whereas createDatasource looks for a free number.
        const filePath = `${await folder()}${name}.onm`
        if (await FileTools.fileIsExist(filePath)) return Toast.show(Prompt.FILENAME_ALREADY_EXIST)
        // Not awaited, so the dialog gets its true at once while the build goes on; build catches
        // the engine's failures itself. The field for road names is passed only if the user picked
        // one, since datasets with the usual field need none.
        void build({
          sourceDatasourceName: source.datasourceName,
          sourceDatasetName: source.datasetName,
          ...(source.selectedFieldInfo && { sourceDatasetFiled: source.selectedFieldInfo }),
          datasourceName: target,
          filePath,
        })
        return true
      },
    )
  }

  return (
    <Container headerProps={{ title: Prompt.NEW_NAV_DATA }}>
      <ScrollView style={styles.list}>
        <UsualTitle title={Prompt.LINE_DATASET} />
        <LineSections lines={lines} />
        <UsualTitle title={Prompt.DESTINATION_DATASOURCE} />
        {datasources.map((alias) => (
          <Datasource key={alias} alias={alias} isChosen={alias === target} choose={() => setTarget(alias)} />
        ))}
      </ScrollView>
      {datasources.length > 0 && (
        <BottomRow>
          <Button
            title={Prompt.CONFIRM}
            isReady={lines.chosen.length > 0 && !lines.lacksNames && Boolean(target)}
            onPress={confirm}
          />
        </BottomRow>
      )}
      <CustomInputDialog ref={dialog} />
    </Container>
  )
}

/**
 * Appends the first free number to a name in use: with roads.pqb and roads_1.pqb in the folder,
 * "roads" becomes "roads_2". The caller is not told the final name and finds it by reading the
 * list again.
 */
async function createDatasource(name: string): Promise<boolean> {
  const path = await folder()
  let free = name
  for (let number = 1; await FileTools.fileIsExist(`${path}${free}.pqb`); number++) free = `${name}_${number}`
  return OMap.createNavDatasource(free)
}

/**
 * Expects the checks of confirm to be done. The texts are taken before the work starts, so the
 * toast at the end keeps the language of the beginning.
 */
async function build(plan: Parameters<typeof OMap.buildOutdoorNetwork>[0]): Promise<void> {
  const { NETWORK_BUILDING, BUILD_SUCCESS, CREATE_FAILED } = words().Prompt
  try {
    const isBuilt = await longWork(NETWORK_BUILDING, (signs) => OMap.buildOutdoorNetwork(plan, signs))
    // An undefined result is neither success nor failure and stays without a toast.
    if (isBuilt !== undefined) Toast.show(isBuilt ? BUILD_SUCCESS : CREATE_FAILED)
  } catch (error) {
    tellFailure(CREATE_FAILED, error)
  }
}

/**
 * Keeps no state: the page holds the chosen alias, so choosing one row releases the other. The
 * white icon and text belong to the accent background of the chosen row.
 */
function Datasource(props: { alias: string; isChosen: boolean; choose(): void }) {
  const { alias, isChosen, choose } = props
  const { icon_datasource, icon_datasource_white } = getPublicAssets().navigation
  return (
    <ListRow
      role="radio"
      aria-checked={isChosen}
      aria-label={alias}
      onPress={choose}
      style={isChosen && styles.chosen}
    >
      <Image source={isChosen ? icon_datasource_white : icon_datasource} style={styles.icon} />
      <View style={styles.name}>
        <Text
          numberOfLines={1}
          style={[styles.text, { fontSize: size.fontSize.fontSizeMd }, isChosen && styles.onMark]}
        >
          {isolated(alias)}
        </Text>
      </View>
    </ListRow>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
  chosen: { backgroundColor: color.accent },
  icon: { width: 26, height: 26 },
  name: { flex: 1, minWidth: 0 },
  text: { color: look.ink, textAlign: 'left' },
  onMark: { color: '#FFFFFF' },
})
