type Slice = Readonly<Record<string, unknown>>

/** Records, lists and empty values count as one kind. */
function kindOf(value: unknown): string {
  return value === null ? 'object' : typeof value
}

export const ModelUtils = {
  /** What a slice of the store starts with: what was kept of it, if that has every field that a new one has. */
  checkModel<State extends object>(initial: State, kept: unknown): State {
    if (typeof kept !== 'object' || kept === null) return initial
    const isWhole = Object.entries(initial).every(
      ([key, value]) => Object.hasOwn(kept, key) && kindOf((kept as Slice)[key]) === kindOf(value),
    )
    return isWhole ? ({ ...kept } as State) : initial
  },
}
