/** Round numbers, evenly apart, between which all values lie; 0 is one of them. */
export function axisTicks(values: readonly number[], wanted = 4): number[] {
  const [least, most] = [Math.min(0, ...values), Math.max(0, ...values)]
  const raw = (most - least || 1) / wanted
  const unit = 10 ** Math.floor(Math.log10(raw))
  const step = unit * ([1, 2, 5].find((digit) => digit * unit >= raw * (1 - 1e-9)) ?? 10)
  const from = Math.floor(least / step + 1e-9)
  const to = Math.max(from + 1, Math.ceil(most / step - 1e-9))
  return Array.from({ length: to - from + 1 }, (_, n) => Number(((from + n) * step).toPrecision(12)))
}
