/*
 * Draws one dataset's line of the results table: five cells side by side, with a fault message
 * under them when there is one. It holds no state. What it shows comes from the row, and presses
 * and ticks go back to the owner through callbacks, so a change is seen once the owner passes a
 * new row. The tick, the dataset type and isDone together decide which cells can be pressed. The
 * column shares are exported, so that whatever stands above or below can line up with them.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { CheckBox } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'
import { datasetTitle } from '../map/datasetTitle'
import { datasourceTitle } from '../navigation/data/datasourceTitle'
import { isDone, isGridOrImageDatasetType, type RectifyRow } from './rectifyRows'

/** How wide the columns are to each other. */
export const columns = { dataset: 3, saveAs: 2.7, name: 3, datasource: 3, sampling: 3.8 }

/**
 * The callbacks don't say which row they come from, so the owner has to bind them to the row it
 * passes.
 */
interface RectifyRowViewProps {
  row: RectifyRow
  onSaveAs(flag: boolean): void
  onName(): void
  onDatasource(): void
  onSampling(): void
}

/** What becomes of one dataset. */
export function RectifyRowView({ row, onSaveAs, onName, onDatasource, onSampling }: RectifyRowViewProps) {
  const { Analyst_Labels } = words()
  const { icon_arrow_down, icon_complete } = getPublicAssets().common
  const { datasetName, datasourceName, isSelect, sampleModeData: sample, fault } = row
  const title = datasetTitle(datasetName, datasourceName)
  const done = isDone(row)
  // Sampling needs more than the tick: a ticked row of another dataset type still has this cell
  // greyed and locked.
  const canSample = isSelect && isGridOrImageDatasetType(row.datasetType)
  const fontSize = size.fontSize.fontSizeXs

  // Shares done and fontSize with the row around it. isAble governs both look and press, while
  // done locks the press alone, so a finished, ticked row can't be changed yet keeps its full
  // colours. The spoken label joins heading and value, because the visible text is the value
  // alone.
  const cell = (
    flex: number,
    label: string,
    value: string,
    isAble: boolean,
    press: () => void,
    arrow = true,
  ) => (
    <Pressable
      role="button"
      aria-label={`${label}: ${value}`}
      disabled={!isAble || done}
      onPress={press}
      style={({ pressed }) => [styles.cell, { flex }, pressed && styles.held]}
    >
      <Text numberOfLines={2} style={[styles.text, { fontSize }, !isAble && styles.off]}>
        {value}
      </Text>
      {arrow && <Image source={icon_arrow_down} style={[styles.arrow, !isAble && styles.faint]} />}
    </Pressable>
  )
  return (
    <View role="group" aria-label={title} style={styles.frame}>
      <View style={styles.row}>
        <View style={[styles.cell, { flex: columns.dataset }]}>
          {done && <Image source={icon_complete} style={styles.done} />}
          <Text numberOfLines={3} style={[styles.text, { fontSize }]}>
            {`${title}@\n${datasourceTitle(datasourceName)}`}
          </Text>
        </View>
        <View style={[styles.cell, { flex: columns.saveAs }]}>
          <CheckBox
            checked={isSelect}
            disable={done}
            aria-label={`${Analyst_Labels.REGISTRATION_SAVE_AS}: ${title}`}
            onChange={onSaveAs}
          />
        </View>
        {cell(
          columns.name,
          Analyst_Labels.REGISTRATION_RESULT_DATASET,
          row.outputDatasetName,
          isSelect,
          onName,
          false,
        )}
        {cell(
          columns.datasource,
          Analyst_Labels.REGISTRATION_RESULT_DATASOURCE,
          datasourceTitle(row.outputDatasourceName),
          isSelect,
          onDatasource,
        )}
        {cell(
          columns.sampling,
          Analyst_Labels.REGISTRATION_SAMPLE_MODE,
          sample?.checked ? (sample.sampleModeTitle ?? '') : Analyst_Labels.REGISTRATION_SAMPLE_MODE_NO,
          canSample,
          onSampling,
        )}
      </View>
      {Boolean(fault) && (
        <Text role="alert" style={[styles.fault, { fontSize }]}>
          {fault}
        </Text>
      )}
    </View>
  )
}

/**
 * Zero flexBasis and minWidth make the widths follow the flex shares, however long the text is.
 * The shares add up to 15.5, so in a row 775 wide the dataset cell gets about 150 and sampling
 * about 190.
 */
const styles = StyleSheet.create({
  frame: { borderTopWidth: 1, borderTopColor: look.line },
  row: { minHeight: 56, flexDirection: 'row', alignItems: 'stretch' },
  cell: {
    flexBasis: 0,
    minWidth: 0,
    paddingHorizontal: 4,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  held: { backgroundColor: look.held },
  text: { flexShrink: 1, color: look.ink, textAlign: 'center', overflowWrap: 'anywhere' } as object,
  off: { color: look.quiet },
  arrow: { width: 16, height: 16 },
  faint: { opacity: 0.4 },
  done: { width: 22, height: 22 },
  // Also where the table is wider than the screen.
  fault: { maxWidth: 350, paddingHorizontal: 12, paddingBottom: 8, color: look.alarm, textAlign: 'left' },
})
