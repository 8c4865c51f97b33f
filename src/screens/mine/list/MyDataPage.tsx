/*
 * Draws a user's stored data in foldable sections and runs what can be done with the rows:
 * picking, sharing, deleting and ticking several at once. The list props supply the kind of data:
 * getData fills the sections, and optional callbacks replace or add menu entries, export formats
 * and views. Actions work on the row whose menu was opened last, kept in itemInfo, or in batch
 * mode on the ticked rows. Sharing and deleting both start from these rows, and after a deletion
 * the data is read again. Other code steers the page through its ref handle.
 */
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
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { ConstPath } from '@/constants/ConstPath'
import { UserType } from '@/constants/UserType'
import { findText, words } from '@/language'
import { type UserRecord, useStore } from '@/store'
import { size } from '@/styles'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { noData } from '@/utils/whyEmpty'
import { BottomRow } from '../BottomRow'
import { parcelOf } from '../sharing/parcelOf'
import { ShareModal } from '../sharing/ShareModal'
import { type ShareTarget, targets, written } from '../sharing/targets'
import { BatchHeadBar } from './BatchHeadBar'
import { iconOf } from './iconOf'
import { MineItem } from './MineItem'
import {
  captionOf,
  fileTitleOf,
  type MyDataItem,
  type MyDataList,
  type MyDataRow,
  type MyDataSection,
  titleOf,
  types,
} from './MyData'
import { useDeleting } from './useDeleting'

export interface MyDataParams {
  title?: string
  /** The page serves to pick a row. */
  getItemCallback?: (row: MyDataRow) => void
  /** Says above the rows what one is picked for. */
  purpose?: string
  /** A chat wants a row as a file: it sends and deletes it. */
  chatCallback?: (path: string, name: string) => void
  /** Called when the page closes. */
  exitCallback?: () => void
}

/**
 * What a list built on this page can call. The handle is made anew on each render, so take it from
 * the ref at the moment of the call: one that was kept still acts on the rows that were ticked
 * back then.
 */
export interface MyDataPageHandle extends ReturnType<typeof useDeleting> {
  _getSectionData(withOverlay?: boolean): Promise<void>
  setLoading(visible: boolean, text?: string): void
  /** For the list's own questions. */
  dialog: SimpleDialogHandle
  /** Takes the row that was touched last, or all that are ticked, to "local", "online", "zandor", "wechat" or "friend". */
  _onShareData(kind: string, name?: string): Promise<void>
  /** What is ticked. */
  _getSelectedList(): MyDataRow[]
  /** Folded sections count as well. */
  _getTotalItemNumber(): number
  _closeModal(): void
  _getAvailableFileName: typeof DataImportUtils.getAvailableFileName
  /** Both from the home directory on, with a closing "/". */
  getRelativeTempPath(): string
  getRelativeExportPath(): string
}

export interface MyDataPageProps extends MyDataList, MyDataParams {
  ref?: Ref<MyDataPageHandle>
}

/** One datasource goes to Quorvi as a whole, one dataset to other programs. */
function shareHint(type: string, user: Partial<UserRecord>): string | undefined {
  const { SHARE_FOR_QUORVI, SHARE_WHOLE_ONLINE } = words().Application
  if (type === types.data) return SHARE_FOR_QUORVI
  // Other users get no hint for a dataset, since the sentence is about sharing online.
  return type === types.dataset && UserType.isOnlineUser(user) ? SHARE_WHOLE_ONLINE : undefined
}

/** Everything that lists of the user's data have in common: rows, menus, ticking several, deleting and exporting. */
export function MyDataPage({
  ref,
  title,
  getItemCallback,
  purpose,
  chatCallback,
  exitCallback,
  ...list
}: MyDataPageProps) {
  const page = usePageName()
  const user = useStore((state) => state.user.currentUser)
  const [batchMode, setBatchMode] = useState(false)
  // Holds the item objects themselves and compares them by identity. Two items with the same name
  // are ticked separately, and an equal item from a later reading doesn't count as ticked.
  const [selected, setSelected] = useState<ReadonlySet<MyDataItem>>(new Set())
  // The row whose menu was opened last. It stays set when the menu closes, because the share panel
  // and the deletion that follow still need it.
  const [itemInfo, setItemInfo] = useState<MyDataRow>()
  const container = useRef<ContainerHandle>(null)
  const dialog = useRef<SimpleDialogHandle>(null)
  const nameDialog = useRef<InputDialogHandle>(null)
  const pageMenu = useRef<PopMenuHandle>(null)
  const rowMenu = useRef<PopMenuHandle>(null)
  const sharePanel = useRef<PopViewHandle>(null)

  const setLoading = (visible: boolean, text?: string) => container.current?.setLoading(visible, text)

  async function read() {
    const sections = await list.getData()
    // Cleared only once the new sections have arrived, so a reading that fails leaves the ticks
    // alone. Old ticks would point at item objects that the new sections may no longer contain.
    setSelected(new Set())
    return sections
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page reads its data when it opens, and then when asked
  const [sectionData = [], readAgain, setSections] = useRead(read, [])
  async function _getSectionData(withOverlay = false) {
    // Without the overlay the caller shows progress itself, as remove in useDeleting does.
    await (withOverlay ? whileLoading(container, readAgain) : readAgain())
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: called once
  useEffect(() => exitCallback, [])

  // Folded sections are included, so the total, ticking all and the batch actions also cover rows
  // that aren't on screen. The index counts within its section, not through the whole list.
  const rows = sectionData.flatMap((section) =>
    section.data.map((item, index): MyDataRow => ({ item, index, section })),
  )
  // One count limits every section, so it has to be able to reach the longest. With sections of 3
  // and 120 rows the limit grows towards 120; while drawn is 40, the sections show 3 and 40 rows.
  const { drawn, scroll } = useGrowth(Math.max(...sectionData.map(({ data }) => data.length)))
  // Filtering the rows puts the ticked ones in list order, whatever order they were ticked in. The
  // first of them decides the export format and, unless a name is given, the name of what is
  // shared.
  const selectedRows = rows.filter(({ item }) => selected.has(item))

  const deleting = useDeleting({ list, dialog, itemInfo, selectedRows, setLoading, reload: _getSectionData })
  // Hides the two menus only; the share panel and the dialogs stay as they are.
  function _closeModal() {
    pageMenu.current?.setVisible(false)
    rowMenu.current?.setVisible(false)
  }

  // Sends rows to one target. It ends early if there are no rows, if a name must be asked for
  // first, or if no export format comes back.
  async function _onShareData(target: ShareTarget, wanted: MyDataRow[], name?: string) {
    sharePanel.current?.setVisible(false)
    const [first] = wanted
    if (!first) return Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
    // Marks are shared under a name that the user types. Confirming calls this function again with
    // the same target and rows plus the value; an empty value counts as no name and brings the
    // question back.
    if (list.type === types.mark && !name)
      return nameDialog.current?.setDialogVisible(true, {
        confirmAction(value) {
          nameDialog.current?.setDialogVisible(false)
          void _onShareData(target, wanted, value)
        },
      })
    // Without getExportType the ending is zip. A list that answers undefined has refused or was
    // cancelled, and then nothing is sent; MyDataset does this when its format dialog is
    // cancelled.
    const ending = list.getExportType ? await list.getExportType(first) : 'zip'
    if (ending) await target.send(parcelOf(list, wanted, name ?? fileTitleOf(first.item), ending))
  }

  // Writes one row as a zip, hands its path and name to the chat and then leaves the page. If no
  // path comes back, the chat isn't called and the page stays open, so another row can be tried.
  async function handToChat(row: MyDataRow) {
    const parcel = parcelOf(list, [row], titleOf(row.item), 'zip')
    const path = await written((tell) => parcel.write(undefined, tell))
    if (!path) return
    chatCallback?.(path, parcel.name)
    NavigationService.goBack(page)
  }

  const folderOf = (relative: string) => accountFolder(user.userName) + relative
  // There is no dependency list, so the handle is rebuilt after each render and its functions see
  // the current rows and ticks. The dialog ref is filled by then, as React attaches the refs of
  // children before it runs this for the parent.
  useImperativeHandle(ref, () => ({
    ...deleting,
    _getSectionData,
    setLoading,
    dialog: dialog.current!,
    async _onShareData(kind, name) {
      // A kind that no target has does nothing and shows no message.
      const target = targets.find((each) => each.kind === kind)
      if (target) await _onShareData(target, sharedRows, name)
    },
    _getSelectedList: () => selectedRows,
    _getTotalItemNumber: () => rows.length,
    _closeModal,
    _getAvailableFileName: DataImportUtils.getAvailableFileName,
    getRelativeTempPath: () => folderOf(ConstPath.RelativePath.Temp),
    getRelativeExportPath: () =>
      folderOf(ConstPath.RelativePath.ExternalData + ConstPath.RelativeFilePath.ExportData),
  }))

  const openAt = (menu: PopMenuHandle | null, { nativeEvent }: GestureResponderEvent) =>
    menu?.setVisible(true, { x: nativeEvent.pageX, y: nativeEvent.pageY })
  // Looks for a text made for this kind of data under the action and the type joined by "_". If
  // there is none, the general one is used, such as DELETE_DATA.
  const textOf = (action: 'UPLOAD' | 'DELETE') =>
    findText(words().Profile, `${action}_${list.type}`) ?? words().Profile[`${action}_DATA`]

  // A list with showMore set to false has no batch entry, which is the way into batch mode here.
  const usualPageEntries = () =>
    list.showMore === false
      ? []
      : [{ title: words().Profile.BATCH_OPERATE, action: () => setBatchMode(true) }]
  // Entries from getPagePopupData replace the whole menu if there are any. Otherwise the list's
  // custom entries come first, followed by its common ones or, if it has no function for those,
  // the usual batch entry.
  function pageEntries() {
    const own = list.getPagePopupData?.() ?? []
    if (own.length > 0) return own
    const common = list.getCommonPagePopupData?.() ?? usualPageEntries()
    return [...(list.getCustomPagePopupData?.() ?? []), ...common]
  }
  /** Where the menu of the page makes what it lists. */
  function wayToMake() {
    // Only the first custom entry is named in the empty text, so a list with several has to put
    // the one that makes new data first.
    const [make] = list.getCustomPagePopupData?.() ?? []
    return make && noData(words().Application.MENU, make.title)
  }
  // Follows the same precedence as the page menu: the list's own entries replace everything, while
  // custom ones go in front of sharing and deleting. Until a row's menu has been opened there is
  // no row to act on, hence no entries.
  function rowEntries() {
    if (!itemInfo) return []
    const own = list.getItemPopupData?.(itemInfo) ?? []
    if (own.length > 0) return own
    return [
      ...(list.getCustomItemPopupData?.(itemInfo) ?? []),
      { title: textOf('UPLOAD'), action: () => sharePanel.current?.setVisible(true) },
      { title: textOf('DELETE'), action: () => void deleting._onDeleteData() },
    ]
  }

  // The ticks go with the mode, so the next batch starts with nothing ticked.
  function endBatch() {
    setSelected(new Set())
    setBatchMode(false)
  }
  function tick(item: MyDataItem) {
    // Changes a copy, because React skips the update when it is given the same Set object again.
    // The delete call returns false for an item that wasn't ticked, and only then is it added.
    const next = new Set(selected)
    if (!next.delete(item)) next.add(item)
    setSelected(next)
  }
  // Replaces just the section object. The items inside remain the same objects, so ticks survive
  // folding.
  const fold = (section: MyDataSection) =>
    setSections(
      sectionData.map((each) => (each === section ? { ...each, isShowItem: !each.isShowItem } : each)),
    )

  // The chat takes precedence if both callbacks are given. Whenever onPick is set, a press on a
  // row goes to it instead of the list's onItemPress, and the header menu and the rows' menu
  // buttons are left out.
  const onPick = chatCallback ? (row: MyDataRow) => void handToChat(row) : getItemCallback
  const headerRight = onPick ? undefined : batchMode ? (
    <TextBtn btnText={words().Prompt.COMPLETE} btnClick={endBatch} />
  ) : (
    <HeaderButton
      icon={getPublicAssets().common.icon_more}
      aria-label={words().Application.MENU}
      onPress={(event) => openAt(pageMenu.current, event)}
    />
  )
  // Batch mode without ticks gives an empty array, not the row touched last, so sharing then asks
  // the user to select something.
  const sharedRows = batchMode ? selectedRows : itemInfo ? [itemInfo] : []
  // Stays false until the first reading is done, so the layout for an empty list isn't applied
  // while data is still loading.
  const isEmpty = sectionData.length > 0 && rows.length === 0
  return (
    <Container ref={container} headerProps={{ title: title ?? '', headerRight }}>
      {batchMode && (
        <BatchHeadBar
          select={selected.size}
          total={rows.length}
          selectAll={() => setSelected(new Set((list.selectAll?.(rows) ?? rows).map(({ item }) => item)))}
          deselectAll={() => setSelected(new Set())}
        />
      )}
      <ScrollView
        refreshControl={<RefreshControl onRefresh={_getSectionData} />}
        contentContainerStyle={isEmpty && styles.filled}
        {...scroll}
      >
        {Boolean(purpose) && (
          <Text numberOfLines={5} style={[styles.purpose, { fontSize: size.fontSize.fontSizeMd }]}>
            {purpose}
          </Text>
        )}
        {sectionData.map((section) => (
          <View
            key={section.title}
            role="group"
            aria-label={section.title}
            style={isEmpty && section.isShowItem && styles.filled}
          >
            {list.showSectionHeader && (
              <FoldingTitle
                title={section.title}
                isFolded={!section.isShowItem}
                onPress={() => fold(section)}
              />
            )}
            {section.isShowItem && section.data.length === 0 && (
              <EmptyView title={section.emptyText ?? wayToMake()} />
            )}
            {section.isShowItem &&
              section.data.slice(0, drawn).map((item, index) => {
                // The slice starts at 0, so this index equals the one in rows. The row object
                // itself is a new one on each render; compare rows by their item.
                const row = { item, index, section }
                return (
                  <MineItem
                    key={`${index} ${titleOf(item)}`}
                    image={iconOf(list.type, item)}
                    text={captionOf(item)}
                    showRight={!onPick && list.showMore !== false}
                    showCheck={list.isShowCheck?.(row) ?? batchMode}
                    checked={selected.has(item)}
                    onPress={() => (onPick ?? list.onItemPress)?.(row)}
                    onPressCheck={() => tick(item)}
                    onPressMore={(event) => {
                      // The menu's title and entries are built from itemInfo, and so is whatever
                      // is chosen there afterwards.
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
      {batchMode && list.renderBatchBottom?.()}
      {batchMode && !list.renderBatchBottom && (
        <BottomRow>
          {list.type === types.mark && (
            <Button
              title={words().Profile.BATCH_SHARE}
              isReady={selected.size > 0}
              onPress={() =>
                selected.size > 0
                  ? sharePanel.current?.setVisible(true)
                  : Toast.show(words().Prompt.SELECT_AT_LEAST_ONE)
              }
            />
          )}
          <Button
            type="RED"
            title={words().Profile.BATCH_DELETE}
            isReady={selected.size > 0}
            onPress={() => void deleting._batchDelete()}
          />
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
        hint={shareHint(list.type, user)}
        {...Object.fromEntries(
          targets
            .filter(({ flag, isFor }) => list[flag] && (isFor?.(user) ?? true))
            .map((target) => [target.action, () => void _onShareData(target, sharedRows)]),
        )}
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

/**
 * The filled style is set on the scrolled content and on the unfolded section alike. Only with
 * both does an empty section get the full height of the page for its text.
 */
const styles = StyleSheet.create({
  filled: { flexGrow: 1 },
  purpose: { padding: 16, color: look.quiet, textAlign: 'left' },
})
