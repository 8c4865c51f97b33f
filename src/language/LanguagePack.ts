import type * as EN from './EN'

/** All texts of one language. The English sections say which keys there are; every other language must hold the same. */
export type LanguagePack = {
  readonly [Section in keyof typeof EN]: { readonly [Key in keyof (typeof EN)[Section]]: string }
}
