/*
 * Applies a registration file from an account's folder to the chosen datasets, without placing any
 * control points. The files are read for the given user and offered in a panel, and the one picked
 * is kept in state. RectifyForm supplies the rest of the order, to which the file's path is added.
 * When it is done, navigation goes back from the dataset page, the step before this one.
 */
import { type RefObject, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { ORectifyView } from '@/bridge/EngineBridge'
import { ListItem, type PopViewHandle } from '@/components'
import { useRead } from '@/components/useRead'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FormSection } from '../projection/FormFrame'
import { ArithmeticModeList } from './ArithmeticModeList'
import { ChoicePanel } from './ChoicePanel'
import { RectifyForm } from './RectifyForm'

interface RegistrationFile {
  title: string
  index: number
  path: string
}

/**
 * A folder that doesn't exist gives an empty list, not an error. Subfolders are dropped before
 * numbering, so index has no gaps. The title ends at the first dot, so "north.v2.xml" is shown as
 * "north" while path keeps the full name. Folder and name are joined as they are, so the folder
 * must end with a separator.
 */
async function registrationFiles(userName?: string): Promise<RegistrationFile[]> {
  const folder = await FileTools.appendingHomeDirectory(
    accountFolder(userName) + ConstPath.RelativeFilePath.Rectify,
  )
  if (!(await FileTools.isDirectory(folder))) return []
  const entries = await FileTools.getDirectoryContent(folder)
  return entries
    .filter(({ type }) => type === 'file')
    .map(({ name }, index) => ({ title: name.split('.')[0]!, index, path: folder + name }))
}

interface RegistrationFastPageProps {
  /** Whose saved registrations are offered. */
  userName?: string
  /** Opens the list of modes. What is chosen there changes nothing: a saved registration knows its own. */
  modes?: RefObject<PopViewHandle | null>
}

/** Does to the chosen datasets what a saved registration has done to others. */
export function RegistrationFastPage({ userName, modes }: RegistrationFastPageProps) {
  const panel = useRef<PopViewHandle>(null)
  // Read again for another user; until there is a result the panel has an empty list.
  const [files = []] = useRead(() => registrationFiles(userName), [userName])
  const [file, setFile] = useState<RegistrationFile>()

  const { Analyst_Labels, Analyst_Modules } = words()
  const missing = Analyst_Labels.REGISTRATION_PLEASE_SELECT + Analyst_Labels.REGISTRATION_EXPORT_FILE
  return (
    <RectifyForm
      title={Analyst_Modules.REGISTRATION_SPEEDINESS}
      isReady={() => {
        // register reads file!.path, which holds only because a start without a chosen file is
        // turned down here.
        if (!file) Toast.show(missing)
        return file !== undefined
      }}
      register={(order, options) =>
        ORectifyView.rectifyFast({ ...order, rectifyFilePath: file!.path }, options)
      }
      onDone={() => NavigationService.goBack('RegistrationDatasetPage')}
      panels={
        <>
          <ChoicePanel<RegistrationFile>
            panel={panel}
            title={Analyst_Labels.REGISTRATION_EXPORT_FILE}
            items={files}
            onChoose={setFile}
          />
          {modes && <ArithmeticModeList panel={modes} />}
        </>
      }
    >
      <View style={styles.block}>
        <FormSection title={Analyst_Labels.PARAMETER_SETTINGS}>
          <ListItem
            title={Analyst_Labels.REGISTRATION_EXPORT_FILE}
            value={file?.title ?? missing}
            type="arrow"
            onPress={() => panel.current?.setVisible(true)}
          />
        </FormSection>
      </View>
    </RectifyForm>
  )
}

const styles = StyleSheet.create({
  block: { marginTop: 16 },
})
