import { findText, words } from '@/language'

/** What a symbol, or a group of them, is called in the user's language. Libraries of others bring names of their own. */
export const symbolTitle = ({ name }: { name: string }) => findText(words().Map_Symbol, name) ?? name
