/*
 * Edits a list of pairs, a field and the statistic for it, as rows with two choices and a delete
 * button. The state holds a copy of `data`, so the caller learns of changes only through `cb`,
 * when the form is done. The two choosers share one wheel and write back through `set`, which
 * replaces the pair at its place. Places identify the rows because the same field may occur in
 * several.
 */
import { useRef, useState } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { getPublicAssets } from '@/assets'
import { ImageButton, PopModalList, type PopModalListHandle } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { words } from '@/language'
import { size } from '@/styles'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FormFrame } from '../../projection/FormFrame'
import { statistics, type WeightPair } from './serverAnalyses'

interface WeightAndStatisticProps {
  data: readonly WeightPair[]
  /** That can be summed up. */
  fields: readonly string[]
  cb: (pairs: WeightPair[]) => void
}

/** Which fields are summed up, and how. A field may come more than once. */
export function WeightAndStatistic({ data, fields, cb }: WeightAndStatisticProps) {
  const wheel = useRef<PopModalListHandle>(null)
  const [pairs, setPairs] = useState<WeightPair[]>([...data])
  const { Analyst_Labels, Analyst_Params, Application } = words()
  // `with` makes a new array, which React needs to notice the change.
  const set = (place: number, pair: WeightPair) => setPairs((last) => last.with(place, pair))
  // Goes from the code back to its label: 'stdDeviation' finds STANDARD_DEVIATION and gives its
  // translated text. The code must be one of `statistics`, or the lookup throws.
  const nameOf = (code: string) => Analyst_Params[statistics.find(([, each]) => each === code)![0]]

  const chooseField = (place: number, [field, statistic]: WeightPair) =>
    wheel.current?.ask(
      fields.map((key) => ({ key })),
      field,
      (item) => item && set(place, [item.key, statistic]),
    )
  // The wheel's keys are translated labels here, so the current entry is given as a label too.
  // `code` travels along in the item and is what gets stored.
  const chooseStatistic = (place: number, [field, statistic]: WeightPair) =>
    wheel.current?.ask(
      statistics.map(([label, code]) => ({ key: Analyst_Params[label], code })),
      nameOf(statistic),
      (item) => item && set(place, [field, item.code]),
    )
  // A new row starts with the first field and the first statistic: with fields ['population',
  // 'income'] it is ['population', 'max'], even if that pair is there already.
  const add = () =>
    fields[0]
      ? setPairs((last) => [...last, [fields[0]!, statistics[0][1]]])
      : Toast.show(Application.NO_DATA)
  function done() {
    cb(pairs)
    NavigationService.goBack('WeightAndStatistic')
  }

  const choice = (text: string, choose: () => void) => (
    <Pressable
      role="button"
      onPress={choose}
      style={({ pressed }) => [styles.choice, pressed && styles.held]}
    >
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{text}</Text>
    </Pressable>
  )
  const { icon_delete, icon_plus } = getPublicAssets().common
  return (
    <FormFrame title={Analyst_Labels.WEIGHT_FIELD} onDone={done}>
      {pairs.map((pair, place) => (
        <ListRow key={place} role="group" aria-label={pair[0]} style={styles.row}>
          {choice(pair[0], () => chooseField(place, pair))}
          {choice(nameOf(pair[1]), () => chooseStatistic(place, pair))}
          <ImageButton
            icon={icon_delete}
            aria-label={`${Analyst_Labels.DELETE} ${pair[0]}`}
            onPress={() => setPairs((last) => last.toSpliced(place, 1))}
          />
        </ListRow>
      ))}
      <ImageButton
        direction="row"
        icon={icon_plus}
        title={Analyst_Labels.ADD_WEIGHT_STATISTIC}
        onPress={add}
        containerStyle={styles.add}
      />
      <PopModalList ref={wheel} />
    </FormFrame>
  )
}

const styles = StyleSheet.create({
  row: { gap: 0, paddingHorizontal: 8 },
  choice: { flex: 1, minHeight: 48, paddingHorizontal: 8, justifyContent: 'center' },
  held: { backgroundColor: look.held },
  text: { color: look.ink, textAlign: 'left', overflowWrap: 'anywhere' } as object,
  add: { minHeight: 60, justifyContent: 'center' },
})
