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
import { mapSidecars, templateOf } from '@/utils/mapSidecar'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { baseName, setMapTemplate, templateFolder } from './mapTemplate'
import type { TemplateNode } from './TemplateNode'
import { XMLUtil } from './XMLUtil'

interface Entry {
  name: string
  /** The default one has no file. */
  path?: string
  /** The other maps that collect with it: what is changed here changes there, too. */
  others?: string
}

async function entries(): Promise<Entry[]> {
  const files = await FileTools.getPathListByFilter(templateFolder(), { extension: 'xml', type: 'file' })
  const { currentMap } = store.getState().map
  const maps = [...(await mapSidecars(store.getState().user.currentUser.userName))]
  const templates = files.map(({ name, path }) => {
    const users = maps.filter(([, map]) => templateOf(map) === path).map(([map]) => baseName(map))
    const others = users.filter((map) => map !== baseName(currentMap.path))
    return { name: baseName(name), path, others: others.join(', ') || undefined }
  })
  const { DEFAULT_TEMPLATE } = words().Template
  return templates[0]?.name === DEFAULT_TEMPLATE ? templates : [{ name: DEFAULT_TEMPLATE }, ...templates]
}

/** The collection templates of the account. One of them, or none, is that of the open map. */
export function TemplateManager() {
  const current = useStore(({ map }) => map.currentMap.Template)
  const frame = useRef<ContainerHandle>(null)
  const [list, load] = useRead(() => whileLoading(frame, entries), [])
  const { Template, Prompt, Application } = words()

  async function open({ name, path = '' }: Entry) {
    if (name === Template.DEFAULT_TEMPLATE) return takeDefault()
    const file = await FileTools.appendingHomeDirectory(path)
    let nodes: TemplateNode[] = []
    await XMLUtil.readXML(file, (found) => {
      nodes = found
    })
    if (nodes.length === 0) return Toast.show(Application.FILE_UNREADABLE)
    NavigationService.navigate('TemplateDetail', { title: name, data: nodes, path: file })
  }
  async function takeDefault() {
    try {
      await setMapTemplate('')
    } catch (error) {
      tellFailure(Prompt.SAVE_FAILED, error)
    }
  }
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
            title={entry.name}
            value={entry.others}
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
