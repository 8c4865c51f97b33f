import { GLOBAL, type Registry } from '@/utils/GLOBAL'

const references = new Map<keyof Registry, (widget: never) => void>()

/** A `ref` that keeps a widget in its place of the registry for as long as it is drawn. */
export function slot<Name extends keyof Registry>(name: Name): (widget: Registry[Name]) => void {
  const known = references.get(name)
  if (known) return known as (widget: Registry[Name]) => void
  const reference = (widget: Registry[Name]) => {
    GLOBAL[name] = widget
  }
  references.set(name, reference)
  return reference
}
