/*
 * Lets the user walk through the account's data folder, tick files and folders, and send them
 * under one name. The folder shown and the ticked paths are separate states, so a choice outlasts
 * a change of folder. Sharing opens a dialog whose answer goes to send, which leaves the page only
 * if upload reports success. The archive is a temporary file that upload makes and removes itself.
 */
import { useRef, useState } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { getPublicAssets } from '@/assets'
import {
  CheckBox,
  Container,
  type ContainerHandle,
  EmptyView,
  InputDialog,
  type InputDialogHandle,
  TextBtn,
} from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { parentFolder } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { store, useStore } from '@/store'
import { size } from '@/styles'
import { accountFolder } from '@/utils/accountFolder'
import { cloudOf } from '@/utils/cloudOf'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { toggled } from '@/utils/toggled'
import { tellFailure } from '@/utils/whyFailed'

const wanted = { extension: 'oxwu,ovwu,pqb' }

/** Sends workspaces and datasources of the account to its cloud, as one archive. */
export function UpLoadList() {
  const userName = useStore(({ user }) => user.currentUser.userName)
  // The way up ends here: the row that leads back is missing when this folder is shown.
  const top = `${accountFolder(userName)}Data`
  const [folder, setFolder] = useState(top)
  // Read anew for each folder stepped into; until the first answer the list counts as empty.
  const [entries = []] = useRead(() => FileTools.getPathListByFilter(folder, wanted), [folder])
  // Holds paths, not names, so that files of one name in two folders stay apart and a tick made
  // elsewhere still counts.
  const [chosen, setChosen] = useState<readonly string[]>([])
  const container = useRef<ContainerHandle>(null)
  const dialog = useRef<InputDialogHandle>(null)

  const { Prompt, Profile, Find } = words()

  async function send(name: string) {
    // Returns before the dialog is hidden, so the user can go on typing after an empty name.
    if (!name) return Toast.show(Prompt.ENTER_DATA_NAME)
    dialog.current?.setDialogVisible(false)
    const isSent = await whileLoading(container, () => upload(name, chosen), Prompt.SHARING)
    // After a failure the page stays open with everything still ticked, ready for another try.
    if (isSent) NavigationService.goBack('UpLoadList')
  }
  // Serves both directions: into a folder of the list, and back to the parent of the one shown.
  const row = (name: string, icon: 'icon_move' | 'icon_back', onPress: () => void) => (
    <Pressable role="button" aria-label={name} onPress={onPress} style={styles.name}>
      <Text numberOfLines={1} style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>
        {name}
      </Text>
      <Image source={getPublicAssets().common[icon]} style={styles.icon} />
    </Pressable>
  )
  return (
    <Container
      ref={container}
      headerProps={{
        title: Profile.UPLOAD_DATA,
        headerRight: (
          <TextBtn
            btnText={Prompt.SHARE}
            isReady={chosen.length > 0}
            btnClick={() =>
              chosen.length > 0
                ? dialog.current?.setDialogVisible(true)
                : Toast.show(Prompt.SELECT_AT_LEAST_ONE)
            }
          />
        ),
      }}
    >
      {folder !== top && row(Find.BACK, 'icon_back', () => setFolder(parentFolder(folder)))}
      {entries.length === 0 && <EmptyView />}
      <ScrollView>
        {entries.map(({ name, path, isDirectory }) => (
          <ListRow key={path} style={styles.row}>
            <CheckBox
              aria-label={name}
              checked={chosen.includes(path)}
              onChange={() => setChosen(toggled(chosen, path))}
            >
              {!isDirectory && (
                <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{name}</Text>
              )}
            </CheckBox>
            {isDirectory && row(name, 'icon_move', () => setFolder(path))}
          </ListRow>
        ))}
      </ScrollView>
      <InputDialog
        ref={dialog}
        placeholder={Prompt.ENTER_DATA_NAME}
        confirmBtnTitle={Prompt.SHARE}
        cancelBtnTitle={Prompt.CANCEL}
        confirmAction={send}
      />
    </Container>
  )
}

/**
 * Answers whether the archive reached the cloud. Failures are told to the user here and become
 * false, so the caller needs no handling of its own.
 */
async function upload(name: string, paths: readonly string[]): Promise<boolean> {
  const { Prompt } = words()
  // Taken from the store at the moment of sending, as this function stands outside any component
  // and can use no hook.
  const cloud = cloudOf(store.getState().user.currentUser)
  // The random part keeps two uploads from writing to the same archive, whatever names the user
  // gave them.
  const archive = `${unfinishedFolder}/upload-${crypto.randomUUID()}.zip`
  try {
    // Thrown inside the try so that a missing login takes the same way as other failures, with a
    // message and a result of false.
    if (!cloud) throw new Error('Nobody has logged in')
    await files.zip([...paths], archive)
    await cloud.upload(archive, fileNameOf(`${name}.zip`), 'WORKSPACE')
    Toast.show(Prompt.SHARE_SUCCESS)
    return true
  } catch (error) {
    // Without a cloud the reason is known, and the user is asked to log in; otherwise no reason is
    // given and the error is passed along.
    tellFailure(Prompt.SHARE_FAILED, error, cloud ? undefined : Prompt.PLEASE_LOGIN_AND_SHARE)
    return false
  } finally {
    // Runs after success and failure alike, and before the result reaches the caller, so the
    // loading display lasts until the archive is gone.
    await files.remove(archive)
  }
}

const styles = StyleSheet.create({
  row: { gap: 0, paddingVertical: 0, paddingHorizontal: 8 },
  name: { flex: 1, minHeight: 56, gap: 12, paddingEnd: 8, flexDirection: 'row', alignItems: 'center' },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
  icon: { width: 24, height: 24 },
})
