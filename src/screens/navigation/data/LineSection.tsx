/*
 * Shows one datasource as a folding title with its datasets of lines, which can be ticked. Rows
 * hold no choice themselves: a tick or a picked field goes up through change as a partial source
 * and comes back in the props. The first tick asks the engine for the dataset's fields and stores
 * the answer with the source, so later ticks need no query. A dataset without a field that could
 * hold road names cannot be chosen.
 */
import { useRef } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OMap, type RoadDataset, roadName } from '@/bridge/EngineBridge'
import { PopMenu, type PopMenuHandle } from '@/components'
import { look } from '@/components/look'
import { FoldingTitle } from '@/components/Row/FoldingTitle'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { datasetTitle } from '../../map/datasetTitle'
import { datasourceTitle } from './datasourceTitle'

/** A dataset of lines, and what is known of the names of its roads. */
export interface LineSource extends RoadDataset {
  /**
   * Missing counts as not chosen, which is the state after reading.
   */
  selected?: boolean
  /** Fields one of which has the names; none where they stand in the usual one. */
  fieldInfo?: readonly string[]
  hasRoadName?: boolean
  /**
   * Stays when the row is unticked, so ticking it again brings the earlier field back.
   */
  selectedFieldInfo?: string
}

/** One of all is chosen, or as many as are wanted. */
export type LineRole = 'radio' | 'checkbox'

interface Props {
  /** The datasource. */
  title: string
  isOpen: boolean
  role: LineRole
  sources: readonly LineSource[]
  toggle(): void
  /**
   * The fields of next are laid over the source; what it leaves out stays.
   */
  change(source: LineSource, next: Partial<LineSource>): void
}

/** The datasets of lines in one datasource, to be chosen from. */
export function LineSection({ title, isOpen, role, sources, toggle, change }: Props) {
  return (
    <View>
      <FoldingTitle title={datasourceTitle(title)} isFolded={!isOpen} onPress={toggle} />
      {isOpen &&
        sources.map((source) => (
          <LineRow
            key={source.datasetName}
            role={role}
            source={source}
            change={(next) => change(source, next)}
          />
        ))}
    </View>
  )
}

/** What stands in the dataset about the names of its roads. */
async function namesIn({ datasetName, datasourceName }: RoadDataset): Promise<Partial<LineSource>> {
  // One dataset is asked about, so the first answer is the one wanted. No answer counts as no
  // fields.
  const [found] = await OMap.queryFieldInfos([{ datasetName, datasourceName }])
  const fields = found?.fieldName ?? []
  // With the usual field present the list is left empty on purpose: no menu appears, and
  // useLineSources does not ask for a field. Otherwise all fields are offered.
  return fields.includes(roadName) ? { fieldInfo: [], hasRoadName: true } : { fieldInfo: fields }
}

interface RowProps {
  source: LineSource
  role: LineRole
  change(next: Partial<LineSource>): void
}

function LineRow({ source, role, change }: RowProps) {
  const menu = useRef<PopMenuHandle>(null)
  const { selected = false, selectedFieldInfo } = source
  const title = datasetTitle(source.datasetName, source.datasourceName)
  const { icon_check, icon_uncheck } = getPublicAssets().common
  const { SELECT_ROADNAME_FIELD } = words().Map_Main_Menu
  // Empty for a row that is not chosen, which hides the field button and empties the menu.
  const fields = selected ? (source.fieldInfo ?? []) : []
  const text = { fontSize: size.fontSize.fontSizeMd }

  async function tick() {
    // An empty list is truthy and therefore counts as known; only a missing one leads to a query.
    const known = source.fieldInfo ? source : { ...source, ...(await namesIn(source)) }
    // An empty list alone does not decide: with hasRoadName it means the usual field is there,
    // without it there is nothing to choose. Two unknown fields give a length of 2 and pass, and
    // the user picks one later.
    const hasNames = known.hasRoadName || Boolean(known.fieldInfo?.length)
    if (!hasNames) Toast.show(words().Prompt.HAS_NO_ROADNAME_FIELD_DATA)
    // A second tick on a chosen row keeps it with "radio" and releases it with "checkbox". What
    // was learnt about the fields is stored even if the row is refused.
    change({ ...known, selected: hasNames && (role === 'radio' || !selected) })
  }
  return (
    <ListRow style={styles.row}>
      <Pressable
        role={role}
        aria-checked={selected}
        aria-label={title}
        onPress={() => void tick()}
        style={styles.name}
      >
        <Image source={selected ? icon_check : icon_uncheck} style={styles.icon} />
        <Text numberOfLines={1} style={[styles.text, text]}>
          {isolated(title)}
        </Text>
      </Pressable>
      {fields.length > 0 && (
        <Pressable
          role="button"
          aria-label={SELECT_ROADNAME_FIELD}
          onPress={({ nativeEvent: { pageX, pageY } }) =>
            menu.current?.setVisible(true, { x: pageX, y: pageY })
          }
          style={styles.field}
        >
          <Text numberOfLines={2} style={[styles.text, { fontSize: size.fontSize.fontSizeSm }]}>
            {selectedFieldInfo ?? SELECT_ROADNAME_FIELD}
          </Text>
        </Pressable>
      )}
      <PopMenu
        ref={menu}
        title={SELECT_ROADNAME_FIELD}
        data={fields.map((field) => ({ title: field, action: () => change({ selectedFieldInfo: field }) }))}
      />
    </ListRow>
  )
}

/**
 * The row gives up its vertical padding because the pressable part brings the height, so touches
 * near the edge count, too.
 */
const styles = StyleSheet.create({
  icon: { width: 26, height: 26 },
  row: { paddingVertical: 0 },
  name: { flex: 1, minWidth: 0, minHeight: 52, gap: 10, flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1, color: look.ink, textAlign: 'left' },
  field: {
    maxWidth: '50%',
    minHeight: 44,
    paddingHorizontal: 12,
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 8,
    borderColor: look.line,
  },
})
