import { extension } from './path'
import { safeName } from './safeName'

/** A name that no other file has, on no device: it may travel and never meets another one. */
export function uniqueName(name: string): string {
  const ending = extension(name)
  const stem = ending ? name.slice(0, -ending.length - 1) : name
  return safeName(`${stem}_${crypto.randomUUID().slice(0, 8)}${ending && `.${ending}`}`)
}
