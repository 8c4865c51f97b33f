/*
 * Names already in the datasource and the rows being filled in sit together in one state, and each
 * edit replaces the row array through setRows instead of altering it. Creating goes from checks on
 * the rows themselves to questions to the engine about names, and only then to making the datasets
 * one by one. On success the caller's list is refreshed and the form starts anew with the names
 * read again. The cards keep no state of their own: they draw a row and report what was typed or
 * pressed.
 */
import { useRef } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { DatasetType, OMap } from '@/bridge/EngineBridge'
import { Button, Container, type ContainerHandle } from '@/components'
import { markProposal } from '@/components/Input/markText'
import { layerIcon } from '@/components/layerIcon'
import { fieldLook, look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { withoutBlanks } from '@/platform/withoutBlanks'
import { size } from '@/styles'
import { isLegalName } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { BottomRow } from '../BottomRow'
import type { MyDataItem } from '../list/MyData'
import { type NewDatasetRow, type NewDatasetType, newRow, withType } from './newDatasets'

export interface NewDatasetParams {
  /** Alias of the datasource, which is open. */
  title: string
  /**
   * Called at each start of the form, so that after a successful run the new datasets count among
   * the taken names.
   */
  getDatasets: () => Promise<MyDataItem[]>
  /**
   * Awaited after success and after a failure halfway, since both may leave new datasets to show.
   */
  refreshCallback: () => unknown
}

/**
 * As long as nameChanged is unset a row has no error, whatever its name; change sets it with the
 * first edit. The cards, the Create button and create all ask here, so they agree on what blocks.
 */
const errorOf = ({ datasetName, nameChanged }: NewDatasetRow) =>
  nameChanged ? isLegalName(datasetName, GLOBAL.language).error : undefined

/** Makes several datasets in one go. */
export function NewDataset({ title: alias, getDatasets, refreshCallback }: NewDatasetParams) {
  const container = useRef<ContainerHandle>(null)
  const list = useRef<ScrollView>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the form begins once, and anew when it is cleared
  const [form, clear, setForm] = useRead(async () => {
    // A dataset without a datasetName counts as an empty string, which keeps the list one of
    // strings only.
    const taken = (await getDatasets()).map(({ datasetName = '' }) => datasetName)
    return { taken, rows: [newRow(DatasetType.POINT, taken)] }
  }, [])
  // Until the first read is done there is no form: the page then shows no cards, and Create isn't
  // ready because it wants at least one row.
  const { taken, rows } = form ?? { taken: [], rows: [] }
  const setRows = (next: NewDatasetRow[]) => setForm({ taken, rows: next })

  function add() {
    // The new row takes the type of the last one, so a LINE is followed by another LINE, and POINT
    // is used when all rows were removed. The rows go along as well because taken knows only the
    // datasource's names, not those in the form.
    setRows([...rows, newRow(rows.at(-1)?.datasetType ?? DatasetType.POINT, taken, rows)])
    // The new card isn't laid out yet when setRows returns, so scrolling at once would stop above
    // it. The page may be gone after the delay, hence the optional call.
    setTimeout(() => list.current?.scrollToEnd(), 100)
  }
  // Finds the row by identity, so it must be the object from the current render. The copy keeps
  // its key, and with it React keeps the same text field mounted while someone types.
  const change = (row: NewDatasetRow, datasetName: string) =>
    setRows(rows.map((each) => (each === row ? { ...row, datasetName, nameChanged: true } : each)))

  async function create() {
    const { Profile, Prompt } = words()
    if (rows.length === 0) return Toast.show(Profile.PLEASE_ADD_DATASET)
    // Silent, because the card concerned already shows its error.
    if (rows.some(errorOf)) return
    if (rows.some(({ datasetName }) => !datasetName)) return Toast.show(Profile.ENTER_DATASET_NAME)
    container.current?.setLoading(true, Prompt.CREATING)
    try {
      // Cleaned before they are compared, so that badName judges exactly the strings that
      // createDataset gets.
      const wanted = rows.map((row) => ({ ...row, datasetName: withoutBlanks(row.datasetName) }))
      // Asked for all rows before the first dataset is made: a clash in the last row then leaves
      // nothing half done.
      const bad = await badName(alias, wanted)
      // The rows stay as they are, to be corrected, and the finally block still ends the loading
      // state.
      if (bad) return Toast.show(`${Prompt.INVALID_DATASET_NAME}: ${isolated(bad)}`)
      // One after another, stopping at the first answer other than true. With three rows of which
      // the second fails, the first dataset exists and the third is never tried; the failing name
      // becomes the error's message.
      for (const { datasetName, datasetType } of wanted)
        if ((await OMap.createDataset(alias, datasetName, datasetType)) !== true) throw new Error(datasetName)
      Toast.show(Prompt.CREATE_SUCCESSFULLY)
      await refreshCallback()
      // Comes last, since it discards the rows; a failure before it leaves them in the form.
      await clear()
    } catch (error) {
      tellFailure(Prompt.CREATE_FAILED, error)
      // Those before the failing one are there.
      await refreshCallback()
    } finally {
      // Reached on each way out of the try block, the early return for a bad name included.
      container.current?.setLoading(false)
    }
  }

  const { Profile } = words()
  return (
    <Container ref={container} headerProps={{ title: Profile.NEW_DATASET }}>
      <ScrollView ref={list} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.list}>
        {rows.map((row, index) => (
          <NewDatasetCard
            key={row.key}
            row={row}
            number={index + 1}
            onName={(name) => change(row, name)}
            onType={(type) => setRows(withType(rows, row, type, taken))}
            onRemove={() => setRows(rows.filter((each) => each !== row))}
          />
        ))}
        <Pressable role="button" aria-label={Profile.ADD_DATASET} onPress={add} style={styles.add}>
          <Image source={getPublicAssets().common.icon_plus} style={styles.icon} />
          <Text style={[styles.ink, { fontSize: size.fontSize.fontSizeLg }]}>{Profile.ADD_DATASET}</Text>
        </Pressable>
      </ScrollView>
      <BottomRow>
        <Button type="GRAY" title={Profile.CLEAR} onPress={() => void clear()} />
        <Button
          title={Profile.CREATE}
          isReady={rows.length > 0 && rows.every((row) => row.datasetName && !errorOf(row))}
          onPress={() => void create()}
        />
      </BottomRow>
    </Container>
  )
}

/** The first name that the datasource has already or that stands twice in the form. */
async function badName(alias: string, rows: readonly NewDatasetRow[]): Promise<string | undefined> {
  const names = rows.map(({ datasetName }) => datasetName)
  // For the names a, b, a the third has index 2 while indexOf finds 0, so a is returned without
  // asking the engine about it again. The questions run in sequence, which makes the result the
  // first bad name in the order of the form.
  for (const [index, name] of names.entries())
    if (names.indexOf(name) < index || !(await OMap.isAvailableDatasetName(alias, name))) return name
  return undefined
}

interface CardProps {
  row: NewDatasetRow
  /** Counted from 1. */
  number: number
  /**
   * Gets the whole text at each keystroke, not only when the field is left.
   */
  onName: (name: string) => void
  onType: (type: NewDatasetType) => void
  onRemove: () => void
}

/**
 * The number is just the place in the list and moves up when an earlier card is removed, whereas
 * the row's key stays the same.
 */
function NewDatasetCard({ row, number, onName, onType, onRemove }: CardProps) {
  const { Profile } = words()
  const error = errorOf(row)
  const fontSize = size.fontSize.fontSizeMd
  // The order here is the order on the screen. CAD reads the same in all languages, so it has no
  // entry among the words.
  const kinds: [NewDatasetType, string][] = [
    [DatasetType.POINT, Profile.DATASET_TYPE_POINT],
    [DatasetType.LINE, Profile.DATASET_TYPE_LINE],
    [DatasetType.REGION, Profile.DATASET_TYPE_REGION],
    [DatasetType.TEXT, Profile.DATASET_TYPE_TEXT],
    [DatasetType.CAD, 'CAD'],
  ]
  return (
    <View role="group" aria-label={String(number)} style={styles.card}>
      <View style={styles.head}>
        <Text style={[styles.ink, { fontSize }]}>{number}</Text>
        <Pressable
          role="button"
          aria-label={`${Profile.DELETE_DATASET}: ${row.datasetName}`}
          onPress={onRemove}
          style={styles.remove}
        >
          <Image source={getPublicAssets().common.icon_close} style={styles.icon} />
        </Pressable>
      </View>
      <Text style={[styles.quiet, { fontSize }]}>{Profile.DATASET_NAME}</Text>
      <TextInput
        value={row.datasetName}
        aria-label={Profile.DATASET_NAME}
        aria-invalid={Boolean(error)}
        onChangeText={onName}
        onFocus={markProposal}
        style={[styles.field, { fontSize: Math.max(16, fontSize) }]}
      />
      {error && (
        <Text role="alert" style={[styles.error, { fontSize: size.fontSize.fontSizeSm }]}>
          {error}
        </Text>
      )}
      <Text style={[styles.quiet, { fontSize }]}>{Profile.DATASET_TYPE}</Text>
      <View role="radiogroup" aria-label={Profile.DATASET_TYPE} style={styles.kinds}>
        {kinds.map(([type, title]) => (
          <Pressable
            key={type}
            role="radio"
            aria-label={title}
            aria-checked={row.datasetType === type}
            onPress={() => onType(type)}
            style={[styles.kind, row.datasetType === type && styles.chosen]}
          >
            <Image source={layerIcon(type)} style={styles.icon} />
            <Text numberOfLines={1} style={[styles.ink, { fontSize: size.fontSize.fontSizeSm }]}>
              {title}
            </Text>
          </Pressable>
        ))}
      </View>
    </View>
  )
}

/**
 * A kind that isn't chosen already has a transparent border of 2, so choosing only colours it and
 * nothing shifts. With flex 1 and minWidth 0 the five kinds share a row evenly, and long titles
 * are cut.
 */
const styles = StyleSheet.create({
  list: { padding: 16, gap: 16 },
  ink: { color: look.ink },
  quiet: { color: look.quiet, textAlign: 'left' },
  card: { gap: 8, padding: 14, borderWidth: 1, borderColor: look.line, borderRadius: 10 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  remove: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 24, height: 24 },
  field: { ...fieldLook, minHeight: 48, paddingHorizontal: 12 },
  error: { color: look.alarm, textAlign: 'left' },
  kinds: { flexDirection: 'row', gap: 6 },
  kind: {
    flex: 1,
    minWidth: 0,
    minHeight: 60,
    gap: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: 8,
  },
  chosen: { borderColor: look.ink, backgroundColor: look.held },
  add: { minHeight: 56, gap: 10, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
})
