/*
 * Lists the recorded walks of one datasource and lets the user load, rename, describe or delete
 * them. The header switches between these records and the datasources to choose from; `files`
 * decides which list is drawn, and `marked` whether records are being ticked. Work on the engine
 * goes through `run`, one piece at a time, and mostly ends in `refill`, which reads the records
 * again. That matters because records are addressed by their index, which may shift after a
 * delete.
 */
import { useRef, useState } from 'react'
import { FlatList, Image, Pressable, StyleSheet, Text } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { picture } from '@/assets/picture'
import { type ArRecordItem, OCollectSceneFormView } from '@/bridge/EngineBridge'
import { Container, EmptyView, ImageButton, PopMenu, type PopMenuHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { getNameByURL } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { BatchHeadBar } from '../mine/list/BatchHeadBar'
import { chooseWalkDatasource } from './walkDatasource'

/**
 * `name` is derived from `path`; the engine is given both when the datasource is chosen.
 */
interface ArDatasourceFile {
  name: string
  path: string
}

const service = OCollectSceneFormView

/** Datasources of marks and plans take no walks. */
const ofOthers = /^(Label_.*|PlotEdit_.*@.*)(#|#_\d+|##\d+)$/

/**
 * Looks in the AR folder of the account that is signed in at the time of the call. A name is left
 * out only if both its start and its end match: 'Label_Town#' and 'PlotEdit_a@b#_2' go, while
 * 'Label_Town' and 'Town#' stay.
 */
async function datasourceFiles(): Promise<ArDatasourceFile[]> {
  const own = accountFolder(store.getState().user.currentUser.userName)
  const folder = await FileTools.appendingHomeDirectory(own + ConstPath.RelativeFilePath.AR)
  const files = await FileTools.getPathListByFilter(folder, { extension: 'pqb', type: 'file' })
  return files
    .map(({ path }) => ({ path, name: getNameByURL(path) }))
    .filter(({ name }) => !ofOthers.test(name))
}

/**
 * A failed read gives an empty list instead of an error, so `refill` runs to its end either way.
 */
const records = async () => (await service.getHistoryData().catch(() => ({ history: [] }))).history

/** What was recorded with the camera's picture: shown again, renamed, described or deleted. */
export function CollectSceneFormHistoryView({ history: atFirst = [] }: { history?: ArRecordItem[] }) {
  // The property only fills the first drawing; afterwards `refill` replaces the list.
  const [history, setHistory] = useState(atFirst)
  // Also kept in GLOBAL by `choose`, so that the page shows the same name when it is opened again.
  const [source, setSource] = useState(GLOBAL.newcollectData ?? '')
  /** While they are offered for choice. */
  const [files, setFiles] = useState<ArDatasourceFile[]>()
  // Undefined means that no boxes are shown, an empty set that they are shown with none ticked.
  // Holds the records' `index`, not their row in the list.
  const [marked, setMarked] = useState<ReadonlySet<number>>()
  const [chosen, setChosen] = useState<ArRecordItem>()
  const menu = useRef<PopMenuHandle>(null)
  const batchMenu = useRef<PopMenuHandle>(null)
  // A ref and not state, because it must change at once: two quick taps could both read the old
  // value before the next drawing.
  const isBusy = useRef(false)
  const { Prompt, Profile, Map_Layer, Map_Main_Menu } = words()

  // Gives the number of records. Ticks are cleared because an index may now belong to another
  // record, but the boxes stay if they were shown.
  async function refill() {
    const next = await records()
    setHistory(next)
    setMarked((before) => before && new Set())
    return next.length
  }
  async function refillAfterDelete() {
    if ((await refill()) === 0) Toast.show(Map_Main_Menu.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT_NO_HISTORY)
  }
  /** One thing after the other; a second tap on a button means the first one. */
  async function run(work: () => Promise<unknown>) {
    // Work that arrives meanwhile is dropped, not queued. So nothing inside `run` may call and
    // await `run` again: the inner work would never happen.
    if (isBusy.current) return
    isBusy.current = true
    try {
      await work()
    } catch (error) {
      // Errors end here, so the promise of `run` resolves even after a failure, and what is
      // chained to it still happens.
      tellFailure(Prompt.SAVE_FAILED, error)
    } finally {
      isBusy.current = false
    }
  }
  /** Between the records and the datasources that hold some. What was ticked doesn't outlast its list. */
  const turnList = () =>
    run(async () => {
      // Opening reads the folder anew each time. Closing fills the records first, so that they are
      // current when they come into view.
      if (!files) return setFiles(await datasourceFiles())
      await refill()
      setFiles(undefined)
    })
  const choose = ({ name, path }: ArDatasourceFile) =>
    run(async () => {
      // Both calls start together, neither waiting for the other. If one fails, the lines below
      // are skipped and the header keeps the former name.
      await Promise.all([service.setDataSource(name, path), service.startRecording()])
      await refill()
      setFiles(undefined)
      setSource(name)
      GLOBAL.newcollectData = name
      await chooseWalkDatasource(name)
    })
  const load = ({ index }: ArRecordItem) =>
    run(async () => {
      // Recording is started only when no trace is shown yet.
      if (!(await service.isShowTrace())) await service.startRecording()
      await service.loadData(index, await service.isLineDataset(index))
      // Reached only when loading succeeded; after a failure the user stays on the list.
      NavigationService.goBack('CollectSceneFormHistoryView')
    })
  // Opens the input page with the present text. `change` does the saving and gets what was
  // entered.
  const ask = (
    type: 'name' | 'note',
    title: string,
    value: string,
    change: (text: string) => Promise<void>,
  ) =>
    NavigationService.navigate('InputPage', {
      headerTitle: title,
      placeholder: title,
      value,
      type,
      // The order matters: the input page closes only after `change` has succeeded, so a failed
      // save leaves it open. The list is read again last, to show the new name.
      cb: (text: string) =>
        void run(async () => {
          await change(text)
          NavigationService.goBack('InputPage')
          await refill()
        }),
    })
  // The marks are sorted as numbers, highest first: 1, 10 and 3 are deleted as 10, 3, 1. Each
  // delete is awaited before the next, since they rely on the places left by the one before.
  const deleteMarked = () =>
    run(async () => {
      // From the end, so that the places of the others stay.
      for (const index of [...(marked ?? [])].sort((a, b) => b - a)) await service.deleteData(index)
      await refillAfterDelete()
    })
  // Built from the record whose menu button was tapped; there are no entries before the first tap.
  const recordMenu = () => {
    if (!chosen) return []
    const { name, index } = chosen
    const rename = Map_Layer.LAYERS_RENAME
    const remark = Profile.COLLECT_SCENE_ADD_REMARK
    return [
      {
        title: Prompt.RENAME,
        // Renaming and describing find the record by its name, deleting by its index.
        action: () => ask('name', rename, name, (next) => service.reNameDataSource(name, next)),
      },
      {
        title: remark,
        // The old note is fetched before the input page opens, because it is the text the user
        // starts from.
        action: () =>
          void service
            .getDescription(name)
            .then((before) => ask('note', remark, before, (text) => service.addDescription(name, text))),
      },
      {
        title: Prompt.DELETE,
        action: () => void run(() => service.deleteData(index).then(refillAfterDelete)),
      },
    ]
  }
  const toggle = (index: number) =>
    setMarked((before = new Set()) => {
      // React needs a new set to notice the change. `delete` tells whether the index was there:
      // from {2, 5}, tapping 5 gives {2}, and tapping 7 gives {2, 5, 7}.
      const next = new Set(before)
      if (!next.delete(index)) next.add(index)
      return next
    })

  const icons = getThemeAssets().ar.toolbar
  const { icon_check, icon_uncheck } = getPublicAssets().common
  // Looked up by `item.type` for each row, so a further type needs its icon here.
  const kinds = {
    LINE: icons.line,
    POINT: icons.point,
    REGION: icons.region,
    POINT3D: icons.point_3d,
    LINE3D: icons.line_3d,
    '': icons.icon_dataset,
  }
  // Nothing is offered beside the datasources. While ticking, the button reads the records again
  // and only then takes the boxes away, as `refill` alone would keep them.
  const headerRight = files ? undefined : marked ? (
    <TextBtn
      btnText={Prompt.COMPLETE}
      btnClick={() => void run(refillAfterDelete).then(() => setMarked(undefined))}
    />
  ) : (
    <ImageButton
      aria-label={Profile.BATCH_OPERATE}
      icon={icons.icon_more}
      iconStyle={styles.icon}
      onPress={() => batchMenu.current?.setVisible(true)}
    />
  )
  const headerCenter = (
    <Pressable
      role="button"
      aria-label={source || words().Analyst_Labels.DATA_SOURCE}
      aria-expanded={files !== undefined}
      onPress={() => void turnList()}
      style={styles.source}
    >
      <Text numberOfLines={1} style={[styles.text, styles.sourceName]}>
        {source}
      </Text>
      <Image source={picture('chevron-down')} style={styles.icon} />
    </Pressable>
  )
  // The entry of the batch menu deletes nothing yet: it sets an empty `marked`, which brings up
  // the boxes, the head bar and the delete button at the foot. That button works from the first
  // tick on.
  return (
    <Container showFullInMap headerProps={{ headerCenter, headerRight }}>
      {files ? (
        <FlatList
          data={files}
          keyExtractor={({ path }) => path}
          renderItem={({ item }) => (
            <ListRow onPress={() => void choose(item)}>
              <Image source={icons.icon_datasource} style={styles.icon} />
              <Text style={styles.text}>{item.name}</Text>
            </ListRow>
          )}
        />
      ) : (
        <>
          {marked && (
            <BatchHeadBar
              select={marked.size}
              total={history.length}
              selectAll={() => setMarked(new Set(history.map(({ index }) => index)))}
              deselectAll={() => setMarked(new Set())}
            />
          )}
          <FlatList
            data={history}
            extraData={marked}
            keyExtractor={({ index }) => String(index)}
            ListEmptyComponent={
              <EmptyView title={Map_Main_Menu.MAP_AR_AI_ASSISTANT_SCENE_FORM_COLLECT_NO_HISTORY} />
            }
            renderItem={({ item }) => (
              <ListRow>
                {marked && (
                  <Pressable
                    role="checkbox"
                    aria-label={item.name}
                    aria-checked={marked.has(item.index)}
                    onPress={() => toggle(item.index)}
                    style={styles.check}
                  >
                    <Image source={marked.has(item.index) ? icon_check : icon_uncheck} style={styles.icon} />
                  </Pressable>
                )}
                <Image source={kinds[item.type]} style={styles.icon} />
                <Pressable role="button" onPress={() => void load(item)} style={styles.name}>
                  <Text style={styles.text}>{item.name}</Text>
                </Pressable>
                <ImageButton
                  aria-label={`${words().Application.MENU} ${item.name}`}
                  icon={icons.icon_more}
                  iconStyle={styles.icon}
                  onPress={() => {
                    // `recordMenu` takes its entries from `chosen`, so the record is set along
                    // with showing the menu.
                    setChosen(item)
                    menu.current?.setVisible(true)
                  }}
                />
              </ListRow>
            )}
          />
          {marked && (
            <ImageButton
              direction="row"
              icon={icons.icon_delete}
              title={Profile.BATCH_DELETE}
              enabled={marked.size > 0}
              iconStyle={styles.icon}
              onPress={() => void deleteMarked()}
              containerStyle={styles.foot}
            />
          )}
        </>
      )}
      <PopMenu ref={menu} getData={recordMenu} />
      <PopMenu ref={batchMenu} data={[{ title: Prompt.BATCH_DELETE, action: () => setMarked(new Set()) }]} />
    </Container>
  )
}

/**
 * `sourceName` shrinks, so that a long name is cut to its one line and the arrow beside it keeps
 * its room.
 */
const styles = StyleSheet.create({
  check: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 24, height: 24 },
  name: { flex: 1, minHeight: 48, justifyContent: 'center' },
  text: { fontSize: letters(16), textAlign: 'left', color: look.ink },
  source: { maxWidth: '100%', minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
  sourceName: { flexShrink: 1, fontSize: letters(18), fontWeight: '600' },
  foot: { minHeight: 56, borderTopWidth: 1, borderTopColor: look.line },
})
