import type { Role } from 'react-native'

/** A role that browsers know and the toolkit's types lack. Its children are options. */
export const listbox = 'listbox' as string as Role
