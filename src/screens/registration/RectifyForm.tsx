/*
 * Shows a table with a row for each dataset to be registered, lets its result name, datasource,
 * saving and sampling be changed, and runs the registration. `table` holds all of this: each edit
 * goes through `change`, which replaces one row by its place, while the name page and the two
 * panels hand their answers back to it. `run` passes the rows to `registerRows` with the caller's
 * `register`, then puts the returned rows into the table. Only when every row is done does it call
 * `onDone`.
 */
import { type ReactNode, useRef, useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { Container, type ContainerHandle, EmptyView, type PopViewHandle, TextBtn } from '@/components'
import { look } from '@/components/look'
import { useRead } from '@/components/useRead'
import { whileLoading } from '@/components/whileLoading'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { datasourceTitle } from '../navigation/data/datasourceTitle'
import { ChoicePanel } from './ChoicePanel'
import { columns, RectifyRowView } from './RectifyRowView'
import { isDone, type RectifyRow, type Register, rectifyTable, registerRows, withSaveAs } from './rectifyRows'
import { SampleModeView, type SampleModeViewHandle } from './SampleModeView'

interface RectifyFormProps {
  title: string
  /** Says what is missing and answers false when the run can't begin. */
  isReady?: () => boolean
  /**
   * Supplied by the caller, so the same form can serve different ways of registering; here it is
   * only passed on to `registerRows`.
   */
  register: Register
  /** After all datasets have been registered. */
  onDone: () => void
  /** Below the table, and above everything. */
  children?: ReactNode
  panels?: ReactNode
}

/** The last step: what becomes of each dataset, and the run. What fails stays on the page, to be tried again. */
export function RectifyForm({ title, isReady, register, onDone, children, panels }: RectifyFormProps) {
  const frame = useRef<ContainerHandle>(null)
  const datasourcePanel = useRef<PopViewHandle>(null)
  const sampling = useRef<SampleModeViewHandle>(null)
  const [table, , setTable] = useRead(() => whileLoading(frame, rectifyTable), [])
  // Stands in until the table has been read. The empty view asks `table` itself, so it doesn't
  // show during the reading.
  const { rows, datasources } = table ?? { rows: [], datasources: [] }
  /** The row whose result datasource is being chosen. */
  const [asking, setAsking] = useState(-1)
  // A ref changes at once, while state would wait for the next render and let a quick second tap
  // through.
  const isRunning = useRef(false)

  // Works on the latest table, so edits in quick succession don't undo one another. A place that
  // matches no row, such as -1, changes nothing, and neither does a call before the table is
  // there.
  const change = (index: number, changes: Partial<RectifyRow>) =>
    setTable(
      (last) =>
        last && {
          ...last,
          rows: last.rows.map((row, place) => (place === index ? { ...row, ...changes } : row)),
        },
    )

  // The name is typed on another page, which is closed from here once the answer has been stored.
  function editDatasetName(index: number) {
    const { REGISTRATION_RESULT_DATASET: name } = words().Analyst_Labels
    NavigationService.navigate('InputPage', {
      ...{ headerTitle: name, placeholder: name, type: 'name', value: rows[index]!.outputDatasetName },
      cb(outputDatasetName: string) {
        change(index, { outputDatasetName })
        NavigationService.goBack('InputPage')
      },
    })
  }
  function askSampling(index: number) {
    const row = rows[index]!
    // A row without settings starts unticked, with its own cell size or 0. `index` travels along
    // because the panel's answer is matched to its row by that alone.
    const sampleModeData = row.sampleModeData ?? { checked: false, index, cellSize: row.cellSize ?? 0 }
    // Stored before the panel opens, so the row keeps these first settings even if the panel gives
    // no answer.
    change(index, { sampleModeData })
    sampling.current?.setData(sampleModeData)
    sampling.current?.setVisable(true)
  }
  async function run() {
    // Only a plain false from `isReady` stops the run; a form without that check goes ahead.
    if (isRunning.current || isReady?.() === false) return
    isRunning.current = true
    const { REGISTRATION_EXECUTING, REGISTRATION_EXECUTE_SUCCESS, REGISTRATION_EXECUTE_FAILED } =
      words().Analyst_Labels
    const stop = new AbortController()
    // `share` runs from 0 to 1: 0.426 shows as 42%. Rounding down keeps 100% from showing before
    // the share reaches 1.
    const tell = (share: number) =>
      frame.current?.setLoading(true, `${REGISTRATION_EXECUTING} ${Math.floor(share * 100)}%`, {
        onCancel: () => stop.abort(),
      })
    const done = await registerRows(rows, register, tell, stop.signal)
    // Done after a stop or a failure as well, so the table shows what each row has come to and the
    // next run begins from there.
    setTable({ datasources, rows: done })
    frame.current?.setLoading(false)
    isRunning.current = false
    // Whoever stops it knows that something is left.
    if (stop.signal.aborted && !done.every(isDone)) return
    // `every` is true for an empty array, so the length is checked too: a run without rows isn't a
    // success.
    const isWhole = done.length > 0 && done.every(isDone)
    // A name that was taken has got a number.
    const renamed = done.flatMap(({ outputDatasetName: name }, place) =>
      name === rows[place]!.outputDatasetName ? [] : [name],
    )
    // Rows before and after the run are compared by place. If "roads" came back as "roads_1", the
    // new name stands on a line of its own below the message.
    Toast.show([isWhole ? REGISTRATION_EXECUTE_SUCCESS : REGISTRATION_EXECUTE_FAILED, ...renamed].join('\n'))
    if (isWhole) onDone()
  }

  const { Analyst_Labels } = words()
  // The flex numbers come from `columns` in RectifyRowView, so the width of a column is set in one
  // place.
  const heads: [number, string][] = [
    [columns.dataset, Analyst_Labels.REGISTRATION_ORIGINAL_DATASOURCE],
    [columns.saveAs, Analyst_Labels.REGISTRATION_SAVE_AS],
    [columns.name, Analyst_Labels.REGISTRATION_RESULT_DATASET],
    [columns.datasource, Analyst_Labels.REGISTRATION_RESULT_DATASOURCE],
    [columns.sampling, Analyst_Labels.REGISTRATION_SAMPLE_MODE],
  ]
  return (
    <Container
      ref={frame}
      headerProps={{
        title,
        headerRight: <TextBtn btnText={Analyst_Labels.CONFIRM} btnClick={() => void run()} />,
      }}
    >
      <ScrollView>
        <ScrollView horizontal contentContainerStyle={styles.table}>
          <View style={styles.columns}>
            <View style={styles.heads}>
              {heads.map(([flex, head]) => (
                <Text key={head} style={[styles.head, { flex, fontSize: size.fontSize.fontSizeXs }]}>
                  {head}
                </Text>
              ))}
            </View>
            {rows.map((row, index) => (
              <RectifyRowView
                key={`${row.datasetName}@${row.datasourceName}`}
                row={row}
                onSaveAs={(flag) => change(index, withSaveAs(row, flag))}
                onName={() => editDatasetName(index)}
                onDatasource={() => {
                  // The panel answers only with a datasource, so the row it is for has to be
                  // remembered before it opens.
                  setAsking(index)
                  datasourcePanel.current?.setVisible(true)
                }}
                onSampling={() => askSampling(index)}
              />
            ))}
          </View>
        </ScrollView>
        {table?.rows.length === 0 && <EmptyView />}
        {children}
      </ScrollView>
      <ChoicePanel
        panel={datasourcePanel}
        title={Analyst_Labels.REGISTRATION_RESULT_DATASOURCE}
        items={datasources}
        titleOf={({ title }) => datasourceTitle(title)}
        icon={getPublicAssets().navigation.icon_datasource}
        onChoose={({ title: outputDatasourceName }) => change(asking, { outputDatasourceName })}
      />
      <SampleModeView
        ref={sampling}
        getData={(sampleModeData) => change(sampleModeData.index ?? -1, { sampleModeData })}
      />
      {panels}
    </Container>
  )
}

/**
 * `flexBasis: 0` makes the heads share the width purely by their flex numbers, whatever the length
 * of their words; long words may break anywhere.
 */
const styles = StyleSheet.create({
  // Narrower columns couldn't be read: the table scrolls on a small phone.
  table: { width: '100%', minWidth: 500 },
  columns: { flex: 1 },
  heads: { flexDirection: 'row', alignItems: 'center', backgroundColor: look.held },
  head: {
    flexBasis: 0,
    minWidth: 0,
    paddingHorizontal: 2,
    paddingVertical: 10,
    color: look.ink,
    fontWeight: '600',
    textAlign: 'center',
    overflowWrap: 'anywhere',
  } as object,
})
