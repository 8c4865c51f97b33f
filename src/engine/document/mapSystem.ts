import type { CoordinateSystem } from '../geometry/types'

/**
 * A system as a map shows it: east is on the right and north is up, also where the data of some old grids count
 * towards the other sides. Then it is a system of its own, and no longer that of the code.
 */
export function mapSystem({ name, code, definition }: CoordinateSystem): CoordinateSystem {
  const upright = definition.replace(/ \+axis=\w+/, '')
  return { name, ...(code && upright === definition && { code }), definition: upright }
}
