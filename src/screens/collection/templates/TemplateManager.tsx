/*
 * Lists the template files of the account, marks the one that the open map uses and leads to the
 * editor. `entries` joins the files with the notes kept beside the other maps, to tell who else
 * uses each template. Tapping a row reads its file and hands the nodes to `TemplateDetail`, while
 * the default template is set for the map at once. A new template gets `load` as its callback, so
 * the list is read again after saving.
 */
import { useRef } from 'react'
import { ScrollView, StyleSheet, Text } from 'react-native'
import { getToolAssets } from '@/assets'
import { Container, type ContainerHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { RefreshControl } from '@/components/RefreshControl'
import { SettingRow } from '@/components/Row/SettingRow'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { store, useStore } from '@/store'
import { color, size } from '@/styles'
import { FileTools } from '@/utils/FileTools'
import { isolated } from '@/utils/isolated'
import { mapSidecars, sidecarPath, templateOf } from '@/utils/mapSidecar'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { baseName, setMapTemplate, templateFolder } from './mapTemplate'
import type { TemplateNode } from './TemplateNode'
import { XMLUtil } from './XMLUtil'

/**
 * One row of the list. Its name is without folder and is what `isCurrent` and `open` compare.
 */
interface Entry {
  name: string
  /** The default one has no file. */
  path?: string
  /** The other maps that collect with it: what is changed here changes there, too. */
  usedBy?: string
}

async function entries(): Promise<Entry[]> {
  const files = await FileTools.getPathListByFilter(templateFolder(), { extension: 'xml', type: 'file' })
  const { map, user } = store.getState()
  // The open map is left out, because its own use is shown by the badge.
  const others = [...(await mapSidecars(user.currentUser.userName))].filter(
    ([path]) => path !== sidecarPath(map.currentMap.path ?? ''),
  )
  const templates = files.map(({ name, path }) => {
    // Matches by the full path, so the notes must hold it in the form in which the files are
    // listed.
    const users = others.filter(([, notes]) => templateOf(notes) === path)
    const titles = users.map(([other]) => isolated(baseName(other))).join(words().Application.COMMA)
    // With users A and B the row names both, joined by the comma of the language. Without users
    // the text is empty, and the row leaves its value out.
    return { name: baseName(name), path, usedBy: titles && `${words().Profile.MAP}: ${titles}` }
  })
  const { DEFAULT_TEMPLATE } = words().Template
  // Either way a default entry comes first, and `isCurrent` relies on this. It is added without a
  // path unless the first file already has its name.
  return templates[0]?.name === DEFAULT_TEMPLATE ? templates : [{ name: DEFAULT_TEMPLATE }, ...templates]
}

/** The collection templates of the account. One of them, or none, is that of the open map. */
export function TemplateManager() {
  const current = useStore(({ map }) => map.currentMap.Template)
  const frame = useRef<ContainerHandle>(null)
  const [list, load] = useRead(() => whileLoading(frame, entries), [])
  const { Template, Prompt, Application } = words()

  // The default template is told by its name, even if it has a file, and doesn't open in the
  // editor.
  async function open({ name, path = '' }: Entry) {
    if (name === Template.DEFAULT_TEMPLATE) return takeDefault()
    const file = await FileTools.appendingHomeDirectory(path)
    // Filled by the callback of `readXML`. If that finds nothing, the list stays empty and a
    // message appears in place of an empty editor.
    let nodes: TemplateNode[] = []
    await XMLUtil.readXML(file, (found) => {
      nodes = found
    })
    if (nodes.length === 0) return Toast.show(Application.FILE_UNREADABLE)
    NavigationService.navigate('TemplateDetail', { title: name, data: nodes, path: file })
  }
  // Stays on this screen: the badge moves when the store's current map changes. A failure is told
  // and nothing else happens.
  async function takeDefault() {
    try {
      await setMapTemplate('')
    } catch (error) {
      tellFailure(Prompt.SAVE_FAILED, error)
    }
  }
  // `current` is a path, so only its base name can be compared. If the map names no template, the
  // first row counts as the current one.
  const isCurrent = ({ name }: Entry, index: number) => (current ? name === baseName(current) : index === 0)
  return (
    <Container
      ref={frame}
      headerProps={{
        title: Template.COLLECTION_TEMPLATE_MANAGEMENT,
        headerRight: (
          <TextBtn
            btnText={Prompt.CREATE}
            btnClick={() => NavigationService.navigate('TemplateDetail', { cb: load })}
          />
        ),
      }}
    >
      <ScrollView style={styles.list} refreshControl={<RefreshControl onRefresh={load} />}>
        {list?.map((entry, index) => (
          <SettingRow
            key={entry.path ?? ''}
            icon={getToolAssets().list.template}
            title={isolated(entry.name)}
            value={entry.usedBy || undefined}
            withArrow={!isCurrent(entry, index)}
            onPress={() => void open(entry)}
            right={
              isCurrent(entry, index) && (
                <Text style={[styles.badge, { fontSize: size.fontSize.fontSizeXs }]}>
                  {Template.CURRENT_TEMPLATE}
                </Text>
              )
            }
          />
        ))}
      </ScrollView>
    </Container>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  badge: {
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderRadius: 12,
    color: look.surface,
    backgroundColor: color.accent,
  },
})
