/*
 * Lets the user walk through folders and pick a workspace or datasource file, whose path goes to
 * `cb`. The current folder is the state that drives it all: pressing a folder or the parent row
 * changes it, and the list is then read again. The walk starts in the account's own folder and
 * goes no higher than the folder of all users, where only some entries are shown.
 */
import { useRef, useState } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { getToolAssets } from '@/assets'
import { Container, type ContainerHandle, EmptyView } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { ConstPath } from '@/constants/ConstPath'
import { filled, words } from '@/language'
import { cleanPath, extension, parentFolder } from '@/platform/files/path'
import { letters } from '@/platform/letters'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

interface WorkspaceFileListProps {
  /** "WORKSPACE" and "MAP_3D" list no datasources. */
  type?: string
  title?: string
  cb?(path: string): void
}
type Entry = Awaited<ReturnType<typeof FileTools.getPathListByFilter>>[number]

/**
 * The top of the walk. It is compared with the current folder as plain text, so both must have the
 * form that `cleanPath` gives.
 */
const users = cleanPath(ConstPath.UserPath)

/** Looks through the folders of the account for a workspace. */
export function WorkspaceFileList({ type, title, cb }: WorkspaceFileListProps) {
  const { Workspace_Pages } = words()
  const { userName } = store.getState().user.currentUser
  const own = cleanPath(accountFolder(userName))
  const [folder, setFolder] = useState(own)
  const frame = useRef<ContainerHandle>(null)
  const wanted = type === 'WORKSPACE' || type === 'MAP_3D' ? 'oxwu,ovwu' : 'oxwu,ovwu,pqb'

  // Until a read has given a value the list is empty, and the empty view shows.
  const [entries = []] = useRead(
    () =>
      whileLoading(frame, async () => {
        const found = await FileTools.getPathListByFilter(folder, { extension: wanted })
        // Below the top everything found is listed. At the top only the account's own folder and
        // the customer folder pass, so folders of other accounts can't be entered from here.
        const isOpen = (path: string) =>
          folder !== users || [own, cleanPath(ConstPath.CustomerPath)].includes(cleanPath(path))
        return found.filter(({ path }) => isOpen(path))
      }),
    [folder, wanted, own],
  )

  // A folder only moves the list. A file is checked by its extension again before its path is
  // handed over. After a `pqb` the screen closes itself, provided there is a callback; after
  // `oxwu` or `ovwu` leaving is up to the callback.
  function open({ path, isDirectory }: Entry) {
    if (isDirectory) return setFolder(cleanPath(path))
    const kind = extension(path)
    if (!['oxwu', 'ovwu', 'pqb'].includes(kind)) return Toast.show(Workspace_Pages.FILE_UNFIT)
    cb?.(path)
    if (cb && kind === 'pqb') NavigationService.goBack('WorkspaceFileList')
  }
  const { list } = getToolAssets()
  return (
    <Container ref={frame} headerProps={{ title }}>
      {folder !== users && (
        <Pressable role="button" onPress={() => setFolder(parentFolder(folder))} style={styles.row}>
          <Text style={styles.name}>
            {filled(Workspace_Pages.TO_PARENT_FOLDER, { folder: isolated(folder) })}
          </Text>
        </Pressable>
      )}
      {entries.length === 0 ? (
        <EmptyView />
      ) : (
        <ScrollView>
          {entries.map((entry) => (
            <Pressable key={entry.path} role="button" onPress={() => open(entry)} style={styles.row}>
              <Image source={entry.isDirectory ? list.folder : list.map} style={styles.icon} />
              <Text numberOfLines={1} style={styles.name}>
                {entry.name}
              </Text>
            </Pressable>
          ))}
        </ScrollView>
      )}
    </Container>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: 56, paddingHorizontal: 16, gap: 12, flexDirection: 'row', alignItems: 'center' },
  icon: { width: 28, height: 28 },
  name: { flex: 1, color: look.ink, fontSize: letters(16), textAlign: 'left' },
})
