import { NumberWithThousandSep } from '@/utils/dataUtil'

/** The N of a scale 1:N; 0 stands for no limit. */
export interface ScaleChoice {
  key: string
  value: number
}

const usual = [
  2500, 5000, 10_000, 20_000, 25_000, 50_000, 100_000, 200_000, 500_000, 1_000_000, 2_000_000, 5_000_000,
  10_000_000, 20_000_000, 50_000_000, 100_000_000, 200_000_000,
]

/** The scales to choose from, with the present one at its place among them. */
export function scaleChoices(
  value: number,
  noLimit: string,
): { choices: ScaleChoice[]; present: ScaleChoice } {
  const values = usual.includes(value) ? usual : [...usual, value].sort((a, b) => a - b)
  const choices = values.map((each) => ({
    key: each === 0 ? noLimit : `1 : ${NumberWithThousandSep(each)}`,
    value: each,
  }))
  return { choices, present: choices[values.indexOf(value)]! }
}
