/**
 * For `onFocus` of a field: the first key takes the place of what stands there. A tap sets the cursor after that, so the text
 * is marked once more, unless a quick key has changed it already.
 */
export function markText({ target }: { target: unknown }): void {
  const field = target as HTMLInputElement
  field.select()
  const again = setTimeout(() => field.matches(':focus') && field.select())
  field.addEventListener('input', () => clearTimeout(again), { once: true })
}

const typed = new WeakMap<HTMLInputElement, string>()

/** The same for names: one that is proposed is typed over, and what the user has typed stays for the next tap. */
export function markProposal({ target }: { target: unknown }): void {
  const field = target as HTMLInputElement
  const given = field.value
  if (typed.get(field) !== given) markText({ target })
  const note = () => field.value !== given && typed.set(field, field.value)
  field.addEventListener('blur', note, { once: true })
}
