import type { ReactNode, Ref } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Container, PopModalList, type PopModalListHandle } from '@/components'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { FormSection } from '../projection/FormFrame'
import { AnalystBar } from './components/AnalystBar'
import { AnalystItem } from './components/AnalystItem'
import type { DatasetForm } from './useDatasets'

interface AnalysisFormProps {
  title?: string
  /** Serves all choices of the form. */
  wheel: Ref<PopModalListHandle>
  /** What has to be chosen before the run, in the user's words. */
  missing?: string
  onReset: () => void
  onAnalyse: () => void
  /** In place of closing the page. */
  onBack?: () => void
  children: ReactNode
}

/** A page with the choices for an analysis, and the buttons that clear them and begin it. */
export function AnalysisForm({ title, wheel, missing, onBack, children, ...props }: AnalysisFormProps) {
  const { RESET, ANALYST } = words().Analyst_Labels
  return (
    <Container headerProps={{ title, ...(onBack && { backAction: () => onBack() }) }}>
      <ScrollView style={styles.rows} keyboardShouldPersistTaps="handled">
        {children}
        <View style={styles.end} />
      </ScrollView>
      <AnalystBar
        leftTitle={RESET}
        leftAction={props.onReset}
        rightTitle={ANALYST}
        rightAction={() => (missing ? Toast.show(missing) : props.onAnalyse())}
        rightDisable={missing !== undefined}
      />
      <PopModalList ref={wheel} />
    </Container>
  )
}

/** The dataset that an analysis reads: the section at that place. `children` are further rows of it. */
export function SourceSection({
  form,
  place = 0,
  children,
}: {
  form: DatasetForm
  place?: number
  children?: ReactNode
}) {
  const { DATA_SOURCE, DATA_SET } = words().Analyst_Labels
  const { dataSource, dataSet } = form.chosen.sources[place] ?? {}
  return (
    <FormSection title={form.wanted[place]!.title}>
      <AnalystItem
        title={DATA_SOURCE}
        value={dataSource?.key}
        onPress={() => void form.chooseDatasource(place)}
      />
      <AnalystItem title={DATA_SET} value={dataSet?.title} onPress={() => void form.chooseDataset(place)} />
      {children}
    </FormSection>
  )
}

export function ResultSection({ form, children }: { form: DatasetForm; children?: ReactNode }) {
  const { DATA_SOURCE, DATA_SET, RESULT_DATA } = words().Analyst_Labels
  const { resultDataSource, resultDataSet } = form.chosen
  return (
    <FormSection title={RESULT_DATA}>
      <AnalystItem
        title={DATA_SOURCE}
        value={resultDataSource?.key}
        onPress={() => void form.chooseResultDatasource()}
      />
      <AnalystItem title={DATA_SET} value={resultDataSet} onPress={form.nameResult} />
      {children}
    </FormSection>
  )
}

const styles = StyleSheet.create({
  rows: { flex: 1 },
  end: { height: 24 },
})
