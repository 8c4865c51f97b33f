import { useState } from 'react'
import { isNumberText } from '@/components/Input/isNumberText'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { FormFrame } from '../../projection/FormFrame'
import { NumberItem } from '../components/NumberItem'

interface AnalystRangePageProps {
  /** Left, down, right and up; none at all leaves the fields empty. */
  bounds: readonly number[]
  /** Leaves the page. */
  cb: (bounds: number[]) => void
}

const sides = ['LEFT', 'DOWN', 'RIGHT', 'UP'] as const

/** Limits an analysis to a part of the land. */
export function AnalystRangePage({ bounds, cb }: AnalystRangePageProps) {
  const [typed, setTyped] = useState(() => sides.map((_, place) => String(bounds[place] ?? '')))
  const { Analyst_Labels, Prompt } = words()
  function confirm() {
    const isMissing = (place: number) => typed[place]!.trim() === '' || !isNumberText(typed[place]!)
    // The last two lie beyond the first two.
    const isReversed = (place: number) => place > 1 && Number(typed[place]) <= Number(typed[place - 2])
    const missing = sides.find((_, place) => isMissing(place) || isReversed(place))
    if (missing) return Toast.show(Prompt.PLEASE_ENTER + Analyst_Labels[missing])
    cb(typed.map(Number))
  }
  return (
    <FormFrame title={Analyst_Labels.ANALYSIS_BOUNDS} onDone={confirm}>
      {sides.map((side, place) => (
        <NumberItem
          key={side}
          title={Analyst_Labels[side]}
          value={typed[place]}
          onChange={(text) => setTyped((last) => last.with(place, text))}
        />
      ))}
    </FormFrame>
  )
}
