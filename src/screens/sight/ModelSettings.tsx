/*
 * Lists the models a recogniser can work with and switches between them. The caller supplies the
 * further models and the two functions that read and set the one in use, so the page itself knows
 * no particular recogniser. What a row offers follows from three sources: the model in use, the
 * models found on the device, and the downloads in the store together with those just asked for.
 * Every switch, also to a model of the user's own, goes through change, and current moves only
 * when the engine has agreed.
 */
import { useRef, useState } from 'react'
import { Image, type ImageSourcePropType, ScrollView, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import type { AiModelInfo } from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { lastName, parentFolder } from '@/platform/files/path'
import { letters } from '@/platform/letters'
import { useStore } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { showOutcome, tellFailure } from '@/utils/whyFailed'
import type { MyDataRow } from '../mine/list/MyData'
import { fetchModel, hasModel, isModelOffered, modelPaths } from './fetchModel'
import { useUpright } from './useUpright'

/** A model that can be downloaded. */
export interface FurtherModel {
  /** Names its download in the store. */
  key: string
  /**
   * Names the folder and both files of the model, and is also the key under which its digest is
   * looked up.
   */
  name: string
  title: 'DUSTBIN_MODEL' | 'DETECT_DUSTBIN_MODEL' | 'ROAD_MODEL'
  icon: 'classify_dustbin' | 'classify_road'
}

interface ModelSettingsProps {
  further: readonly FurtherModel[]
  inUse: () => Promise<AiModelInfo>
  /**
   * False means that the model was not taken up, and the user is told that it doesn't fit. A
   * rejected call is reported as a failure with its cause.
   */
  use: (info: AiModelInfo) => Promise<boolean>
}

/**
 * The shape expected of a row in the list of own models. The row is cast to it without a check, so
 * every field may be absent.
 */
interface OwnModelItem {
  path?: string
  tflite?: string
  labels?: string[]
}

const builtIn: AiModelInfo = { ModelType: 'ASSETS_FILE', ModelPath: '', LabelPath: '' }

const infoOf = (name: string): AiModelInfo => {
  const { ModelPath, LabelPath } = modelPaths(name)
  return { ModelType: 'ABSOLUTE_FILE_PATH', ModelPath, LabelPath }
}

/** Which model recognises things: the built-in one, one to download, or one of the user's own. */
export function ModelSettings({ further, inUse, use }: ModelSettingsProps) {
  const page = useRef<ContainerHandle>(null)
  // Read from the store and not kept here, so a download that was started on an earlier visit
  // still shows its progress.
  const downloads = useStore(({ down }) => down.downloads)
  // biome-ignore lint/correctness/useExhaustiveDependencies: read once, when the page opens
  const [current, , setCurrent] = useRead(inUse, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same
  const [present = [], , setPresent] = useRead(async () => {
    // Looks at one model after the other. One counts as present only with both its files, so a
    // half-filled folder is still offered for download.
    const found: string[] = []
    for (const { name } of further) if (await hasModel(name)) found.push(name)
    return found
  }, [])
  /** Asked for, and no progress known yet. */
  const [awaited, setAwaited] = useState<ReadonlySet<string>>(new Set())
  useUpright()

  const { Prompt, Profile, Application } = words()
  const icons = getThemeAssets().ar

  async function change(info: AiModelInfo) {
    page.current?.setLoading(true, Prompt.CHANGING)
    try {
      const isUsed = await use(info)
      // Only after the engine has agreed. Otherwise the page would mark a model as in use while
      // the old one still works.
      if (isUsed) setCurrent(info)
      if (isUsed) Toast.show(Prompt.CHANGE_SUCCESS)
      else showOutcome(Prompt.CHANGE_FAULT, Application.MODEL_UNFIT)
    } catch (error) {
      tellFailure(Prompt.CHANGE_FAULT, error)
    } finally {
      page.current?.setLoading(false)
    }
  }
  async function download({ key, name }: FurtherModel) {
    // Each change makes a new set, since React wouldn't notice a change inside the old one. It
    // builds on the latest set because several downloads can run at once, and each may add or take
    // away only its own name.
    setAwaited((last) => new Set([...last, name]))
    // Comes before the name leaves awaited, so the row can't fall back to offering the download in
    // between. The list is undefined until the first look at the device is done, hence the
    // default.
    if (await fetchModel(key, name)) setPresent((last = []) => [...last, name])
    setAwaited((last) => new Set([...last].filter((each) => each !== name)))
  }

  // Two models are the same when their ModelPath is; type and labels aren't compared. Until the
  // model in use has been read, this is false for every model.
  const isUsing = (info: AiModelInfo) => current?.ModelPath === info.ModelPath
  /** Of a model that is on the device. The one in use leaves nothing to press. */
  const choiceOf = (info: AiModelInfo) =>
    isUsing(info)
      ? { text: Prompt.USING, isReady: false, onPress: () => Toast.show(Prompt.USING) }
      : { text: Prompt.USED_IMMEDIATELY, onPress: () => void change(info) }

  // The order of the checks matters. A running download comes first, even if the files are already
  // there, as they may still be being unpacked. With progress 42 the row says "42%"; asked for but
  // not yet in the store, it says that it is downloading. Only then does it count whether the
  // model is present.
  function rowOf(model: FurtherModel) {
    const info = infoOf(model.name)
    const underWay = downloads.find(({ id }) => id === model.key)
    if (underWay || awaited.has(model.name)) {
      const text = underWay ? `${underWay.progress}%` : Prompt.DOWNLOADING
      return { text, isReady: false, onPress: () => Toast.show(Prompt.DOWNLOADING) }
    }
    if (present.includes(model.name)) return choiceOf(info)
    return { text: Prompt.DOWNLOAD, onPress: () => void download(model) }
  }

  const chooseOwn = () =>
    NavigationService.navigate('MyAIModel', {
      title: Profile.MY_MODEL,
      getItemCallback({ item }: MyDataRow) {
        const { path = '', tflite = '', labels = [] } = item as OwnModelItem
        NavigationService.goBack('MyAIModel')
        // For the path "/models/tree" with "a.tflite" and the labels "a.txt" and "b.txt", this
        // gives "/models/tree/a.tflite" and "/models/tree/a.txt". Label files after the first are
        // not used.
        void change({
          ModelType: 'ABSOLUTE_FILE_PATH',
          ...{ ModelPath: `${path}/${tflite}`, LabelPath: `${path}/${labels[0]}` },
        })
      },
    })

  // A model that is already on the device stays in the list even when it is no longer offered, so
  // it can still be chosen.
  const shown = further.filter(({ name }) => present.includes(name) || isModelOffered(name))
  // A model counts as the user's own when it is neither the built-in one nor any of the further
  // ones. All of those are compared, not just the ones shown.
  const isOwn = current && ![builtIn, ...further.map(({ name }) => infoOf(name))].some(isUsing)
  return (
    <Container
      ref={page}
      style={styles.page}
      showFullInMap
      hideInBackground={false}
      initWithLoading={false}
      headerProps={{ title: Prompt.CHOOSE_CLASSIFY_MODEL }}
    >
      <ScrollView contentContainerStyle={styles.list}>
        {current && (
          <ModelRow title={Prompt.DEFAULT_MODEL} icon={icons.classify_normal} {...choiceOf(builtIn)} />
        )}
        {current &&
          shown.map((model) => (
            <ModelRow
              key={model.key}
              title={Prompt[model.title]}
              icon={icons[model.icon]}
              {...rowOf(model)}
            />
          ))}
        <ModelRow
          title={Profile.MY_MODEL}
          note={isOwn ? `${Prompt.USING}: ${lastName(parentFolder(current.ModelPath))}` : undefined}
          icon={icons.classify_normal}
          text={Profile.SELECT_MODEL}
          onPress={chooseOwn}
        />
      </ScrollView>
    </Container>
  )
}

interface ModelRowProps {
  title: string
  note?: string | undefined
  icon: ImageSourcePropType
  text: string
  /**
   * Left out by rows that have something to do; a row that is in use or downloading passes false.
   */
  isReady?: boolean
  onPress: () => void
}

const ModelRow = ({ title, note, icon, text, isReady = true, onPress }: ModelRowProps) => (
  <View role="group" aria-label={title} style={styles.row}>
    <View style={styles.what}>
      <Text style={styles.title}>{title}</Text>
      {note && <Text style={styles.note}>{note}</Text>}
      <Button title={text} isReady={isReady} onPress={onPress} style={styles.button} />
    </View>
    <Image source={icon} style={styles.icon} />
  </View>
)

const styles = StyleSheet.create({
  page: { backgroundColor: look.held },
  list: { paddingVertical: 8, gap: 8 },
  row: { padding: 16, gap: 16, flexDirection: 'row', alignItems: 'center', backgroundColor: look.surface },
  what: { flex: 1, gap: 10, alignItems: 'flex-start' },
  title: { fontSize: letters(18), lineHeight: letters(26), color: look.ink },
  note: { fontSize: letters(15), lineHeight: letters(22), color: look.quiet },
  button: { minWidth: 140 },
  icon: { width: 72, height: 72 },
})
