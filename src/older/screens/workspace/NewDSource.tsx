/*
 * Asks for a name and a folder and makes a datasource file there. On opening it takes the given
 * workspace or makes one, and proposes a folder. Confirming checks the name, then the folder, then
 * whether the file exists; a new file is made at once, an existing one only after the user agrees
 * in the dialog. Overwriting sets the old files aside, makes the new one and then deletes the old
 * or puts them back. Both ways end in tell, which shows the result and on success leaves the page.
 */
import { useEffect, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text } from 'react-native'
import { EngineType, type Map as OpenMap, Workspace } from '@/bridge/EngineBridge'
import { Button, Container, Dialog, type DialogHandle, Input } from '@/components'
import { look } from '@/components/look'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { cleanPath, isInside, parentFolder } from '@/platform/files/path'
import { letters } from '@/platform/letters'
import { oneAtATime } from '@/platform/oneAtATime'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { isLegalName } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

interface NewDSourceProps {
  workspace?: Workspace
  /** The open one. Nothing of it changes. */
  map?: OpenMap
  cb?(): void
}

/** Makes a datasource in the folder of the account. */
export function NewDSource(params: NewDSourceProps) {
  const { Workspace_Pages, Prompt, Profile } = words()
  // Kept as state because it may have to be made first; until it is there, confirm does nothing.
  const [workspace, setWorkspace] = useState(params.workspace)
  const [name, setName] = useState('')
  const [path, setPath] = useState('')
  const question = useRef<DialogHandle>(null)
  const [once] = useState(oneAtATime)
  const own = accountFolder(store.getState().user.currentUser.userName)
  // The folder that is proposed when the workspace suggests none, and that stands in for an empty
  // entry.
  const usual = cleanPath(own + ConstPath.RelativePath.Datasource)

  // usual is a string and compares by its text, so computing it at each render doesn't start the
  // effect again.
  useEffect(() => {
    async function prepare() {
      const used = params.workspace ?? (await new Workspace().createObj())
      setWorkspace(used)
      const server = await (await used?.getConnectionInfo())?.getServer()
      // A workspace without a server path gives no folder, and the next line then proposes the
      // usual one.
      const folder = typeof server === 'string' ? parentFolder(server) : ''
      const proposed = folder && (await FileTools.fileIsExist(folder)) ? folder : usual
      // Somebody may have typed one meanwhile.
      setPath((typed) => typed || proposed)
    }
    void prepare()
  }, [params.workspace, usual])

  /** Nothing when no datasource may lie there. */
  function file(): string | undefined {
    try {
      const folder = cleanPath(path.trim() || usual)
      // Both paths are cleaned first so that they compare in the same form. A folder in the
      // account's own and the name roads give that folder followed by /roads.pqb; a folder
      // elsewhere gives undefined.
      return isInside(folder, cleanPath(own)) ? `${folder}/${withoutBlanks(name)}.pqb` : undefined
    } catch {
      // Whatever throws above counts as an unfit folder.
      return undefined
    }
  }
  async function confirm() {
    if (!workspace) return
    if (!withoutBlanks(name)) return Toast.show(Profile.ENTER_DATASOURCE_NAME)
    const { result, error } = isLegalName(name, GLOBAL.language)
    if (!result) return Toast.show(error ?? Profile.ENTER_DATASOURCE_NAME)
    const wanted = file()
    if (!wanted) return Toast.show(Workspace_Pages.FOLDER_UNFIT)
    // With an existing file nothing is made yet: the dialog opens, and its confirmation runs
    // overwrite.
    if (await FileTools.fileIsExist(wanted)) question.current?.setDialogVisible(true)
    else tell(await make(wanted))
  }
  const make = async (wanted: string) => (await workspace?.createDatasource(wanted, EngineType.PQB)) === true
  // Closes the dialog even if it was never opened, as both ways end here. After a failure the page
  // stays with what was typed.
  function tell(isMade: boolean) {
    question.current?.setDialogVisible(false)
    if (!isMade) return Toast.show(Workspace_Pages.DATASOURCE_NOT_MADE)
    params.cb?.()
    Toast.show(Workspace_Pages.DATASOURCE_MADE)
    NavigationService.goBack('NewDSource')
  }

  /** What is open may be on the map, so it stays. Another one goes once the new one is there. */
  async function overwrite() {
    const wanted = file()
    // A file that the workspace has open is refused before anything is moved.
    if (!wanted || !workspace || (await isOpen(workspace, wanted))) return tell(false)
    // The file has a partner that differs in its last letter: roads.pqb goes with roads.pqd.
    const parts = [wanted, wanted.replace(/b$/, 'd')]
    // Moves by copying and then deleting, so the source goes only after the copy succeeded. A
    // missing source is passed over, because the partner need not exist; a failed step throws and
    // ends in the catch below.
    const move = async (from: string, to: string) => {
      if (await FileTools.fileIsExist(from))
        if (!(await FileTools.copyFile(from, to, true)) || !(await FileTools.deleteFile(from)))
          throw new Error(`${from} can't be moved`)
    }
    try {
      // Both parts must be out of the way before the making: roads.pqb becomes roads.pqb.old.
      // After a success the .old files are deleted, and when make answers false they are moved
      // back to their names.
      for (const part of parts) await move(part, `${part}.old`)
      const isMade = await make(wanted)
      for (const part of parts)
        if (isMade) await FileTools.deleteFile(`${part}.old`)
        else await move(`${part}.old`, part)
      tell(isMade)
    } catch (error) {
      console.warn(String(error))
      tell(false)
    }
  }

  const field = (label: string) => <Text style={styles.label}>{label}</Text>
  return (
    <Container headerProps={{ title: Profile.NEW_DATASOURCE }}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        {field(Workspace_Pages.DATASOURCE_NAME)}
        <Input
          accessibilityLabel={Profile.ENTER_DATASOURCE_NAME}
          placeholder={Profile.ENTER_DATASOURCE_NAME}
          onChangeText={setName}
          onSubmitEditing={() => void once(confirm)}
        />
        {field(Workspace_Pages.FOLDER)}
        <Input
          value={path}
          accessibilityLabel={Workspace_Pages.ENTER_FOLDER}
          placeholder={Workspace_Pages.ENTER_FOLDER_OR_NONE}
          onChangeText={setPath}
          onSubmitEditing={() => void once(confirm)}
        />
        <Button title={Prompt.CONFIRM} onPress={() => void once(confirm)} />
      </ScrollView>
      <Dialog
        ref={question}
        type="modal"
        title={Workspace_Pages.NOTICE}
        info={Workspace_Pages.ASK_TO_OVERWRITE}
        confirmAction={overwrite}
      />
    </Container>
  )
}

/**
 * Walks the workspace's datasources and compares the server of each with the file's path as plain
 * text. The caller must therefore pass the full path, as file builds it.
 */
async function isOpen(workspace: Workspace, file: string): Promise<boolean> {
  // A missing count is taken as 0, which skips the loop and answers false.
  const count = (await workspace.getDatasourcesCount()) ?? 0
  for (let index = 0; index < count; index++) {
    const info = await (await workspace.getDatasource(index))?.getConnectionInfo()
    if ((await info?.getServer()) === file) return true
  }
  return false
}

const styles = StyleSheet.create({
  form: { padding: 16, gap: 12 },
  label: { color: look.quiet, fontSize: letters(16), textAlign: 'left' },
})
