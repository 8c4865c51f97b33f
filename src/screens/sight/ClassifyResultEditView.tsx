/*
 * Lets the user rename the object that was stored last and add a remark to it. The name starts as
 * the recognised title handed in by the opener, while photo and time are only shown. Pressing the
 * button runs save, which checks the name, covers the page, hands name and remark to the engine
 * and then calls cb. The page doesn't close itself, so after a failure the typed texts are still
 * there for another try.
 */
import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { OAIClassifyView } from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle, Input } from '@/components'
import { look } from '@/components/look'
import { MediaImageView } from '@/components/Media/MediaImageView'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import type { MediaTarget } from '../media/storeMedia'
import { useUpright } from './useUpright'

interface ClassifyResultEditViewProps extends MediaTarget {
  imagePath: string
  mediaName: string
  classifyTime: string
  /** Called once the name and the remark are stored. */
  cb?: () => void
}

/** Corrects the name of a recognised object that was just stored, and takes a remark. */
export function ClassifyResultEditView({
  datasourceAlias,
  datasetName,
  imagePath,
  mediaName,
  classifyTime,
  cb,
}: ClassifyResultEditViewProps) {
  const page = useRef<ContainerHandle>(null)
  const [name, setName] = useState(mediaName)
  const [remarks, setRemarks] = useState('')
  const texts = words().Map_Main_Menu
  const { Prompt } = words()

  useUpright()

  async function save() {
    // This local value hides the prop of the same name: what gets stored is the edited text, not
    // the title that came in. If nothing is left of it, save ends here, before the page is covered
    // or the engine is called.
    const mediaName = withoutBlanks(name)
    if (!mediaName) return Toast.show(Prompt.ERROR_INFO_EMPTY)
    page.current?.setLoading(true, Prompt.SAVING)
    try {
      const item = { datasourceAlias, datasetName, mediaName, remarks }
      // The item carries data source, dataset, name and remark, but nothing that tells which
      // object is meant. The call must therefore come before another object is stored. A false
      // answer is turned into an error, so it ends in the same message as a call that fails.
      if (!(await OAIClassifyView.modifyLastItem(item))) throw new Error('The object is gone')
      Toast.show(Prompt.SAVE_SUCCESSFULLY)
      cb?.()
    } catch (error) {
      tellFailure(Prompt.SAVE_FAILED, error)
    } finally {
      // Runs after success and failure alike. Without it a failed save would leave the page
      // covered.
      page.current?.setLoading(false)
    }
  }
  return (
    <Container
      ref={page}
      showFullInMap
      initWithLoading={false}
      headerProps={{ title: texts.MAP_AR_AI_ASSISTANT_CLASSIFY }}
    >
      <View style={styles.photo}>{imagePath !== '' && <MediaImageView uri={imagePath} />}</View>
      <ScrollView style={styles.form} contentContainerStyle={styles.rows} keyboardShouldPersistTaps="handled">
        <Text style={styles.title}>{texts.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT_NAME}</Text>
        <Input
          accessibilityLabel={texts.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT_NAME}
          value={name}
          onChangeText={setName}
          isKeyboardAvoiding
        />
        <Text style={styles.title}>{texts.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT_REMARKS}</Text>
        <Input
          accessibilityLabel={texts.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT_REMARKS}
          placeholder={texts.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT_PLEA_REMARKS}
          value={remarks}
          onChangeText={setRemarks}
          isKeyboardAvoiding
        />
        <Text style={styles.title}>
          {texts.MAP_AR_AI_ASSISTANT_CLASSIFY_RESULT_TIME} {classifyTime}
        </Text>
        <Button title={texts.MAP_AR_AI_ASSISTANT_CLASSIFY_SAVE} onPress={() => void save()} />
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  photo: { flex: 1, minHeight: 160, overflow: 'hidden', backgroundColor: '#E4E6E9' },
  form: { flexGrow: 0, flexShrink: 1 },
  rows: { width: '100%', maxWidth: 520, marginHorizontal: 'auto', padding: 20, gap: 8 },
  title: { fontSize: letters(15), lineHeight: letters(22), color: look.ink },
})
