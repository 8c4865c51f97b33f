import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { type GestureResponderEvent, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import {
  Button,
  Container,
  type ContainerHandle,
  EmptyView,
  HeaderButton,
  InputDialog,
  type InputDialogHandle,
  PopMenu,
  type PopMenuHandle,
  type PopViewHandle,
  SimpleDialog,
  type SimpleDialogHandle,
  TextBtn,
} from '@/components'
import { useGrowth } from '@/components/List/useGrowth'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { SharesUnderWay } from '@/components/SharesUnderWay'
import { findText, words } from '@/language'
import { useStore } from '@/store'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName, usePageParams } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { showOutcome, whyFailed } from '@/utils/whyFailed'
import { workBeforeLogin } from '@/utils/workBeforeLogin'
import { BottomRow } from '../BottomRow'
import { parcelOf } from '../sharing/parcelOf'
import { ShareModal } from '../sharing/ShareModal'
import { type ShareTarget, targets, written } from '../sharing/targets'
import { BatchHeadBar } from './BatchHeadBar'
import { iconOf } from './iconOf'
import { MineItem } from './MineItem'
import {
  captionOf,
  type MyDataItem,
  type MyDataList,
  type MyDataRow,
  type MyDataSection,
  titleOf,
  types,
} from './MyData'
import { getRelatedMaps } from './relatedMaps'

export interface MyDataParams {
  title: string
  /** The page serves to pick a row. */
  getItemCallback: (row: MyDataRow) => void
  /** Says above the rows what one is picked for. */
  purpose: string
  /** A chat wants a row as a file: it sends and deletes it. */
  chatCallback: (path: string, name: string) => void
  /** Called when the page closes. */
  exitCallback: () => void
}

export interface MyDataPageHandle {
  _getSectionData(withOverlay?: boolean): Promise<void>
  setLoading(visible: boolean, text?: string): void
  /** For the list's own questions. */
  dialog: SimpleDialogHandle
}

export interface MyDataPageProps extends MyDataList {
  ref?: Ref<MyDataPageHandle>
  /** In place of the one that the page was opened with. */
  title?: string
}

/** Everything that lists of the user's data have in common: rows, menus, ticking several, deleting and exporting. */
export function MyDataPage({ ref, ...list }: MyDataPageProps) {
  const page = usePageName()
  const { title, getItemCallback, purpose, chatCallback, exitCallback } = usePageParams<MyDataParams>()
  const user = useStore((state) => state.user.currentUser)
  const [sectionData, setSectionData] = useState<MyDataSection[]>([])
  const [emptyText, setEmptyText] = useState<string>()
  const [batchMode, setBatchMode] = useState(false)
  const [selected, setSelected] = useState<ReadonlySet<MyDataItem>>(new Set())
  const [itemInfo, setItemInfo] = useState<MyDataRow>()
  const container = useRef<ContainerHandle>(null)
  const dialog = useRef<SimpleDialogHandle>(null)
  const nameDialog = useRef<InputDialogHandle>(null)
  const pageMenu = useRef<PopMenuHandle>(null)
  const rowMenu = useRef<PopMenuHandle>(null)
  const sharePanel = useRef<PopViewHandle>(null)

  const setLoading = (visible: boolean, text?: string) => container.current?.setLoading(visible, text)

  async function _getSectionData(withOverlay = false) {
    if (withOverlay) setLoading(true, words().Prompt.LOADING)
    try {
      const sections = await list.getData()
      if (sections.every(({ data }) => data.length === 0))
        setEmptyText(await workBeforeLogin(user, list.type === types.mark ? 'LABEL' : list.type))
      setSectionData(sections)
      setSelected(new Set())
    } catch (error) {
      console.warn(`The list can't be read: ${error}`)
      showOutcome(words().Profile.GET_DATA_FAILED, whyFailed(error))
    } finally {
      if (withOverlay) setLoading(false)
    }
  }
  useImperativeHandle(ref, () => ({ _getSectionData, setLoading, dialog: dialog.current! }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page reads its data when it opens, and then when asked
  useEffect(() => {
    void _getSectionData()
    return exitCallback
  }, [])

  const rows = sectionData.flatMap((section) =>
    section.data.map((item, index): MyDataRow => ({ item, index, section })),
  )
  const { drawn, scroll } = useGrowth(Math.max(...sectionData.map(({ data }) => data.length)))
  const selectedRows = rows.filter(({ item }) => selected.has(item))

  function ask(text: string, confirmAction: () => void) {
    dialog.current?.set({ text, confirmAction })
    dialog.current?.setVisible(true)
  }

  async function askToDelete(wanted: MyDataRow[], question: string) {
    try {
      const items = wanted.map(({ item }) => item)
      const relatedMaps = await getRelatedMaps(user.userName, list.type, items)
      if (relatedMaps.length === 0) return ask(question, () => void remove(wanted))
      dialog.current?.set({
        text: words().Prompt.DELETE_MAP_RELATE_DATA,
        renderExtra: () => (
          <ScrollView style={styles.maps}>
            {relatedMaps.map((name) => (
              <Text key={name} style={styles.path}>
                {name}
              </Text>
            ))}
          </ScrollView>
        ),
        confirmAction: () => void remove(wanted),
      })
      dialog.current?.setVisible(true)
    } catch (error) {
      console.warn(`The maps can't be asked: ${error}`)
      showOutcome(words().Prompt.FAILED_TO_DELETE, whyFailed(error))
    }
  }

  function askToDeleteSelected() {
    if (selectedRows.length === 0) Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
    else void askToDelete(selectedRows, words().Prompt.BATCH_DELETE_CONFIRM)
  }

  /** One after the other; the first that can't be deleted ends it. */
  async function remove(wanted: MyDataRow[]) {
    setLoading(true, words().Prompt.DELETING_DATA)
    let isDone = true
    try {
      for (const row of wanted) if (isDone) isDone = await list.deleteData(row)
    } catch (error) {
      console.warn(`The data can't be deleted: ${error}`)
      isDone = false
    }
    await _getSectionData()
    setLoading(false)
    Toast.show(isDone ? words().Prompt.DELETED_SUCCESS : words().Prompt.FAILED_TO_DELETE)
  }

  async function _onShareData(target: ShareTarget, wanted: MyDataRow[], name?: string) {
    sharePanel.current?.setVisible(false)
    const [first] = wanted
    if (!first) return Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
    if (list.type === types.mark && !name)
      return nameDialog.current?.setDialogVisible(true, {
        confirmAction(value) {
          nameDialog.current?.setDialogVisible(false)
          void _onShareData(target, wanted, value)
        },
      })
    const ending = list.getExportType ? await list.getExportType(first) : 'zip'
    if (ending) await target.send(parcelOf(list, wanted, name ?? titleOf(first.item), ending))
  }

  async function handToChat(row: MyDataRow) {
    const parcel = parcelOf(list, [row], titleOf(row.item), 'zip')
    const path = await written(parcel.write)
    if (!path) return
    chatCallback?.(path, parcel.name)
    NavigationService.goBack(page)
  }

  const openAt = (menu: PopMenuHandle | null, { nativeEvent }: GestureResponderEvent) =>
    menu?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
  const textOf = (action: 'UPLOAD' | 'DELETE') =>
    findText(words().Profile, `${action}_${list.type}`) ?? words().Profile[`${action}_DATA`]

  const pageEntries = () => [
    ...(list.getCustomPagePopupData?.() ?? []),
    ...(list.showMore === false
      ? []
      : [{ title: words().Profile.BATCH_OPERATE, action: () => setBatchMode(true) }]),
  ]
  const rowEntries = () =>
    itemInfo
      ? [
          ...(list.getCustomItemPopupData?.(itemInfo) ?? []),
          { title: textOf('UPLOAD'), action: () => sharePanel.current?.setVisible(true) },
          {
            title: textOf('DELETE'),
            action: () => void askToDelete([itemInfo], words().Prompt.DELETE_CONFIRM),
          },
        ]
      : []

  function endBatch() {
    setSelected(new Set())
    setBatchMode(false)
  }
  function tick(item: MyDataItem) {
    const next = new Set(selected)
    if (!next.delete(item)) next.add(item)
    setSelected(next)
  }
  const fold = (section: MyDataSection) =>
    setSectionData(
      sectionData.map((each) => (each === section ? { ...each, isShowItem: !each.isShowItem } : each)),
    )

  const onPick = chatCallback ? (row: MyDataRow) => void handToChat(row) : getItemCallback
  const headerRight = onPick ? undefined : batchMode ? (
    <TextBtn btnText={words().Prompt.COMPLETE} btnClick={endBatch} textStyle={styles.complete} />
  ) : (
    <HeaderButton
      icon={getPublicAssets().common.icon_more}
      aria-label={words().Application.MENU}
      onPress={(event) => openAt(pageMenu.current, event)}
    />
  )
  const isEmpty = sectionData.length > 0 && rows.length === 0
  return (
    <Container ref={container} headerProps={{ title: list.title ?? title ?? '', headerRight }}>
      {batchMode && (
        <BatchHeadBar
          select={selected.size}
          total={rows.length}
          selectAll={() => setSelected(new Set(rows.map(({ item }) => item)))}
          deselectAll={() => setSelected(new Set())}
        />
      )}
      <ScrollView
        refreshControl={<RefreshControl onRefresh={_getSectionData} />}
        contentContainerStyle={isEmpty && styles.filled}
        {...scroll}
      >
        {Boolean(purpose) && (
          <Text numberOfLines={3} style={[styles.purpose, { fontSize: size.fontSize.fontSizeMd }]}>
            {purpose}
          </Text>
        )}
        {isEmpty && !list.showSectionHeader && <EmptyView title={emptyText} />}
        {sectionData.map((section) => (
          <View key={section.title} role="group" aria-label={section.title}>
            {list.showSectionHeader && (
              <FoldingTitle
                title={section.title}
                isFolded={!section.isShowItem}
                onPress={() => fold(section)}
              />
            )}
            {section.isShowItem &&
              section.data.slice(0, drawn).map((item, index) => {
                const row = { item, index, section }
                return (
                  <MineItem
                    key={`${index} ${titleOf(item)}`}
                    image={iconOf(list.type, item)}
                    text={captionOf(item)}
                    showRight={!onPick && list.showMore !== false}
                    showCheck={batchMode}
                    checked={selected.has(item)}
                    onPress={() => (onPick ?? list.onItemPress)?.(row)}
                    onPressCheck={() => tick(item)}
                    onPressMore={(event) => {
                      setItemInfo(row)
                      openAt(rowMenu.current, event)
                    }}
                  >
                    {list.renderExtra?.(item)}
                  </MineItem>
                )
              })}
          </View>
        ))}
      </ScrollView>

      {sectionData.length > 0 && onPick && list.getCustomPagePopupData && (
        // Whoever finds nothing that fits makes it here: a page that picks has no menu.
        <BottomRow>
          {list.getCustomPagePopupData().map(({ title: name, action }) => (
            <Button key={name} title={name} onPress={action} />
          ))}
        </BottomRow>
      )}
      <SharesUnderWay />
      {batchMode && (
        <BottomRow>
          {list.type === types.mark && (
            <Button
              title={words().Profile.BATCH_SHARE}
              onPress={() => sharePanel.current?.setVisible(true)}
            />
          )}
          <Button type="RED" title={words().Profile.BATCH_DELETE} onPress={askToDeleteSelected} />
        </BottomRow>
      )}

      <PopMenu ref={pageMenu} hasCancel={false} getData={pageEntries} />
      <PopMenu
        ref={rowMenu}
        title={itemInfo && captionOf(itemInfo.item)}
        hasCancel={false}
        getData={rowEntries}
      />
      <ShareModal
        ref={sharePanel}
        hint={list.type === types.data ? words().Application.SHARE_FOR_QUORVI : undefined}
        targets={targets.filter(({ isOffered }) => isOffered(list.type, user))}
        choose={(target) => void _onShareData(target, batchMode ? selectedRows : itemInfo ? [itemInfo] : [])}
        cancel={() => sharePanel.current?.setVisible(false)}
      />
      <SimpleDialog ref={dialog} />
      <InputDialog
        ref={nameDialog}
        title={words().Prompt.ENTER_DATA_NAME}
        confirmBtnTitle={words().Prompt.SHARE}
        cancelBtnTitle={words().Prompt.CANCEL}
      />
    </Container>
  )
}

const styles = StyleSheet.create({
  filled: { flexGrow: 1 },
  purpose: { padding: 16, color: look.quiet, textAlign: 'left' },
  complete: { color: look.ink },
  maps: { maxHeight: 120 },
  path: { color: look.quiet, textAlign: 'center', overflowWrap: 'anywhere' } as object,
})
