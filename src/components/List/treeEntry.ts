/** A group or a kind in a tree. Entries come from symbol libraries and from collection templates, so they differ. */
export interface TreeEntry {
  title?: string
  name?: string
  childGroups?: readonly TreeEntry[]
  feature?: readonly TreeEntry[]
  /** The attributes of a template's entry. */
  $?: { code?: string; name?: string; type?: string }
}

export const childrenOf = (entry: TreeEntry): readonly TreeEntry[] => entry.childGroups ?? entry.feature ?? []

export const titleOf = ({ title, name, $ = {} }: TreeEntry) =>
  title || name || [$.code, $.name].filter(Boolean).join(' ')
