/*
 * Takes a first and a last distance with either a step or a count, and answers with the whole
 * list. The fields remain text while somebody types; they are turned into numbers only on
 * finishing.
 */
import { useState } from 'react'
import { View } from 'react-native'
import { CheckStatus } from '@/constants'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { FormFrame } from '../projection/FormFrame'
import { useOnce } from '../projection/useOnce'
import { NumberItem } from './components/NumberItem'
import { type RadiusRange, radiusList } from './radiusList'

export interface Radiuses {
  /**
   * With fewer than two values the form begins with 10 for both ends.
   */
  bufferRadiuses: number[]
  /** The step or the count that the list was made with; −1 for the other one. */
  stepSize: number
  segments: number
}

interface AnalystRadiusSettingProps extends Radiuses {
  /**
   * Carries either `stepSize` or `segments`; the other is absent, not −1.
   */
  cb: (answer: { radiuses: number[]; unit: 'Meter'; stepSize?: number; segments?: number }) => void
}

/** Makes the distances of several zones from the first and the last one. */
export function AnalystRadiusSetting({ bufferRadiuses, stepSize, segments, cb }: AnalystRadiusSettingProps) {
  // Runs on the first render only, so later props don't overwrite what was typed. From [10, 20,
  // 30] with step −1 and 3 segments come "10", "30", step "3", count "3" and `isCounted` true. If
  // both are −1, the step is chosen.
  const [range, setRange] = useState<RadiusRange>(() => ({
    start: String(bufferRadiuses.length > 1 ? bufferRadiuses[0] : 10),
    end: String(bufferRadiuses.length > 1 ? bufferRadiuses.at(-1) : 10),
    step: String(stepSize > -1 ? stepSize : 3),
    count: String(segments > -1 ? segments : 3),
    isCounted: stepSize === -1 && segments > -1,
  }))
  const once = useOnce()
  const set = (changes: Partial<RadiusRange>) => setRange((last) => ({ ...last, ...changes }))
  const { BATCH_ADD, START_VALUE, END_VALUE, STEP, RANGE_COUNT, BUFFER_RADIUS } = words().Analyst_Labels

  function finish() {
    // Without a list the form stays open with a message, and `cb` isn't called.
    const radiuses = radiusList(range)
    if (!radiuses) return Toast.show(words().Prompt.PLEASE_ENTER + BUFFER_RADIUS)
    const made = range.isCounted ? { segments: Number(range.count) } : { stepSize: Number(range.step) }
    void once(() => cb({ radiuses, unit: 'Meter', ...made }))
  }
  // `isChosen` has three states: undefined leaves the radio button out, as for start and end,
  // while false shows it unchecked.
  const field = (title: string, key: 'start' | 'end' | 'step' | 'count', isChosen?: boolean) => (
    <NumberItem
      title={title}
      value={range[key]}
      onChange={(text) => set({ [key]: text })}
      {...(isChosen !== undefined && {
        radioStatus: isChosen ? CheckStatus.CHECKED : CheckStatus.UN_CHECK,
        // Changes only which field counts; the text in the other one is kept.
        onRadioPress: () => set({ isCounted: key === 'count' }),
      })}
    />
  )
  return (
    <FormFrame title={BATCH_ADD} onDone={finish}>
      {field(START_VALUE, 'start')}
      {field(END_VALUE, 'end')}
      <View role="radiogroup" aria-label={BATCH_ADD} style={{ marginTop: 24 }}>
        {field(STEP, 'step', !range.isCounted)}
        {field(RANGE_COUNT, 'count', range.isCounted)}
      </View>
    </FormFrame>
  )
}
